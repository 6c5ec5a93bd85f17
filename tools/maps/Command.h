#pragma once

#include <string>
#include <vector>

namespace Corvane::Maps {

/// What a program writes to its standard output. Throws when it is missing or fails. Any thread.
std::string OutputOf(std::vector<std::string> command);

}  // namespace Corvane::Maps
