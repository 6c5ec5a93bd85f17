#pragma once

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

/// A web server inside the test, on 127.0.0.1 with a port of its own. It answers from texts, from
/// folders and from functions, knows entity tags, dates and ranges, and misbehaves when told to:
///
///     HttpTestServer server;
///     server.Serve("/news.json", "[]");
///     server.Handle("POST", "/search", [](const HttpTestServer::Request& request) {
///         return HttpTestServer::Response{.body = Find(request.body)};
///     });
///     server.BehaveInTurn("/news.json", {{.status = 503}, {.cut = 1}});  // then well again
///     Load(server.Url("/news.json"));
///     EXPECT_EQ(server.Requests().at(0).Header("Accept"), "*/*");
///
/// Any thread. The program `http_test_server` serves a folder by hand.
class HttpTestServer {
public:
    using Headers = std::vector<std::pair<std::string, std::string>>;

    struct Request {
        std::string method;
        std::string path;   // decoded
        std::string query;  // what follows the question mark, as sent
        Headers headers;
        std::string body;
        std::string trouble;  // "delay=5000" of "/~delay=5000/news"; see `BehaveAsAsked`

        /// Names in any case.
        std::optional<std::string> Header(const std::string& name) const;
    };

    struct Response {
        int status = 200;
        std::string body{};
        std::string type = "application/json";
        Headers headers{};
        bool noTag = false;  // Others have the body's digest.
    };

    /// How an answer differs from what a good server sends.
    struct Behaviour {
        std::optional<int> status{};           // with the usual body
        std::optional<std::int64_t> cut{};     // closes the connection after so many bytes
        std::optional<std::int64_t> stall{};   // sends no more after so many bytes, but stays open
        std::chrono::milliseconds delay{0};    // before the answer
        std::optional<std::int64_t> rate{};    // bytes a second
        std::string type{};                    // instead of the usual one
        std::optional<std::int64_t> length{};  // another length than the true one; below 0: none
        bool ignoreRange = false;
        bool noTag = false;
        bool noType = false;
        bool gzip = false;  // when the request allows it
        bool chunked = false;
        bool refuse = false;   // hangs up instead of answering
        bool garbage = false;  // random bytes, of the right length and type
        bool login = false;    // a hotel's login page, for any address
    };

    /// 0: any free port. Others than this machine reach it only under another address.
    explicit HttpTestServer(int port = 0, const std::string& address = "127.0.0.1");
    ~HttpTestServer();
    HttpTestServer(const HttpTestServer&) = delete;
    HttpTestServer& operator=(const HttpTestServer&) = delete;

    /// "a%20b" → "a b"
    static std::string DecodePercents(const std::string& text);

    /// "http://127.0.0.1:40123" and the path.
    std::string Url(const std::string& path = "") const;

    void Serve(const std::string& path, std::string bytes, Headers headers = {});
    /// Files below `folder` under addresses that begin with `prefix`.
    void ServeFolder(const std::string& prefix, const std::filesystem::path& folder);
    /// Requests of this method ("" for all) whose path begins with `prefix`. The latest rule that
    /// fits holds.
    void Handle(const std::string& method, const std::string& prefix,
                std::function<Response(const Request&)> answer);
    void Redirect(const std::string& path, const std::string& address, int status = 302);

    /// Every request of this path from now on.
    void Behave(const std::string& path, Behaviour behaviour);
    /// The next requests of this path, one each.
    void BehaveInTurn(const std::string& path, std::vector<Behaviour> behaviours);
    /// Takes behaviours from the address: "?status=503", "?cut=1000&norange", or from the first
    /// part of its path, which handlers don't see: "/~status=503/news", "/~login/news".
    void BehaveAsAsked();

    /// Everything that came, in order.
    std::vector<Request> Requests() const;
    /// Whether so many requests came within the time limit.
    bool WaitFor(size_t count, std::chrono::milliseconds limit = std::chrono::seconds(10)) const;
    /// The largest number of connections that were open at the same time.
    int MostConnections() const;

    /// From now on connections are refused. The destructor does it too.
    void Stop();

private:
    class Connection;
    struct State;
    std::unique_ptr<State> state_;
};
