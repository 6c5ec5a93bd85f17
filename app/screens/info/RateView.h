#pragma once

#include "app/screens/info/InfoPanelParts.h"
#include "ui/toolkit/drawing/SpriteText.h"
#include "ui/toolkit/widgets/StarRow.h"

namespace Corvane::Interface {
class AlertManager;
}

namespace Corvane::Kelvara2 {

/// A strip that asks for a rating: stars, and a button that asks the question and sends them.
class RateView : public Interface::Control, public IInfoRateStrip {
    ENGINE_CLASS(RateView)
public:
    void Close() override;
    Engine::Event<>& OnSubmit() override { return onSubmit_; }

    void OnCreate() override;
    void OnStart() override;
    void OnLayout() override;

private:
    void Submit();
    void PlaceInOneLine(float room);
    void PlaceInTwoLines(float width);

    Engine::Ref<Interface::Button> submit_;
    Engine::Ref<Interface::SpriteText> submitTitle_;
    Engine::Ref<Interface::Control> starsBox_;
    Interface::StarRow::Stars stars_;
    Engine::Ref<Interface::AlertManager> alertManager_;
    Engine::Vector2 initialSubmitBorderMax_, initialSubmitBorderMin_;
    float initialHeight_ = 0;  // of one line
    Engine::Event<> onSubmit_;
};

}  // namespace Corvane::Kelvara2
