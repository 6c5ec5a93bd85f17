#pragma once

#include <string>
#include <utility>
#include <vector>

namespace Corvane::UriHelper {

/// Path and query of an address exactly as they are written in it.
struct PathAndQuery {
    std::string Path;
    std::string Query;  // with its question mark
};
PathAndQuery ForceCanonicalPathAndQuery(const std::string& uri);

/// Names with their values, in order; a name may come several times. What isn't NAME=VALUE has an
/// empty value. `s` may be a whole address.
std::vector<std::pair<std::string, std::string>> ParseQueryString(const std::string& s);

}  // namespace Corvane::UriHelper
