/*
 * Gives scene objects access to the transparent sorter through one static function. It is called
 * anew on each request and must be installed by then, since calling an empty std::function throws.
 */
#include "sky/render/bodies/SkySceneObject.h"

#include "engine/runtime/Application.h"

ENGINE_REGISTER(Corvane::Sky::SkySceneObject, "Corvane.Sky.SkySceneObject")

namespace Corvane::Sky {

void SkySceneObject::Describe(Engine::ClassBuilder<SkySceneObject>&) {}

SkySceneObject::GetTransparentSorter& SkySceneObject::getSorter() {
    static auto& function = Engine::Application::PerRun<GetTransparentSorter>();
    return function;
}

TransparentSorter* SkySceneObject::transparentSorter() {
    return getSorter()();
}

}  // namespace Corvane::Sky
