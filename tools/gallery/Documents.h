#pragma once

#include <map>
#include <string>
#include <vector>

#include "tools/gallery/GalleryTable.h"

namespace Corvane::GalleryTool {

/// All texts of the packaged gallery, by the names of their files: the lists "tags" and "folders",
/// one list for each object, one document for each picture. They have the form of a server's.
std::map<std::string, std::string> MakeDocuments(const std::vector<PictureRow>& pictures);

}  // namespace Corvane::GalleryTool
