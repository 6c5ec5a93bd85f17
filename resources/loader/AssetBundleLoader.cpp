/*
 * Assets are counted by id and bundles by path. A request for an asset that is already loaded is
 * answered from the cache; otherwise it joins the list waiting for that id, and only the first in
 * the list opens the bundle and loads. The result then goes to all who wait. A loaded asset holds
 * one count of its bundle, which `UnloadAsset` returns with the asset's last count.
 */
#include "resources/loader/AssetBundleLoader.h"

#include <map>
#include <utility>
#include <vector>

#include "engine/assets/UrlLoad.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "foundation/Utils.h"
#include "foundation/texts/ExceptionText.h"
#include "foundation/threads/Dispatcher.h"
#include "resources/loader/RefCounting.h"

namespace Corvane::AssetBundleLoader {

namespace {

using Engine::AssetBundle;
using Engine::Ref;
using BundleComplete = std::function<void(const Ref<AssetBundle>&)>;

struct State {
    IdentifiedRefCounting<std::string, Ref<Engine::Asset>> assets;
    std::map<std::string, std::vector<Complete>> assetCompletions;
    // One bundle count stands behind each entry, given back with the last count of the asset.
    std::map<const void*, Ref<AssetBundle>> assetToBundle;
    IdentifiedRefCounting<std::string, Ref<AssetBundle>> bundles;
    std::map<std::string, std::vector<BundleComplete>> bundleCompletions;
};

State& Shared() {
    static auto& state = Engine::Application::PerRun<State>();
    return state;
}

/// True for the first one, who has to load; the others wait for the same load.
template <class C>
bool Wait(std::map<std::string, std::vector<C>>& completions, const std::string& id, C complete) {
    std::vector<C>& waiting = completions[id];
    waiting.push_back(std::move(complete));
    return waiting.size() == 1;
}

template <class C>
std::vector<C> Take(std::map<std::string, std::vector<C>>& completions, const std::string& id) {
    // Removed before anybody is told, so a callback that asks for the same id again begins a new
    // list.
    auto node = completions.extract(id);
    return node ? std::move(node.mapped()) : std::vector<C>();
}

Engine::Routine LoadBundleRoutine(std::string id, BundleComplete complete) {
    const bool first = Wait(Shared().bundleCompletions, id, std::move(complete));
    Ref<AssetBundle> bundle = Shared().bundles.GetCachedObj(id);
    if (!bundle) {
        if (!first)
            co_return;
        const Engine::UrlLoad file = Engine::UrlLoad::Open(id);
        co_await file;
        if (file.Error().empty())
            bundle = file.Bundle();
        else
            Engine::Log::Error("BundleLoader.LoadBundleRoutine: " + id + " ERROR: " + file.Error());
    }
    // Each one waiting gets a count of its own: requests for three assets of one bundle make three
    // counts, and the bundle closes after the third return.
    for (const BundleComplete& waiting : Take(Shared().bundleCompletions, id)) {
        if (bundle)
            Shared().bundles.IncrementRefCount(id, bundle);
        waiting(bundle);
    }
}

void LoadBundle(const std::string& path, const BundleComplete& complete) {
    // Without an answer from the check the file counts as present, and opening it decides.
    if (!Utils::IsFileExists(path, [&] { complete(nullptr); }).value_or(true))
        return;
    Dispatcher::Add(LoadBundleRoutine(Utils::AddAssetBundlePrefix(path), complete));
}

void UnloadBundle(const Ref<AssetBundle>& bundle) {
    if (Shared().bundles.DecrementRefCount(bundle) == 0)
        bundle->Unload();
}

void CallCompletions(const std::string& id, const Ref<Engine::Asset>& asset,
                     const Ref<AssetBundle>& bundle) {
    const std::vector<Complete> completions = Take(Shared().assetCompletions, id);
    // All are counted before the first is told: it may give the asset back at once.
    if (asset) {
        Shared().assetToBundle[IdentityOf(asset)] = bundle;
        // Every waiting caller gets a count of the asset, but the bundle has only the one of this
        // load.
        for (size_t i = 0; i < completions.size(); ++i)
            Shared().assets.IncrementRefCount(id, asset);
    }
    for (const Complete& complete : completions)
        complete(asset);
}

// Accepts an empty callback, and keeps an exception of one caller from the others that wait for
// the same asset.
Complete Guarded(const std::string& path, Complete complete) {
    return [=](const Ref<Engine::Asset>& asset) {
        try {
            if (complete)
                complete(asset);
        } catch (...) {
            Engine::Log::Error("AssetBundleLoader.LoadAssetRoutine: " + path +
                               " Exception: " + CurrentExceptionText("\nStackTrace: "));
        }
    };
}

}  // namespace

void Load(const std::string& path, const std::string& name, const std::type_info& type,
          LoadFunction load, Complete complete) {
    // The type is part of the id: one name asked for as two types makes two entries with counts of
    // their own.
    const std::string id = path + ":" + name + ":" + type.name();
    complete = Guarded(path, std::move(complete));
    if (const auto asset = Shared().assets.GetCachedObj(id)) {
        // Counted now, so that the last user can't take it away before it is delivered.
        Shared().assets.IncrementRefCount(id, asset);
        Dispatcher::Add([=] { complete(asset); });
        return;
    }
    if (!Wait(Shared().assetCompletions, id, std::move(complete)))
        return;
    LoadBundle(path, [=](const Ref<AssetBundle>& bundle) {
        if (!bundle) {
            // A missing file may be reported inside the call to `Load`; the post keeps the answer
            // in a later frame.
            Dispatcher::Add([id] { CallCompletions(id, nullptr, nullptr); });
            return;
        }
        Dispatcher::Add(load(bundle, name, [=](const Ref<Engine::Asset>& asset) {
            // No `UnloadAsset` will follow for a null asset, so the bundle's count is given back
            // here.
            if (!asset)
                UnloadBundle(bundle);
            CallCompletions(id, asset, bundle);
        }));
    });
}

void UnloadAsset(const Ref<Engine::Asset>& asset) {
    if (Shared().assets.DecrementRefCount(asset) != 0)
        return;
    if (auto bundle = Shared().assetToBundle.extract(IdentityOf(asset)))
        UnloadBundle(bundle.mapped());
}

}  // namespace Corvane::AssetBundleLoader
