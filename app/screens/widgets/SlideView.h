#pragma once

#include <cstdint>
#include <functional>

#include "ui/toolkit/widgets/ClippingPanel.h"
#include "ui/toolkit/widgets/Glide.h"

namespace Corvane::Interface {

/// Shows one slide at a time; fingers drag to the next one, the wheel turns to it. A subclass says
/// how many there are and puts the one that is asked for into `item`.
class SlideView : public Control {
    ENGINE_CLASS(SlideView)

public:
    /// 0: horizontal, 1: vertical.
    int Dimension = 0;
    std::function<void(int slide)> OnSlideOpen;
    /// Made at the first layout when the template has none.
    Engine::Ref<ClippingPanel> clippingPanel;

    int CurrentSlide() const { return currentSlide_; }
    /// Without an animation.
    void SetCurrentSlide(int slide);
    /// To the next one, or back by -1, as far as there are any.
    void Turn(int way);
    /// Points along the axis; 0 without a slide.
    float ItemSize() const;
    /// Begins with the first slide.
    void Init();
    void Clean();

    void OnFrame() override {}
    virtual int ItemCount() { return 0; }
    virtual void UpdateItem(int /*index*/) {}
    virtual void UpdateButton(int /*index*/) {}

    void OnClick(Engine::Vector2) override {}
    void OnEnd() override;
    void OnMove(Engine::Vector2 pos, Engine::Vector2 deltaPos) override;
    void OnSlide(Engine::Vector2 pos, Engine::Vector2 deltaPos, float deltaTime) override;
    void OnWheel(float notches) override;
    bool TakesWheel() const override { return true; }
    void OnLayout() override;

protected:
    /// As the slightest fling does: the end of this touch leads to the next slide, or back by -1.
    void Push(int way);
    /// How far a slow drag has to go to turn the slide; 1 is a whole one.
    virtual float TurningDrag() const { return 0.5f; }

    Engine::Ref<Control> item;
    Engine::Ref<Control> nextItem;  // For subclasses

private:
    enum class State : int32_t { NORMAL, DRAG, SWIPE, SLIDE };

    float Along(Engine::Vector2 v) const { return Dimension == 0 ? v.x : v.y; }
    void Drag(float way);
    void StopAnimation();
    void Animate();
    void MakeClippingPanel();
    void PlaceItem();

    int currentSlide_ = 0;
    int targetSlide_ = 0;
    State state_ = State::NORMAL;
    float scrollPosition_ = 0;  // Points, positive towards the next slide
    float slideStartPosition_ = 0;
    float distanceToSlide_ = 0;
    float slideAnimation_ = 0;  // From 0 to the time of half a slide
    Notches notches_;
};

}  // namespace Corvane::Interface
