/*
 * Decides which of two strips an object gets and places it anew in each `Layout`. `Init` wires the
 * controls once, `Choose` activates the question or the facts, and `Layout` turns the slider's
 * state and progress and the panel's appearance into borders. The facts also act on the slider:
 * they start its `MoveFacts` when the camera has just been moved or was left alone for long
 * enough.
 */
#include "app/screens/info/InfoStrips.h"

#include <algorithm>
#include <utility>

#include "app/screens/info/InfoPanelParts.h"
#include "app/screens/info/InfoSlider.h"
#include "app/screens/info/SectionMenu.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/device/Device.h"
#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/controls/UIUtils.h"
#include "ui/toolkit/widgets/Button.h"

namespace Corvane::Kelvara2 {

using Interface::anchor;
using Interface::Button;
using Interface::Control;

// `OnRated` is called without a test, so it has to be set before an answer can come.
void InfoStrips::Init(Control* facts, Interface::SpriteText* factText, Control* question) {
    facts_ = facts;
    factText_ = factText;
    question_ = question;
    if (IInfoRateStrip* strip = Question())
        answer_ = strip->OnSubmit().Add([this] { OnRated(); });
    if (!facts)
        return;
    if (auto* button = Interface::ControlExtensions::GetChild<Button>(*facts, "Button"))
        tap_ = button->OnButtonClick.Add([this](Button&) { TellFact(); });
    Engine::Node* shadow =
        Interface::UIUtils::AddStyled(*facts->GetNode(), "Templates/Interface/PanelShadowVertical");
    shadow->SetLocalPosition({0, 0, 100});
    // It lies above the strip instead of below.
    shadow->SetLocalRotation(Engine::Quaternion::Euler(0, 0, 180));
    shadow_ = shadow->Get<Control>();
    shadow_->Anchor = {anchor::BOTH_SIDE, anchor::MAX_SIDE};
    // The turned shadow needs its border on the other side: the lower value moves to the upper one
    // and becomes 0.
    shadow_->BorderMax.y = std::exchange(shadow_->BorderMin.y, 0);
}

IInfoRateStrip* InfoStrips::Question() const {
    return dynamic_cast<IInfoRateStrip*>(question_.Get());
}

void InfoStrips::Choose() {
    // The question takes precedence over facts, and without its control it is not asked.
    const bool asks = question_ && provider_.RateAvailable();
    const bool tells = !asks && provider_.FactsAvailable();
    if (question_)
        question_->SetActive(asks);
    if (tells)
        TellFact();
    if (facts_)
        facts_->SetActive(tells);
}

void InfoStrips::TellFact() {
    if (factText_)
        factText_->SetText(provider_.GetFact());
}

void InfoStrips::LeaveQuestion() {
    if (IInfoRateStrip* strip = Question(); strip && QuestionHeight() > 0)
        strip->Close();
}

// --- Layout ---

void InfoStrips::Layout(InfoSlider& slider, float appearance) {
    const bool isPortrait = Device::IsPortrait();
    for (Control* strip : {facts_.Get(), question_.Get()})
        if (strip)
            strip->BorderMin.x = isPortrait ? 0 : SectionMenu::Width;
    if (facts_)
        LayoutFacts(slider, appearance);
    if (question_)
        LayoutQuestion(slider, appearance);
}

void InfoStrips::LayoutFacts(InfoSlider& slider, float appearance) {
    constexpr double TouchTime = 2;  // seconds without facts after the person moved the camera
    // Facts are moved only from rest, so a strip that `HideFacts` is taking away before the slider
    // comes is left alone.
    if (slider.State() == SliderState::HIDDEN && !slider.AreFactsMoving()) {
        const double idle = Engine::Time::Now() - provider_.InfoCameraLastActionTime();
        if (slider.FactProgress() == 1 && idle < TouchTime)
            slider.MoveFacts(0);
        else if (slider.FactProgress() == 0 && idle >= TouchTime) {
            TellFact();
            slider.MoveFacts(1);
        }
    }
    const float shown = std::min(1 - slider.Progress(), slider.FactProgress());
    const float height = facts_->DesignSize.y + shadow_->DesignSize.y;
    // With a strip of 80 and a shadow of 20, fully shown gives 0, half shown -50 and gone -100,
    // which takes the shadow out of view too.
    facts_->BorderMin.y = (shown * appearance - 1) * height;
}

/// In view while the slider is closed and the panel is fully there. The slide button stays free.
void InfoStrips::LayoutQuestion(const InfoSlider& slider, float appearance) {
    using enum SliderState;
    const SliderState state = slider.State();
    // Fits a move from closed to open, where it grows from 0 to 1; the way back needs the reverse.
    // A close for changing the section is tested before that, so the question stays away in
    // between.
    float away = slider.Progress();
    if (state == CLOSED && appearance == 1)
        away = 0;
    else if (state == HIDDEN || state == HIDE2OPEN || slider.IsChangingSection())
        away = 1;
    else if (state == OPEN2HIDE || state == OPEN2CLOSE)
        away = 1 - slider.Progress();
    const bool isPortrait = Device::IsPortrait();
    const float height = question_->DesignSize.y;
    const float below = isPortrait ? InfoSlider::ButtonStrip : 0;
    // At 100 high in portrait, 142 - 100 = 42 puts it above the button's strip, and fully away
    // gives -100. In landscape the button is kept free at the side instead.
    question_->BorderMin.y = (height + below) * (1 - away) * appearance - height;
    question_->BorderMax.x = isPortrait ? 0 : InfoSlider::ButtonStrip;
}

namespace {

// Measures up to the strip's upper edge. Facts that are gone give a negative value because of
// their shadow, so callers have to compare with > 0.
float VisibleHeight(const Engine::Ref<Control>& strip) {
    return strip && strip->GetNode()->ActiveInHierarchy() ? strip->BorderMin.y + strip->DesignSize.y
                                                          : 0;
}

}  // namespace

float InfoStrips::FactsHeight() const {
    return VisibleHeight(facts_);
}

float InfoStrips::QuestionHeight() const {
    return VisibleHeight(question_);
}

}  // namespace Corvane::Kelvara2
