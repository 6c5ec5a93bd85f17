/*
 * Chooses a galaxy's model by its catalogue type and corrects its brightness for the angle it is
 * seen at. OnStart fetches the row, LoadResources builds the mesh name from it, and OnFrame works
 * out the correction before the base class runs its own frame. Without a row both of these steps
 * are skipped.
 */
#include "sky/render/deepsky/GalaxySceneObject.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Log.h"
#include "engine/render/Graphics.h"
#include "engine/scene/Node.h"
#include "sky/model/DeepSpaceObject.h"
#include "sky/model/database/ObjectsDB.h"

ENGINE_REGISTER(Corvane::Sky::GalaxySceneObject, "Corvane.Sky.GalaxySceneObject")

namespace Corvane::Sky {

using MathLib::QuaternionD;
using MathLib::Vector3D;

void GalaxySceneObject::Describe(Engine::ClassBuilder<GalaxySceneObject>&) {}

void GalaxySceneObject::OnStart() {
    // Fetched before the base class starts, so that the row is there for any loading it sets off.
    info = ObjectsDB::GetDSOGalaxyInfo(dso->id);
    if (!info)
        Engine::Log::Error("GalaxySceneObject: the catalogue has no type of " + dso->name);
    DeepSpaceModelSceneObject::OnStart();
    GetNode()->SetLocalScale(GetNode()->LocalScale() / 2);
    if (meshRenderer && Engine::Graphics::Facts().isProcessor)
        meshRenderer->Coarseness = 2;
}

void GalaxySceneObject::LoadResources() {
    if (info)
        LoadMesh("Galaxy_" + info->type);
}

void GalaxySceneObject::OnFrame() {
    if (info)
        brightnessCorrection =
            BrightnessOf(info->Type(), Vector3D(GetNode()->LocalPosition()).normalized(),
                         QuaternionD(GetNode()->LocalRotation()));
    DeepSpaceModelSceneObject::OnFrame();
}

float GalaxySceneObject::BrightnessOf(GalaxyType type, const Vector3D& direction,
                                      const QuaternionD& rotation) {
    const auto along = [&](const Vector3D& axis) {
        // The absolute value makes both faces of a galaxy count alike.
        return std::abs(Vector3D::Dot(direction, rotation * axis));
    };
    double seen = 1;
    if (type < GalaxyType::E0 || type > GalaxyType::E3)
        seen = std::max(along(Vector3D::up), 0.2);
    if (type > GalaxyType::E3)
        seen = std::max(seen * along(Vector3D::right), 0.45);
    const bool isElliptical = type >= GalaxyType::E0 && type < GalaxyType::Irr;
    // Types below E0 range from 0.1 edge on (0.2 * 5 * 0.1) to 0.5 when seen along the node's up
    // axis. E0 to E3 give 0.25 from any side.
    return float(seen * (isElliptical ? 2.5 : 5) * 0.1);
}

}  // namespace Corvane::Sky
