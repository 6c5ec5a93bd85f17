#pragma once

#include <string>

namespace Engine {

/// Prints the numbered lines of a demonstration.
void PrintTrace(const std::string& text);

}  // namespace Engine
