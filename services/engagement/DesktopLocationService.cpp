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

DesktopLocationService::DesktopLocationService()
    : self_(std::make_shared<DesktopLocationService*>(this)) {
    const std::weak_ptr self = self_;
    answers_.push_back(Device().Found.Add([self](const Places::Place& place) {
        Post(self, [=](DesktopLocationService& service) {
            service.SetCurrentLocation(Location{.Latitude = place.latitude,
                                                .Longitude = place.longitude,
                                                .Altitude = place.altitude,
                                                .type = Location::Type::GPS});
            service.Stop();
        });
    }));
    answers_.push_back(Device().Denied.Add([self] {
        Post(self, [](DesktopLocationService& service) {
            service.isAllowed_ = false;
            service.Stop();
            service.OnError.Raise(NotAllowed);
        });
    }));
    answers_.push_back(Device().Failed.Add([self](const std::string& message) {
        Post(self, [=](DesktopLocationService& service) {
            service.Stop();
            service.OnError.Raise(message);
        });
    }));
}

void DesktopLocationService::Post(std::weak_ptr<DesktopLocationService*> self,
                                  std::function<void(DesktopLocationService&)> action) {
    Dispatcher::Add([self = std::move(self), action = std::move(action)] {
        const auto service = self.lock();
        if (service && (*service)->isSearching_)
            action(**service);
    });
}

void DesktopLocationService::Start() {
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
