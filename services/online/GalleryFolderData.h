#pragma once

#include <string>
#include <vector>

namespace Corvane::Service::Gallery {

/// A folder of the gallery, as the server lists it.
struct GalleryFolderData {
    std::string id;                           // as one file and in an address: "planets%2Fmars"
    std::vector<std::string> pathComponents;  // "planets", "mars"
    std::string sortOrderValue;
    std::string name;
};

}  // namespace Corvane::Service::Gallery
