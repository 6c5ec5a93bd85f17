#pragma once

#include "app/screens/main_screen/MainScreenParts.h"
#include "ui/toolkit/controls/Control.h"
#include "ui/toolkit/drawing/SpriteText.h"
#include "ui/toolkit/widgets/CheckBox.h"

/// The bar at the lower edge where people choose between a picture and a panorama before they share
/// it. It tells what they want; others do it.
class ShareView : public Corvane::Interface::Control, public Corvane::Kelvara2::IShareView {
    ENGINE_CLASS(ShareView)

public:
    bool Is360On() const { return is360On_; }
    void SetIs360On(bool on) override;
    /// In the main screen's points.
    float VisibleSize() const override;

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

private:
    void UpdateState();

    Engine::Ref<Corvane::Interface::Button> btnShare_;    // for a picture
    Engine::Ref<Corvane::Interface::Button> btnFBShare_;  // for a panorama
    Engine::Ref<Corvane::Interface::Button> btnCancel_;
    Engine::Ref<Corvane::Interface::CheckBox> btn360_;
    Engine::Ref<Corvane::Interface::SpriteText> shareCaption_;
    Engine::Ref<Corvane::Interface::Control> safeZoneControl_;
    bool is360On_ = false;
};
