#pragma once

/// What a device of this quality shows. The answers follow `Device::Quality` at once.
namespace Corvane::Kelvara2::FeatureAvailability {

bool SupportStarTwinkle();
bool SupportStarTrails();
/// By how much the blur behind panels makes the picture smaller; 0: no blur.
int SupportInterfaceBlur();
bool SupportPreloadSelectedObject();
/// Side of the Sun's corona picture, in pixels.
int StarCoronaResolution();
/// The finest level of surface textures.
int TextureMaxLod();
bool SupportAtmosphereScatteringInPixel();
bool SupportHDRVisualEffects();
bool SupportHIEarth();
bool SupportShadows();

}  // namespace Corvane::Kelvara2::FeatureAvailability
