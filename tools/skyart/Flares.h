#pragma once

#include <filesystem>

namespace Corvane::Art {

/// What a lens throws onto the screen: one picture with named sprites.
void MakeFlares(const std::filesystem::path& resources);

}  // namespace Corvane::Art
