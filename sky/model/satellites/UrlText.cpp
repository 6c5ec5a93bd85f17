/*
 * Percent-encodes a text byte by byte, so a character of several UTF-8 bytes becomes several
 * escapes.
 */
#include "sky/model/satellites/UrlText.h"

#include <fmt/format.h>

namespace Corvane::Sky {

std::string UrlEncoded(std::string_view text) {
    std::string encoded;
    for (const char c : text) {
        const bool isPlain = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') ||
                             (c >= '0' && c <= '9') ||
                             std::string_view("-._~").find(c) != std::string_view::npos;
        // The cast keeps bytes above 127 from being formatted as negative numbers: "é" becomes
        // %C3%A9.
        encoded += isPlain ? std::string(1, c) : fmt::format("%{:02X}", static_cast<uint8_t>(c));
    }
    return encoded;
}

}  // namespace Corvane::Sky
