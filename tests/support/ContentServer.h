#pragma once

#include <filesystem>
#include <mutex>
#include <set>
#include <string>

#include "engine/core/JsonForward.h"
#include "tests/support/HttpTestServer.h"

/// The server of everything that changes: questions about the program, news, the gallery, the
/// calendar, as `content/online/README.md` lists them. It answers as the maker's would:
///
///     ContentServer server;
///     Settings::Set("ServerURL", server.Url());
///
/// An address whose first part is "~status=503" or the like asks for trouble, see
/// `HttpTestServer::BehaveAsAsked`; "~auto" says that machines made all translations, and
/// "~strange" sends news that are too much of everything.
class ContentServer {
public:
    explicit ContentServer(std::filesystem::path content = "content/online", int port = 0,
                           const std::string& address = "127.0.0.1");

    std::string Url(const std::string& path = "") const { return server_.Url(path); }
    /// To look at requests and to add answers.
    HttpTestServer& Server() { return server_; }

private:
    using Request = HttpTestServer::Request;
    using Response = HttpTestServer::Response;

    Response AnswerQuery(const Request& request);
    Json DataOf(const std::string& operation, const Json& variables, const Request& request) const;
    Json Adverts(const Json& places, const std::string& language) const;
    Json NewsPage(const Json& variables, const Request& request) const;
    Json NewsItem(const std::string& id) const;
    Response Picture(const Request& request) const;
    Json ReadFile(const std::string& name) const;

    std::filesystem::path content_;
    std::set<std::string> posted_;  // digests of queries that came whole, guarded by mutex_
    std::mutex mutex_;
    HttpTestServer server_;
};
