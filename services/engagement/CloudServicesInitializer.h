#pragma once

#include <functional>
#include <memory>

#include "foundation/threads/Singleton.h"

namespace Corvane::Initializer {

/// Starts the online services on which analytics, messages and links stand, and says when they can
/// be used. A device may have none.
class CloudServicesInitializer : public Singleton<CloudServicesInitializer> {
    ENGINE_CLASS(CloudServicesInitializer)
public:
    void Ensure() {}

    /// Any thread.
    bool IsDependenciesResolved() const;
    /// Runs `action` once: now when the services are there, else on the thread that finds them. The
    /// action never runs when there are none. Any thread.
    void WhenDependenciesResolved(std::function<void()> action);

    void OnCreate() override;

private:
    struct State;
    std::shared_ptr<State> state_;
};

}  // namespace Corvane::Initializer
