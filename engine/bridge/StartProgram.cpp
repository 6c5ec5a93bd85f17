#include "engine/bridge/StartProgram.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <sstream>
#include <system_error>
#include <thread>
#include <utility>

#include "engine/core/Log.h"

namespace Engine {

bool StartProgram(const std::vector<std::string>& command, std::function<void(int)> ended) {
    std::vector<char*> arguments;
    for (const std::string& argument : command)
        arguments.push_back(const_cast<char*>(argument.c_str()));
    arguments.push_back(nullptr);

    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_addopen(&files, STDIN_FILENO, "/dev/null", O_RDONLY, 0);
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    // A group of its own: it goes on when somebody ends this program from a terminal.
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETPGROUP);
    pid_t process = 0;
    const int error =
        posix_spawnp(&process, arguments[0], &files, &attributes, arguments.data(), environ);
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

}  // namespace Engine
