#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "engine/render/Mesh.h"
#include "tools/maps/Picture.h"

namespace Corvane::Craft {

/// A model of a description below content/models/.
struct Source {
    std::string name;  // "Missions/Voyager": the description without its ending
    /// Bundles that show it: "Missions/Template/Voyager", or one for each satellite.
    std::vector<std::string> bundles;
};
/// All of them, by name. Descriptions in folders without a kind of their own are parts of others.
std::vector<Source> FindSources(const std::filesystem::path& models);

/// The bytes of a picture; ".webp" for colours, ".jpg" for normals.
std::string PictureFile(const Maps::Picture& picture, const char* ending, int quality);

/// A file of a bundle.
struct Entry {
    std::string name, bytes;
};
/// Packs files into content/data/NAME.bundle; answers its size.
size_t WriteBundle(const std::string& name, const std::vector<Entry>& entries);
void RemoveBundle(const std::string& name);

/// A mesh with a material below content/resources/ or in the bundle, and the template that shows
/// both.
size_t WriteModel(const std::string& name, const Engine::Mesh& mesh, const std::string& material,
                  std::vector<Entry> others = {});

}  // namespace Corvane::Craft
