#pragma once

#include <string>
#include <string_view>

#include "engine/culture/Culture.h"

namespace Corvane::MathLib {

/// "(1.5, 2.0, 3.0)": numbers as the current culture writes them, each in the same pattern.
template <class... Numbers>
std::string TupleText(std::string_view pattern, Numbers... numbers) {
    const Engine::Culture culture = Engine::Culture::Current();
    std::string text;
    ((text += (text.empty() ? "(" : ", ") + culture.FormatNumber(numbers, pattern)), ...);
    return text + ")";
}

}  // namespace Corvane::MathLib
