#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "foundation/motion/AnimatedEntity.h"

namespace Corvane::Kelvara2 {

/// Where the information panel's slider is, or from where to where it moves. Closed, only the strip
/// with its button shows; hidden, nothing does.
enum class SliderState : int32_t {
    OPENED,
    CLOSED,
    HIDDEN,
    OPEN2HIDE,
    OPEN2CLOSE,
    CLOSE2HIDE,
    HIDE2OPEN,
    CLOSE2OPEN,
    HIDE2CLOSE
};

/// The moves of the information panel's slider: the table in InfoSlider.cpp has all of them. Each
/// begins where the slider stands, and a new one takes the place of all that was left of the last.
/// Positions are points along its axis: 0 open, negative towards the edge of the screen.
class InfoSlider {
public:
    static constexpr float MoveTime = 0.3f;  // seconds
    static constexpr float ButtonStrip = 42;

    enum class Event {
        Open,
        Close,
        Hide,
        ChooseToRead,  ///< another section, whose content shall be shown
        ChooseToLook,  ///< another section, about what the sky shows
        Toggle
    };

    /// The chosen section's view takes the place of the last one. Happens while it can't be seen.
    std::function<void()> ShowSection;

    void Handle(Event event, bool animated = true);
    /// For another object: hidden, with facts.
    void Reset();
    /// Along the axis, with the strip. A move that is on its way ends at once.
    void SetLength(float length);
    void Update(float seconds);

    SliderState State() const { return state_; }
    bool IsOpenOrOpening() const;
    float Position() const;
    /// 1 when a move has arrived, but 0 when it has hidden the slider.
    float Progress() const;
    /// It closes in order to change its content.
    bool IsChangingSection() const { return isChangingSection_; }

    // The strip with facts stands in the slider's place while that is hidden, and leaves first.

    float FactProgress() const { return facts_.Current(); }
    bool AreFactsMoving() const { return facts_.Processing(); }
    void MoveFacts(float progress);

private:
    struct Step {
        enum Kind { HideFacts, ShowSection, Move, MoveAtOnce } kind;
        SliderState move = SliderState::OPENED;
    };
    struct Row;
    static const std::vector<Row>& Table();

    void DoNextStep();
    void Move(SliderState move, bool animated);
    float PositionOf(SliderState state) const;

    SliderState state_ = SliderState::OPENED;
    std::vector<Step> steps_;  // that are left, the next one last
    bool isAnimated_ = true;
    bool isChangingSection_ = false;
    float length_ = 0;
    float begin_ = 0, end_ = 0;
    MathLib::AnimatedFloat move_, facts_;
};

}  // namespace Corvane::Kelvara2
