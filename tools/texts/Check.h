#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "tools/texts/Texts.h"

namespace Corvane::Texts {

/// Everything that keeps a person from reading the program in one of its languages, each with its
/// place. `root` is the project's folder.
std::vector<std::string> Check(const std::filesystem::path& root);

/// A line for each group of long texts that is still being written or translated.
std::vector<std::string> TellWork(const std::filesystem::path& root);

/// The part of it that concerns single texts.
std::vector<std::string> CheckTexts(const Tables& tables);

/// Lines of figures files and items of infographics files without a title in the table "infotags".
/// `folder` has the folders Figures and Infographics.
std::vector<std::string> CheckTitles(const std::filesystem::path& folder, const Tables& tables);

}  // namespace Corvane::Texts
