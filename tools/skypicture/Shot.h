#pragma once

#include <string>

#include "engine/core/Ref.h"
#include "engine/render/Texture2D.h"
#include "tools/skypicture/Request.h"

/// Takes one picture: starts the layer, shows the body, prints the facts, writes the file.
/// Answers the program's exit code: 3 when a layer never got ready. Throws a UsageError for an
/// unknown body.
int TakePicture(const Request& request);

/// Prints all bodies with their maps and levels.
void ListBodies();
