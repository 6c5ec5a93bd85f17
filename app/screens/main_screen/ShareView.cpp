/*
 * Turns the presses on the share bar into events and keeps its look in step with the choice
 * between picture and panorama. Both share buttons raise the same event, so a listener has to ask
 * Is360On to know which is meant. The check box is polled in each frame, and a change goes through
 * SetIs360On, which also swaps the two buttons.
 */
#include "app/screens/main_screen/ShareView.h"

#include "engine/core/Log.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "foundation/device/SafeZones.h"
#include "ui/texts/Localization.h"

using Corvane::Interface::Button;
using Corvane::Interface::SpriteText;
using Corvane::Localization::Localize;

ENGINE_REGISTER(ShareView, "ShareView")
void ShareView::Describe(Engine::ClassBuilder<ShareView>& c) {
    c.Field("btnShare", &ShareView::btnShare_)
        .Field("btnFBShare", &ShareView::btnFBShare_)
        .Field("btnCancel", &ShareView::btnCancel_)
        .Field("btn360", &ShareView::btn360_)
        .Field("shareCaption", &ShareView::shareCaption_)
        .Field("_safeZoneControl", &ShareView::safeZoneControl_);
}

void ShareView::OnCreate() {
    Control::OnCreate();
    // Dividing by the pixel scale turns the inset into points: 102 at a scale of 3 adds 34.
    DesignSize.y = safeZoneControl_->DesignSize.y +
                   Corvane::SafeZones::GetInterfaceSafeZoneInsets().bottom / PixelScale();
}

void ShareView::OnStart() {
    for (const auto& button : {btnShare_, btnFBShare_})
        button->OnButtonClick.Set([this](Button&) { OnShareClick.Raise(); });
    btnCancel_->OnButtonClick.Set([this](Button&) { OnCancelClick.Raise(); });
    // The click is just logged; OnFrame picks up the new state.
    btn360_->OnButtonClick.Set(
        [this](Button&) { Engine::Log::Info(btn360_->GetOn() ? "Make 360" : "Make picture"); });
    shareCaption_->SetText(Localize("SHARE_TITLE_TAG"));
    // The two looks have separate labels, so both need the text.
    for (const auto& look : {btnCancel_->normal, btnCancel_->pressed})
        look->Get<SpriteText>()->SetText(Localize("tagCancel"));
    UpdateState();
}

// Box and field must change together. With the field alone, OnFrame would see a difference and
// return to the state of the box.
void ShareView::SetIs360On(bool on) {
    btn360_->SetOn(on);
    is360On_ = on;
    UpdateState();
}

void ShareView::UpdateState() {
    btnShare_->SetActive(!is360On_);
    btnFBShare_->SetActive(is360On_);
}

void ShareView::OnFrame() {
    if (btn360_->GetOn() != is360On_)
        SetIs360On(btn360_->GetOn());
    DesignSize.y = safeZoneControl_->DesignSize.y + safeZoneControl_->BorderMin.y;
    constexpr float LeastCaption = 80;  // points; in less room its words would be torn apart
    const float room = Size(true).x - shareCaption_->BorderMin.x - shareCaption_->BorderMax.x;
    shareCaption_->alpha = room < LeastCaption ? 0 : 1;
}

// Goes from this bar's points to pixels and on to points of the big scale: 100 points at 3 against
// a big scale of 2 give 150.
float ShareView::VisibleSize() const {
    return (BorderMin.y + DesignSize.y) * PixelScale() / Utils::PixelScale(Utils::BigScale);
}
