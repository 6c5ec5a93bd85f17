/*
 * Keeps loaded resources counted under an id made of path and type. Both ways of loading look
 * there first, load what is missing, and add one count for each object delivered, which `Unload`
 * takes back; a failure gives null and an error line.
 */
#include "resources/loader/EngineResourcesLoader.h"

#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "foundation/threads/Dispatcher.h"
#include "resources/loader/RefCounting.h"

namespace Corvane::EngineResourcesLoader {

namespace {

using Counting = IdentifiedRefCounting<std::string, Engine::Ref<Engine::Asset>>;

Counting& Loaded() {
    static auto& loaded = Engine::Application::PerRun<Counting>();
    return loaded;
}

// The count comes before the callback, which may give the object back at once.
void Deliver(const std::string& path, const std::string& id,
             const Engine::Ref<Engine::Asset>& object, const Complete& complete) {
    if (object)
        Loaded().IncrementRefCount(id, object);
    else
        Engine::Log::Error("EngineResourcesLoader.LoadRoutine: Engine resource is not loaded for " +
                           path);
    if (complete)
        complete(object);
}

}  // namespace

void Load(std::string path, std::string id, Engine::Routine (*load)(std::string, Complete),
          Complete complete) {
    // The look happens in the posted action, so even a known object is delivered in a later frame.
    // Two requests that overlap both load, and each delivery counts.
    Dispatcher::Add([=] {
        if (const auto object = Loaded().GetCachedObj(id))
            Deliver(path, id, object, complete);
        else
            Dispatcher::Instance()->StartRoutine(
                load(path, [=](const auto& result) { Deliver(path, id, result, complete); }));
    });
}

Engine::Ref<Engine::Asset> Load(const std::string& path, const std::string& id,
                                Engine::Ref<Engine::Asset> (*load)(const std::string&)) {
    auto object = Loaded().GetCachedObj(id);
    if (!object)
        object = load(path);
    if (object)
        Loaded().IncrementRefCount(id, object);
    else
        Engine::Log::Error("EngineResourcesLoader.Load: Engine resource is not loaded for " + path);
    return object;
}

void Unload(const Engine::Ref<Engine::Asset>& object) {
    // With the last count its reference goes; the asset stays while a scene shows it.
    Loaded().DecrementRefCount(object);
}

}  // namespace Corvane::EngineResourcesLoader
