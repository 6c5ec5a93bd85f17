#pragma once

#include "sky/model/SolarObject.h"
#include "sky/studio/SkyStandIn.h"

namespace Corvane::Sky {

/// A camera that looks at one body, in whose centre the scene has its origin. It answers whatever
/// renderers ask the live scene: the body is selected, every object can be seen, no view but the
/// usual one is open.
class BodyViewer : public SkyStandIn {
public:
    explicit BodyViewer(SolarObject& body);

    SolarObject& Body() const { return body_; }
    /// From the body's centre, along the scene's axes.
    void Stand(const MathLib::Vector3D& place, const MathLib::QuaternionD& rotation);

    using SkyStandIn::Center;
    using SkyStandIn::Position;
    MathLib::Vector3D Position(double) override { return place_; }
    MathLib::Vector3D Center(double JD) override;
    MathLib::Vector3D Position() override { return place_; }

    bool IsNeeded(SkyObject& object) override { return &object == &body_; }
    bool IsVisible(SkyObject&) override { return true; }
    float PixelSize(SkyObject& object) override;
    int LODNumber(SolarObject& object) override;
    /// Whether it lies in the picture and is at least that many pixels large.
    bool IsInPicture(SolarObject& object, float pixels);

private:
    float TruePixelSize(SolarObject& object);
    bool ReachesIntoPicture(SolarObject& object);

    SolarObject& body_;
    MathLib::Vector3D place_;
};

}  // namespace Corvane::Sky
