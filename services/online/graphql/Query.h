#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>

#include "engine/core/JsonForward.h"

namespace Corvane::Service::Core::GraphQL {

class QueryRequest;

/// The way of a query to the server and back. It goes by its digest first, so that answers can be
/// kept on the way; a server that doesn't know the digest gets the whole text. Main thread.
namespace Query {

enum class Status { Complete = 0, Error = 1, PersistedQueryNotFound = 2 };

using Headers = std::map<std::string, std::string>;
/// Called in a later frame. `response` is empty unless the status is `Complete`.
using CompletionHandler = std::function<void(Status status, const std::string& response)>;

/// `variables` is null when there are none.
void Post(const QueryRequest& request, const Json& variables, const std::string& url,
          const Headers& headers, CompletionHandler completion);

void PostRaw(const QueryRequest& request, const Json& variables, const std::string& url,
             const Headers& headers, CompletionHandler completion);
void PostCached(const QueryRequest& request, const Json& variables, const std::string& url,
                const Headers& headers, CompletionHandler completion);
std::string CreateCachedUrl(const QueryRequest& request, const Json& variables,
                            const std::string& url);

}  // namespace Query

}  // namespace Corvane::Service::Core::GraphQL
