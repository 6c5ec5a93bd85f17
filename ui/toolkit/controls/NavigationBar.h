#pragma once

#include "engine/assets/Template.h"
#include "ui/toolkit/controls/Control.h"

namespace Corvane::Interface {

/// A title bar: a title that keeps clear of what stands left and right of it. Each of the three is
/// made from a template, and may be missing.
class NavigationBar : public Control {
    ENGINE_CLASS(NavigationBar)

public:
    Engine::Ref<Engine::Template> leftObject;
    Engine::Ref<Engine::Template> centerObject;
    Engine::Ref<Engine::Template> rightObject;

    // What was made of them.
    Engine::Ref<Control> LeftControl;
    Engine::Ref<Control> CenterControl;
    Engine::Ref<Control> RightControl;

    /// Makes the three, once. For those who need them before the bar's own creation hook has run.
    virtual void ForceInit();

    void OnCreate() override;
    void OnLayout() override;

private:
    Control* MakeControl(const Engine::Ref<Engine::Template>& original);
    // The width that a side control takes from the bar, in the bar's points.
    float RoomOf(const Control& side, float border) const;

    bool isCenterText_ = false;  // Centred: it stays in the middle of the bar.
    Engine::Vector2 originalCenterMinBorder_;
    Engine::Vector2 originalCenterMaxBorder_;
    bool initDone_ = false;
    float centerMinBorder_ = 0;
    float centerMaxBorder_ = 0;
};

}  // namespace Corvane::Interface
