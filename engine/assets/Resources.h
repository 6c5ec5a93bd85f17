#pragma once

#include <string_view>

#include "engine/assets/AssetLibrary.h"
#include "engine/assets/TextAsset.h"
#include "engine/core/Ref.h"

/// Assets that come with the program. A path is the place below content/resources/ without the
/// extension, case-sensitive: "MissionOrbits/Voyager 1". The folder is listed once, so asking for
/// what is missing costs one look into a table.
namespace Engine::Resources {

AssetLibrary& Library();

/// Null when missing or of another type, without a log line. Two calls give the same object while
/// anybody holds it. Main thread; for others see `AssetLibrary::Load`.
template <class T>
Ref<T> Load(std::string_view path) {
    return Library().Load<T>(path);
}

/// The same with the work on other threads; done in a later frame. Higher priorities come first.
template <class T>
AsyncOperation<Ref<T>> LoadAsync(std::string_view path, int priority = 0) {
    return Library().LoadAsync<T>(path, priority);
}

/// Destroys the asset at once, whoever holds it.
void Unload(Asset* asset);
/// Frees what other threads let go of; assets that nobody holds are gone already.
void UnloadUnused();

/// Adds a kind of asset, see `AssetLibrary::RegisterKind`.
inline bool RegisterKind(std::string extension, AssetLoader loader,
                         LoadOn thread = LoadOn::AnyThread) {
    return AssetLibrary::RegisterKind(std::move(extension), std::move(loader), thread);
}

}  // namespace Engine::Resources
