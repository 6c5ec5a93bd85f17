/*
 * Wires the buttons of one page to the panel manager and the alert manager, which are looked up in
 * the scene at creation. A panel button opens its panel by name; an alert button shows an alert
 * whose result comes back through Answer, which logs it and puts it on the page. If a manager or
 * the answer text is missing, nothing is wired, so the handlers use all three references without
 * checking them again.
 */
#include "ui/demo/DemoPanels.h"

#include "engine/core/Log.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "ui/toolkit/alerts/SpeechRecognitionAlert.h"
#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/widgets/Button.h"

namespace Corvane::Interface {

ENGINE_REGISTER(Corvane::Interface::DemoPanels, "Corvane.Interface.DemoPanels")
void DemoPanels::Describe(Engine::ClassBuilder<DemoPanels>& c) {
    c.Field("answer", &DemoPanels::answer_);
}

void DemoPanels::OnCreate() {
    panels_ = Engine::Node::FindFirst<PanelManager>();
    alerts_ = Engine::Node::FindFirst<AlertManager>();
    if (!panels_ || !alerts_ || !answer_)
        return;
    AddPanels();
    AddAlerts();
}

void DemoPanels::OnClick(const std::string& button, std::function<void()> action) {
    ControlExtensions::NeedChild<Button>(*GetNode()->Get<Control>(),
                                         "SafeZone/Column/Area/" + button)
        .OnButtonClick.Set([action = std::move(action)](Button&) { action(); });
}

void DemoPanels::AddPanels() {
    // One word serves three times: "Left" is the panel's name, the end of its path
    // "Demo/PanelLeft" and the name of its button. As a std::string it is copied into the handler,
    // which runs long after the loop.
    for (const std::string kind : {"Left", "Right", "Full", "Custom"}) {
        panels_->RegisterPanel(kind, "Demo/Panel" + kind);
        OnClick(kind, [this, kind] { panels_->Open(kind); });
    }
}

void DemoPanels::AddAlerts() {
    const auto answer = [this](const std::string& button) { Answer(button); };
    OnClick("Message", [this, answer] {
        alerts_->ShowAlertOk("Demo", "Saturn", "Its rings are ten metres thick in most places.",
                             answer);
    });
    OnClick("Question", [this, answer] {
        alerts_->ShowAlert("Demo", "Leave Saturn?", "Cassini sends pictures for two more minutes.",
                           "Leave", "Stay", answer);
    });
    OnClick("Untitled", [this, answer] {
        alerts_->ShowAlert("Demo", "", "This message has no title, and the back key counts.", "OK",
                           std::nullopt, true, answer);
    });
    OnClick("Long", [this, answer] {
        std::string text;
        for (int i = 0; i < 12; ++i)
            text += "A message that is much too long gets smaller, and then it is cut. ";
        alerts_->ShowAlert("Demo", "A very long title that doesn't fit in any way", text,
                           "Understood", "Not understood", answer);
    });
    OnClick("Speech", [this, answer] {
        // The cast gives null if the alert made from this template is of another type; it is then
        // shown without a changing state.
        auto* alert = dynamic_cast<SpeechRecognitionAlert*>(
            alerts_->ShowCustomAlert("Demo", "Templates/Interface/Alerts/Speech", answer));
        if (!alert)
            return;
        // The clock starts when this function is made, just after the alert is shown. After 1
        // second the state is Listen, after 2 it is Process, and from 3 on it stays at Error.
        alert->ChangeRecognitionState = [since = Engine::Time::Now()] {
            const double seconds = Engine::Time::Now() - since;
            return seconds < 1.5 ? RecognitionState::Listen
                   : seconds < 3 ? RecognitionState::Process
                                 : RecognitionState::Error;
        };
    });
}

void DemoPanels::Answer(const std::string& answer) {
    Engine::Log::Info("Answer: " + answer);
    answer_->SetText("Answer: " + answer);
}

}  // namespace Corvane::Interface
