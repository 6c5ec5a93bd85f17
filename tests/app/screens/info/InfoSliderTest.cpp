/*
 * Sends events to the info slider, moves it by fixed time steps and compares the states it passes
 * through with tables. SliderInTest notes the state after each step and writes "swap" when the
 * slider asks for the new section, so one string shows both the movement and the moment the
 * content changed. The tests cover single events from rest, events that interrupt a movement, and
 * a change of length.
 */
#include "app/screens/info/InfoSlider.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/EnumNames.h"

namespace Corvane::Kelvara2 {
namespace {

using enum InfoSlider::Event;

// Positions are offsets from fully open. With a length of 400, hidden is at -400, and closed lies
// one button strip above that, so the button stays in view.
constexpr float Length = 400, Strip = InfoSlider::ButtonStrip;
constexpr float AtOpen = 0, AtClosed = Strip - Length, AtHidden = -Length;

/// A slider that writes down its states and where another section came into view ("swap").
struct SliderInTest : InfoSlider {
    // Goes to the start state without a movement, so a case begins at rest. ShowSection is set
    // last, which keeps a swap on the way to the start out of `seen`.
    explicit SliderInTest(SliderState start) {
        SetLength(Length);
        Reset();
        if (start != SliderState::HIDDEN)
            Handle(start == SliderState::OPENED ? Open : Close, false);
        ShowSection = [this] { seen.emplace_back("swap"); };
    }

    // Leaves out repeats, so a state that lasts for fifty frames is one word in the path. After a
    // "swap" the same state is written again.
    void Note() {
        const std::string state(Engine::EnumName(State()));
        if (seen.empty() || seen.back() != state)
            seen.push_back(state);
    }
    // The state is noted before the first Update too, since Handle can change it at once. Two
    // seconds let a movement finish; a short time leaves it on its way.
    void Do(Event event, float seconds = 2) {
        Handle(event);
        Note();
        for (float time = 0; time < seconds; time += 0.02f) {
            Update(0.02f);
            Note();
        }
    }

    std::vector<std::string> seen;
};

std::string Path(const std::vector<std::string>& seen) {
    std::string path;
    for (const std::string& state : seen)
        path += (path.empty() ? "" : " ") + state;
    return path;
}

// A path that begins with "swap" changed its section inside Handle, before a state was noted. An
// open slider that gets another section to read closes first, swaps and opens again.
TEST(InfoSlider, MovesAsItsTableSays) {
    struct Case {
        SliderState from;
        InfoSlider::Event event;
        const char* path;
        float end;
    };
    using enum SliderState;
    const Case cases[] = {// A section is chosen for the first time: the facts go first.
                          {HIDDEN, ChooseToRead, "HIDDEN swap HIDE2OPEN OPENED", AtOpen},
                          {HIDDEN, ChooseToLook, "HIDDEN swap CLOSED", AtClosed},
                          {CLOSED, ChooseToRead, "swap CLOSE2OPEN OPENED", AtOpen},
                          {CLOSED, ChooseToLook, "swap CLOSED", AtClosed},
                          // Another one: the content changes while nobody sees it.
                          {OPENED, ChooseToRead, "OPEN2CLOSE swap CLOSE2OPEN OPENED", AtOpen},
                          {OPENED, ChooseToLook, "OPEN2CLOSE swap CLOSED", AtClosed},
                          {OPENED, Toggle, "OPEN2CLOSE CLOSED", AtClosed},
                          {CLOSED, Toggle, "swap CLOSE2OPEN OPENED", AtOpen},
                          {HIDDEN, Toggle, "HIDDEN", AtHidden},
                          {OPENED, Close, "OPEN2CLOSE CLOSED", AtClosed},
                          {OPENED, Hide, "OPEN2HIDE HIDDEN", AtHidden},
                          {CLOSED, Hide, "CLOSE2HIDE HIDDEN", AtHidden}};
    for (const Case& c : cases) {
        SliderInTest slider(c.from);
        slider.Do(c.event);
        EXPECT_EQ(Path(slider.seen), c.path);
        // The comparison is exact: a finished movement must set its end position, not come close
        // to it.
        EXPECT_EQ(slider.Position(), c.end) << c.path;
        EXPECT_FALSE(slider.IsChangingSection()) << c.path;
    }
}

// The second event comes about five frames after the first. The slider must then start from its
// present position instead of jumping to the beginning of the new movement.
TEST(InfoSlider, GoesOnFromWhereItIsWhenSomethingElseIsWanted) {
    struct Case {
        SliderState from;
        InfoSlider::Event first, second;
        const char* path;
        float end;
    };
    using enum SliderState;
    // An Open or Close that interrupts continues as HIDE2OPEN or HIDE2CLOSE, whichever end the
    // slider had left. A Toggle during opening changes nothing.
    const Case cases[] = {
        {OPENED, Close, Open, "OPEN2CLOSE swap HIDE2OPEN OPENED", AtOpen},
        {OPENED, ChooseToRead, Close, "OPEN2CLOSE HIDE2CLOSE CLOSED", AtClosed},
        {CLOSED, ChooseToRead, ChooseToLook, "swap CLOSE2OPEN OPEN2CLOSE swap CLOSED", AtClosed},
        {CLOSED, ChooseToRead, Toggle, "swap CLOSE2OPEN OPENED", AtOpen},
        // The facts' end must not open what was closed meanwhile.
        {HIDDEN, ChooseToRead, Close, "HIDDEN HIDE2CLOSE CLOSED", AtClosed}};
    for (const Case& c : cases) {
        SliderInTest slider(c.from);
        slider.Do(c.first, 0.1f);
        const float between = slider.Position();
        // Handle may change the state but not the position; moving is left to Update.
        slider.Handle(c.second);
        EXPECT_EQ(slider.Position(), between) << c.path;
        slider.Note();
        slider.Update(0.02f);
        // One frame may cover at most what the full length takes in MoveTime, with one point to
        // spare. A jump would be far more than that.
        EXPECT_NEAR(slider.Position(), between, Length * 0.02f / InfoSlider::MoveTime + 1)
            << c.path;
        for (int i = 0; i < 100; ++i) {
            slider.Update(0.02f);
            slider.Note();
        }
        EXPECT_EQ(Path(slider.seen), c.path);
        EXPECT_EQ(slider.Position(), c.end) << c.path;
    }
}

TEST(InfoSlider, KeepsItsPlaceWhenTheScreenTurns) {
    using enum SliderState;
    // At rest the slider takes the place that belongs to its state in the new length at once,
    // without an Update.
    for (const auto& [state, end] :
         {std::pair(OPENED, 0.0f), {CLOSED, Strip - 300}, {HIDDEN, -300.0f}}) {
        SliderInTest slider(state);
        slider.SetLength(300);
        EXPECT_EQ(slider.Position(), end) << Engine::EnumName(state);
    }
    // A slider that was closing is put straight at its closed end, as its half-way position meant
    // something in the old length only.
    SliderInTest slider(OPENED);
    slider.Do(Close, 0.1f);
    slider.SetLength(300);
    EXPECT_EQ(slider.Position(), Strip - 300) << "on its way there";
}

}  // namespace
}  // namespace Corvane::Kelvara2
