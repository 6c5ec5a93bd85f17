/*
 * Adds up frame time until a ping is due, then follows that one ping from frame to frame until it
 * answers or its time is over. Only an answer raises the event.
 */
#include "resources/net/InternetChecker.h"

#include "engine/runtime/Settings.h"
#include "engine/runtime/Time.h"

namespace Corvane {

using Engine::NetworkReachability;
namespace Time = Engine::Time;

ENGINE_REGISTER(Corvane::InternetChecker, "InternetChecker")
void InternetChecker::Describe(Engine::ClassBuilder<InternetChecker>& c) {
    c.Instance(&InternetChecker::Instance);
}

bool InternetChecker::InternetAvailable() {
    return Reachability::NetworkReachability() != NetworkReachability::None;
}

void InternetChecker::OnFrame() {
    lastTimeCheck_ += Time::Delta();
    // The time goes on adding up while there is no network, so the ping leaves in the first frame
    // that has one again.
    if (lastTimeCheck_ > TimeLimit && !ping_ && InternetAvailable()) {
        // A public name server, unless the settings name another machine.
        ping_ = std::make_unique<Engine::Ping>(Engine::Settings::Text("PingAddress", "8.8.8.8"));
        pingStartTime_ = Time::RealSinceStart();
    }
    if (!ping_)
        return;
    const bool answered = ping_->IsDone();
    if (!answered && Time::RealSinceStart() - pingStartTime_ < WaitingTime)
        return;
    // A timeout restarts the minute just as an answer does.
    lastTimeCheck_ = 0;
    ping_ = nullptr;
    if (answered)
        InternetAvailableAction.Raise();
}

void InternetChecker::OnPause(bool paused) {
    if (!paused)
        ForceCheck();
}

}  // namespace Corvane
