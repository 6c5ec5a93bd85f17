#pragma once

#include "engine/core/Classes.h"
#include "engine/scene/Component.h"
#include "foundation/motion/AnimatedEntity.h"

namespace Corvane {

/// Runs to and fro along a line of the page, the way its curve says. It sits beside a `DemoDot`.
class DemoCurveDot : public Engine::Component {
    ENGINE_CLASS(DemoCurveDot)

public:
    MathLib::Curve Curve = MathLib::Curve::Linear;
    float Length = 260;  // Points
    float Seconds = 2;

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    MathLib::AnimatedFloat way_;
    float start_ = 0;  // Points from the left
};

}  // namespace Corvane
