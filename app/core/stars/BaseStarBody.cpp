/*
 * Colours the surfaces of a star by its spectral type. GetColorSettings maps the type to a set of
 * colours, and SpectralTypeUpdated hands them to the globe, the corona and the prominences. Init
 * does this once, so whoever changes spectralType later must call SpectralTypeUpdated again.
 */
#include "app/core/stars/BaseStarBody.h"

#include "sky/render/surfaces/CoronaSurface.h"
#include "sky/render/surfaces/NewStarSurface.h"
#include "sky/render/surfaces/ProminencesSurface.h"

ENGINE_REGISTER(Corvane::Kelvara2::BaseStarBody, "Corvane.Kelvara2.BaseStarBody")

namespace Corvane::Kelvara2 {

using Engine::Color;
using Sky::SkyUtils::SpectralType;

namespace {

// Alpha is divided too: orange {1, 0.45, 0, 1} by 4 gives {0.25, 0.1125, 0, 0.25}.
Color Divided(const Color& color, float divisor) {
    return {color.r / divisor, color.g / divisor, color.b / divisor, color.a / divisor};
}

Color FromBytes(float r, float g, float b) {
    return {r / 255, g / 255, b / 255, 1};
}

}  // namespace

void BaseStarBody::Describe(Engine::ClassBuilder<BaseStarBody>&) {}

// The values fill ColorSettings in the order of its members, so reordering those would silently
// mix up the colours. Many components exceed 1, so they aren't plain screen colours.
BaseStarBody::ColorSettings BaseStarBody::GetColorSettings(SpectralType type) {
    const Color blue = FromBytes(24, 87, 255), paleBlue = FromBytes(66, 121, 255);
    const Color orange{1, 0.45f, 0, 1}, red{1, 0.3f, 0, 1};
    switch (type) {
        case SpectralType::O:
            return {{2, 4, 5}, {0.1f, 0.1f, 1.2f}, {0.4f, 1, 2}, blue, Divided(blue, 4)};
        case SpectralType::B:
            return {{1, 5, 5}, {0, 0, 1}, {0.4f, 0.8f, 2}, paleBlue, Divided(paleBlue, 4)};
        case SpectralType::A:
            return {{5, 5, 5},
                    {0, 0.1f, 0.3f},
                    {1.1f, 1.8f, 3},
                    FromBytes(75, 151, 255),
                    Divided(FromBytes(142, 183, 253), 4)};
        case SpectralType::F:
            return {{6.5f, 6, 4},
                    {0.2f, 0.02f, 0},
                    {1.8f, 1.1f, 1},
                    FromBytes(255, 208, 178),
                    Divided(FromBytes(255, 255, 205), 4)};
        case SpectralType::G:
            return {{14, 4, 0.8f}, {0.05f, 0.05f, 0}, {7, 2, 0.4f}, orange, Divided(orange, 4)};
        case SpectralType::K:
            return {{16, 4, 0.8f}, {0, 0, 0}, {7, 2, 0.4f}, orange, Divided(orange, 4)};
        // Types without a case of their own end here and become red.
        default:
            return {{1, 3, 0.3f}, {1, 0, 0}, {0.9f, 0.7f, 0.1f}, red, Divided(red, 3)};
    }
}

void BaseStarBody::Init(Sky::SolarObject* object, std::shared_ptr<Sky::IBodyProvider> provider,
                        Sky::TransparentSorter* sorter) {
    // The base class goes first, since the colours are given to surfaces that GetSurface must be
    // able to find.
    SolarBody::Init(object, std::move(provider), sorter);
    SpectralTypeUpdated();
}

void BaseStarBody::SpectralTypeUpdated() {
    colorSettings = GetColorSettings(spectralType);
    // A surface that is missing or of another class gives null and is passed over, so a star may
    // lack any of the three.
    if (auto* globe = dynamic_cast<Sky::NewStarSurface*>(GetSurface("Sun2"))) {
        globe->detailColor = colorSettings.detailColor;
        globe->detail2Color = colorSettings.detail2Color;
        globe->activityColor = colorSettings.activityColor;
        // Comes after the three assignments, so that it works with the complete new set.
        globe->UpdateColors();
    }
    if (auto* corona = dynamic_cast<Sky::CoronaSurface*>(GetSurface("Corona")))
        corona->mainColor = colorSettings.coronaColor;
    if (auto* prominences = dynamic_cast<Sky::ProminencesSurface*>(GetSurface("Prominences")))
        prominences->mainColor = colorSettings.prominenceColor;
}

}  // namespace Corvane::Kelvara2
