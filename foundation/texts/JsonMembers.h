#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Json.h"

/// Members of objects that a server sent: each may be missing or of any kind. Any thread.
namespace Corvane {

/// Null when `object` is none or has no such member.
const Json* MemberOf(const Json& object, std::string_view name);
/// None unless it is a text.
std::optional<std::string> TextOf(const Json& object, std::string_view name);
/// The same; missing ones are empty.
std::string TextOrEmpty(const Json& object, std::string_view name);
/// Flags are numbers, and 1 is on.
bool FlagOf(const Json& object, std::string_view name, bool missing);
/// The elements of a list; an empty one when there is none.
const Json& ListOf(const Json& object, std::string_view name);

}  // namespace Corvane
