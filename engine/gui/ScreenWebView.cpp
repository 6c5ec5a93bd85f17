/*
 * Loads web pages, scrolls them by finger, mouse and wheel, and draws them with a back arrow and a
 * sign of waiting. An address goes from `Load` to `Take`, which opens it as `next_`; `Draw`
 * updates that page each frame, and once the update reports something to show, `TurnPage` puts it
 * in place of `page_`. Scrolling counts the page's lengths from its upper left corner, whereas
 * input and drawing count pixels from the lower left. The page is painted into a picture only when
 * `mustPaint_` asks for it, and the picture is drawn each time.
 */
#include "engine/gui/ScreenWebView.h"

#include "engine/assets/Resources.h"
#include "engine/bridge/Bridge.h"
#include "engine/core/Log.h"
#include "engine/gui/PageElements.h"
#include "engine/gui/ScreenPainter.h"
#include "engine/gui/ScreenWebViews.h"
#include "engine/render/Graphics.h"
#include "engine/render/SeenFrames.h"
#include "engine/runtime/Screen.h"
#include "engine/runtime/TimeState.h"

namespace Engine {

namespace {

constexpr float TapPoints = 8;             // A finger that moves further drags the page.
constexpr float WheelStep = 60;            // Of the page's lengths, a notch.
constexpr float SlowestGlide = 20;         // A slower page stands still.
constexpr float GlideTime = 0.35f;         // Seconds in which the speed falls to 1/e.
constexpr double RestBeforeRelease = 0.1;  // Seconds; who waits longer doesn't fling.
constexpr double WaitingTime = 1.5;  // Seconds in which the sign of a slow server crosses the view.
constexpr float ArrowSide = 40, ArrowGap = 12;  // Points
constexpr const char* Blank = "about:blank";

// "a.html#top" gives "a.html" here and "top" in `PartOf`. Without a mark, `find` gives npos and
// the whole address stays.
std::string WithoutPart(const std::string& address) {
    return address.substr(0, address.find('#'));
}

std::string PartOf(const std::string& address) {
    const size_t mark = address.find('#');
    return mark == address.npos ? "" : address.substr(mark + 1);
}

}  // namespace

ScreenWebView::ScreenWebView(std::string name) : name_(std::move(name)) {
    ScreenWebViews::Current().Add(*this);
}

ScreenWebView::~ScreenWebView() {
    ScreenWebViews::Current().Remove(*this);
}

void ScreenWebView::SetMargins(int left, int top, int right, int bottom) {
    margins_ = {left, top, right, bottom};
}

Rect ScreenWebView::Area() const {
    return Rect::MinMax(static_cast<float>(margins_.left), static_cast<float>(margins_.bottom),
                        static_cast<float>(Screen::Width() - margins_.right),
                        static_cast<float>(Screen::Height() - margins_.top));
}

// --- Pages ---

void ScreenWebView::LoadUrl(const std::string& url) {
    if (url != Blank && !ScreenWebViews::Current().MayLoad(name_, url))
        return;
    // Unlike a followed link, this shows nothing of the old page while the new one loads, and
    // there is no way back to it.
    page_ = nullptr;
    history_.clear();
    Load(url);
}

void ScreenWebView::Load(const std::string& address) {
    // Whatever was still on its way is dropped, so that only the latest address arrives. The flag
    // for returning falls too, which is why `GoBack` sets it after the call.
    next_ = nullptr;
    load_ = nullptr;
    isReturning_ = false;
    if (address == Blank)
        return;
    // The part isn't loaded with the address; it waits here until `TurnPage` scrolls to it.
    part_ = PartOf(address);
    load_ = WebContent::Load(WithoutPart(address), [this](WebContent& content) { Take(content); });
}

void ScreenWebView::Take(const WebContent& content) {
    next_ = WebPage::Open(content);
    // Content that makes no page is replaced by the failure text, so that the waiting ends in any
    // case.
    if (!next_)
        next_ = MakeFailure(content.address, "");
    load_ = nullptr;
}

std::unique_ptr<WebPage> ScreenWebView::MakeFailure(const std::string& address,
                                                    const std::string& reason) const {
    Log::Warning("ScreenWebView: no page at " + address + reason);
    return WebPage::OpenText(failureText_);
}

void ScreenWebView::Follow(const std::string& address) {
    const std::string part = PartOf(address);
    // A link into the page that is already shown only scrolls. The visit is noted all the same, so
    // the back arrow leads to where the reader was.
    if (!part.empty() && WithoutPart(address) == page_->Address()) {
        history_.push_back({page_->Address(), scroll_});
        part_ = part;
        return ScrollToPart();
    }
    if (address.starts_with("mailto:")) {
        Bridge::Current().Addresses().Open(address);
        return;
    }
    const bool isLocal = address.starts_with("file:");
    // Only a page that is itself a local file may lead to local files.
    if (isLocal && !page_->Address().starts_with("file:"))
        return Log::Warning("ScreenWebView: a server's page may not open " + address);
    if (!ScreenWebViews::Current().MayLoad(name_, address))
        return;
    // Links with other schemes do nothing.
    if (isLocal || address.starts_with("http://") || address.starts_with("https://"))
        Load(address);
}

void ScreenWebView::ScrollToPart() {
    // The part is used up even if the page has no such place; then the scroll stays as it is.
    if (const auto place = page_->PlaceOf(std::exchange(part_, ""))) {
        scroll_ = {0, *place};
        speed_ = {};
        mustPaint_ = true;
    }
}

// The history must not be empty. A visit to the same page needs no loading and is taken off at
// once.
void ScreenWebView::GoBack() {
    const Visit& before = history_.back();
    if (before.address == page_->Address()) {
        scroll_ = before.scroll;
        mustPaint_ = true;
        history_.pop_back();
    } else if (ScreenWebViews::Current().MayLoad(name_, before.address)) {
        Load(before.address);
        // The visit stays in the history until `TurnPage` takes its scroll from it, so nothing is
        // lost if another load comes in between.
        isReturning_ = true;
    }
}

// --- Fingers, mouse and wheel ---

Vector2 ScreenWebView::PlaceInPage(Vector2 position) const {
    // Turns y around: with the upper edge at 700, 2 pixels per point and a scroll of 30, a press
    // at y = 500 lies at 30 + (700 - 500) / 2 = 130 in the page.
    const Rect area = Area();
    return scroll_ +
           Vector2{position.x - area.x, area.yMax() - position.y} / Screen::PixelsPerPoint();
}

void ScreenWebView::Press(Vector2 position) {
    isTap_ = speed_ == Vector2{};  // Else it only stops the page.
    isHeld_ = true;
    speed_ = {};
    pressed_ = last_ = position;
    lastTime_ = TimeState::Current().Real();
}

void ScreenWebView::Drag(Vector2 position) {
    const float scale = Screen::PixelsPerPoint();
    // Small trembling doesn't spoil a tap: at 2 pixels per point, anything under 16 pixels is
    // ignored. `last_` stays at the press meanwhile, so the page then catches up with the finger.
    if (isTap_ && (position - pressed_).Length() < TapPoints * scale)
        return;
    isTap_ = false;
    const double now = TimeState::Current().Real();
    // The page goes with the finger, so the scroll goes against it: 30 pixels upwards at 2 per
    // point scroll 15 further down.
    const Vector2 way = Vector2{last_.x - position.x, position.y - last_.y} / scale;
    // Two moves at the same time would divide by zero. Otherwise the mean with the earlier speed
    // evens out jumps: 100 and then 300 give 200.
    if (now > lastTime_) {
        const Vector2 speed = way / static_cast<float>(now - lastTime_);
        speed_ = speed_ == Vector2{} ? speed : (speed_ + speed) / 2;
    }
    scroll_ = scroll_ + way;
    last_ = position;
    lastTime_ = now;
    mustPaint_ = true;
}

void ScreenWebView::Release() {
    isHeld_ = false;
    // The time is that of the last move, so a finger that rested before it was lifted leaves no
    // speed for `Glide`.
    if (TimeState::Current().Real() - lastTime_ > RestBeforeRelease)
        speed_ = {};
    if (!isTap_ || !page_)
        return;
    // The arrow lies above the page, so it comes before any link under it. The place of the press
    // counts, not that of the release.
    if (!history_.empty() && BackArrow().Contains(pressed_))
        return GoBack();
    if (const auto link = page_->LinkAt(PlaceInPage(pressed_)))
        Follow(*link);
}

void ScreenWebView::Turn(float steps) {
    speed_ = {};
    // May go beyond the ends of the page; `HoldScroll` brings it back before drawing.
    scroll_.y -= steps * WheelStep;
    mustPaint_ = true;
}

void ScreenWebView::Glide() {
    if (isHeld_ || speed_ == Vector2{})
        return;
    const auto time = static_cast<float>(TimeState::Current().Delta());
    scroll_ = scroll_ + speed_ * time;
    // The exponential makes the slowing independent of the frame rate. A speed of 1000 is about
    // 368 after 0.35 seconds and falls below 20, where it stops, after about 1.4.
    speed_ = speed_ * std::exp(-time / GlideTime);
    if (speed_.Length() < SlowestGlide)
        speed_ = {};
    mustPaint_ = true;
}

// --- Drawing ---

void ScreenWebView::HoldScroll() {
    const Vector2 room = Area().Size() / Screen::PixelsPerPoint();
    const float width = page_ ? static_cast<float>(page_->Width()) : 0;
    const float height = page_ ? PageHeight() : 0;
    // A page of 1500 in a view of 600 scrolls from 0 to 900. One that is smaller than the view has
    // 0 as its only place.
    scroll_.x = std::clamp(scroll_.x, 0.0f, std::max(0.0f, width - room.x));
    scroll_.y = std::clamp(scroll_.y, 0.0f, std::max(0.0f, height - room.y));
}

// As soon as there is a way back, the page gets 40 + 2 * 12 = 64 more at its end, so that its last
// lines can be scrolled clear of the arrow.
float ScreenWebView::PageHeight() const {
    return static_cast<float>(page_->Height()) + (history_.empty() ? 0 : ArrowSide + 2 * ArrowGap);
}

void ScreenWebView::PreparePages() {
    const Vector2 room = Area().Size() / Screen::PixelsPerPoint();
    const auto update = [&](WebPage& page) {
        page.SetSize(static_cast<int>(room.x), static_cast<int>(room.y), Screen::PixelsPerPoint());
        return page.Update(TimeState::Current().Real());
    };
    const auto updateOrReplace = [&](std::unique_ptr<WebPage>& page) {
        try {
            return page && update(*page);
        } catch (const PageElements::TooMuch& reason) {
            // The page that threw can't be used any more. Its address is read before the failure
            // page takes its place, and that one is updated at once.
            page = MakeFailure(page->Address(), std::string(": ") + reason.what());
            return update(*page);
        }
    };
    if (updateOrReplace(next_))
        TurnPage();
    // Adds to an earlier wish to paint, such as that of `TurnPage`, and never takes it back.
    mustPaint_ |= updateOrReplace(page_);
}

void ScreenWebView::TurnPage() {
    Vector2 place;
    // On the way back, the visit gives its scroll and leaves the history. Otherwise the page being
    // left is noted with its own, and the new one starts at the top.
    if (std::exchange(isReturning_, false)) {
        place = history_.back().scroll;
        history_.pop_back();
    } else if (page_ && page_->Address() != Blank) {
        history_.push_back({page_->Address(), scroll_});
    }
    page_ = std::move(next_);
    scroll_ = place;
    speed_ = {};
    // A finger still down was meant for the old page and must not follow a link of the new one.
    isTap_ = false;
    mustPaint_ = true;
    if (!part_.empty())
        ScrollToPart();
}

void ScreenWebView::Draw() {
    const Rect area = Area();
    const int width = static_cast<int>(area.width), height = static_cast<int>(area.height);
    if (width <= 0 || height <= 0)
        return;
    // Pages load and glide on even in frames that aren't drawn. The scroll is held last, since
    // both steps before it can change the page's height or the scroll itself.
    PreparePages();
    Glide();
    HoldScroll();
    if (!Graphics::HasContext() || !SeenFrames::Drawing())
        return;
    if (page_) {
        // A new picture is empty, so it has to be painted whatever else happened.
        if (!picture_ || picture_->Width() != width || picture_->Height() != height) {
            picture_ = Make<RenderTarget>(width, height, 0, RenderFormat::ARGB32);
            mustPaint_ = true;
        }
        if (std::exchange(mustPaint_, false))
            Paint();
        ScreenPainter::DrawTarget(picture_, {area.x, area.y}, alpha_);
    }
    if (!history_.empty())
        DrawBackArrow();
    if (load_ || next_)
        DrawWaiting(area);
}

void ScreenWebView::Paint() {
    const Rect whole = {0, 0, static_cast<float>(picture_->Width()),
                        static_cast<float>(picture_->Height())};
    // The caller may be drawing into a target of his own, which has to be active again afterwards.
    RenderTarget* before = RenderTarget::Active();
    RenderTarget::SetActive(picture_.Get());
    page_->Draw(scroll_, whole.Size());
    DrawThumb(whole);
    RenderTarget::SetActive(before);
}

/// Shows how much of the page is in view.
void ScreenWebView::DrawThumb(const Rect& area) const {
    const float scale = Screen::PixelsPerPoint();
    const float height = PageHeight() * scale;
    // A page that fits, give or take a pixel of rounding, needs no thumb, and the division below
    // never meets zero.
    if (height <= area.height + 1)
        return;
    const float length = std::max(24 * scale, area.height * area.height / height);
    // The scroll's share of its whole way becomes the thumb's share of its own. In a view of 600
    // with a page of 2400 pixels, the thumb is 150 long; at a scroll of 900 of 1800 it lies 225
    // from the top.
    const float top = scroll_.y * scale / (height - area.height) * (area.height - length);
    const float width = std::round(3 * scale);
    ScreenPainter::Fill(
        {area.width - 2 * width, std::round(area.height - top - length), width, std::round(length)},
        {0.5f, 0.5f, 0.5f, 0.6f});
}

/// A strip runs along the upper edge until a page comes.
void ScreenWebView::DrawWaiting(const Rect& area) const {
    const auto way =
        static_cast<float>(std::fmod(TimeState::Current().Real(), WaitingTime) / WaitingTime);
    const float length = area.width / 4, height = std::round(2 * Screen::PixelsPerPoint());
    // Comes in from outside on the left and goes out wholly on the right: in a view 400 wide at 0,
    // the strip is 100 long and its left end runs from -100 to 400.
    const float left = area.x + (area.width + length) * way - length;
    ScreenPainter::Fill(Rect::MinMax(std::max(area.x, left), area.yMax() - height,
                                     std::min(area.xMax(), left + length), area.yMax()),
                        {0.5f, 0.6f, 0.75f, alpha_});
}

// Both the drawing and `Release` ask here, so what is seen is also what can be pressed. These are
// pixels of the screen, so the arrow doesn't scroll with the page.
Rect ScreenWebView::BackArrow() const {
    const float scale = Screen::PixelsPerPoint();
    const Rect area = Area();
    const float gap = std::round(ArrowGap * scale), side = std::round(ArrowSide * scale);
    return {area.x + gap, area.y + gap, side, side};
}

void ScreenWebView::DrawBackArrow() const {
    const Rect button = BackArrow();
    ScreenPainter::Fill(button, {0.16f, 0.22f, 0.34f, 0.9f * alpha_});
    TextStyle style;
    style.Font = Resources::Load<Font>("Fonts/Sans");
    style.FontSize = static_cast<int>(button.height * 0.6f);
    // Without the font the button stays plain, but it still works.
    if (!style.Font)
        return;
    const TextLayout arrow(std::string_view("←"), style);
    ScreenPainter::DrawText(arrow, style,
                            {std::round(button.Center().x - arrow.Width() / 2),
                             std::round(button.Center().y + arrow.Height() / 2)},
                            {1, 1, 1, alpha_}, button);
}

}  // namespace Engine
