#pragma once

#include <filesystem>

#include "tools/sounds/Sound.h"

namespace Sounds {

/// Writes an Ogg Vorbis file, unless the file that is there sounds the same: each encoding has
/// another random number in it, and a second run shall change nothing.
void WriteOgg(const std::filesystem::path& path, const Sound& sound, double quality);

}  // namespace Sounds
