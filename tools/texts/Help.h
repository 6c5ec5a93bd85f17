#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "tools/texts/Texts.h"

namespace Corvane::Texts {

/// Texts that come in pairs, such as "AU_TERM" and "AU_DESC": a FormatError names the row that
/// lacks its partner.
struct Pair {
    Entry first, second;
};
std::vector<Pair> PairsOf(const std::vector<Entry>& entries, const std::string& firstEnd,
                          const std::string& secondEnd);

/// The words of the glossary as "GLOSSARY_01_TERM", "GLOSSARY_01_DESC" …, in each language in the
/// order of its dictionaries.
std::vector<Entry> SortTerms(const std::vector<Entry>& glossary);

/// The page that lists what comes from others, out of the tables of CREDITS.md: each entry once,
/// with links to the licences' texts.
std::string LicencesPage(const std::string& credits);

/// Questions with their texts, and the page of licences, by their places below content/.
std::map<std::string, std::string> MakeHelp(const std::filesystem::path& root);

/// What makes the menu lead nowhere or the help wrong, as far as a program can tell.
std::vector<std::string> CheckHelp(const std::filesystem::path& root, const Tables& tables);

/// Pages and texts that the menu's description names and that don't exist.
std::vector<std::string> CheckMenu(const std::string& description, const Tables& tables);

}  // namespace Corvane::Texts
