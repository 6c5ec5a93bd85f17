#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "foundation/threads/Singleton.h"
#include "services/engagement/LocationService.h"

namespace Corvane::LocationService {

/// Asks the device for its place, when somebody wants to know it. Main thread.
class LocationManager : public Singleton<LocationManager> {
    ENGINE_CLASS(LocationManager)
public:
    Engine::Event<> OnStarted;
    Engine::Event<> OnStopped;
    Engine::Event<std::string> OnError;
    Engine::Event<const Location&> OnLocationUpdated;

    /// `userRequest`: somebody has asked for it and may be told why it doesn't work.
    void RequestLocation(bool userRequest);
    bool PermissionWasRequested() const { return service_->PermissionWasRequested(); }
    bool IsLocationServiceAllowed() const { return service_->IsLocationServiceAllowed(); }
    const std::optional<Location>& CurrentLocation() const { return service_->CurrentLocation(); }
    bool IsUpdating() const { return isUpdating_; }
    /// Whether a request may still bring a place or an error.
    bool IsAsking() const { return openChecks_ > 0 || needUpdate_ || isUpdating_; }

    /// In place of the one that is found when somebody first wants to know the place.
    void UseService(std::unique_ptr<BaseLocationService> service);

    void OnCreate() override;
    void OnFrame() override;
    void OnPause(bool paused) override;

private:
    void FindService(bool userRequest);
    void AskService(bool userRequest);

    std::unique_ptr<BaseLocationService> service_;
    bool hasService_ = false;                          // false: it knows no place
    int openChecks_ = 0;                               // for a service
    std::vector<Engine::Subscription> subscriptions_;  // end before their service
    bool needUpdate_ = false;
    bool isUpdating_ = false;
    float updateTimer_ = 0;  // seconds
};

}  // namespace Corvane::LocationService
