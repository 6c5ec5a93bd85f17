#pragma once

#include <vector>

#include "app/screens/tutorial/TutorialSlideView.h"
#include "app/screens/widgets/PageIndicator.h"
#include "ui/toolkit/controls/Panel.h"
#include "ui/toolkit/drawing/SpriteText.h"
#include "ui/toolkit/widgets/Button.h"
#include "ui/toolkit/widgets/FadeClippingPanel.h"

namespace Corvane::Kelvara2 {

/// The first steps: slides over the whole screen, which people turn with a finger or the arrow
/// keys. They can leave at any time.
class TutorialView : public Interface::Panel {
    ENGINE_CLASS(TutorialView)
public:
    Engine::Ref<Interface::Button> skipButton;
    Engine::Ref<Interface::SpriteText> skipButtonTitle;
    Engine::Ref<TutorialSlideView> slideView;
    Engine::Ref<Interface::FadeClippingPanel> clipPanel;
    Engine::Ref<Interface::PageIndicator> pageIndicator;

    /// Every slide was shown.
    bool HasSeenAll() const { return hasSeenAll_; }
    // Points, on each side of the slide
    float FadeBorder() const;
    float UnfadedWidth() const;

    void OnCreate() override;
    void InitSize() override;
    void OnLayout() override;
    void OnBackButtonPressed() override { CloseTutorial(); }
    bool OnPush(Engine::Vector2 axes) override;
    void UpdateAppearanceProgress(float progress) override;
    bool NeedRedraw(float) const override { return true; }
    Interface::PanelAnchorType PanelAnchorX() const override {
        return Interface::PanelAnchorType::Full;
    }

protected:
    void WillOpen() override;
    void DidClose() override;

private:
    void FillSlideData();
    void OnSlideOpened(int index);
    void UpdateButton();
    void OnSkipButton();
    void CloseTutorial();
    /// Pages are as large as the screen allows, whatever the scale of the rest.
    void ForceScale();

    std::vector<bool> viewedSlides_;
    bool hasSeenAll_ = false;
    float appearanceProgress_ = 0;
};

}  // namespace Corvane::Kelvara2
