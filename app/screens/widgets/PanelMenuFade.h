#pragma once

#include <vector>

#include "app/screens/widgets/ScrollView.h"
#include "ui/toolkit/drawing/SpriteBase.h"
#include "ui/toolkit/widgets/Button.h"
#include "ui/toolkit/widgets/FadeClippingPanel.h"

namespace Corvane::Interface {

/// Fades the edges of a scroll view behind which more content waits, and shows arrows there. The
/// buttons scroll to that end.
class PanelMenuFade : public Engine::Component {
    ENGINE_CLASS(PanelMenuFade)

public:
    Engine::Ref<FadeClippingPanel> clippingPanel;
    Engine::Ref<ScrollView> scrollView;
    // All of these may be missing.
    Engine::Ref<SpriteBase> arrowLeft;
    Engine::Ref<SpriteBase> arrowRight;
    Engine::Ref<SpriteBase> arrowTop;
    Engine::Ref<SpriteBase> arrowBottom;
    Engine::Ref<Button> btnLeft;
    Engine::Ref<Button> btnRight;
    Engine::Ref<Button> btnTop;
    Engine::Ref<Button> btnBottom;
    /// Of the fades, a second.
    float animationSpeed = 10;

    void OnStart() override;
    void OnFrame() override;

private:
    void ScrollTo(Button& button, bool begin);

    float begValue_ = 0;  // 0…1, at the start and at the end of the content
    float endValue_ = 0;
    std::vector<Engine::Subscription> clicks_;
};

}  // namespace Corvane::Interface
