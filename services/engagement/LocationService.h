#pragma once

#include <optional>
#include <string>

#include "engine/core/Event.h"
#include "foundation/numbers/Location.h"

namespace Corvane::LocationService {

/// Finds the place of the device. One that can do so derives from this and sets the place. Main
/// thread.
class BaseLocationService {
public:
    /// Seconds that the manager waits for a service without progress.
    static constexpr float TimeOut = 60;
    /// An error: the person keeps the place from programs.
    static constexpr const char* NotAllowed = "User not allowed location service";

    virtual ~BaseLocationService() = default;

    Engine::Event<> OnStarted;
    Engine::Event<> OnStopped;
    Engine::Event<std::string> OnError;
    Engine::Event<const Location&> OnLocationUpdated;

    virtual void Init();
    /// Kept for later runs.
    bool PermissionWasRequested() const { return permissionWasRequested_; }
    void SetPermissionWasRequested(bool requested);
    virtual void RequestPermission() { SetPermissionWasRequested(true); }
    virtual bool IsLocationServiceAllowed() const = 0;
    virtual bool IsLocationServiceEnabledByUser() const = 0;

    const std::optional<Location>& CurrentLocation() const { return currentLocation_; }
    /// None: it couldn't be found.
    void SetCurrentLocation(std::optional<Location> location);

    virtual void Start() { OnStarted.Raise(); }
    virtual void Stop() { OnStopped.Raise(); }
    /// True: there is nothing that the manager should do about it.
    virtual bool RequestLocation(bool userRequest) = 0;
    /// Once a frame. True while it makes progress.
    virtual bool Update() = 0;

private:
    bool permissionWasRequested_ = false;
    std::optional<Location> currentLocation_;
};

/// A device that knows no place, and keeps quiet about it.
class EmptyLocationService : public BaseLocationService {
public:
    void Init() override {}
    bool IsLocationServiceAllowed() const override { return false; }
    bool IsLocationServiceEnabledByUser() const override { return false; }
    bool RequestLocation(bool) override { return true; }
    bool Update() override { return true; }
};

}  // namespace Corvane::LocationService
