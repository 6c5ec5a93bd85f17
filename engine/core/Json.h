#pragma once

#include <nlohmann/json.hpp>
#include <string_view>

#include "engine/core/JsonForward.h"

namespace Engine {

/// Throws a FormatError that says in which line and column the text stops being JSON.
Json ParseJson(std::string_view text);

}  // namespace Engine
