/*
 * Asks for a rating in stars and reports it to the alert manager. The control fits its stars and
 * button to the width it gets: side by side if there is room, otherwise one above the other in a
 * taller control. The borders and height found at creation are the basis for both arrangements, so
 * they are stored before any layout changes them.
 */
#include "app/screens/info/RateView.h"

#include <algorithm>

#include "engine/runtime/Application.h"
#include "engine/scene/Node.h"
#include "foundation/device/LaterServices.h"
#include "foundation/texts/StringExtensions.h"
#include "ui/toolkit/alerts/AlertManager.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::RateView, "Corvane.Kelvara2.RateView")

void RateView::Describe(Engine::ClassBuilder<RateView>& c) {
    c.Field("submit", &RateView::submit_)
        .Field("submitTitle", &RateView::submitTitle_)
        .Field("starsBox", &RateView::starsBox_)
        .Field("stars", &RateView::stars_);
}

void RateView::OnCreate() {
    Control::OnCreate();
    // Layout overwrites these values, so it works from the stored ones; otherwise the height would
    // grow with each pass in two lines.
    initialSubmitBorderMax_ = submit_->BorderMax;
    initialSubmitBorderMin_ = submit_->BorderMin;
    initialHeight_ = DesignSize.y;
    std::string title = LaterServices::Current().Localize("RATE_INFO_PATTERN", "main");
    StringExtensions::ReplaceAll(title, "%APP_NAME%", Engine::Application::ProductName());
    submitTitle_->SetText(title);
    if (const Engine::Node* panels = Engine::Node::FindGlobal("/PanelManager"))
        alertManager_ = panels->Get<Interface::AlertManager>();
    submit_->OnButtonClick.Set([this](Interface::Button&) { Submit(); });
}

void RateView::OnStart() {
    Control::OnStart();
    Interface::StarRow::Init(stars_);
}

void RateView::Close() {
    // Closing without submitting reports 0 stars.
    if (alertManager_)
        alertManager_->RateResultWithValue(0);
}

void RateView::Submit() {
    // The alert manager gets the number of stars before `onSubmit_` tells the listeners.
    if (alertManager_)
        alertManager_->RateResultWithValue(Interface::StarRow::CountOn(stars_));
    onSubmit_.Raise();
}

// --- Layout; lengths are points ---

void RateView::OnLayout() {
    if (initialHeight_ == 0)
        return;  // The panel around it is laid out before this one is created.
    const float width = Size(true).x;
    // At the size that is wanted: a title that was shrunk to a narrow button would keep it narrow.
    const float title = submitTitle_->GetTextWidthForCharacterSize(
        submitTitle_->Text(), submitTitle_->BaseCharacterSize());
    // The button is as wide as its title and borders, but keeps the initial border free on both
    // sides: in a width of 300 with a border of 20 it gets 260 at most.
    submit_->DesignSize.x = std::min(
        EvenSize(WholePixel(title)) + submitTitle_->BorderMax.x + submitTitle_->BorderMin.x,
        width - 2 * initialSubmitBorderMin_.x);
    // The initial left border serves as the gap between stars and button.
    const float needed =
        starsBox_->DesignSize.x + submit_->DesignSize.x + initialSubmitBorderMin_.x;
    width > needed ? PlaceInOneLine(width - needed) : PlaceInTwoLines(width);
}

void RateView::PlaceInOneLine(float room) {
    // Half of the spare room goes to the left of the pair. For a width of 400, stars of 150, a
    // button of 100 and a gap of 20, the room is 130: the stars start at 65, the button at 235,
    // and 65 remain on the right.
    starsBox_->BorderMin.x = WholePixel(room * 0.5);
    starsBox_->BorderMax.y = 0;
    submit_->BorderMin.x =
        starsBox_->DesignSize.x + starsBox_->BorderMin.x + initialSubmitBorderMin_.x;
    submit_->BorderMax.y = initialSubmitBorderMax_.y;
    DesignSize.y = initialHeight_;
}

/// Both are centred, so a border moves them by half of it.
void RateView::PlaceInTwoLines(float width) {
    starsBox_->BorderMin.x = WholePixel((width - starsBox_->DesignSize.x) * 0.5);
    starsBox_->BorderMax.y = -WholePixel((starsBox_->DesignSize.y + submit_->DesignSize.y) * 0.5);
    submit_->BorderMin.x = WholePixel((width - submit_->DesignSize.x) * 0.5);
    submit_->BorderMax.y = submit_->DesignSize.y;
    // The control grows by the button's height to hold the second line: 80 with a button of 30
    // becomes 110. `PlaceInOneLine` sets the initial height again.
    DesignSize.y = initialHeight_ + submit_->DesignSize.y;
}

}  // namespace Corvane::Kelvara2
