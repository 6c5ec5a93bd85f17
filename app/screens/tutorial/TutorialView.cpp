/*
 * Runs the tutorial panel from opening to closing. Opening connects the handlers, builds the list
 * of slides, and only then initializes the slide view; each opened slide is then reported back by
 * its index, which marks it as viewed, moves the dots and may change the button's caption. The
 * skip button and the back button end in the same closing method. Layout derives the fades and the
 * clipping from the width of a slide, so that width is set first.
 */
#include "app/screens/tutorial/TutorialView.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "engine/assets/Resources.h"
#include "engine/runtime/Screen.h"
#include "engine/scene/Node.h"
#include "foundation/device/Audio.h"
#include "foundation/device/LaterServices.h"
#include "ui/texts/Localization.h"

namespace Corvane::Kelvara2 {

using Interface::Panel;

ENGINE_REGISTER(Corvane::Kelvara2::TutorialView, "Corvane.Kelvara2.TutorialView")
void TutorialView::Describe(Engine::ClassBuilder<TutorialView>& c) {
    c.Field("skipButton", &TutorialView::skipButton)
        .Field("skipButtonTitle", &TutorialView::skipButtonTitle)
        .Field("slideView", &TutorialView::slideView)
        .Field("clipPanel", &TutorialView::clipPanel)
        .Field("pageIndicator", &TutorialView::pageIndicator);
}

namespace {

struct Slide {
    int number;
    const char* panel;  // what it tells about; null: always there
};
// The number names the texts and the picture and is not the index: 5 is left out, so with all
// panels present index 4 shows number 6.
constexpr Slide Slides[] = {{1, nullptr},
                            {2, nullptr},
                            {3, nullptr},
                            {4, nullptr},
                            {6, "Search/SearchView"},
                            {7, "Info/InfoView"},
                            {8, nullptr},
                            {9, "Calendar/CalendarView"}};

}  // namespace

void TutorialView::OnCreate() {
    Panel::OnCreate();
    ForceScale();
}

void TutorialView::InitSize() {
    Panel::InitSize();
    ForceScale();
}

void TutorialView::ForceScale() {
    constexpr float LeastSide = 320;  // points
    const int side = std::min(Engine::Screen::Width(), Engine::Screen::Height());
    // Rounded down to a whole scale: a shorter side of 1170 pixels gives 3.66, so 3.
    SetForcedScaleRecursive(std::floor(float(side) / LeastSide));
}

void TutorialView::WillOpen() {
    Panel::WillOpen();
    skipButton->OnButtonClick.Set([this](Interface::Button&) { OnSkipButton(); });
    slideView->OnSlideOpen = [this](int index) { OnSlideOpened(index); };
    // Must come before the page count and Init, which rely on the slides, and before the first
    // OnSlideOpened, which writes into viewedSlides_.
    FillSlideData();
    pageIndicator->SetPageCount(slideView->ItemCount());
    slideView->Init();
    UpdateButton();
    ForceScale();
}

void TutorialView::FillSlideData() {
    slideView->slideData.clear();
    for (const Slide& slide : Slides) {
        // A slide about a panel is left out when the template of that panel is not among the
        // resources. The later ones move up, so indices stay without gaps.
        if (slide.panel && !Engine::Resources::Library().Contains(
                               std::string("Templates/Interface/") + slide.panel))
            continue;
        slideView->slideData.push_back(
            {fmt::format("tutorial_slide_{}_title", slide.number),
             {fmt::format("tutorial_slide_{}_string_1", slide.number)},
             fmt::format("Textures/Interface/Tutorial/tutorial_slide_{}", slide.number),
             ""});
    }
    // One flag for each slide that was kept, not for each entry of Slides. All start unseen at
    // every opening.
    viewedSlides_.assign(slideView->slideData.size(), false);
}

void TutorialView::OnSlideOpened(int index) {
    viewedSlides_[index] = true;
    pageIndicator->SetCurPage(index);
    const bool seenAll = std::ranges::all_of(viewedSlides_, std::identity());
    // The exchange stores the new state and compares it with the old one, so the button is
    // measured again only on a change, in either direction.
    if (std::exchange(hasSeenAll_, seenAll) != seenAll)
        UpdateButton();
    ForceScale();
}

void TutorialView::UpdateButton() {
    skipButtonTitle->SetText(Localization::Localize(hasSeenAll_ ? "close" : "tagSkip"));
    // The title gets its width first, because the button's size is then computed from its content.
    skipButtonTitle->DesignSize.x =
        skipButtonTitle->EvenSize(skipButtonTitle->GetTextWidthForCharacterSize(
            skipButtonTitle->Text(), skipButtonTitle->BaseCharacterSize()));
    skipButton->DesignSize = skipButton->sufficient_size(false, true);
}

bool TutorialView::OnPush(Engine::Vector2 axes) {
    // Only the sign counts: a push turns one slide, however strong it is.
    if (axes.x != 0)
        slideView->Turn(axes.x > 0 ? 1 : -1);
    return true;
}

void TutorialView::OnSkipButton() {
    Audio::PlayClick();
    CloseTutorial();
}

void TutorialView::CloseTutorial() {
    // Logged before Close, while the slide view still knows its current slide; DidClose cleans it.
    LaterServices::Current().LogEvent("Tutorial", hasSeenAll_ ? "Close" : "Skip",
                                      std::to_string(slideView->CurrentSlide()), false);
    Close();
}

void TutorialView::DidClose() {
    // The handlers capture this panel, so they are removed before the slide view is cleaned.
    skipButton->OnButtonClick.Clear();
    slideView->OnSlideOpen = nullptr;
    pageIndicator->SetPageCount(0);
    slideView->Clean();
    Panel::DidClose();
}

void TutorialView::UpdateAppearanceProgress(float progress) {
    alpha = appearanceProgress_ = progress;
    if (progress != 0)
        Layout(parent());
}

// Half of the room beside the slide, but at most one page. With a page of 480 points, a window of
// 800 gives 160 and one of 2000 gives 480.
float TutorialView::FadeBorder() const {
    const float page = slideView->Size(true).x;
    return std::min((Size(true).x - page) / 2, page);
}

// Uses the clip width that OnLayout sets, so it holds after a layout. For the window of 800 it is
// 800 - 320 = 480, one page.
float TutorialView::UnfadedWidth() const {
    return clipPanel->DesignSize.x - 2 * FadeBorder();
}

void TutorialView::OnLayout() {
    Panel::OnLayout();
    constexpr float PageWidth = 320, WidePageWidth = 480;  // points
    const Engine::Vector2 points = Size(true);
    const bool isLandscape = points.x > points.y;
    slideView->DesignSize.x = std::min(isLandscape ? WidePageWidth : PageWidth, points.x);
    clipPanel->leftFade = clipPanel->rightFade = FadeBorder();
    // Up to three pages: the slide and a neighbour on each side.
    clipPanel->DesignSize.x = std::min(points.x, 3 * slideView->Size(true).x);
    // Upright, the dots share their line with the button.
    const float button = skipButton->DesignSize.x + skipButton->BorderMax.x;
    pageIndicator->BorderMin.y =
        isLandscape ? 0 : skipButton->DesignSize.y - pageIndicator->DesignSize.y / 2;
    pageIndicator->BorderMax.x = isLandscape ? 0 : button;
    // In landscape the button's width is kept free on both sides, upright on one: 320 points with
    // a button of 80 leave 240. Dots that need more are hidden.
    const float room = isLandscape ? points.x - 2 * button : points.x - button;
    pageIndicator->alpha = room < pageIndicator->DesignSize.x ? 0 : 1;
}

}  // namespace Corvane::Kelvara2
