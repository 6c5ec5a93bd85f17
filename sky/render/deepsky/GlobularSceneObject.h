#pragma once

#include "sky/render/stars/DeepSpaceModelSceneObject.h"

namespace Corvane::Sky {

/// A globular cluster. How crowded its middle is, by the catalogue, says which model it has;
/// without a row there it stays a point.
class GlobularSceneObject : public DeepSpaceModelSceneObject {
    ENGINE_CLASS(GlobularSceneObject)
public:
    void LoadResources() override;
};

}  // namespace Corvane::Sky
