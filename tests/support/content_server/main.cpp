#include <fmt/format.h>
#include <spawn.h>
#include <sys/wait.h>

#include <charconv>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <stdexcept>
#include <string_view>
#include <vector>

#include "engine/runtime/Files.h"
#include "tests/support/ContentServer.h"
#include "tests/support/content_server/NewsFile.h"

namespace {

constexpr const char* Usage = R"(usage:
  content_server [--content FOLDER] [--address A] [--port N]
      answers as the maker's server would, until it is interrupted; default 127.0.0.1, 8077
  content_server [--content FOLDER] --run COMMAND…
      on a free port, for as long as the command runs, which finds it by itself
  content_server pack
      makes the packaged news of content/online/news.json and content/texts/news.txt
  content_server check
      says which of them aren't as it would make them
)";

constexpr const char* PackagedNews = "content/data/Online/";

struct Arguments {
    std::string content = "content/online", address = "127.0.0.1";
    int port = 8077;
    std::vector<char*> command;
    bool pack = false, check = false;
};

std::uint16_t ParsePort(std::string_view text) {
    std::uint16_t port = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), port);
    if (error != std::errc() || end != text.data() + text.size())
        throw std::invalid_argument(fmt::format("expected a port, got \"{}\"", text));
    return port;
}

Arguments Parse(int argc, char** argv) {
    Arguments arguments;
    for (int i = 1; i < argc; ++i) {
        const std::string_view option = argv[i];
        if (option == "pack" && argc == 2) {
            arguments.pack = true;
            continue;
        }
        if (option == "check" && argc == 2) {
            arguments.check = true;
            continue;
        }
        if (i + 1 == argc)
            throw std::invalid_argument(fmt::format("what does \"{}\" mean?", option));
        if (option == "--run") {
            arguments.command.assign(argv + i + 1, argv + argc);
            break;
        }
        const std::string_view value = argv[++i];
        if (option == "--content")
            arguments.content = value;
        else if (option == "--address")
            arguments.address = value;
        else if (option == "--port")
            arguments.port = ParsePort(value);
        else
            throw std::invalid_argument(fmt::format("there is no option \"{}\"", option));
    }
    return arguments;
}

int Pack() {
    for (const auto& [name, text] : MakeNewsFiles("content"))
        Engine::Files::WriteAtomically(std::string(PackagedNews) + name, text);
    return 0;
}

int Check() {
    int faults = 0;
    for (const auto& [name, text] : MakeNewsFiles("content"))
        if (Engine::Files::Read(std::string(PackagedNews) + name) != text) {
            fmt::print("{}{} is old: run content_server pack\n", PackagedNews, name);
            ++faults;
        }
    return faults == 0 ? 0 : 1;
}

/// The command's exit code.
int Run(const Arguments& arguments) {
    const ContentServer server(arguments.content, 0, arguments.address);
    setenv("KELVARA2_SET_ServerURL", server.Url().c_str(), 1);
    setenv("KELVARA2_SET_PingAddress", "127.0.0.1", 1);
    std::vector<char*> command = arguments.command;
    command.push_back(nullptr);
    pid_t child = 0;
    if (posix_spawnp(&child, command[0], nullptr, nullptr, command.data(), environ) != 0)
        throw std::runtime_error(fmt::format("{} can't be started", command[0]));
    signal(SIGINT, SIG_IGN);  // The command gets it, too, and ends.
    int status = 0;
    waitpid(child, &status, 0);
    return WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
}

int Serve(const Arguments& arguments) {
    sigset_t endings;
    sigemptyset(&endings);
    sigaddset(&endings, SIGINT);
    sigaddset(&endings, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &endings, nullptr);  // The server's threads inherit it.
    const ContentServer server(arguments.content, arguments.port, arguments.address);
    fmt::print("listening on {}\n", server.Url());
    std::fflush(stdout);
    int signal = 0;
    sigwait(&endings, &signal);
    return 0;
}

}  // namespace

int main(int argc, char** argv) {
    Arguments arguments;
    try {
        arguments = Parse(argc, argv);
    } catch (const std::exception& error) {
        fmt::print(stderr, "content_server: {}\n{}", error.what(), Usage);
        return 2;
    }
    try {
        if (arguments.pack)
            return Pack();
        if (arguments.check)
            return Check();
        return arguments.command.empty() ? Serve(arguments) : Run(arguments);
    } catch (const std::exception& error) {
        fmt::print(stderr, "content_server: {}\n", error.what());
        return 1;
    }
}
