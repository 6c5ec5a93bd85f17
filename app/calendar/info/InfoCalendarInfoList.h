#pragma once

#include "app/calendar/screens/CalendarInfoList.h"

namespace Corvane::Kelvara2 {

/// An event's text below a header, which at rest stands at the lower edge of the picture behind the
/// list, or of the list itself. Scrolled up, both cover the picture.
class InfoCalendarInfoList : public CalendarInfoList {
    ENGINE_CLASS(InfoCalendarInfoList)

public:
    void SetTitleAndDate(const std::string& title, const std::string& date);
    /// Points; without a picture the text begins at the top.
    void SetPictureHeight(float height);
    /// The clear part over the picture.
    Interface::Button& FullscreenButton() const { return *fakeControl_; }
    Interface::Button& BackButton() const { return *backButton_; }
    /// How far the text is scrolled up: 0 at rest, 1 when the header has reached the middle or all
    /// of the text can be seen. Under a low picture 1 is half of its height.
    float fakeOffset() const;

    int ItemCount(int /*section*/) override { return 3; }
    Interface::Control* CreateItem(int section, int index) override;
    float GetItemSpace(int section, int index) override;

    void OnLayout() override;

private:
    void LayoutHeader();

    Engine::Ref<Interface::Button> fakeControl_;
    Engine::Ref<Interface::Control> fakeControlBackgrounds_;
    Engine::Ref<Interface::SpriteText> titleControl_, dateControl_;
    Engine::Ref<Interface::Control> arrowControl_;  // says that there is more
    Engine::Ref<Interface::Button> backButton_;
    Engine::Ref<Interface::Control> textContainer_;
    float pictureHeight_ = 0;
};

}  // namespace Corvane::Kelvara2
