/*
 * Drives a button whose caption, width and border follow a state. Captions are kept per state in a
 * map, so a text can be set for a state that is not shown yet. A state change either takes effect
 * at once or becomes a queue of animation steps, which OnFrame advances until it ends. The held
 * animator is also the flag that an animation is running.
 */
#include "app/screens/packs/StoreActionButton.h"

#include <fmt/format.h>

#include <cmath>

#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/device/LaterServices.h"

ENGINE_REGISTER(Corvane::Kelvara2::StoreActionButton, "StoreActionButton")

namespace Corvane::Kelvara2 {

namespace {

constexpr float FadeSpeed = 10;    // a second
constexpr float WidthSpeed = 100;  // points a second

std::string Common(const char* key) {
    return LaterServices::Current().Localize(key, "common");
}

}  // namespace

void StoreActionButton::Describe(Engine::ClassBuilder<StoreActionButton>&) {}

void StoreActionButton::OnCreate() {
    TextButton::OnCreate();
    texts_[ButtonState::Open] = Common("COMMON_OPEN");
    texts_[ButtonState::Pause] = Common("COMMON_PAUSE");
    OnButtonClick.Set([this](Button&) { OnClick(); });
    // The state is Undefined already, so only the immediate flag gets past the early return and
    // sets the first width and alphas.
    SetState(ButtonState::Undefined, true);
}

void StoreActionButton::OnClick() {
    if (!IsAnimating())
        Clicked.Raise(GetNode()->Name());
}

void StoreActionButton::OnFrame() {
    TextButton::OnFrame();
    if (!animator_)
        return;
    animator_->Update(Engine::Time::Delta());
    // Letting go of the ended animator makes IsAnimating false, which lets clicks and progress
    // through again.
    if (animator_->HasEnded())
        animator_ = nullptr;
}

// --- Captions ---

void StoreActionButton::SetText(ButtonState state, const std::string& text) {
    texts_[state] = text;
    // During an animation the text is only stored; the queue calls ShowCaption later, which reads
    // the map at that moment.
    if (state == state_ && !IsAnimating())
        ShowCaption();
}

std::string StoreActionButton::GetText(ButtonState state) const {
    const auto text = texts_.find(state);
    return text != texts_.end() ? text->second : "";
}

float StoreActionButton::GetDesiredWidth(ButtonState state) const {
    return TextButton::GetDesiredWidth(GetText(state), state == ButtonState::Install && HasIcon());
}

void StoreActionButton::SetProgress(float progress) {
    if (IsAnimating())
        return;
    // The rounded percentage picks the captions: 0.456 gives 46, so Download reads pause and Pause
    // reads resume, both with " (46%)". 0.996 rounds to 100 and shows the extraction texts, 0.004
    // rounds to 0 and offers install or update.
    const int percent = int(std::lrint(progress * 100));
    const std::string share = fmt::format(" ({}%)", percent);
    SetText(ButtonState::Download,
            percent == 100 ? Common("COMMON_EXTRACTING") : Common("COMMON_PAUSE") + share);
    SetText(ButtonState::Pause, percent == 0
                                    ? Common(prevInstalled ? "COMMON_UPDATE" : "COMMON_INSTALL")
                                : percent == 100 ? Common("COMMON_EXTRACT")
                                                 : Common("COMMON_RESUME") + share);
}

void StoreActionButton::ShowCaption() {
    if (Caption())
        Caption()->SetText(GetText(state_));
    SetIsIconActive(false);
    SetWidth(GetDesiredWidth(state_));
}

// --- States ---

void StoreActionButton::SetState(ButtonState state, bool immediately) {
    // During an animation state_ still holds the old state, so asking for that one again must go
    // on: it calls the running change off.
    if (state == state_ && !IsAnimating() && !immediately)
        return;
    if (!immediately && GetNode()->ActiveInHierarchy())
        return Animate(state);
    // A queue left running would later put its own target into state_. It may also have stopped
    // half faded, hence the full reset of the alphas below.
    animator_ = nullptr;
    state_ = state;
    ShowCaption();
    SetTextAlpha(1);
    SetBorderAlpha(state == ButtonState::Wait ? 0 : 1);
}

void StoreActionButton::Animate(ButtonState toState) {
    const auto fadeText = [this](float alpha) { SetTextAlpha(alpha); };
    const auto fadeBorder = [this](float alpha) { SetBorderAlpha(alpha); };
    const float newWidth = GetDesiredWidth(toState);
    std::shared_ptr<Animator> border;
    // Into Wait the border fades out and ShowCaption sets the width later. Out of Wait the width
    // jumps while the border is invisible, then the border fades in. Otherwise the width glides:
    // from 80 to 130 points in half a second.
    if (toState == ButtonState::Wait) {
        border = Animator::Lerp(1, 0, FadeSpeed, fadeBorder);
    } else if (state_ == ButtonState::Wait) {
        border = Animator::Queue({Animator::Single([=, this] { SetWidth(newWidth); }),
                                  Animator::Lerp(0, 1, FadeSpeed, fadeBorder)});
    } else {
        border =
            Animator::Lerp(Width(), newWidth, WidthSpeed, [this](float width) { SetWidth(width); });
    }
    // Starts from the present text alpha, so that replacing a running animation does not make the
    // text flash up. The steps run after this function has returned, so they hold copies of
    // toState and newWidth.
    animator_ = Animator::Queue({Animator::Lerp(TextAlpha(), 0, FadeSpeed, fadeText), border,
                                 Animator::Single([=, this] {
                                     // The state changes only here, with the text invisible; until
                                     // then State() returns the old one.
                                     state_ = toState;
                                     ShowCaption();
                                     SetTextAlpha(0);
                                 }),
                                 Animator::Lerp(0, 1, FadeSpeed, fadeText)});
}

}  // namespace Corvane::Kelvara2
