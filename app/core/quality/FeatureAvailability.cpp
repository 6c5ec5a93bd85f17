#include "app/core/quality/FeatureAvailability.h"

#include "app/core/camera/CamerasEffectsManager.h"
#include "foundation/device/Device.h"

namespace Corvane::Kelvara2::FeatureAvailability {

bool SupportStarTwinkle() {
    return Device::Quality() > 1;
}

bool SupportStarTrails() {
    return Device::Quality() > 2;
}

int SupportInterfaceBlur() {
    const int quality = Device::Quality();
    return quality > 5 ? 2 : quality > 3 ? 3 : 0;
}

bool SupportPreloadSelectedObject() {
    return true;
}

int StarCoronaResolution() {
    return Device::Quality() > 8 ? 1024 : 256;
}

int TextureMaxLod() {
    const int quality = Device::Quality();
    return quality > 7 ? 5 : quality > 5 ? 4 : 3;
}

bool SupportAtmosphereScatteringInPixel() {
    return Device::Quality() > 8;
}

bool SupportHDRVisualEffects() {
    return Device::Quality() >= 6 && CamerasEffectsManager::HDRSupported();
}

bool SupportHIEarth() {
    return Device::Quality() > 4;
}

bool SupportShadows() {
    return Device::Quality() > 5;
}

}  // namespace Corvane::Kelvara2::FeatureAvailability
