#pragma once

#include <string>

#include "app/calendar/screens/CalendarSubview.h"
#include "ui/toolkit/controls/NavigationBar.h"
#include "ui/toolkit/drawing/SpriteText.h"

namespace Corvane::Kelvara2 {

/// A page with a title bar, whose arrow leads back.
class CalendarTitlePage : public CalendarSubview {
    ENGINE_CLASS(CalendarTitlePage)

public:
    bool Init() override;

protected:
    void SetTitle(const std::string& title);
    /// 0 without a bar.
    float TitleBarHeight() const { return titleBar_ ? titleBar_->DesignSize.y : 0; }
    /// With the sound of a click.
    void GoBack();

private:
    Engine::Ref<Interface::NavigationBar> titleBar_;  // may be missing
    Engine::Ref<Interface::SpriteText> titleControl_;
};

}  // namespace Corvane::Kelvara2
