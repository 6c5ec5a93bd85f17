#pragma once

#include <string>
#include <string_view>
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

/// As one value or one folder of an address: all but letters, digits and "-._~" becomes %XX.
std::string UrlEncoded(std::string_view text);

}  // namespace Corvane::UriHelper
