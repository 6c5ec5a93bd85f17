/*
 * Picks a cluster's mesh by the concentration index in its catalogue row, so that index 5 loads
 * "Globular_5"; without a row no mesh is requested and an error line is written.
 */
#include "sky/render/deepsky/GlobularSceneObject.h"

#include "engine/core/Log.h"
#include "sky/model/DeepSpaceObject.h"
#include "sky/model/database/ObjectsDB.h"

ENGINE_REGISTER(Corvane::Sky::GlobularSceneObject, "Corvane.Sky.GlobularSceneObject")

namespace Corvane::Sky {

void GlobularSceneObject::Describe(Engine::ClassBuilder<GlobularSceneObject>&) {}

void GlobularSceneObject::LoadResources() {
    if (const auto info = ObjectsDB::GetDSOGlobularInfo(dso->id))
        LoadMesh("Globular_" + std::to_string(info->concentrationIndex));
    else
        Engine::Log::Error("GlobularSceneObject: the catalogue has no class of " + dso->name);
}

}  // namespace Corvane::Sky
