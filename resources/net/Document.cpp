/*
 * Makes one file name of a server's text by escaping single bytes and keeping the rest. So
 * "a/b.etag" becomes "a%2Fb%2Eetag" and "tags" becomes "%74ags".
 */
#include "resources/net/Document.h"

#include <fmt/format.h>

namespace Corvane::Network {

std::string SafeFileName(std::string_view name) {
    // Where the program's own endings begin; the end of the name without one.
    size_t ending = name.size();
    // Escaping the first byte of the ending is enough to break it: "x_tmp" becomes "x%5Ftmp".
    for (const std::string_view own : {".etag", "_tmp"})
        if (name.ends_with(own))
            ending = name.size() - own.size();
    const bool isOwn = name == "tags" || name == "folders";

    std::string safe;
    for (size_t i = 0; i < name.size(); ++i) {
        const auto c = static_cast<unsigned char>(name[i]);
        const bool isDangerous = c == '/' || c == '\\' || c < ' ' || c == 127;
        if (isDangerous || i == ending || (i == 0 && (c == '.' || isOwn)))
            safe += fmt::format("%{:02X}", c);
        else
            safe += name[i];
    }
    return safe;
}

}  // namespace Corvane::Network
