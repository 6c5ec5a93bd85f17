#pragma once

#include <string>

#include "engine/math/Rect.h"
#include "engine/render/Camera.h"
#include "ui/toolkit/controls/Control.h"

namespace Corvane::Interface {

/// A window in the interface: its camera draws one layer, and that only inside this control's
/// rectangle. Touches reach the layer only there, too. An invisible one does neither.
class ClippingPanel : public Control {
    ENGINE_CLASS(ClippingPanel)

public:
    std::string layerName = "List";
    /// Of the camera that it makes: higher ones draw later.
    int depth = 50;

    /// Screen pixels from the lower left, of a rectangle given by its centre, seen from the
    /// screen's, and its size.
    static Engine::Rect ScreenClipping(Engine::Vector2 pos, Engine::Vector2 sz);

    Engine::Camera* ClippingCamera() const { return clippingCamera_.Get(); }

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnLayout() override;
    bool HitTest(Engine::Vector2 pos) const override;

private:
    Engine::Ref<Engine::Camera> clippingCamera_;
};

}  // namespace Corvane::Interface
