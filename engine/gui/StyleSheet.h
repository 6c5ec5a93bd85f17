#pragma once

#include <map>
#include <string>
#include <string_view>

namespace Engine {

/// CSS variables by their names, which begin with "--". The first value of each counts: later ones
/// are for night colours and the like.
using StyleVariables = std::map<std::string, std::string, std::less<>>;

/// Puts the values of variables in, for a reader who doesn't know them, and leaves out what would
/// give a black ground there. Adds the variables that the sheet sets.
std::string SimplifyStyleSheet(std::string_view sheet, StyleVariables& variables);

}  // namespace Engine
