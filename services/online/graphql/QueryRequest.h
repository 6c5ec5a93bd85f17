#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/core/JsonForward.h"

namespace Corvane::Service::Core::GraphQL {

/// What to ask the maker's service, and whom to tell.
class QueryRequest {
public:
    enum class Status { Complete = 0, ConnectionError = 1, ParseDataError = 2, DataError = 3 };

    using Headers = std::map<std::string, std::string>;
    /// Called once for each tag, or once with the query's name when all of it failed. The node is
    /// the tag's part of the answer or, for some errors, what the server says about them; else it
    /// is null.
    using CompletionHandler =
        std::function<void(const std::string& tag, Status status, const Json& node)>;

    QueryRequest(std::string name, std::string scheme, CompletionHandler completion = {},
                 Headers headers = {});

    std::string QueryName;
    /// The query's text. The server knows it by its digest: every blank counts.
    std::string Scheme;
    Headers Header;
    std::vector<std::string> Tags;
    CompletionHandler Completion;

    bool IsMutation() const;
    /// Hands the parts of an answer to `Completion`.
    void Parse(const std::string& response) const;
    /// All of it failed.
    void Fail(Status status) const;

private:
    void Report(const std::string& tag, Status status, const Json& node) const;
    void ParseErrors(const Json& response) const;
};

/// "ConnectionError"
const char* NameOf(QueryRequest::Status status);

}  // namespace Corvane::Service::Core::GraphQL
