/*
 * Turns the buttons of a star dialog into an answer for its callbacks. OnCreate wires them: OK
 * leads to Submit, which judges the lit stars, and cancel leads to Refuse, which reports Ignore
 * and zero stars.
 */
#include "ui/toolkit/alerts/Rate.h"

namespace Corvane::Interface {

ENGINE_REGISTER(Corvane::Interface::Rate, "Corvane.Interface.Rate")

void Rate::Describe(Engine::ClassBuilder<Rate>& c) {
    c.Field("stars", &Rate::stars);
}

void Rate::OnCreate() {
    Alert::OnCreate();
    // Closed first: whoever hears the answer may show the dialog again.
    if (buttonOk)
        buttonOk->OnButtonClick.Set([this](Button&) {
            Close();
            Submit();
        });
    if (buttonCancel)
        buttonCancel->OnButtonClick.Set([this](Button&) {
            Close();
            Refuse();
        });
}

void Rate::OnStart() {
    Alert::OnStart();
    StarRow::Init(stars);
}

void Rate::OnBackButtonPressed() {
    // Goes through the button's own event, so the order of closing and refusing stays the same.
    // Without that button the dialog closes with no answer.
    if (buttonCancel)
        buttonCancel->OnButtonClick.Raise(*buttonCancel);
    else
        Close();
}

void Rate::Refuse() {
    if (OnSubmit)
        OnSubmit(UserActionType::Ignore);
    if (OnSubmitWithValue)
        OnSubmitWithValue(0);
}

void Rate::Submit() {
    if (OnSubmit) {
        if (stars.empty() || !stars.front() || !stars.front()->GetOn())
            return OnSubmit(UserActionType::Ignore);
        // Of five stars the fourth tells a good rating.
        const auto& deciding = stars.size() >= 3 ? stars[stars.size() - 2] : stars.back();
        // With five stars index 3 decides: lit means Like, dark means Feedback. With one or two
        // stars the last one decides.
        if (deciding && deciding->GetOn())
            return OnSubmit(UserActionType::Like);
        OnSubmit(UserActionType::Feedback);
    }
    if (OnSubmitWithValue)
        OnSubmitWithValue(StarRow::CountOn(stars));
}

}  // namespace Corvane::Interface
