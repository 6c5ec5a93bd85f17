/*
 * Keeps one answer per query text as two files in a cache folder: the body under the text's
 * digest, the entity tag under the same name with ".etag". The paths are worked out anew from the
 * request at each call, so nothing but the digests is held in memory. Loading and saving both rest
 * on the rule that a tag counts only while its body is there.
 */
#include "services/online/graphql/QueryCache.h"

#include <fmt/format.h>

#include <filesystem>
#include <map>

#include "foundation/Utils.h"
#include "foundation/device/Paths.h"
#include "foundation/texts/StringExtensions.h"
#include "services/online/graphql/QueryRequest.h"

namespace Corvane::Service::Core::GraphQL::QueryCache {

std::string Hash(const QueryRequest& request) {
    // Each text is digested once and remembered until the process ends; a new entry starts empty
    // and is filled at once.
    static std::map<std::string, std::string> known;
    std::string& hash = known[request.Scheme];
    if (hash.empty())
        hash = StringExtensions::Sha256Hash(request.Scheme);
    return hash;
}

std::string Extensions(const QueryRequest& request) {
    // Doubled braces are how fmt writes a single one.
    return fmt::format(R"({{"persistedQuery":{{"version":1,"sha256Hash":"{}"}}}})", Hash(request));
}

std::string ResponseFolderPath() {
    return Paths::TemporaryCachePath() + "/RequestsCache";
}

std::string ResponsePath(const QueryRequest& request) {
    return ResponseFolderPath() + "/" + Hash(request);
}

std::string ResponseEtagPath(const QueryRequest& request) {
    return ResponsePath(request) + ".etag";
}

bool IsResponseExists(const QueryRequest& request) {
    return Utils::IsFileExists(ResponsePath(request));
}

std::optional<std::string> LoadResponse(const QueryRequest& request) {
    return Utils::ReadAllTextSafe(ResponsePath(request));
}

std::string LoadEtag(const QueryRequest& request) {
    if (!IsResponseExists(request))
        return "";
    return Utils::ReadAllTextSafe(ResponseEtagPath(request)).value_or("");
}

void SaveResponse(const QueryRequest& request, const std::string& body, const std::string& etag) {
    std::error_code failed;
    std::filesystem::create_directories(ResponseFolderPath(), failed);
    // A tag without its answer would be worse than none.
    Utils::DeleteFileSafe(ResponseEtagPath(request));
    // The tag goes last, and only after its body: a failure in between leaves a body without a
    // tag, for which `LoadEtag` gives "".
    if (Utils::WriteAllTextSafe(ResponsePath(request), body))
        Utils::WriteAllTextSafe(ResponseEtagPath(request), etag);
}

}  // namespace Corvane::Service::Core::GraphQL::QueryCache
