#pragma once

#include "engine/math/Vector3.h"
#include "ui/toolkit/drawing/SpriteText.h"

namespace Corvane::Sky {
class SkyObject;
}

namespace Corvane::Kelvara2 {

/// The name of one object of the sky. `CaptionsScript` places it each frame, apart from the layout
/// of the other controls.
class Caption : public Interface::SpriteText {
    ENGINE_CLASS(Caption)

public:
    /// Of the text, instead of the font's own.
    Engine::Ref<Engine::Material> captionMaterial;
    /// Pixels from the lower left of the screen, and the depth for the camera that draws it;
    /// negative behind the viewer.
    Engine::Vector3 center;
    /// Null while it waits to be used.
    Sky::SkyObject* captionedObject = nullptr;
    /// How far it has faded because of the screen's edge.
    float screenPosAlphaMultiplier = 1;

    /// Half the room that it claims, in points: a fifth more than it has, as a small gap.
    Engine::Vector2 HalfCaptionArea() const { return DesignSize * 0.6f; }

    void OnCreate() override;
    void Layout(Interface::Control* parent) override;

private:
    bool captionMaterialSet_ = false;
};

}  // namespace Corvane::Kelvara2
