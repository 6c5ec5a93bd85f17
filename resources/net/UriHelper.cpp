#include "resources/net/UriHelper.h"

#include <fmt/format.h>

#include <algorithm>

namespace Corvane::UriHelper {

namespace {

/// Without user and port.
std::string HostOf(const std::string& uri) {
    const size_t scheme = uri.find("://");
    const size_t begin = scheme == std::string::npos ? 0 : scheme + 3;
    const std::string authority = uri.substr(begin, uri.find_first_of("/?#", begin) - begin);
    const std::string place = authority.substr(authority.rfind('@') + 1);
    return place.substr(0, place.starts_with('[') ? place.find(']') + 1 : place.find(':'));
}

}  // namespace

PathAndQuery ForceCanonicalPathAndQuery(const std::string& uri) {
    const std::string host = HostOf(uri);
    const size_t path = uri.find(host) + host.size();
    const size_t question = std::min(uri.find('?'), uri.size());
    PathAndQuery result{uri.substr(path, std::max(question, path) - path), ""};
    if (question > 1 && question < uri.size())
        result.Query = uri.substr(question, uri.find('#', question) - question);
    return result;
}

std::vector<std::pair<std::string, std::string>> ParseQueryString(const std::string& s) {
    std::vector<std::pair<std::string, std::string>> values;
    size_t at = s.find('?') + 1;  // 0 when there is none
    while (at <= s.size()) {
        const size_t end = std::min(s.find('&', at), s.size());
        const std::string piece = s.substr(at, end - at);
        const size_t equals = piece.find('=');
        const bool hasValue =
            equals != std::string::npos && piece.find('=', equals + 1) == std::string::npos;
        values.emplace_back(piece.substr(0, equals), hasValue ? piece.substr(equals + 1) : "");
        at = end + 1;
    }
    return values;
}

std::string UrlEncoded(std::string_view text) {
    std::string encoded;
    for (const char c : text) {
        const bool isPlain = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') ||
                             (c >= '0' && c <= '9') ||
                             std::string_view("-._~").find(c) != std::string_view::npos;
        encoded += isPlain ? std::string(1, c) : fmt::format("%{:02X}", static_cast<uint8_t>(c));
    }
    return encoded;
}

}  // namespace Corvane::UriHelper
