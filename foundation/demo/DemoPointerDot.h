#pragma once

#include <optional>

#include "engine/core/Classes.h"
#include "engine/scene/Component.h"
#include "foundation/motion/EngineAnimatedEntity.h"

namespace Corvane {

/// Glides along its line of the page to wherever a finger taps. It sits beside a `DemoDot`.
class DemoPointerDot : public Engine::Component {
    ENGINE_CLASS(DemoPointerDot)

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    std::optional<EngineAnimatedFloat> left_;  // Points from the left
};

}  // namespace Corvane
