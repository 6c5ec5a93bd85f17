#pragma once

#include <string>
#include <string_view>

namespace Corvane {

/// As people type it when they look for something: small letters, Latin ones without accents, a
/// German ß as ss, a Russian ё as е, straight apostrophes, and nothing of the double width that
/// Japanese keyboards give to digits and blanks.
std::u16string AsTyped(std::u16string_view text);

}  // namespace Corvane
