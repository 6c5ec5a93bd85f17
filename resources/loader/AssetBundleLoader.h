#pragma once

#include <functional>
#include <string>
#include <typeinfo>

#include "engine/assets/AssetBundle.h"
#include "engine/runtime/Routine.h"

/// Assets out of bundle files. A bundle is opened once and stays open for as long as somebody uses
/// an asset of it; then it is closed with all its objects. Main thread; needs the Dispatcher.
namespace Corvane::AssetBundleLoader {

using Complete = std::function<void(const Engine::Ref<Engine::Asset>&)>;
using LoadFunction = Engine::Routine (*)(Engine::Ref<Engine::AssetBundle>, std::string, Complete);

void Load(const std::string& path, const std::string& name, const std::type_info& type,
          LoadFunction load, Complete complete);

template <class T>
Engine::Routine LoadAssetRoutine(Engine::Ref<Engine::AssetBundle> bundle, std::string name,
                                 Complete complete) {
    constexpr int Priority = 1;
    complete(co_await bundle->LoadAssetAsync<T>(name, Priority));
}

/// Reports in a later frame, null when the file or the asset is missing or of another type. Each
/// asset that was delivered is given back with `UnloadAsset`.
template <class T>
void LoadAsset(const std::string& path, const std::string& name, Complete complete) {
    Load(path, name, typeid(T), &LoadAssetRoutine<T>, std::move(complete));
}

/// Other objects are left alone.
void UnloadAsset(const Engine::Ref<Engine::Asset>& asset);

}  // namespace Corvane::AssetBundleLoader
