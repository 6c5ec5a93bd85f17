#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>

#include "engine/text/FontFace.h"

/// Font files of this machine.
namespace Engine::FontFiles {

/// By file name, in content/resources/Fonts first, then in the system's font folders.
std::optional<std::filesystem::path> Find(const std::string& fileName);

/// Opens each face once, however many fonts use it. Throws an IoError.
std::shared_ptr<const FontFace> Open(const std::filesystem::path& file, const std::string& family);

}  // namespace Engine::FontFiles
