#pragma once

#include <string>
#include <string_view>

namespace Corvane::Sky {

/// As one value or one folder of an address: all but letters, digits and "-._~" becomes %XX.
std::string UrlEncoded(std::string_view text);

}  // namespace Corvane::Sky
