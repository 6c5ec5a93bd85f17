#include "services/engagement/LocationManager.h"

#include <utility>

#include "engine/bridge/Bridge.h"
#include "engine/runtime/Time.h"
#include "foundation/threads/Dispatcher.h"
#include "services/engagement/DesktopLocationService.h"

ENGINE_REGISTER(Corvane::LocationService::LocationManager,
                "Corvane.LocationService.LocationManager")

namespace Corvane::LocationService {

void LocationManager::Describe(Engine::ClassBuilder<LocationManager>&) {}

void LocationManager::OnCreate() {
    UseService(std::make_unique<EmptyLocationService>());
    hasService_ = false;
}

void LocationManager::UseService(std::unique_ptr<BaseLocationService> service) {
    subscriptions_.clear();
    service_ = std::move(service);
    hasService_ = true;
    needUpdate_ = isUpdating_ = false;
    subscriptions_.push_back(service_->OnStarted.Add([this] {
        isUpdating_ = true;
        updateTimer_ = BaseLocationService::TimeOut;
        OnStarted.Raise();
    }));
    subscriptions_.push_back(service_->OnStopped.Add([this] {
        isUpdating_ = false;
        OnStopped.Raise();
    }));
    subscriptions_.push_back(service_->OnLocationUpdated.Add(
        [this](const Location& location) { OnLocationUpdated.Raise(location); }));
    subscriptions_.push_back(
        service_->OnError.Add([this](const std::string& message) { OnError.Raise(message); }));
    service_->Init();
}

void LocationManager::RequestLocation(bool userRequest) {
    if (hasService_)
        AskService(userRequest);
    else
        FindService(userRequest);
}

void LocationManager::FindService(bool userRequest) {
    ++openChecks_;
    Dispatcher::Instance()->Ensure();
    Engine::Bridge::Current().Places().CheckAvailable([userRequest](bool available) {
        Dispatcher::Add([=] {
            if (!HasInstance())
                return;
            LocationManager& manager = *Instance();
            --manager.openChecks_;
            if (available && !manager.hasService_)
                manager.UseService(std::make_unique<DesktopLocationService>());
            manager.AskService(userRequest);
        });
    });
}

void LocationManager::AskService(bool userRequest) {
    if (!service_->IsLocationServiceAllowed()) {
        if (service_->RequestLocation(userRequest))
            return;
        if (!userRequest && !service_->IsLocationServiceAllowed())
            return;
        if (!service_->IsLocationServiceEnabledByUser())
            return OnError.Raise(BaseLocationService::NotAllowed);
    }
    needUpdate_ = !isUpdating_;
}

void LocationManager::OnFrame() {
    if (std::exchange(needUpdate_, false))
        service_->Start();
    if (!isUpdating_ || service_->Update())
        return;
    if (updateTimer_ > 0) {
        updateTimer_ -= Engine::Time::Delta();
        return;
    }
    service_->Stop();
    OnError.Raise("Can't initialize location: time out");
    service_->Start();
}

void LocationManager::OnPause(bool paused) {
    if (!paused && PermissionWasRequested())
        RequestLocation(false);
}

}  // namespace Corvane::LocationService
