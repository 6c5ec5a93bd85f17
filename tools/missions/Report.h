#pragma once

#include <string>

namespace Corvane::Missions {

/// Prints one line for each flight, those that can't be built first. Answers the exit code.
int Report();
/// Prints each piece of one flight and what it passes.
int Report(const std::string& name);

}  // namespace Corvane::Missions
