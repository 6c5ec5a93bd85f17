#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

namespace Corvane::GalleryTool {

/// A picture's name and sentence in one language.
struct Words {
    std::string name;
    std::string sentence;
};

/// One picture of content/catalog/gallery.tsv.
struct PictureRow {
    std::string id;                 // of the picture, for ever: "medium_2_craft_199706101"
    std::vector<std::string> tags;  // of the objects in whose gallery it stands
    std::vector<Words> words;       // in the order of Texts::Languages
    std::vector<std::string> take;  // "skypicture" and its arguments, or "event" and its id
    std::string place;              // "gallery.tsv:12"
};

/// With the words that content/texts/gallery.txt has for them. Throws an Engine::FormatError with
/// file and line. Needs a running layer.
std::vector<PictureRow> ReadGallery(const std::filesystem::path& content);

/// The gallery of each object, by its tag: first the pictures that name it first.
std::map<std::string, std::vector<const PictureRow*>> PicturesByObject(
    const std::vector<PictureRow>& pictures);

}  // namespace Corvane::GalleryTool
