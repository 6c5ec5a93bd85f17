#pragma once

#include <cstdint>
#include <string>

#include "sky/model/StaticObject.h"

namespace Corvane::Sky {

class Constellation : public StaticObject {
public:
    static constexpr float MagicDistance = 40;          // at which figures are drawn
    static constexpr float MagicScaleMultiplyier = 10;  // from `scale` to the radius there

    std::string latinName;
    int32_t numberOfStars = 0;
    float scale = 0;
    float imageRa = 0, imageDec = 0;  // centre of the figure's picture; hours, degrees
    float angle = 0;
    std::string model;
    float brightness = 0;

    MathLib::Vector3D imageDirection() const;
    double RadiusInScene() const { return scale * MagicScaleMultiplyier; }
    /// A figure appears while the field of view shrinks to its size, and goes when it is smaller.
    double ScaleBrightness(double currentUniversalFov);

    float magnitude() const override { return 10; }
    void SetMagnitude(float) override {}
    SkyObjectType type() const override { return SkyObjectType::Constellation; }
    double targetFov() override;
    std::optional<std::string> Comment() override;
    std::vector<std::string> Search() override;
    Engine::Ref<Engine::Texture2D> Icon() override;
    std::string IconName() override { return "Constellations/" + tag(); }
    std::vector<std::string> GetFactsIdentifiers() override { return {tag()}; }
    std::optional<std::string> GetFiguresKind() override { return "constellation"; }
    std::optional<std::string> GetValueForKey(const std::string& key, double JD, SkyObject& sun,
                                              INavigator& navigator) override;
};

}  // namespace Corvane::Sky
