#pragma once

#include <map>
#include <string>
#include <string_view>

namespace Engine {

/// The CSS variables of a page.
struct StyleVariables {
    /// By their names, which begin with "--". The first value of each counts: later ones are for
    /// night colours and the like.
    std::map<std::string, std::string, std::less<>> values;
    /// Bytes that may still be read to put them in: each may name others many times.
    size_t room = 4 << 20;
};

/// Puts the values of variables in, for a reader who doesn't know them, and leaves out what would
/// give a black ground there. Adds the variables that the sheet sets.
std::string SimplifyStyleSheet(std::string_view sheet, StyleVariables& variables);

}  // namespace Engine
