/*
 * Points the small body's loader at a comet's folder, built from the configured prefix, the type
 * and a name: the comet's tag for a Custom model, else Default.
 */
#include "sky/render/surfaces/CometSurface.h"

#include "sky/model/PathManager.h"
#include "sky/model/SolarObject.h"
#include "sky/render/surfaces/ModelPaths.h"

ENGINE_REGISTER(Corvane::Sky::CometSurface, "Corvane.Sky.CometSurface")

namespace Corvane::Sky {

void CometSurface::Describe(Engine::ClassBuilder<CometSurface>&) {}

void CometSurface::ConfigureLoader() {
    // The base goes first, so the paths set below are the ones that stay.
    SmallSurface::ConfigureLoader();
    SolarObject& comet = *solarObject();
    const auto& prefix = PathManager::Current().CometSurfacePathPrefix;
    const std::string name = comet.ObjectModelType == ModelType::Custom ? comet.tag() : "Default";
    lodLoader()->meshPath = lodLoader()->texturesPath = ModelPaths::Join(
        ModelPaths::Join(prefix ? prefix() : "", comet.TypeIdentifier().value_or("")), name);
}

}  // namespace Corvane::Sky
