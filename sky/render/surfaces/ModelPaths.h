#pragma once

#include <string>

#include "resources/loader/LodLoadParams.h"

/// Where the models of spacecraft and small bodies are looked up.
namespace Corvane::Sky::ModelPaths {

/// With a slash between them, when both have content.
std::string Join(const std::string& folder, const std::string& name);
/// Without the last element.
std::string Folder(const std::string& path);
/// Packaged bundles, or those of a downloaded content pack.
ResourceSourceType BundleSource();

}  // namespace Corvane::Sky::ModelPaths
