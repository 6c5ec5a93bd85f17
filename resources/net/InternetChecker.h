#pragma once

#include <memory>

#include "engine/core/Event.h"
#include "engine/web/Network.h"
#include "foundation/threads/Singleton.h"

namespace Corvane {

/// Whether the device has a way out at all.
struct Reachability {
    static Engine::NetworkReachability NetworkReachability() {
        return Engine::Network::Reachability();
    }
};

/// Asks the internet for a sign of life, first when it is made and then once a minute.
class InternetChecker : public Singleton<InternetChecker> {
    ENGINE_CLASS(InternetChecker)

public:
    /// Raised each time the internet has answered: what was interrupted can go on.
    Engine::Event<> InternetAvailableAction;

    static bool InternetAvailable();
    /// Asks in the next frame.
    void ForceCheck() { lastTimeCheck_ = TimeLimit; }

    void OnFrame() override;
    void OnPause(bool paused) override;

private:
    static constexpr float TimeLimit = 60;    // seconds between two questions
    static constexpr double WaitingTime = 2;  // seconds for an answer

    float lastTimeCheck_ = TimeLimit;
    std::unique_ptr<Engine::Ping> ping_;
    double pingStartTime_ = 0;
};

}  // namespace Corvane
