#include <fmt/format.h>

#include <charconv>
#include <csignal>
#include <cstdio>
#include <string_view>

#include "tests/support/HttpTestServer.h"

// http_test_server --root FOLDER [--port N]: serves a folder until it is interrupted. The address
// may ask for trouble: ?status=503  ?cut=1000  ?stall=1000  ?delay=2000  ?rate=200000  ?norange
// ?noetag  ?notype  ?type=text/html  ?length=5  ?gzip  ?chunked  ?refuse  ?garbage  ?login

int main(int argc, char** argv) {
    std::string root;
    int port = 0;
    bool isGood = argc % 2 == 1;
    for (int i = 1; i + 1 < argc; i += 2) {
        const std::string_view option = argv[i], value = argv[i + 1];
        const char* end = value.data() + value.size();
        std::uint16_t number = 0;
        const auto [stop, error] = std::from_chars(value.data(), end, number);
        if (option == "--root")
            root = value;
        else if (option == "--port" && stop == end && error == std::errc())
            port = number;
        else
            isGood = false;
    }
    if (!isGood || !std::filesystem::is_directory(root)) {
        fmt::print(stderr, "usage: http_test_server --root FOLDER [--port N]\n");
        return 2;
    }
    sigset_t endings;
    sigemptyset(&endings);
    sigaddset(&endings, SIGINT);
    sigaddset(&endings, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &endings, nullptr);  // The server's threads inherit it.
    try {
        HttpTestServer server(port);
        server.ServeFolder("/", root);
        server.BehaveAsAsked();
        fmt::print("listening on {}\n", server.Url());
        std::fflush(stdout);
        int signal = 0;
        sigwait(&endings, &signal);
    } catch (const std::exception& error) {
        fmt::print(stderr, "http_test_server: {}\n", error.what());
        return 1;
    }
}
