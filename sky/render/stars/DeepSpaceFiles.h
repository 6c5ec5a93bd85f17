#pragma once

#include <string>

#include "resources/loader/LodLoadParams.h"

/// Where pictures and models of deep-sky objects are looked up.
namespace Corvane::Sky::DeepSpaceFiles {

/// Packaged bundles, or those of a downloaded content pack.
ResourceSourceType Source();
/// The whole name of a bundle below the folder of deep-sky objects: "DSO/Main/M42".
std::string Path(const std::string& name);
/// Writes an error line for a missing one, which the loader passes over in silence.
bool IsThere(const std::string& name);

}  // namespace Corvane::Sky::DeepSpaceFiles
