/*
 * Runs a dialog built from template parts: it wires the buttons, fits the box around its texts and
 * passes the answer on. OnCreate records the template's sizes, and only then does UpdateLayout do
 * anything. A new title or text lays the box out again, while a change of orientation, or the
 * first layout with a real size, first shrinks the box to the room there is. Both paths end by
 * handing the box's size to the animation on the same node.
 */
#include "ui/toolkit/alerts/Alert.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Log.h"
#include "engine/scene/Node.h"
#include "foundation/device/Orientation.h"
#include "ui/toolkit/drawing/Sprite.h"
#include "ui/toolkit/drawing/Sprite9.h"

namespace Corvane::Interface {

using Engine::Vector2;

ENGINE_REGISTER(Alert, "Corvane.Interface.Alert")

void Alert::Describe(Engine::ClassBuilder<Alert>& c) {
    c.Field("alertTitle", &Alert::alertTitle)
        .Field("alertText", &Alert::alertText)
        .Field("buttonOk", &Alert::buttonOk)
        .Field("buttonOkCaption", &Alert::buttonOkCaption)
        .Field("buttonCancel", &Alert::buttonCancel)
        .Field("buttonCancelCaption", &Alert::buttonCancelCaption)
        .Field("boxControl", &Alert::boxControl)
        .Field("titleControl", &Alert::titleControl)
        .Field("messageControl", &Alert::messageControl)
        .Field("ReportBack", &Alert::ReportBack)
        .Field("buttonWidthProportion", &Alert::buttonWidthProportion)
        .Field("fixAutoButtonOkWidth", &Alert::fixAutoButtonOkWidth)
        .Field("_boxOuterBorders", &Alert::boxOuterBorders_);
}

namespace {

constexpr float NoTitleBorder = 10;  // Points above the message where a title would be

std::string TextOf(const Engine::Ref<SpriteText>& text) {
    return text ? text->Text() : std::string();
}

float Sides(const Control& control) {
    return control.BorderMin.x + control.BorderMax.x;
}

// The pressed look of a button can hold a caption of its own, which has to change too, or the old
// text would stay there.
void SetCaption(const Engine::Ref<SpriteText>& caption, const Engine::Ref<Button>& button,
                const std::string& text) {
    if (caption)
        caption->SetText(text);
    if (!button || !button->pressed)
        return;
    if (auto* pressedCaption = button->pressed->GetInChildren<SpriteText>(true))
        pressedCaption->SetText(text);
}

}  // namespace

// --- Life ---

void Alert::OnCreate() {
    Panel::OnCreate();
    // Fetched before InitAnimation, which does nothing without it.
    alertAnimation_ = GetNode()->Get<IPanelAnimation>();
    InitAnimation();
    for (const Engine::Ref<Button>& button : {buttonOk, buttonCancel}) {
        if (button)
            button->OnButtonClick.Set(
                [this](Button& pressed) { CloseAction(pressed.GetNode()->Name()); });
    }
    // Returning here leaves awakeComplete_ false, so UpdateLayout stays idle and can use these
    // three parts without checking them. The buttons are wired by now and still answer.
    if (!boxControl || !alertText || !messageControl) {
        Engine::Log::Error(GetNode()->Path() + ": Alert lacks its box or its message");
        return;
    }
    if (titleControl)
        initialTitleDesignSize_ = titleControl->DesignSize;
    // UpdateLayout overwrites the box's height and the text's top border, so it needs the
    // template's values to start from each time.
    initialBoxDesignSize_ = boxControl->DesignSize;
    initialTextBorderMax_ = alertText->BorderMax;
    FitTitle();
    awakeComplete_ = true;
    UpdateLayout();
}

void Alert::OnEnable() {
    Panel::OnEnable();
    if (Orientation::HasInstance())
        orientation_ =
            Orientation::Instance()->OrientationChanged.Add([this] { UpdateInnerLayout(); });
}

void Alert::OnDisable() {
    orientation_ = {};
    Panel::OnDisable();
}

void Alert::WillOpen() {
    Panel::WillOpen();
    Layout(parent());
}

void Alert::WillClose() {
    Panel::WillClose();
}

void Alert::UpdateAppearanceProgress(float progress) {
    SetAppearanceProgress(progress);
}

void Alert::SetAppearanceProgress(float progress) {
    appearanceProgress_ = progress;
    if (alertAnimation_)
        alertAnimation_->UpdateAnimationState(progress);
}

void Alert::InitAnimation() {
    if (alertAnimation_ && boxControl)
        alertAnimation_->Init(boxControl->DesignSize);
}

// --- Answers ---

void Alert::CloseAction(const std::string& action) {
    // The handler runs from a copy, because assigning OnAlert during the call would destroy the
    // function being run. AlertManager does so when an answer shows the next text in the same
    // alert. A handler has to close the alert itself.
    if (const auto answer = OnAlert)  // It may set another one.
        answer(action);
    else
        Close();
}

// Raising a button's own click event takes the same path as a press, so the answer is that
// button's node name. With both buttons the key means cancel; with OK alone it means OK.
void Alert::OnBackButtonPressed() {
    if (ReportBack)
        CloseAction("ButtonBack");
    else if (buttonCancel)
        buttonCancel->OnButtonClick.Raise(*buttonCancel);
    else if (buttonOk)
        buttonOk->OnButtonClick.Raise(*buttonOk);
    else
        Close();
}

void Alert::CloseImmediately() {
    // The time is zero just while the answer runs, so a Close called from it takes no time;
    // afterwards the old value returns.
    const float openingTime = std::exchange(openingTime_, 0.0f);
    OnBackButtonPressed();
    openingTime_ = openingTime;
}

// --- Texts ---

std::string Alert::Title() const {
    return TextOf(alertTitle);
}

std::string Alert::Text() const {
    return TextOf(alertText);
}

std::string Alert::OkTitle() const {
    return TextOf(buttonOkCaption);
}

std::string Alert::CancelTitle() const {
    return TextOf(buttonCancelCaption);
}

void Alert::SetTitle(const std::string& title) {
    if (alertTitle)
        alertTitle->SetText(title);
    UpdateLayout();
}

void Alert::SetText(const std::string& text) {
    if (alertText)
        alertText->SetText(text);
    UpdateLayout();
}

void Alert::SetOkTitle(const std::string& title) {
    SetCaption(buttonOkCaption, buttonOk, title);
    if (buttonOk && !buttonCancel && fixAutoButtonOkWidth)
        CentreLoneButton(*buttonOk, buttonOkCaption.Get());
}

void Alert::SetCancelTitle(const std::string& title) {
    SetCaption(buttonCancelCaption, buttonCancel, title);
    if (buttonCancel && !buttonOk)
        CentreLoneButton(*buttonCancel, buttonCancelCaption.Get());
}

bool Alert::HasSpriteChildren(const Control& control) {
    return control.GetNode()->GetInChildren<Sprite>(true) ||
           control.GetNode()->GetInChildren<Sprite9>(true);
}

// Sets equal borders on both sides. With a box 600 wide, a proportion of 0.3, caption borders of
// 20 and parent borders of 10 in total, the width is 180 + 20 + 10 = 210 and each border (600 -
// 210) / 2 = 195. A button without sprites beneath it keeps its borders.
void Alert::CentreLoneButton(Button& button, const SpriteText* caption) const {
    if (!boxControl || !HasSpriteChildren(button))
        return;
    const float box = boxControl->DesignSize.x;
    const float width = buttonWidthProportion * box + (caption ? Sides(*caption) : 0) +
                        (button.parent() ? Sides(*button.parent()) : 0);
    button.BorderMin.x = button.BorderMax.x = std::floor((box - width) * 0.5f);
}

// --- Layout. The maximum side is the top. ---

void Alert::OnLayout() {
    Panel::OnLayout();
    const Vector2 points = Size(true);
    if (needToInitBoxSizes_ && points.x > 0 && points.y > 0)
        UpdateInnerLayout();
}

void Alert::UpdateInnerLayout() {
    if (!boxControl)
        return;
    // The current size goes in as the limit. Only a lost width calls for a new text layout, since
    // the texts are fitted to the width.
    const float width = boxControl->DesignSize.x;
    SetAlertBoxSizes(width, boxControl->DesignSize.y, boxOuterBorders_.x, boxOuterBorders_.y);
    if (boxControl->DesignSize.x < width)
        UpdateLayout();  // The texts have less room, too.
    InitAnimation();
}

void Alert::SetAlertBoxSizes(float boxMaxX, float boxMaxY, float borderX, float borderY) {
    const Vector2 points = Size(true);
    boxControl->DesignSize = {std::min(boxMaxX, points.x - 2 * borderX),
                              std::min(boxMaxY, points.y - 2 * borderY)};
    // The flag is private, so an override has to call this method; otherwise OnLayout would fit
    // the box again on each pass.
    needToInitBoxSizes_ = false;
}

void Alert::FitTitle() {
    if (!alertTitle)
        return;
    alertTitle->SetExpectedWidthAndHeight(
        boxControl->DesignSize.x - Sides(*alertTitle),
        initialTitleDesignSize_.y - alertTitle->BorderMin.y - alertTitle->BorderMax.y);
}

void Alert::UpdateLayout() {
    // Texts set before OnCreate are kept by their sprites and laid out by its own call.
    if (!awakeComplete_)
        return;
    const bool hasTitle = !Title().empty();
    if (titleControl)
        titleControl->SetActive(hasTitle);
    // The top border keeps the message below the title; without a title the message gets that
    // room.
    messageControl->BorderMax.y = hasTitle ? initialTitleDesignSize_.y : 0;
    if (hasTitle)
        FitTitle();

    const float titleHeight = hasTitle && titleControl ? titleControl->DesignSize.y : 0;
    const bool hasText = !Text().empty();
    if (hasText) {
        // Computed from the template's border, so that repeated layouts don't add up the extra
        // points.
        alertText->BorderMax.y = initialTextBorderMax_.y + (hasTitle ? 0 : NoTitleBorder);
        // The height limit comes from the template's box. The current height is the result of the
        // last layout, and a short text would leave too little room for a longer one.
        alertText->SetExpectedWidthAndHeight(
            WholePixel(boxControl->DesignSize.x - Sides(*alertText)),
            WholePixel(initialBoxDesignSize_.y - (hasTitle ? titleHeight : NoTitleBorder) -
                       alertText->BorderMin.y));
    }
    // With a text 90 high and borders of 20 below and 15 above, a title of 60 gives 60 + 90 + 20 +
    // 15 = 185. Without a title the top border is 25, which gives 135.
    boxControl->DesignSize.y = WholePixel(titleHeight + (hasText ? alertText->DesignSize.y : 0) +
                                          alertText->BorderMin.y + alertText->BorderMax.y);
    InitAnimation();
}

}  // namespace Corvane::Interface
