#pragma once

#include <string>

#include "engine/demo/DemoWidget.h"
#include "engine/text/TextMesh.h"

namespace Engine {

/// A text on the page, drawn by the `TextMesh` of its node. Lines that are longer than the window
/// is wide wrap.
class DemoText : public DemoWidget {
    ENGINE_CLASS(DemoText)

public:
    std::string Text;
    int FontSize = 14;  // Points
    /// The text hangs below this one instead of at its own height.
    Ref<DemoText> Under;

protected:
    void Arrange() override;

private:
    TextStyle Style() const;
    /// Points from the window's upper edge.
    float Top() const;
    float Bottom() const;
};

}  // namespace Engine
