#pragma once

#include "sky/render/stars/StarSelectedSceneObject.h"

namespace Corvane::Kelvara2 {

/// A selected star that is too far away for a surface.
class StarPoint : public Sky::StarSelectedSceneObject {
    ENGINE_CLASS(StarPoint)
public:
    static constexpr float PixelSize = 8;

    bool ResetSelectionTime = false;  // in the next frame

    void Init(Sky::Star& star, Engine::Node* parent);
    virtual bool IsVisible() const { return isVisible_; }
    virtual void SetIsVisible(bool visible) { isVisible_ = visible; }
    /// Its node follows the star.
    Engine::Vector3 GetStarPositionForMesh(const Sky::Star&) const override { return {}; }

    void OnFrame() override;

private:
    bool isVisible_ = false;
};

}  // namespace Corvane::Kelvara2
