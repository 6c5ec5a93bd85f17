#pragma once

#include <functional>
#include <string>

#include "engine/core/Ref.h"
#include "engine/render/Texture.h"

/// Textures out of raw ".dds" and ".pvr" files, shared by all who want the same file in the same
/// size. Only the level that fits is read, one file at a time on another thread. Paths come without
/// extension; they may begin with "file://" or lead into an archive ("jar:file://ARCHIVE!/ENTRY").
/// Main thread; needs the Dispatcher.
namespace Corvane::TextureManager {

using Complete = std::function<void(const Engine::Ref<Engine::Texture>&)>;

/// This path has its extension.
bool FileExists(const std::string& path);

/// Calls back once, inside the call when the texture is in use already. Null, with an error line,
/// when the file is missing or broken.
void GetTexture(const std::string& path, int desiredSize, Complete complete);

/// Each holder of a texture adds one reference and removes it; the last one takes the texture.
void AddRef(const std::string& path, int desiredSize, const Engine::Ref<Engine::Texture>& texture);
void RemoveRef(const std::string& path, int desiredSize);

}  // namespace Corvane::TextureManager
