#pragma once

#include <functional>
#include <string>

#include "engine/assets/Resources.h"
#include "engine/core/Ref.h"

/// Built-in resources for several users: each load is matched by one `Unload`. Main thread; needs
/// the Dispatcher.
namespace Corvane::EngineResourcesLoader {

using Complete = std::function<void(const Engine::Ref<Engine::Asset>&)>;

/// `id` tells apart what one path means to those who want different types.
void Load(std::string path, std::string id, Engine::Routine (*load)(std::string, Complete),
          Complete complete);

template <class T>
Engine::Routine LoadRoutine(std::string path, Complete complete) {
    constexpr int Priority = 1;
    complete(co_await Engine::Resources::LoadAsync<T>(path, Priority));
}

/// Reports in a later frame; null, with an error line, when there is none of this type.
template <class T>
void LoadAsync(const std::string& path, Complete complete) {
    Load(path, path + ":" + typeid(T).name(), &LoadRoutine<T>, std::move(complete));
}

/// Counts what was loaded at once; null, with an error line, when there is nothing.
Engine::Ref<Engine::Asset> Load(const std::string& path, const std::string& id,
                                Engine::Ref<Engine::Asset> (*load)(const std::string&));

/// The same, at once.
template <class T>
Engine::Ref<T> Load(const std::string& path) {
    constexpr auto Now = [](const std::string& file) -> Engine::Ref<Engine::Asset> {
        return Engine::Resources::Load<T>(file);
    };
    return Load(path, path + ":" + typeid(T).name(), Now).template As<T>();
}

/// Gives back what one load delivered. Other objects are left alone.
void Unload(const Engine::Ref<Engine::Asset>& object);

}  // namespace Corvane::EngineResourcesLoader
