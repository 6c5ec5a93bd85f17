#pragma once

#include <optional>
#include <string>

/// Where the pictures of tiles come from: an installed pack, else the archive of that world that
/// comes with the program, `content/data/HighRes/Moon.zip`. Both are laid out as
/// face/kind/level_x_y.jpeg. Any thread.
namespace Corvane::Sky::HiRes::TileFiles {

/// "…/Storage/Moon": where a world's installed tiles lie.
std::string FolderOf(const std::string& world);

/// The bytes of "…/Storage/Moon/xp/_MainTex/4_6_0.jpeg"; none when nobody has that tile. Throws an
/// IoError when it can't be read.
std::optional<std::string> Read(const std::string& path);

/// The finest level of colours, for worlds by the names of their folders; none without tiles.
std::optional<int> FinestLevel(const std::string& world);

}  // namespace Corvane::Sky::HiRes::TileFiles
