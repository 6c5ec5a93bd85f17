#pragma once

#include <string>
#include <vector>

namespace Corvane::Craft {

/// The grounds on which spacecraft stand, by the names of their bodies.
std::vector<std::string> LandNames();
/// Answers the bytes written.
size_t BuildLand(const std::string& name);

}  // namespace Corvane::Craft
