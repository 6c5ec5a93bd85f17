#pragma once

#include "engine/core/Classes.h"
#include "engine/math/Vector2.h"
#include "engine/scene/Component.h"

namespace Corvane {

/// Device, scales, safe area and version as a text on the page. Without a picture it prints them,
/// and what a spline saves. It sits beside a `DemoLabel`.
class DemoFacts : public Engine::Component {
    ENGINE_CLASS(DemoFacts)

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    Engine::Vector2 screen_;  // The size that the text was made for
};

}  // namespace Corvane
