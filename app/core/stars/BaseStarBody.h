#pragma once

#include "sky/model/SkyUtils.h"
#include "sky/render/bodies/SolarBody.h"

namespace Corvane::Kelvara2 {

/// A sun seen from near. Its layers get their colours from its spectral type; without them it is
/// black.
class BaseStarBody : public Sky::SolarBody {
    ENGINE_CLASS(BaseStarBody)
public:
    struct ColorSettings {
        // Of the globe. Channels above 1 burn out, which makes the fire.
        Engine::Vector3 detailColor, detail2Color, activityColor;
        Engine::Color coronaColor, prominenceColor;
    };

    Sky::SkyUtils::SpectralType spectralType = Sky::SkyUtils::SpectralType::G;
    ColorSettings colorSettings;

    static ColorSettings GetColorSettings(Sky::SkyUtils::SpectralType type);
    /// Colours the layers by the present type.
    void SpectralTypeUpdated();

    void Init(Sky::SolarObject* solarObject, std::shared_ptr<Sky::IBodyProvider> bodyObject,
              Sky::TransparentSorter* sorter) override;
    /// Stars keep their colours in all styles.
    void ColorModeChanged() override {}
};

}  // namespace Corvane::Kelvara2
