#include "app/screens/widgets/PanelMenuFade.h"

#include "engine/core/Log.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/numbers/MathEx.h"

namespace Corvane::Interface {

ENGINE_REGISTER(PanelMenuFade, "Corvane.Interface.PanelMenuFade")

void PanelMenuFade::Describe(Engine::ClassBuilder<PanelMenuFade>& c) {
    c.Field("clippingPanel", &PanelMenuFade::clippingPanel)
        .Field("scrollView", &PanelMenuFade::scrollView)
        .Field("arrowLeft", &PanelMenuFade::arrowLeft)
        .Field("arrowRight", &PanelMenuFade::arrowRight)
        .Field("arrowTop", &PanelMenuFade::arrowTop)
        .Field("arrowBottom", &PanelMenuFade::arrowBottom)
        .Field("btnLeft", &PanelMenuFade::btnLeft)
        .Field("btnRight", &PanelMenuFade::btnRight)
        .Field("btnTop", &PanelMenuFade::btnTop)
        .Field("btnBottom", &PanelMenuFade::btnBottom)
        .Field("animationSpeed", &PanelMenuFade::animationSpeed);
}

namespace {

// Points
constexpr float FadeLength = 50;
constexpr float Limit = 26;  // Less hidden content needs no arrow.

void SetActive(const Engine::Ref<Button>& button, bool active) {
    if (button)
        button->SetActive(active);
}

void SetAlpha(const Engine::Ref<SpriteBase>& arrow, float alpha) {
    if (arrow)
        arrow->alpha = alpha;
}

}  // namespace

void PanelMenuFade::OnStart() {
    if (!clippingPanel || !scrollView) {
        Engine::Log::Error(GetNode()->Path() + ": PanelMenuFade lacks its panel or scroll view");
        return;
    }
    const std::pair<Button*, bool> buttons[] = {{btnLeft.Get(), true},
                                                {btnTop.Get(), true},
                                                {btnRight.Get(), false},
                                                {btnBottom.Get(), false}};
    for (const auto& [button, begin] : buttons) {
        if (button)
            clicks_.push_back(button->OnButtonClick.Add(
                [this, begin = begin](Button& pressed) { ScrollTo(pressed, begin); }));
    }
}

void PanelMenuFade::ScrollTo(Button& button, bool begin) {
    Engine::Log::Info("Arrow " + button.GetNode()->Name() + " pressed");
    scrollView->ScrollToPos(begin ? 0 : scrollView->ContentSize(), true, false);
}

void PanelMenuFade::OnFrame() {
    if (!clippingPanel || !scrollView)
        return;
    const float displacement = scrollView->Displacement();
    const bool moreBefore = displacement + Limit < 0;
    const bool moreBehind = displacement + scrollView->ContentSize() - scrollView->Size() > Limit;
    const float step = Engine::Time::Delta() * animationSpeed;
    MathLib::MathEx::go_to(begValue_, moreBefore ? 1 : 0, step);
    MathLib::MathEx::go_to(endValue_, moreBehind ? 1 : 0, step);

    const bool vertical = scrollView->Dimension == 1;
    clippingPanel->topFade = vertical ? FadeLength * begValue_ : 0;
    clippingPanel->bottomFade = vertical ? FadeLength * endValue_ : 0;
    clippingPanel->leftFade = vertical ? 0 : FadeLength * begValue_;
    clippingPanel->rightFade = vertical ? 0 : FadeLength * endValue_;

    SetAlpha(arrowLeft, begValue_);
    SetAlpha(arrowTop, begValue_);
    SetAlpha(arrowRight, endValue_);
    SetAlpha(arrowBottom, endValue_);
    SetActive(btnLeft, moreBefore);
    SetActive(btnTop, moreBefore);
    SetActive(btnRight, moreBehind);
    SetActive(btnBottom, moreBehind);
}

}  // namespace Corvane::Interface
