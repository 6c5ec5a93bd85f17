#pragma once

#include <filesystem>

namespace Corvane::Art {

/// Four asteroids in one picture, and how far their ground rises towards the viewer in another.
void MakeRocks(const std::filesystem::path& resources);

}  // namespace Corvane::Art
