#pragma once

#include <optional>

#include "sky/model/database/Rows.h"
#include "sky/render/stars/DeepSpaceModelSceneObject.h"

namespace Corvane::Sky {

/// A galaxy. Its type in the catalogue says which model it has; without a row there it stays a
/// point.
class GalaxySceneObject : public DeepSpaceModelSceneObject {
    ENGINE_CLASS(GalaxySceneObject)
public:
    std::optional<DSOGalaxyInfo> info;

    void OnStart() override;
    void OnFrame() override;
    void LoadResources() override;

    /// A disc is far brighter from its edge, where one looks through all of it. `direction` leads
    /// to the galaxy, `rotation` is that of its node.
    static float BrightnessOf(GalaxyType type, const MathLib::Vector3D& direction,
                              const MathLib::QuaternionD& rotation);
};

}  // namespace Corvane::Sky
