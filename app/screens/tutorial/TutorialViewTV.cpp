/*
 * Fills the texts of a welcome panel and answers which panel follows the chosen tab. Labels are
 * set once at creation, but the play title at each opening, as its wording depends on earlier
 * ones.
 */
#include "app/screens/tutorial/TutorialViewTV.h"

#include "engine/scene/Node.h"
#include "ui/texts/Localization.h"

namespace Corvane::Kelvara2 {

using Localization::Localize;

ENGINE_REGISTER(Corvane::Kelvara2::TutorialViewTV, "Corvane.Kelvara2.TutorialViewTV")
void TutorialViewTV::Describe(Engine::ClassBuilder<TutorialViewTV>& c) {
    c.Field("title", &TutorialViewTV::title)
        .Field("playTitle", &TutorialViewTV::playTitle)
        .Field("tabControl", &TutorialViewTV::tabControl)
        .Field("remoteTexts", &TutorialViewTV::remoteTexts);
}

void TutorialViewTV::OnCreate() {
    Panel::OnCreate();
    title->SetText(Localize("Kelvara 2"));
    // The parent node's name is part of the key: under "Menu" it is "remoteMenu". Renaming a node
    // changes its text.
    for (const auto& text : remoteTexts)
        text->SetText(Localize("remote" + text->GetNode()->Parent()->Name()));
}

void TutorialViewTV::WillOpen() {
    Panel::WillOpen();
    playTitle->SetText(Localize(firstLaunch_ ? "Play" : "Resume"));
    // Cleared after use, so only the first opening of this object says "Play".
    firstLaunch_ = false;
}

StateMachine::Panel TutorialViewTV::SelectCurrent() {
    // Tabs are told apart by node name. Any but the play tab leaves the panel open.
    if (tabControl->Selected != playTitle->GetNode()->Parent()->Name())
        return StateMachine::Panel::Tutorial;
    Close();
    return StateMachine::Panel::Sky;
}

}  // namespace Corvane::Kelvara2
