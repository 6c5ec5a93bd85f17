#pragma once

#include <string>

#include "ui/toolkit/drawing/SpriteText.h"
#include "ui/toolkit/widgets/ListControl.h"
#include "ui/toolkit/widgets/TextButton.h"

namespace Corvane::Kelvara2 {

/// What a page tells: a text that scrolls, and a button that shows the event in the scene. The rows
/// are parts of the template and stay for ever.
class CalendarInfoList : public Interface::ListControl {
    ENGINE_CLASS(CalendarInfoList)

public:
    /// Written at the next layout, when the width is known.
    void SetText(const std::string& text);
    Interface::Button& ViewButton() const { return *viewButton_; }
    bool IsViewButtonHidden() const;
    virtual void SetIsViewButtonHidden(bool hidden);

    bool WillItemDestroy(Interface::Control*, int, int) override { return false; }
    void OnLayout() override;

protected:
    /// After rows have changed their height.
    void ShowFromStart();
    /// A part's height with its borders.
    static float HeightWithBorders(const Interface::Control& part);

    Engine::Ref<Interface::SpriteText> textControl_;
    Engine::Ref<Interface::Control> textControlItem_;
    Engine::Ref<Interface::TextButton> viewButton_;
    Engine::Ref<Interface::Control> viewButtonItem_;

private:
    void WriteText();

    std::string textString_;
    bool shouldUpdateTexts_ = false;
    Engine::Vector2 prevSize_;  // points, at the last layout
};

}  // namespace Corvane::Kelvara2
