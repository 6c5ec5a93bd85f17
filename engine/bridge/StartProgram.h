#pragma once

#include <string>
#include <vector>

namespace Engine {

/// Starts another program and doesn't wait for its end: its name, looked up as a shell does, and
/// its arguments. No shell is involved. Whoever hands over text from outside sees to it that it
/// can't be taken for an option. False, with a log line, when there is no such program.
bool StartProgram(const std::vector<std::string>& command);

}  // namespace Engine
