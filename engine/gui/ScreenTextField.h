#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/bridge/TextFields.h"
#include "engine/gui/LineEditor.h"
#include "engine/input/InputEvent.h"
#include "engine/math/Color.h"
#include "engine/math/Rect.h"
#include "engine/text/TextLayout.h"

namespace Engine {

/// The text field of a desktop: text, cursor and selection, drawn above all cameras, with nothing
/// behind them.
///
/// A press inside a visible field belongs to it and gives it the keyboard. While it has that, no
/// key but Escape and Return reaches `Input`; Return gives the keyboard up. A press elsewhere
/// leaves the keyboard where it is, as on a device.
class ScreenTextField : public Android::TextField {
public:
    using TextChanged = Android::TextFields::TextChanged;

    explicit ScreenTextField(TextChanged changed);
    ~ScreenTextField() override;
    ScreenTextField(const ScreenTextField&) = delete;
    ScreenTextField& operator=(const ScreenTextField&) = delete;

    void SetTextSize(float points) override { points_ = points; }
    /// Instead of a size in points.
    void SetTextPixels(int pixels) { pixels_ = pixels; }
    void SetColor(float r, float g, float b, float a) override { color_ = {r, g, b, a}; }
    void SetMargins(int left, int top, int right, int bottom) override;
    void SetVisibility(bool visible) override;
    std::string GetText() override;
    void SetText(const std::string& text) override;
    void SetText(const std::string& text, int cursor) override;
    int GetSelectionStart() override;
    int GetSelectionEnd() override;
    bool HasKeyboard() override;
    void TakeKeyboard() override;
    void SetReturnKeyType(int type) override { returnKeyType_ = type; }

private:
    friend class ScreenTextFields;
    class Reporter;

    /// Pixels from the lower left.
    Rect Area() const;
    TextStyle Style() const;
    /// With what the input method is still working on.
    std::u32string ShownText() const;
    int PositionAt(float x) const;

    void Press(Vector2 position, bool select);
    void Drag(Vector2 position);
    void PressKey(Key key, InputEvents::Modifiers modifiers);
    void Shortcut(Key key);
    void Type(const std::string& text);
    void Compose(const std::string& text);
    void Report();
    void Draw();
    void ScrollToCursor(float cursor, float width, float room);

    LineEditor editor_;
    std::u32string composition_;
    std::shared_ptr<Reporter> reporter_;

    float points_ = 20;
    int pixels_ = 0;  // 0: `points_` counts.
    Color color_ = Color::Black;
    struct {
        int left = 0, top = 0, right = 0, bottom = 0;
    } margins_;
    bool visible_ = true;
    int returnKeyType_ = 0;
    float scroll_ = 0;  // Pixels of the text that have gone out at the left.
};

}  // namespace Engine
