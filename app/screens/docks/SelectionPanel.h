#pragma once

#include <unordered_map>
#include <vector>

#include "app/core/content/ResourceCacheLoader.h"
#include "app/screens/docks/SelectionControl.h"
#include "engine/render/Camera.h"
#include "ui/toolkit/controls/Panel.h"

namespace Corvane::Sky {
class SolarObject;
class TransparentSorter;
}  // namespace Corvane::Sky

namespace Corvane::Kelvara2 {

/// Offers the Sun, the planets and Pluto as turning globes, and above the chosen one its moons and
/// spacecraft. The content comes up from below the screen; when the panel closes it folds its items
/// first. Nothing in the program opens it yet: the key S of `SceneKeys` does.
class SelectionPanel : public Interface::Panel {
    ENGINE_CLASS(SelectionPanel)

public:
    Engine::Ref<SelectionControl> content;

    /// Of the items or, when none is selected there, of the sections.
    DockItem* SelectedItem() const;
    /// What is shown often has been loaded.
    bool IsReady() const { return cacheLoader_ && cacheLoader_->IsComplete(); }
    /// Null without the bodies' camera.
    Sky::TransparentSorter* Sorter() const;
    void OnDPadPressed(Interface::DPad direction) { content->OnDPadPressed(direction); }

    void OnCreate() override;
    void OnFrame() override;
    Interface::PanelAnchorType PanelAnchorX() const override {
        return Interface::PanelAnchorType::Full;
    }
    void UpdateAppearanceProgress(float animationState) override;

protected:
    void WillOpen() override;
    void DidOpen() override;
    void WillClose() override;

private:
    void PrepareContent();
    static std::vector<Sky::SolarObject*> ItemsOf(Sky::SolarObject& section);
    DockItem* MakeItem(Sky::SolarObject& object) const;
    float EffectiveState(float animationState) const;
    /// Below the screen
    float HiddenBorder() const;

    std::vector<Sky::SolarObject*> sectionObjects_;
    std::unordered_map<Sky::SolarObject*, std::vector<Sky::SolarObject*>> itemObjects_;
    Engine::Vector2 initialBorderMin_;
    Engine::Ref<Engine::Camera> interfaceSolarCamera_;
    Engine::Ref<ResourceCacheLoader> cacheLoader_;

    bool waitForVerticalClose_ = false, closing_ = false;
    float beginAnimationState_ = 0, currentAnimationState_ = 0;
};

}  // namespace Corvane::Kelvara2
