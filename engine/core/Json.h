#pragma once

#include <nlohmann/json.hpp>
#include <string_view>

#include "engine/core/JsonForward.h"
#include "engine/core/JsonObject.h"

namespace Engine {

/// Throws a FormatError that says in which line and column the text stops being JSON. That is also
/// where more than 100 objects and lists lie within one another: code that walks through a value
/// would run out of stack. The same goes for more than a million values, which would fill the
/// memory. Files that people write may have comments.
Json ParseJson(std::string_view text, bool withComments = false);

}  // namespace Engine
