#pragma once

#include <optional>
#include <string>

#include "engine/core/Json.h"

/// Values of hand-made JSON files: figures may stand in quotation marks, and what is missing is 0.
namespace Corvane::Sky::LenientJson {

double Number(const Json& object, const char* key);
int32_t Integer(const Json& object, const char* key);
/// Empty for a value that isn't a text.
std::string Text(const Json& object, const char* key);

/// The same value. Throws when it isn't of the expected kind.
const Json& Expect(const Json& json, bool isExpected, const char* what);

/// The list `key` of the file `name` in the packaged data folder; none without content. When the
/// file is no JSON, an error line begins with `reader` and the list is empty, as without the key.
std::optional<Json> PackagedList(const char* name, const char* key, const char* reader);

}  // namespace Corvane::Sky::LenientJson
