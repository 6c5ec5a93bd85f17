#pragma once

#include <filesystem>
#include <map>
#include <string>

namespace Corvane::GalleryTool {

/// How many pictures each object has at least, by its gallery tag: every world with a map or a
/// shape of its own, every spacecraft and satellite. Others have no gallery.
std::map<std::string, int> WantedPictures(const std::filesystem::path& content);

}  // namespace Corvane::GalleryTool
