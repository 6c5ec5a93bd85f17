#pragma once

#include <string>

#include "engine/core/Classes.h"
#include "engine/math/Vector2.h"
#include "engine/scene/Component.h"

namespace Corvane {

/// A text on the page, drawn by the `TextMesh` of its node.
class DemoLabel : public Engine::Component {
    ENGINE_CLASS(DemoLabel)

public:
    std::string Text;
    int FontSize = 12;       // Points
    Engine::Vector2 Offset;  // Its upper left corner, in points

protected:
    void OnLateFrame() override;
};

}  // namespace Corvane
