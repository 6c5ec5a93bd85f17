#pragma once

#include <string>

#include "engine/core/Json.h"

/// Values of hand-made JSON files: figures may stand in quotation marks, and what is missing is 0.
namespace Corvane::Sky::LenientJson {

double Number(const Json& object, const char* key);
int32_t Integer(const Json& object, const char* key);
/// Empty for a value that isn't a text.
std::string Text(const Json& object, const char* key);

/// The list `key` of the file `name` in the packaged data folder. Empty, with an error line that
/// begins with `reader`, when the file is no JSON; also when the file or the list is missing.
Json PackagedList(const char* name, const char* key, const char* reader);

}  // namespace Corvane::Sky::LenientJson
