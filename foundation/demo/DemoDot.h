#pragma once

#include "engine/core/Classes.h"
#include "engine/math/Color.h"
#include "engine/math/Vector2.h"
#include "engine/scene/Component.h"

namespace Corvane {

/// A coloured square on the page.
class DemoDot : public Engine::Component {
    ENGINE_CLASS(DemoDot)

public:
    Engine::Vector2 Offset;  // Its upper left corner, in points
    float Size = 12;         // Points
    Engine::Color Color = Engine::Color::White;

protected:
    void OnCreate() override;
    void OnLateFrame() override;
};

}  // namespace Corvane
