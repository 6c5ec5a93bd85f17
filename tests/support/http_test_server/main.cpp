#include <fmt/format.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>

#include "tests/support/HttpTestServer.h"

// http_test_server --root FOLDER [--port N]: serves a folder until it is interrupted. The address
// may ask for trouble: ?status=503  ?cut=1000  ?stall=1000  ?delay=2000  ?rate=200000  ?norange
// ?noetag  ?notype  ?type=text/html  ?length=5  ?gzip  ?chunked  ?refuse

int main(int argc, char** argv) {
    std::string root;
    int port = 0;
    for (int i = 1; i + 1 < argc; i += 2) {
        if (std::strcmp(argv[i], "--root") == 0)
            root = argv[i + 1];
        else if (std::strcmp(argv[i], "--port") == 0)
            port = std::atoi(argv[i + 1]);
    }
    if (!std::filesystem::is_directory(root) || argc % 2 == 0) {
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
