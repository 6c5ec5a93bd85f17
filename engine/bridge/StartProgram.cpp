#include "engine/bridge/StartProgram.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <sstream>
#include <system_error>
#include <thread>
#include <utility>

#include "engine/core/Log.h"
#include "engine/runtime/Application.h"

namespace Engine {

namespace {

/// Ours, but with a startup id of its own.
std::vector<std::string> EnvironmentOfProgram() {
    constexpr std::string_view StartupVariable = "DESKTOP_STARTUP_ID=";
    std::vector<std::string> variables{std::string(StartupVariable) + StartupId()};
    for (char** variable = environ; *variable; ++variable)
        if (!std::string_view(*variable).starts_with(StartupVariable))
            variables.emplace_back(*variable);
    return variables;
}

/// As C wants them, for as long as the texts live.
std::vector<char*> Pointers(const std::vector<std::string>& texts) {
    std::vector<char*> pointers;
    for (const std::string& text : texts)
        pointers.push_back(const_cast<char*>(text.c_str()));
    pointers.push_back(nullptr);
    return pointers;
}

std::function<bool()>& OpeningCheck() {
    static auto& check = Application::PerRun<std::function<bool()>>([] { return true; });
    return check;
}

}  // namespace

bool CanOpenPrograms() {
    return OpeningCheck()();
}

void SetCanOpenPrograms(std::function<bool()> canOpen) {
    OpeningCheck() = std::move(canOpen);
}

std::string StartupId() {
    // A display counts its time like this, too, in 32 bits.
    const auto now = std::chrono::steady_clock::now().time_since_epoch();
    const auto time = std::chrono::duration_cast<std::chrono::milliseconds>(now).count();
    return fmt::format("kelvara2-{}_TIME{}", getpid(), uint32_t(time));
}

bool StartProgram(const std::vector<std::string>& command, std::function<void(int)> ended) {
    const std::vector<std::string> variables = EnvironmentOfProgram();
    const std::vector<char*> arguments = Pointers(command), environment = Pointers(variables);
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_addopen(&files, STDIN_FILENO, "/dev/null", O_RDONLY, 0);
    posix_spawn_file_actions_addopen(&files, STDOUT_FILENO, "/dev/null", O_WRONLY, 0);
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    // A group of its own: it goes on when somebody ends this program from a terminal.
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETPGROUP);
    pid_t process = 0;
    const int error = posix_spawnp(&process, arguments[0], &files, &attributes, arguments.data(),
                                   environment.data());
    posix_spawnattr_destroy(&attributes);
    posix_spawn_file_actions_destroy(&files);
    if (error != 0) {
        Log::Warning(fmt::format("{} can't be started: {}", command[0],
                                 std::generic_category().message(error)));
        return false;
    }
    // Nothing would remove the entry of a program that has ended.
    std::thread([process, ended = std::move(ended)] {
        int status = 0;
        waitpid(process, &status, 0);
        if (ended)
            ended(WIFEXITED(status) ? WEXITSTATUS(status) : -1);
    }).detach();
    return true;
}

bool HasProgram(const std::string& name) {
    const char* path = std::getenv("PATH");
    std::istringstream folders(path ? path : "");
    for (std::string folder; std::getline(folders, folder, ':');)
        if (access((folder + "/" + name).c_str(), X_OK) == 0)
            return true;
    return false;
}

std::filesystem::path ProgramBeside(const char* name) {
    std::error_code error;
    return std::filesystem::read_symlink("/proc/self/exe", error).replace_filename(name);
}

}  // namespace Engine
