#pragma once

#include <cstdint>
#include <string>

#include "sky/model/StaticObject.h"

namespace Corvane::Sky {

/// A galaxy, a cluster or a nebula.
class DeepSpaceObject : public StaticObject {
public:
    enum InfoType { NoModel = 0, Tomography = 1, Globular = 2, Galaxy = 3 };

    int32_t objectType = 0;  // its text is "Mtype" and this number
    InfoType infoType = NoModel;
    float dimension = 0;  // degrees
    float axisX = 0, axisY = 0, axisZ = 0, angle = 0;

    float MinPixelSize() const;
    float MinVisibleKoef() const { return MinPixelSize() / dimension; }
    /// From however far away: brighter ones are larger points, in pixels.
    float LeastShownPixelSize() const;
    /// What is seen of an object of this size: a small one is a point, as large as its brightness
    /// says.
    float DrawnPixelSize(float pixelSize) const {
        return pixelSize > LeastShownPixelSize() ? pixelSize : MinPixelSize() / 2;
    }
    double RadiusInScene() const;

    SkyObjectType type() const override { return SkyObjectType::DeepSpace; }
    double targetFov() override { return 2 * dimension; }
    std::string Title() override;
    std::optional<std::string> Comment() override;
    std::vector<std::string> Search() override;
    Engine::Ref<Engine::Texture2D> Icon() override;
    std::string IconName() override { return "DSO/" + tag(); }
    bool Allowed3D() override { return infoType != NoModel; }
    std::vector<std::string> GetFactsIdentifiers() override;
    std::optional<std::string> GetFiguresKind() override { return "dso"; }
    std::optional<std::string> GetValueForKey(const std::string& key, double JD, SkyObject& sun,
                                              INavigator& navigator) override;
};

}  // namespace Corvane::Sky
