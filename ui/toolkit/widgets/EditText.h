#pragma once

#include <memory>
#include <string>

#include "engine/bridge/TextFields.h"
#include "engine/core/Event.h"
#include "engine/math/Rect.h"
#include "ui/toolkit/drawing/SpriteText.h"
#include "ui/toolkit/widgets/Button.h"
#include "ui/toolkit/widgets/ListControl.h"

namespace Corvane::Interface {

/// What the keyboard writes on its return key.
enum class ReturnKeyType { Search, Send, Done, Go };

/// A line of text that people edit. The device's own text field lies over this control's rectangle,
/// above the whole picture; the interface draws only a placeholder (child "PlaceHolder") and a
/// button that empties the field (child "ClearButton").
///
/// In a list it is hidden as soon as it leaves the view: the device can't cut it.
///
/// Changes are reported in a later frame, also those that the program makes.
class EditText : public Colored {
    ENGINE_CLASS(EditText)

public:
    /// With the new text.
    Engine::Event<EditText&, const std::string&> OnTextChanged;

    float textSize = 20;  // Points
    /// In UTF-16 units; a longer text is refused. -1: no limit.
    int maxCharacters = -1;
    /// Drawn by the program itself instead of the device.
    bool viaGUI = false;

    std::string GetText();
    void SetText(const std::string& text);
    bool LengthExceeded(const std::string& text) const;
    void SetTextSize(float size);
    void SetVisibility(bool visible);
    /// What is typed goes here, where there is a real keyboard.
    void TakeKeyboard();
    ReturnKeyType ReturnKey() const { return currentReturnKeyType_; }
    void SetReturnKey(ReturnKeyType type);

    void OnCreate() override;
    void OnFrame() override;
    void OnGui() override;
    void OnDestroy() override;
    void OnEnableImplCorvane() override;
    void OnDisableImplCorvane() override;
    void OnLayout() override;

private:
    void Init();
    void MakeField();
    /// From the screen's upper left corner, in pixels.
    void SetRect(int left, int top, int width, int height);
    void UpdateColor();
    void UpdateVisibility();
    bool IsInsideItsList() const;
    /// Where the device leaves the key to the program.
    void DeleteBackwards();
    void CheckTypedText();
    void TextChanged(const std::string& text);

    Engine::Ref<Button> clearButton_;
    Engine::Ref<SpriteText> placeHolder_;
    ReturnKeyType currentReturnKeyType_ = ReturnKeyType::Search;
    float textSizeInPixels_ = 0;
    bool wantsToBeSeen_ = true;
    bool isVisible_ = true;
    Engine::Rect editRect_;  // y downwards
    std::array<int, 4> margins_{};
    Engine::Ref<ListControl> list_;  // That it scrolls with, if any
    std::string editString_;         // Of `viaGUI`, like the next
    std::string prevString_;
    std::unique_ptr<Engine::Android::TextField> editText_;  // None while `viaGUI`
};

}  // namespace Corvane::Interface
