/*
 * Keeps a stack of pages and slides them in and out sideways. Presenting and dismissing first tell
 * both pages what is coming, then start a slide whose end handler sends the closing calls and
 * changes the stack; OnFrame moves the pages in between. The first page has to come through
 * PresentInitialWithoutAnimation, since Present refuses an empty stack. New data goes to all pages
 * of the stack, while opening and closing the panel concern the top one.
 */
#include "app/calendar/screens/CalendarView.h"

#include <utility>

#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"

namespace Corvane::Kelvara2 {

using Engine::Vector2;

ENGINE_REGISTER(Corvane::Kelvara2::CalendarView, "Corvane.Kelvara2.CalendarView")
void CalendarView::Describe(Engine::ClassBuilder<CalendarView>& c) {
    c.Field("_listClippingPanel", &CalendarView::listClippingPanel_)
        .Field("_waitWheel", &CalendarView::waitWheel_)
        .Field("_animationTime", &CalendarView::animationTime_);
}

// --- Data ---

bool CalendarView::Init() {
    // True only on the first call.
    return !std::exchange(isInit_, true);
}

void CalendarView::SetProvider(CalendarProvider& provider) {
    // Held without ownership, so the provider must live as long as it is used here.
    provider_ = &provider;
    dataRequestFinished_ = provider.DataRequestFinished.Add(
        [this](CalendarProvider&, const CalendarDataRequestFinishedEventArgs& result) {
            // After a failed request the pages keep what they show.
            if (result.Success)
                UpdateData();
        });
    UpdateData();
}

void CalendarView::UpdateData() {
    Init();
    // Goes over a copy, so that a page may change the stack from its own UpdateData.
    for (const auto& page : std::vector(navigationStack_))
        page->UpdateData();
}

void CalendarView::HideWaitWheel() {
    if (waitWheel_)
        waitWheel_->SetActive(false);
}

void CalendarView::LayoutListClippingPanel(Vector2 borderMin, Vector2 borderMax) {
    if (!listClippingPanel_)
        return;
    listClippingPanel_->BorderMin = borderMin;
    listClippingPanel_->BorderMax = borderMax;
}

// --- Navigation ---

CalendarSubview* CalendarView::Top() const {
    return navigationStack_.empty() ? nullptr : navigationStack_.back().Get();
}

bool CalendarView::Present(CalendarSubview& page, float seconds) {
    CalendarSubview* before = Top();
    if (IsSliding() || !before)
        return false;
    page.SetActive(true);
    page.WillBePresented(before);
    page.UpdateData();
    before->WillBeDismissed(&page);
    // The page joins the stack only when the slide ends; until then Top() is still the page before
    // it.
    Slide(0, 1, seconds, *before, page, [this, before, page = &page] {
        page->DidPresented(before);
        before->DidDismissed(page);
        before->SetActive(false);
        navigationStack_.emplace_back(page);
    });
    return true;
}

bool CalendarView::Dismiss(float seconds) {
    if (IsSliding() || navigationStack_.size() < 2)
        return false;
    CalendarSubview *page = Top(), *below = navigationStack_.end()[-2].Get();
    below->SetActive(true);
    below->WillBePresented(page);
    page->WillBeDismissed(below);
    // Here too the stack changes last, so the leaving page remains Top() during the slide.
    Slide(1, 0, seconds, *below, *page, [this, below, page] {
        below->DidPresented(page);
        page->DidDismissed(below);
        page->SetActive(false);
        navigationStack_.pop_back();
    });
    return true;
}

bool CalendarView::PresentInitialWithoutAnimation(CalendarSubview& page) {
    if (IsSliding() || !navigationStack_.empty())
        return false;
    page.SetActive(true);
    page.WillBePresented(nullptr);
    page.UpdateData();
    // A page that was dismissed earlier still stands a full width to the right.
    page.BorderMin = page.BorderMax = {};
    page.DidPresented(nullptr);
    navigationStack_.emplace_back(&page);
    return true;
}

void CalendarView::OnBackButtonPressed() {
    // The last page isn't dismissed; the panel closes instead. With more pages the top one is
    // asked first, and true from it keeps the page open.
    if (navigationStack_.size() < 2)
        Close();
    else if (!Top()->OnBackButtonPressed())
        DismissAnimated();
}

// --- The slide ---

void CalendarView::Slide(float from, float to, float seconds, CalendarSubview& lower,
                         CalendarSubview& upper, std::function<void()> atEnd) {
    leftAnimatedControl_ = &lower;
    rightAnimatedControl_ = &upper;
    // Without a duration the pages go straight to their final places.
    PlacePages(seconds > 0 ? from : to);
    animation_.OnFinish = std::move(atEnd);
    animation_.StartAnimation(to, from, MathLib::Curve::Linear, seconds);
}

// Opposite borders move a page without changing its width. With a width of 400 and a progress of
// 0.25 the lower page is shifted by -100 and the upper one by 300, so they stay edge to edge.
void CalendarView::PlacePages(float progress) {
    const float width = Size(true).x;
    const auto shift = [](CalendarSubview& page, float way) {
        page.BorderMin.x = way;
        page.BorderMax.x = -way;
    };
    shift(*leftAnimatedControl_, -width * progress);
    shift(*rightAnimatedControl_, width * (1 - progress));
}

void CalendarView::OnFrame() {
    Panel::OnFrame();
    if (!leftAnimatedControl_ || !rightAnimatedControl_)
        return;
    PlacePages(animation_.Update(Engine::Time::Delta()));
    // Once the slide is over the pages are let go, and later frames leave their borders alone.
    if (!IsSliding())
        leftAnimatedControl_ = rightAnimatedControl_ = nullptr;
}

// --- The panel ---

void CalendarView::WillOpen() {
    Panel::WillOpen();
    // Null tells the page that no other page takes part, only the panel itself.
    if (CalendarSubview* page = Top())
        page->WillBePresented(nullptr);
}

void CalendarView::DidOpen() {
    Panel::DidOpen();
    if (CalendarSubview* page = Top())
        page->DidPresented(nullptr);
}

void CalendarView::WillClose() {
    Panel::WillClose();
    if (CalendarSubview* page = Top())
        page->WillBeDismissed(nullptr);
}

void CalendarView::DidClose() {
    Panel::DidClose();
    if (CalendarSubview* page = Top())
        page->DidDismissed(nullptr);
}

}  // namespace Corvane::Kelvara2
