#pragma once

#include <functional>
#include <string>

#include "app/core/time/DrumTimePicker.h"
#include "engine/core/Event.h"
#include "ui/toolkit/controls/Panel.h"
#include "ui/toolkit/drawing/SpriteText.h"
#include "ui/toolkit/widgets/Button.h"

namespace Corvane::Kelvara2 {

/// The drums with a button that confirms, and a line that tells between which dates the selected
/// object can be shown.
class TimePickView : public Interface::Control {
    ENGINE_CLASS(TimePickView)

public:
    using Completion = std::function<void()>;

    /// The Julian date that was chosen. A subscriber calls the completion, which closes the view,
    /// when it is done.
    Engine::Event<double, Completion> JdSelected;
    /// False: the view stays after all.
    std::function<bool()> SettingTime;

    Engine::Ref<DrumTimePicker> timePicker;
    Engine::Ref<Interface::Button> confirmButton;
    /// Closed in place of this view.
    Engine::Ref<Interface::Panel> _ownerPanel;

    void UpdateText();

    void OnCreate() override;
    void OnLayout() override;

private:
    void ConfirmButton_OnButtonClick();
    const std::string& FormatText();
    Engine::Routine FixWarningHeight();

    Engine::Ref<Interface::SpriteText> warningText_;
    std::string formatText_;
    bool useAmPm_ = false;
};

}  // namespace Corvane::Kelvara2
