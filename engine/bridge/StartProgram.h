#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

namespace Engine {

/// Starts another program and doesn't wait for its end: its name, looked up as a shell does, and
/// its arguments. No shell is involved. Whoever hands over text from outside sees to it that it
/// can't be taken for an option. Only its errors reach the terminal. False, with a log line, when
/// there is no such program. `ended` gets its exit code on another thread.
bool StartProgram(const std::vector<std::string>& command,
                  std::function<void(int exitCode)> ended = nullptr);
/// Whether people may go on to other programs from here. Visitors of an exhibit may not.
bool CanOpenPrograms();
void SetCanOpenPrograms(std::function<bool()> canOpen);
/// What tells a desktop that the person has just asked for another program: without it, a window
/// that opens may stay behind ours. Programs that are started get it by themselves.
std::string StartupId();
/// Whether a shell would find a program of this name.
bool HasProgram(const std::string& name);
/// The path of another program of ours, which lies beside this one.
std::filesystem::path ProgramBeside(const char* name);

}  // namespace Engine
