#pragma once

#include "foundation/device/Device.h"

/// Which models of nebulae the device is good for.
namespace Corvane::Sky::TomographyAvailability {

inline bool SupportTomography() {
    return Device::Quality() > 1;
}
inline bool SupportFullTomographyGrid() {
    return Device::Quality() > 2;
}
inline bool SupportFullTomographyTexture() {
    return Device::Quality() > 2;
}

}  // namespace Corvane::Sky::TomographyAvailability
