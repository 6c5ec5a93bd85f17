#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "tools/texts/Texts.h"

namespace Corvane::Texts {

/// A file of texts/info, with the long texts about a group of objects:
///
///     [info_Mimas]
///     en	Mimas is a small moon of ice …
///     	Its second paragraph.
///     de	Mimas ist ein kleiner Eismond …
///
/// "#" begins a comment. A line "in work" says that texts of the group are still being written or
/// translated; until then English stands in for what is missing.
struct Group {
    std::string name;  // "moons"
    bool isInWork = false;
    std::vector<Entry> entries;
};

/// Throws Engine::FormatError with file and line.
Group ReadGroup(const std::filesystem::path& file);
/// All of them, by name.
std::vector<Group> ReadGroups(const std::filesystem::path& content);

/// What keeps a group's texts from being whole and right, as far as a program can tell.
std::vector<std::string> CheckGroup(const Group& group);

/// Objects that need texts, by the group that holds them: {"moons", {"info_Mimas", …}}.
using Needs = std::map<std::string, std::vector<std::string>>;
/// Each needed text is there, and each text is about something: `objects` has the tags of all that
/// people can select.
std::vector<std::string> CheckObjects(const std::vector<Group>& groups, const Needs& needs,
                                      const std::vector<std::string>& objects);

/// A line for each group in work: what is still missing.
std::vector<std::string> TellWork(const std::vector<Group>& groups, const Needs& needs);

}  // namespace Corvane::Texts
