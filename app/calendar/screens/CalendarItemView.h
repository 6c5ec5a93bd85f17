#pragma once

#include <string>

#include "app/calendar/MaterialSubregion.h"
#include "ui/toolkit/drawing/Sprite.h"
#include "ui/toolkit/drawing/SpriteText.h"
#include "ui/toolkit/widgets/Button.h"

namespace Corvane::Kelvara2 {

/// A row of the calendar's lists: an icon and a name.
class CalendarItemView : public Interface::Button {
    ENGINE_CLASS(CalendarItemView)

public:
    void SetText(const std::string& text) { textControl_->SetText(text); }
    /// One without a material changes nothing.
    void SetIcon(const MaterialSubregion& icon);

protected:
    Engine::Ref<Interface::SpriteText> textControl_;
    Engine::Ref<Interface::Sprite> iconControl_;
};

}  // namespace Corvane::Kelvara2
