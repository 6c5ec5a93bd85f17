#pragma once

#include "sky/render/surfaces/SmallSurface.h"

namespace Corvane::Sky {

/// The nucleus of a comet: its own, or the common one.
class CometSurface : public SmallSurface {
    ENGINE_CLASS(CometSurface)
public:
    void ConfigureLoader() override;
};

}  // namespace Corvane::Sky
