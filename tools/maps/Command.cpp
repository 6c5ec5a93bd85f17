#include "tools/maps/Command.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <stdexcept>

extern char** environ;

namespace Corvane::Maps {

std::string OutputOf(std::vector<std::string> command) {
    std::vector<char*> arguments;
    for (std::string& argument : command)
        arguments.push_back(argument.data());
    arguments.push_back(nullptr);

    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0)
        throw std::runtime_error("no pipe");
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, ends[1], STDOUT_FILENO);
    pid_t program = 0;
    const int error =
        posix_spawnp(&program, arguments[0], &actions, nullptr, arguments.data(), environ);
    posix_spawn_file_actions_destroy(&actions);
    close(ends[1]);

    std::string output;
    char part[65536];
    for (ssize_t length; error == 0 && (length = read(ends[0], part, sizeof part)) > 0;)
        output.append(part, static_cast<size_t>(length));
    close(ends[0]);
    if (error != 0)
        throw std::runtime_error(command[0] + " is missing: apt-get install librsvg2-bin pngquant");
    int status = 0;
    if (waitpid(program, &status, 0) != program || status != 0)
        throw std::runtime_error(command[0] + " failed");
    return output;
}

}  // namespace Corvane::Maps
