#include "ui/toolkit/widgets/EditText.h"

#include "engine/bridge/Bridge.h"
#include "engine/gui/Gui.h"
#include "engine/input/Input.h"
#include "engine/runtime/Screen.h"
#include "engine/scene/Node.h"
#include "engine/text/CodePoints.h"
#include "foundation/Utils.h"
#include "foundation/threads/Dispatcher.h"

namespace Corvane::Interface {

using Engine::Ref;

ENGINE_REGISTER(EditText, "Corvane.Interface.EditText")

void EditText::Describe(Engine::ClassBuilder<EditText>& c) {
    c.Field("clearButton", &EditText::clearButton_)
        .Field("placeHolder", &EditText::placeHolder_)
        .Field("textSize", &EditText::textSize)
        .Field("maxCharacters", &EditText::maxCharacters)
        .Field("viaGUI", &EditText::viaGUI)
        .Field("_currentReturnKeyType", &EditText::currentReturnKeyType_);
}

namespace {

int Utf16Length(std::u32string_view text) {
    int length = 0;
    for (const char32_t c : text)
        length += c > 0xFFFF ? 2 : 1;
    return length;
}

/// The character that begins at or covers a place counted in UTF-16 units.
int FromUtf16(std::u32string_view text, int place) {
    int i = 0;
    for (int units = 0; i < static_cast<int>(text.size()); ++i) {
        units += text[i] > 0xFFFF ? 2 : 1;
        if (units > place)
            break;
    }
    return i;
}

}  // namespace

// --- Life ---

void EditText::OnCreate() {
    Colored::OnCreate();
    Init();
}

void EditText::Init() {
    Dispatcher::Instance()->Ensure();
    if (const Engine::Node* child = GetNode()->Find("ClearButton"))
        clearButton_ = child->Get<Button>();
    if (clearButton_) {
        clearButton_->OnButtonClick.Set([this](Button&) { SetText(""); });
        clearButton_->alpha = 0;
    }
    if (const Engine::Node* child = GetNode()->Find("PlaceHolder"))
        placeHolder_ = child->Get<SpriteText>();
    if (placeHolder_)
        placeHolder_->SetActive(true);
    if (!viaGUI)
        MakeField();
    SetTextSize(textSize);
    UpdateColor();
}

void EditText::MakeField() {
    Engine::Screen::SetPixelsPerPoint([] { return Utils::PixelScale(Utils::BigScale); });
    // It reports on a thread of its own, perhaps after the end of this control.
    editText_ = Engine::Bridge::Current().TextFields().Make(
        [self = Ref<EditText>(this)](const std::string& text) {
            Dispatcher::Add([self, text] {
                if (self)
                    self->TextChanged(text);
            });
        });
    SetReturnKey(currentReturnKeyType_);
}

void EditText::OnDestroy() {
    wantsToBeSeen_ = false;
    editText_.reset();
}

// The device's field knows nothing of the interface's nodes.

void EditText::OnEnableImplCorvane() {
    list_ = nullptr;
    for (const Engine::Node* node = GetNode()->Parent(); node && !list_; node = node->Parent())
        list_ = node->Get<ListControl>();
    UpdateVisibility();
}

void EditText::OnDisableImplCorvane() {
    UpdateVisibility();
}

void EditText::OnFrame() {
    if (viaGUI)
        CheckTypedText();
    if (Engine::Input::KeyDown(Engine::Key::Backspace))
        DeleteBackwards();
    UpdateVisibility();
    if (finalColor != ColorWithFinalAlpha())
        UpdateColor();
    if (textSizeInPixels_ != textSize * PixelScale())
        SetTextSize(textSize);
}

// --- Text ---

std::string EditText::GetText() {
    if (viaGUI)
        return editString_;
    return editText_ ? editText_->GetText() : std::string();
}

void EditText::SetText(const std::string& text) {
    if (LengthExceeded(text))
        return;
    if (viaGUI)
        editString_ = text;
    else if (editText_)
        editText_->SetText(text);
}

bool EditText::LengthExceeded(const std::string& text) const {
    return maxCharacters != -1 && Utf16Length(Engine::Text::ToCodePoints(text)) > maxCharacters;
}

void EditText::TextChanged(const std::string& text) {
    if (clearButton_)
        clearButton_->alpha = text.empty() ? 0 : 1;
    if (placeHolder_)
        placeHolder_->SetActive(text.empty());
    OnTextChanged.Raise(*this, text);
}

void EditText::DeleteBackwards() {
    if (!editText_ || !editText_->HasKeyboard())
        return;
    std::u32string text = Engine::Text::ToCodePoints(editText_->GetText());
    const auto [low, high] =
        std::minmax({editText_->GetSelectionStart(), editText_->GetSelectionEnd()});
    int from = FromUtf16(text, low);
    const int to = FromUtf16(text, high);
    if (from == to && from > 0)
        from = Engine::Text::GraphemeStart(text, from - 1);
    if (from == to)
        return;
    text.erase(from, to - from);
    editText_->SetText(Engine::Text::FromCodePoints(text),
                       Utf16Length(std::u32string_view(text).substr(0, from)));
}

void EditText::CheckTypedText() {
    if (editString_ == prevString_)
        return;
    if (LengthExceeded(editString_)) {
        editString_ = prevString_;
        return;
    }
    prevString_ = editString_;
    Dispatcher::Add([self = Ref<EditText>(this), text = editString_] {
        if (self)
            self->TextChanged(text);
    });
}

void EditText::OnGui() {
    if (!viaGUI || !isVisible_)
        return;
    Engine::GuiTextStyle style;
    style.FontSize = static_cast<int>(textSize * PixelScale());
    style.Color = ColorWithFinalAlpha();
    editString_ = Engine::Gui::TextField(editRect_, editString_, style);
}

// --- Look ---

void EditText::SetTextSize(float size) {
    textSize = size;
    textSizeInPixels_ = size * PixelScale();
    if (editText_)
        editText_->SetTextSize(size);
}

void EditText::UpdateColor() {
    finalColor = ColorWithFinalAlpha();
    if (editText_)
        editText_->SetColor(finalColor.r, finalColor.g, finalColor.b, finalColor.a);
}

void EditText::SetReturnKey(ReturnKeyType type) {
    currentReturnKeyType_ = type;
    if (editText_)
        editText_->SetReturnKeyType(static_cast<int>(type));
}

void EditText::SetVisibility(bool visible) {
    wantsToBeSeen_ = visible;
    UpdateVisibility();
}

void EditText::TakeKeyboard() {
    if (editText_)
        editText_->TakeKeyboard();
}

void EditText::UpdateVisibility() {
    const bool visible =
        wantsToBeSeen_ && finalAlpha > 0 && IsActiveAndEnabled() && IsInsideItsList();
    if (visible == isVisible_)
        return;
    isVisible_ = visible;
    if (editText_)
        editText_->SetVisibility(visible);
}

bool EditText::IsInsideItsList() const {
    if (!list_)
        return true;
    const Engine::Vector2 room = (list_->size - size) / 2;
    const Engine::Vector2 place = position - list_->position;
    return std::abs(place.x) <= room.x + 1 && std::abs(place.y) <= room.y + 1;
}

void EditText::OnLayout() {
    const auto screenWidth = static_cast<float>(Engine::Screen::Width());
    const auto screenHeight = static_cast<float>(Engine::Screen::Height());
    SetRect(static_cast<int>(position.x - size.x / 2 + screenWidth / 2),
            static_cast<int>(screenHeight / 2 - position.y - size.y / 2), static_cast<int>(size.x),
            static_cast<int>(size.y));
}

void EditText::SetRect(int left, int top, int width, int height) {
    editRect_ = {static_cast<float>(left), static_cast<float>(top), static_cast<float>(width),
                 static_cast<float>(height)};
    const std::array<int, 4> margins = {left, top, Engine::Screen::Width() - left - width,
                                        Engine::Screen::Height() - top - height};
    if (!editText_ || margins == margins_)
        return;
    margins_ = margins;
    editText_->SetMargins(margins[0], margins[1], margins[2], margins[3]);
}

}  // namespace Corvane::Interface
