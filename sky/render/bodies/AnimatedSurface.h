#pragma once

#include <functional>

#include "sky/render/bodies/BaseSurface.h"

namespace Corvane::Sky {

/// A layer with an animation that its owner moves.
class AnimatedSurface : public BaseSurface {
    ENGINE_CLASS(AnimatedSurface)
public:
    std::function<void()> animationEnded;

    virtual float Progress() const { return progress_; }
    void SetProgress(float progress) { progress_ = progress; }

private:
    float progress_ = 0;
};

}  // namespace Corvane::Sky
