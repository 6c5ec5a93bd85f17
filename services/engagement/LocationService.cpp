#include "services/engagement/LocationService.h"

#include "foundation/device/PlayerPrefsEx.h"

namespace Corvane::LocationService {

namespace {

constexpr const char* PermissionKey = "LocationPermissionWasRequested";

}  // namespace

void BaseLocationService::Init() {
    permissionWasRequested_ = PlayerPrefsEx::GetBool(PermissionKey);
}

void BaseLocationService::SetPermissionWasRequested(bool requested) {
    if (std::exchange(permissionWasRequested_, requested) != requested)
        PlayerPrefsEx::SetBool(PermissionKey, requested);
}

void BaseLocationService::SetCurrentLocation(std::optional<Location> location) {
    if (location == currentLocation_)
        return;
    currentLocation_ = std::move(location);
    if (currentLocation_)
        OnLocationUpdated.Raise(*currentLocation_);
    else
        OnError.Raise("Unable to detemine device location.");
}

}  // namespace Corvane::LocationService
