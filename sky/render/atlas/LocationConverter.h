#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "sky/render/atlas/FeatureData.h"

/// Turns a table of named places into the two files of an atlas, and reads those.
///
/// The table's first line is the smallest size in km that counts. Each further line has name, size
/// in km, latitude, longitude, kind ("Crater, craters"), code, status and two fields that nobody
/// reads. Name, kind, status and the last two stand in quotation marks, with a comma behind each.
namespace Corvane::Sky::LocationConverter {

struct Atlas {
    std::vector<FeatureData> features;
    std::vector<Category> categories;
};

/// Reads BASE.csv; writes BASE_features.bin, BASE_categories.bin and BASE_cat.txt, which lists the
/// categories. Throws a FormatError with file and line.
void ConvertDataTextToBinary(const std::filesystem::path& basePath);
/// Only reads the table. Leaves out what is too small, withdrawn, or a crater called after its
/// neighbour and a letter.
Atlas LoadDataText(const std::filesystem::path& file);

void WriteFeaturesBinary(const std::filesystem::path& file,
                         const std::vector<FeatureData>& features);
void WriteCategoriesBinary(const std::filesystem::path& file,
                           const std::vector<Category>& categories);

/// Of the packaged files of a world, whose name is in lower case. Throws when one is missing or
/// broken.
Atlas LoadDataBinary(const std::string& planetName);

// Each takes one field off the front of a line.

/// Empty, and nothing is taken, when there is no quotation mark in front.
std::string GetQuotedString(std::string_view& src);
std::string GetUnquotedString(std::string_view& src);
float GetFloat(std::string_view& src);

}  // namespace Corvane::Sky::LocationConverter
