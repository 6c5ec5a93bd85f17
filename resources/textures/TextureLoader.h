#pragma once

#include <functional>
#include <string>

#include "engine/assets/AssetBundle.h"
#include "engine/render/Texture2D.h"

/// Ordinary picture files as textures. Every request is a load of its own, and the caller owns what
/// it gets. Reading and decoding happen on other threads; the callbacks come in a later frame on
/// the main thread, but for missing plain files, which are answered inside the call. Any thread;
/// needs the Dispatcher.
namespace Corvane::TextureLoader {

/// Null when there is no picture.
using CompleteDelegate = std::function<void(const Engine::Ref<Engine::Texture2D>&)>;
/// The bundle stays open: closing it is the caller's business.
using CompleteBundleDelegate = std::function<void(const Engine::Ref<Engine::Texture2D>&,
                                                  const Engine::Ref<Engine::AssetBundle>&)>;

/// An address, such as "file://" with a path.
void LoadTextureDirect(const std::string& path, CompleteDelegate complete);
/// A path or an address.
void LoadTexture(const std::string& path, CompleteDelegate complete);
void LoadTextureFromBundle(const std::string& path, const std::string& name,
                           CompleteBundleDelegate complete);

/// One texture out of the built-in pictures PREFIX0, PREFIX1 …, each twice as large as the one
/// before: its levels, the smallest first. At once, on the main thread; null without any picture.
Engine::Ref<Engine::Texture2D> LoadMipMapedTexture(const std::string& pathPrefix);

}  // namespace Corvane::TextureLoader
