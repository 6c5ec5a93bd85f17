#pragma once

#include <vector>

#include "app/calendar/CalendarProvider.h"
#include "app/calendar/screens/CalendarSubview.h"
#include "foundation/motion/AnimatedEntity.h"
#include "ui/toolkit/controls/Panel.h"
#include "ui/toolkit/widgets/ClippingPanel.h"

namespace Corvane::Kelvara2 {

/// A panel with a stack of pages, of which the last one is shown. A new page slides in from the
/// right and goes back there. While one slides, other wishes are refused.
class CalendarView : public Interface::Panel {
    ENGINE_CLASS(CalendarView)

public:
    CalendarProvider* Provider() const { return provider_; }
    /// Also while the panel sleeps.
    void SetProvider(CalendarProvider& provider);

    virtual bool Init();
    virtual void UpdateData();
    /// The first of the panel's pages that is a T; null when it has none.
    template <class T>
    T* GetCalendarSubview() const {
        for (CalendarSubview* page : Subviews())
            if (auto* wanted = dynamic_cast<T*>(page))
                return wanted;
        return nullptr;
    }

    // Navigation. False: refused.
    bool PresentAnimated(CalendarSubview& page) { return Present(page, animationTime_); }
    bool DismissAnimated() { return Dismiss(animationTime_); }
    bool PresentWithoutAnimation(CalendarSubview& page) { return Present(page, 0); }
    bool DismissWithoutAnimation() { return Dismiss(0); }
    bool PresentInitialWithoutAnimation(CalendarSubview& page);
    bool IsSliding() const { return animation_.Processing(); }
    const std::vector<Engine::Ref<CalendarSubview>>& NavigationStack() const {
        return navigationStack_;
    }

    Interface::ClippingPanel* ListClippingPanel() const { return listClippingPanel_.Get(); }
    /// Lists are cut to what lies between these borders.
    void LayoutListClippingPanel(Engine::Vector2 borderMin, Engine::Vector2 borderMax);
    /// Turns until a page has something to show.
    void HideWaitWheel();

    void OnFrame() override;
    void OnBackButtonPressed() override;

protected:
    virtual std::vector<CalendarSubview*> Subviews() const { return {}; }

    void WillOpen() override;
    void DidOpen() override;
    void WillClose() override;
    void DidClose() override;

    Engine::Ref<Interface::ClippingPanel> listClippingPanel_;
    Engine::Ref<Interface::Control> waitWheel_;

private:
    CalendarSubview* Top() const;
    bool Present(CalendarSubview& page, float seconds);
    bool Dismiss(float seconds);
    void Slide(float from, float to, float seconds, CalendarSubview& lower, CalendarSubview& upper,
               std::function<void()> atEnd);
    void PlacePages(float progress);

    float animationTime_ = 1;           // seconds
    MathLib::AnimatedFloat animation_;  // 0: the lower page is in its place, 1: the upper one
    Engine::Ref<CalendarSubview> leftAnimatedControl_, rightAnimatedControl_;
    std::vector<Engine::Ref<CalendarSubview>> navigationStack_;
    CalendarProvider* provider_ = nullptr;
    Engine::Subscription dataRequestFinished_;
    bool isInit_ = false;
};

}  // namespace Corvane::Kelvara2
