#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

namespace Corvane::Texts {

/// In the order of the program's list; English first.
const std::vector<std::string>& Languages();

/// One text in all languages, in their order. An empty one is missing.
struct Entry {
    std::string key;
    std::vector<std::string> texts;
    std::string place;  // "content/texts/main.tsv:12"

    bool operator==(const Entry& other) const { return key == other.key && texts == other.texts; }
};

/// The rows of a file; "=" has become the English text.
std::vector<Entry> ReadEntries(const std::filesystem::path& file);

/// "Saturn's" is quicker to type, and comes so from packages, than "Saturn’s".
std::string WithApostrophes(std::string text);

/// By the name under which the program asks for them: "main", "name" …
using Tables = std::map<std::string, std::vector<Entry>>;
/// `content` is the folder with texts/ and catalog/. Needs a running layer.
Tables ReadTables(const std::filesystem::path& content);
bool Has(const Tables& tables, const std::string& table, const std::string& key);

/// The files below content/resources/Localization that the program reads, by their names.
std::map<std::string, std::string> MakeFiles(const Tables& tables);

}  // namespace Corvane::Texts
