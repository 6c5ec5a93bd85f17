#pragma once

#include <optional>
#include <string>

namespace Corvane::Service::Core::GraphQL {

class QueryRequest;

/// The last answer to each query that came with an entity tag. All variables of a query share one
/// entry, which holds the latest. Main thread.
namespace QueryCache {

/// By which the server knows the query's text: 64 hexadecimal digits.
std::string Hash(const QueryRequest& request);
/// {"persistedQuery":{"version":1,"sha256Hash":"…"}}
std::string Extensions(const QueryRequest& request);

/// The folder may vanish at any time: it is a cache.
std::string ResponseFolderPath();
std::string ResponsePath(const QueryRequest& request);
std::string ResponseEtagPath(const QueryRequest& request);
bool IsResponseExists(const QueryRequest& request);

std::optional<std::string> LoadResponse(const QueryRequest& request);
/// Empty when there is no answer that it could belong to.
std::string LoadEtag(const QueryRequest& request);
/// Does nothing when it can't be written.
void SaveResponse(const QueryRequest& request, const std::string& body, const std::string& etag);

}  // namespace QueryCache

}  // namespace Corvane::Service::Core::GraphQL
