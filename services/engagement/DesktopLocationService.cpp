/*
 * Turns the desktop's answers about the place into the calls of the base location service. Start
 * begins a search; the first answer, be it a place, a refusal or a failure, ends it through Stop.
 * Answers are passed through the Dispatcher, so the fields change there and not on the thread that
 * answered.
 */
#include "services/engagement/DesktopLocationService.h"

#include "engine/bridge/Bridge.h"
#include "foundation/threads/Dispatcher.h"

namespace Corvane::LocationService {

namespace {

using Engine::Android::Places;

Places& Device() {
    return Engine::Bridge::Current().Places();
}

}  // namespace

DesktopLocationService::DesktopLocationService() {
    // Answers come from any thread, perhaps when nobody wants them any more.
    const auto post = [this, alive = std::weak_ptr(alive_)](std::function<void()> action) {
        Dispatcher::Add([this, alive, action = std::move(action)] {
            // Tested when the action runs, not when it is queued: the object may have gone or the
            // search ended in between. This also drops a second answer to the same search.
            if (!alive.expired() && isSearching_)
                action();
        });
    };
    answers_.push_back(Device().Found.Add([this, post](const Places::Place& place) {
        post([this, place] {
            SetCurrentLocation(Location{.Latitude = place.latitude,
                                        .Longitude = place.longitude,
                                        .Altitude = place.altitude,
                                        .type = Location::Type::GPS});
            Stop();
        });
    }));
    answers_.push_back(Device().Denied.Add([this, post] {
        post([this] {
            isAllowed_ = false;
            // Stops before raising the error, so a handler that calls Start again begins a new
            // search and doesn't have it stopped afterwards.
            Stop();
            OnError.Raise(NotAllowed);
        });
    }));
    answers_.push_back(Device().Failed.Add([this, post](const std::string& message) {
        post([this, message] {
            Stop();
            OnError.Raise(message);
        });
    }));
}

void DesktopLocationService::Start() {
    // Set before the device starts, so that an early answer isn't dropped.
    isSearching_ = true;
    BaseLocationService::Start();
    Device().Start();
}

void DesktopLocationService::Stop() {
    isSearching_ = false;
    Device().Stop();
    BaseLocationService::Stop();
}

bool DesktopLocationService::RequestLocation(bool userRequest) {
    isAllowed_ = userRequest;
    return false;
}

}  // namespace Corvane::LocationService
