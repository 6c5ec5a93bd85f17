#pragma once

#include "engine/core/Classes.h"
#include "engine/math/Rect.h"
#include "engine/scene/Component.h"

namespace Engine {

/// Something with a place on the page. It follows the window's size, and it knows when a finger
/// taps it.
class DemoWidget : public Component {
    ENGINE_CLASS(DemoWidget)

public:
    /// The part of the window that it keeps to: (0, 0) is the upper left corner, (1, 1) the lower
    /// right one.
    Vector2 Share;
    /// Its upper left corner, in points right of and below that part.
    Vector2 Offset;
    Vector2 Size;  // Points

protected:
    void OnFrame() override;

    /// Moves the node to the middle of the widget, and what belongs to it where it belongs. Called
    /// in every frame.
    virtual void Arrange();

    /// Pixels from the window's lower left corner, as fingers have them.
    Rect Area() const;
    /// A finger that was pressed here is still down, or is lifted in this frame.
    bool IsPressed() const { return pressed_; }
    /// True in the frame in which a finger that was pressed here is lifted here.
    bool IsTapped() const;

private:
    bool pressed_ = false;
};

}  // namespace Engine
