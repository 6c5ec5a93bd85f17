/*
 * Loads pictures from files, addresses and asset bundles as new textures, and joins built-in
 * pictures into one texture with levels. The public functions first ask whether a plain file
 * exists, then hand a coroutine to the Dispatcher, which waits for the data and calls back.
 * Nothing is cached or shared between requests.
 */
#include "resources/textures/TextureLoader.h"

#include <span>
#include <utility>
#include <vector>

#include "engine/assets/Resources.h"
#include "engine/assets/UrlLoad.h"
#include "engine/core/Log.h"
#include "engine/runtime/Routine.h"
#include "foundation/Utils.h"
#include "foundation/threads/Dispatcher.h"

namespace Corvane::TextureLoader {

namespace {

using Engine::AssetBundle;
using Engine::Ref;
using Engine::Texture2D;

/// Addresses write a plus sign this way.
std::string EscapePlus(const std::string& path) {
    // "a+b.png" becomes "a%2Bb.png"; other characters pass unchanged.
    std::string address;
    for (const char c : path)
        address += c == '+' ? std::string("%2B") : std::string(1, c);
    return address;
}

// The parameters are values because the coroutine goes on after the caller has returned;
// references to the caller's strings would dangle by then.
Engine::Routine Load(std::string path, CompleteDelegate complete) {
    const std::string address = EscapePlus(path);
    const Engine::UrlLoad file = Engine::UrlLoad::Open(address);
    co_await file;
    Ref<Texture2D> texture;
    if (file.Error().empty()) {
        texture = Engine::Make<Texture2D>(4, 4, Engine::TextureFormat::RGB24, false);
        const bool decoded = co_await texture->LoadImageAsync(file.Bytes());
        // A picture that can't be decoded reaches the caller as null, just like a failed load, but
        // without a line in the log from here.
        if (!decoded)
            texture = nullptr;
    } else
        Engine::Log::Error("Load error: " + file.Error() + ", path: " + address);
    if (complete)
        complete(texture);
}

Engine::Routine LoadFromBundle(std::string path, std::string name,
                               CompleteBundleDelegate complete) {
    const Engine::UrlLoad file = Engine::UrlLoad::Open(path);
    co_await file;
    const Ref<AssetBundle> bundle = file.Error().empty() ? file.Bundle() : nullptr;
    Ref<Texture2D> texture;
    if (bundle)
        texture = co_await bundle->LoadAssetAsync<Texture2D>(name);
    // The texture can be null while the bundle is not, when the bundle opened but lacks the asset.
    // The caller has to close it in that case too.
    if (complete)
        complete(texture, bundle);
}

}  // namespace

void LoadTextureDirect(const std::string& path, CompleteDelegate complete) {
    Dispatcher::Add(Load(path, std::move(complete)));
}

void LoadTexture(const std::string& path, CompleteDelegate complete) {
    // Captures `complete` by reference, so it may run only during `IsFileExists`, before the move
    // below.
    const auto missing = [&] {
        if (complete)
            complete(nullptr);
    };
    // No answer counts as present: the load itself then finds out.
    if (Utils::IsFileExists(path, missing).value_or(true))
        LoadTextureDirect(Utils::AddAssetBundlePrefix(path), std::move(complete));
}

void LoadTextureFromBundle(const std::string& path, const std::string& name,
                           CompleteBundleDelegate complete) {
    const auto missing = [&] {
        if (complete)
            complete(nullptr, nullptr);
    };
    if (Utils::IsFileExists(path, missing).value_or(true))
        Dispatcher::Add(
            LoadFromBundle(Utils::AddAssetBundlePrefix(path), name, std::move(complete)));
}

Ref<Texture2D> LoadMipMapedTexture(const std::string& pathPrefix) {
    std::vector<Ref<Texture2D>> levels;
    // Counts up from 0 and stops at the first gap: with 0, 1 and 3 present, only 0 and 1 are used.
    while (const auto level =
               Engine::Resources::Load<Texture2D>(pathPrefix + std::to_string(levels.size())))
        levels.push_back(level);
    if (levels.empty())
        return nullptr;
    // The last picture is the largest and sets the size of level 0.
    const auto texture = Engine::Make<Texture2D>(levels.back()->Width(), levels.back()->Height(),
                                                 Engine::TextureFormat::RGBA32, true);
    // The order is turned round. With pictures of 1, 2 and 4 pixels, level 0 gets PREFIX2, level 1
    // PREFIX1 and level 2 PREFIX0.
    for (size_t level = 0; level < levels.size(); ++level)
        texture->SetPixels(
            std::span<const Engine::Color32>(levels[levels.size() - 1 - level]->GetPixels()),
            static_cast<int>(level));
    texture->SetFilter(Engine::FilterMode::Trilinear);
    texture->Apply(false);
    return texture;
}

}  // namespace Corvane::TextureLoader
