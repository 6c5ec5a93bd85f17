#pragma once

#include <functional>
#include <memory>
#include <string>

namespace Engine::Android {

/// A line of text that people edit with the device's keyboard. It lies above the whole picture,
/// visible from the start, and goes when this object does. Cursor positions count UTF-16 units.
class TextField {
public:
    virtual ~TextField() = default;

    virtual void SetTextSize(float points) = 0;
    /// Components 0…1.
    virtual void SetColor(float r, float g, float b, float a) = 0;
    /// Pixels from the sides of the screen.
    virtual void SetMargins(int left, int top, int right, int bottom) = 0;
    /// A hidden field gives up the keyboard.
    virtual void SetVisibility(bool visible) = 0;

    virtual std::string GetText() = 0;
    virtual void SetText(const std::string& text) = 0;
    virtual void SetText(const std::string& text, int cursor) = 0;
    /// Both are the cursor's place when nothing is selected.
    virtual int GetSelectionStart() = 0;
    virtual int GetSelectionEnd() = 0;

    virtual bool HasKeyboard() = 0;
    /// Where typing needs no keyboard on the screen; elsewhere people tap the field. What is typed
    /// next takes the place of the present text.
    virtual void TakeKeyboard() {}
    /// 0 search, 1 send, 2 done, 3 go.
    virtual void SetReturnKeyType(int type) = 0;
};

/// A desktop draws the fields itself, see `ScreenTextField`.
class TextFields {
public:
    /// Hears of each change, also those that the program makes. On another thread.
    using TextChanged = std::function<void(const std::string& text)>;

    virtual ~TextFields() = default;

    virtual std::unique_ptr<TextField> Make(TextChanged textChanged);
};

}  // namespace Engine::Android
