#pragma once

#include "sky/render/surfaces/SolidSurface.h"

namespace Corvane::Sky {

/// The globe of a comet, an asteroid or a dwarf planet, whose mesh and maps may come from content
/// that was downloaded.
class SmallSurface : public SolidSurface {
    ENGINE_CLASS(SmallSurface)
public:
    using SolidSurface::UpdateTransformation;

    void ConfigureLoader() override;
    /// Gives the high-quality projection, while it is on, the whole depth for this body alone.
    void UpdateTransformation() override;

private:
    void ChooseSources(bool custom, bool hasTexture);
};

}  // namespace Corvane::Sky
