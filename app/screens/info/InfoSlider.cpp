/*
 * Runs the slider as a state machine driven by a table. `Handle` finds the row for the event and
 * the present state and queues its steps; `DoNextStep` takes them one by one, and a step that
 * takes time continues the queue from its animation's `OnFinish`. `Move` sets begin, end and
 * state, so `Position` and `Progress` need only the running value of `move_`. Timed steps get
 * their time from `Update`.
 */
#include "app/screens/info/InfoSlider.h"

#include <algorithm>
#include <cmath>
#include <optional>

namespace Corvane::Kelvara2 {

using enum SliderState;
using MathLib::Curve;

struct InfoSlider::Row {
    /// None: any other state.
    std::optional<SliderState> from;
    Event event;
    std::vector<Step> steps;
    bool withFacts = false;  // only while these are shown
};

/// The first row that fits counts. In a state and event without a row nothing happens.
const std::vector<InfoSlider::Row>& InfoSlider::Table() {
    using enum Event;
    // For one event, rows with a state stand before the row without one, and rows with facts
    // before their twins without; in another order the general row would hide the special one.
    constexpr Step Facts{Step::HideFacts}, Swap{Step::ShowSection};
    constexpr auto Go = [](SliderState move) { return Step{Step::Move, move}; };
    constexpr Step CloseAtOnce{Step::MoveAtOnce, HIDE2CLOSE};
    static const std::vector<Row> table{
        {CLOSED, Open, {Swap, Go(CLOSE2OPEN)}},
        {{}, Open, {Swap, Go(HIDE2OPEN)}},
        {OPENED, Close, {Go(OPEN2CLOSE)}},
        {{}, Close, {Go(HIDE2CLOSE)}},
        {OPENED, Hide, {Go(OPEN2HIDE)}},
        {{}, Hide, {Go(CLOSE2HIDE)}},
        {CLOSED, Toggle, {Swap, Go(CLOSE2OPEN)}},
        {OPENED, Toggle, {Go(OPEN2CLOSE)}},
        {HIDDEN, ChooseToRead, {Facts, Swap, Go(HIDE2OPEN)}, true},
        {HIDDEN, ChooseToRead, {Swap, Go(HIDE2OPEN)}},
        {CLOSED, ChooseToRead, {Swap, Go(CLOSE2OPEN)}},
        {{}, ChooseToRead, {Go(OPEN2CLOSE), Swap, Go(CLOSE2OPEN)}},
        {HIDDEN, ChooseToLook, {Facts, Swap, CloseAtOnce}, true},
        {HIDDEN, ChooseToLook, {Swap, CloseAtOnce}},
        {CLOSED, ChooseToLook, {Swap, CloseAtOnce}},
        {{}, ChooseToLook, {Go(OPEN2CLOSE), Swap, CloseAtOnce}},
    };
    return table;
}

namespace {

SliderState EndOf(SliderState state) {
    switch (state) {
        case HIDE2OPEN:
        case CLOSE2OPEN:
            return OPENED;
        case OPEN2CLOSE:
        case HIDE2CLOSE:
            return CLOSED;
        case OPEN2HIDE:
        case CLOSE2HIDE:
            return HIDDEN;
        default:
            return state;
    }
}

}  // namespace

void InfoSlider::Handle(Event event, bool animated) {
    const auto row = std::ranges::find_if(Table(), [&](const Row& r) {
        return r.event == event && (!r.from || r.from == state_) &&
               (!r.withFacts || FactProgress() != 0);
    });
    // A `Toggle` during a move, for example, has no row and leaves the queued steps as they are.
    if (row == Table().end())
        return;
    // Otherwise the end of an earlier `HideFacts` would take a step of the new row too early.
    facts_.OnFinish = nullptr;
    steps_.assign(row->steps.rbegin(), row->steps.rend());
    isAnimated_ = animated;
    // Only a close with more steps behind it counts: choosing a section while open, not the single
    // close of `Toggle`.
    isChangingSection_ = row->steps.front().move == OPEN2CLOSE && row->steps.size() > 1;
    DoNextStep();
}

void InfoSlider::DoNextStep() {
    if (steps_.empty()) {
        isChangingSection_ = false;
        return;
    }
    const Step step = steps_.back();
    steps_.pop_back();
    switch (step.kind) {
        case Step::HideFacts:
            facts_.OnFinish = [this] {
                facts_.OnFinish = nullptr;
                DoNextStep();
            };
            return facts_.StartAnimation(0, 1, Curve::Linear, MoveTime);
        case Step::ShowSection:
            if (ShowSection)
                ShowSection();
            return DoNextStep();
        default:
            return Move(step.move, isAnimated_ && step.kind == Step::Move);
    }
}

void InfoSlider::Move(SliderState move, bool animated) {
    // Read before the ends and the animation change, since it depends on them. With length 300, a
    // close that comes halfway through opening starts at -129, between -258 and 0.
    begin_ = Position();
    end_ = PositionOf(move);
    state_ = move;
    move_.OnFinish = [this] {
        state_ = EndOf(state_);
        DoNextStep();
    };
    move_.StartAnimation(1, 0, Curve::Linear, animated ? MoveTime : 0);
}

void InfoSlider::Reset() {
    steps_.clear();
    isChangingSection_ = false;
    // Cleared first, so that ending the animations here can't continue a queue or change the
    // state.
    move_.OnFinish = facts_.OnFinish = nullptr;
    move_.StartAnimation(1, 1, Curve::Linear, 0);
    facts_.StartAnimation(1, 1, Curve::Linear, 0);
    state_ = HIDDEN;
    begin_ = end_ = PositionOf(state_);
}

void InfoSlider::SetLength(float length) {
    length_ = length;
    // With both ends equal the position no longer depends on the animation, though the state still
    // changes only when that finishes.
    begin_ = end_ = PositionOf(state_);
}

void InfoSlider::Update(float seconds) {
    if (move_.Processing())
        move_.Update(seconds);
    if (facts_.Processing())
        facts_.Update(seconds);
}

void InfoSlider::MoveFacts(float progress) {
    facts_.StartAnimation(progress, FactProgress(), Curve::Linear, MoveTime);
}

bool InfoSlider::IsOpenOrOpening() const {
    return EndOf(state_) == OPENED;
}

float InfoSlider::PositionOf(SliderState state) const {
    const SliderState end = EndOf(state);
    // A length of 300 gives 0 open, -258 closed and -300 hidden.
    return end == OPENED ? 0 : end == CLOSED ? ButtonStrip - length_ : -length_;
}

float InfoSlider::Position() const {
    return std::lerp(begin_, end_, move_.Current());
}

float InfoSlider::Progress() const {
    return EndOf(state_) == HIDDEN ? 1 - move_.Current() : move_.Current();
}

}  // namespace Corvane::Kelvara2
