/*
 * Points the template loader of comets, asteroids and dwarf planets at the right model. The
 * classes differ in the path prefix they pass and in whether the object's own model or a common
 * one is named; Configure builds the path from that. Once loaded, a model gets nothing but the
 * light direction from here.
 */
#include "sky/render/surfaces/SmallBodyTemplates.h"

#include "sky/model/PathManager.h"
#include "sky/model/SolarObject.h"
#include "sky/render/surfaces/ModelPaths.h"

ENGINE_REGISTER(Corvane::Sky::SmallBodyTemplateSurface, "Corvane.Sky.SmallBodyTemplateSurface")
ENGINE_REGISTER(Corvane::Sky::CometTemplateSurface, "Corvane.Sky.CometTemplateSurface")
ENGINE_REGISTER(Corvane::Sky::AsteroidTemplateSurface, "Corvane.Sky.AsteroidTemplateSurface")
ENGINE_REGISTER(Corvane::Sky::DefaultAsteroidTemplateSurface,
                "Corvane.Sky.DefaultAsteroidTemplateSurface")
ENGINE_REGISTER(Corvane::Sky::DefaultDwarfTemplateSurface,
                "Corvane.Sky.DefaultDwarfTemplateSurface")

namespace Corvane::Sky {

void SmallBodyTemplateSurface::Describe(Engine::ClassBuilder<SmallBodyTemplateSurface>&) {}
void CometTemplateSurface::Describe(Engine::ClassBuilder<CometTemplateSurface>&) {}
void AsteroidTemplateSurface::Describe(Engine::ClassBuilder<AsteroidTemplateSurface>&) {}
void DefaultAsteroidTemplateSurface::Describe(
    Engine::ClassBuilder<DefaultAsteroidTemplateSurface>&) {}
void DefaultDwarfTemplateSurface::Describe(Engine::ClassBuilder<DefaultDwarfTemplateSurface>&) {}

// The base version is deliberately not called, so no colour or opacity is written to the model.
void SmallBodyTemplateSurface::UpdateMaterial() {
    UpdateLightDirection();
}

void SmallBodyTemplateSurface::Configure(const std::function<std::string()>& prefix,
                                         const char* commonModel) {
    // Has to come first: the lines below rework the source path that is in the loader after it.
    TemplateSurface::ConfigureLoader();
    std::string& path = templateLoader->sourcePath;
    // Swaps the last part of the path and keeps its folder: "A/Eros" with "Default_Asteroid"
    // becomes "A/Default_Asteroid", and "A/Default_Asteroid_" after the next step. An unset prefix
    // counts as empty.
    if (commonModel)
        path = ModelPaths::Join(ModelPaths::Folder(path), commonModel);
    // The level of detail follows the underscore.
    path = ModelPaths::Join(prefix ? prefix() : "", path + "_");
}

void CometTemplateSurface::ConfigureLoader() {
    Configure(PathManager::Current().CometSurfacePathPrefix);
}

void AsteroidTemplateSurface::ConfigureLoader() {
    Configure(PathManager::Current().AsteroidSurfacePathPrefix);
}

void DefaultAsteroidTemplateSurface::ConfigureLoader() {
    Configure(PathManager::Current().AsteroidSurfacePathPrefix, "Default_Asteroid");
}

void DefaultDwarfTemplateSurface::ConfigureLoader() {
    // The only one of them that a spacecraft has seen from near.
    const bool isCeres = solarObject()->tag() == "Ceres";
    // Null keeps the object's own model name in the path.
    Configure(PathManager::Current().DwarfSurfacePathPrefix, isCeres ? nullptr : "Default_Dwarf");
}

}  // namespace Corvane::Sky
