#pragma once

#include <filesystem>
#include <string>

/// Where people find the pictures that the program saves for them: "Kelvara 2" in their folder for
/// pictures. A run with a data folder of its own has a folder "Pictures" there.
namespace Corvane::PicturesFolder {

std::filesystem::path Path();

/// Copies a picture there, into a folder `album` if there is one, and never over another. Without
/// a title it gets the date as its name. WebP becomes JPEG, which every program reads. Throws when
/// the picture can't be read or written.
std::filesystem::path Save(const std::filesystem::path& picture, const std::string& title = "",
                           const std::string& album = "");

}  // namespace Corvane::PicturesFolder
