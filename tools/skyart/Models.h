#pragma once

#include <filesystem>

namespace Corvane::Art {

/// Emitters all over a star, and the loop of fire that they copy.
void MakeProminences(const std::filesystem::path& data);

/// Curtains of light around the Earth's magnetic poles.
void MakeAurora(const std::filesystem::path& data);

}  // namespace Corvane::Art
