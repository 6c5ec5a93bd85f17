#pragma once

#include <functional>
#include <string>

#include "sky/render/surfaces/TemplateSurface.h"

namespace Corvane::Sky {

class SkyObject;

/// A patch of ground below a landed spacecraft, which is far larger than life. It comes in at the
/// end of the camera's flight to the craft.
class FakeLandSurface : public TemplateSurface {
    ENGINE_CLASS(FakeLandSurface)
public:
    using FlyShiftDelegate = std::function<float(SkyObject& object)>;
    /// How far the camera has flown towards an object, 0 to 1; the scene core's answer, or empty.
    static FlyShiftDelegate& FlyShiftFunction();

    float StartShift = 0.98f;  // part of the flight from which on the ground comes in

    float FlyShift() const;

    void ConfigureLoader() override;
    void LoadingComplete(int lod) override;
    void UpdateMaterial() override;

private:
    std::string craft_;  // the model whose shadow lies on the ground
};

}  // namespace Corvane::Sky
