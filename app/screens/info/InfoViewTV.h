#pragma once

#include <optional>

#include "app/core/camera/CameraControl.h"
#include "app/screens/info/InfoProvider.h"
#include "app/screens/infographics/InfographicsTVList.h"
#include "app/screens/interior/InteriorView.h"
#include "ui/toolkit/controls/HardwareInputManager.h"
#include "ui/toolkit/controls/Panel.h"

namespace Corvane::Kelvara2 {

/// The information panel for a television with a remote control: one list beside the object, which
/// shows its inside if there is one. Of each gesture, either the camera takes what goes sideways or
/// the list what goes up and down: its first clear movement decides. Nothing in the program opens
/// it yet: the key T of `SceneKeys` does.
class InfoViewTV : public Interface::Panel {
    ENGINE_CLASS(InfoViewTV)

public:
    Engine::Ref<InfographicsTVList> infographicsList;
    Engine::Ref<InteriorView> interiorView;  // may be missing
    Engine::Ref<Interface::Control> content;

    void DPadPressed(Interface::DPad direction);

    void OnCreate() override;
    void OnBegin(Engine::Vector2 pos) override;
    void OnEnd() override;
    void OnMove(Engine::Vector2 pos, Engine::Vector2 deltaPos) override;
    void OnMoveRight(Engine::Vector2 pos, Engine::Vector2 deltaPos) override;
    void OnSlide(Engine::Vector2 pos, Engine::Vector2 deltaPos, float deltaTime) override;
    bool IsScrollable() const override { return true; }
    Interface::PanelAnchorType PanelAnchorX() const override {
        return Interface::PanelAnchorType::Custom;
    }
    void UpdateAppearanceProgress(float animationState) override;

protected:
    void WillOpen() override;
    void DidClose() override;

private:
    /// Null when nobody gets the movement, of which only the clear direction is left.
    Interface::Control* TakerOf(Engine::Vector2& deltaPos);

    InfoProvider& infoProvider_ = InfoProvider::Instance();
    OnInfoItemOpenDelegate onInfoItemOpen_;
    Engine::Ref<CameraControl> cameraControl_;
    std::optional<bool> move2List_;  // not decided yet
    Engine::Subscription interfaceCreated_;
};

}  // namespace Corvane::Kelvara2
