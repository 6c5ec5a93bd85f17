#pragma once

#include "app/calendar/CalendarProvider.h"
#include "app/calendar/screens/CalendarInfoList.h"
#include "app/calendar/screens/CalendarPictureViewer.h"
#include "ui/toolkit/alerts/GalleryPicture.h"

namespace Corvane::Kelvara2 {

/// Picture, date with the view button, text: a row each.
class CalendarGeneralInfoList : public CalendarInfoList {
    ENGINE_CLASS(CalendarGeneralInfoList)

public:
    /// By the id of a record's picture; empty: none.
    void SetImage(CalendarProvider& provider, const std::string& mediaId);
    /// Empty: the row holds only the button.
    void SetDate(const std::string& date);
    /// Points above the picture.
    void SetImageTopOffset(float offset);
    Interface::Button& FullscreenButton() const { return *fullscreenButton_; }

    void ShowFullscreenImage(CalendarPictureViewer& viewer);
    void HideBigGallery(CalendarPictureViewer& viewer) { viewer.Hide(*imageControl_); }

    int ItemCount(int /*section*/) override { return 3; }
    Interface::Control* CreateItem(int section, int index) override;
    float GetItemSpace(int section, int index) override;

    void OnCreate() override;
    void OnLayout() override;

private:
    /// As high as its shape wants it.
    void FitPicture();

    Engine::Ref<Interface::GalleryPicture> imageControl_;
    Engine::Ref<Interface::Control> imageControlItem_;
    Engine::Ref<Interface::Button> fullscreenButton_;
    Engine::Ref<Interface::Control> dateControlItem_;
    Engine::Ref<Interface::SpriteText> dateControl_;
    float buttonRowHeight_ = 0;  // points
};

}  // namespace Corvane::Kelvara2
