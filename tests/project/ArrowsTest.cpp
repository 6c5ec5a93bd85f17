#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <set>
#include <string>
#include <vector>

using std::filesystem::path;

namespace {

/// What each folder may include besides itself. The longest name that fits a file counts.
const std::map<std::string, std::set<std::string>> Arrows = {
    {"engine", {}},
    {"foundation", {"engine"}},
    {"astronomy", {"engine", "foundation"}},
    {"resources", {"engine", "foundation"}},
    {"sky/model", {"engine", "foundation", "astronomy", "resources"}},
    {"sky", {"engine", "foundation", "astronomy", "resources", "sky/model"}},
    {"ui", {"engine", "foundation", "resources"}},
    {"services", {"engine", "foundation", "resources", "ui"}},
    {"app",
     {"engine", "foundation", "astronomy", "resources", "sky", "sky/model", "ui", "services"}},
};

std::string FolderOf(const std::string& file) {
    std::string best;
    for (const auto& [folder, _] : Arrows)
        if (file.starts_with(folder + "/") && folder.size() > best.size())
            best = folder;
    return best;
}

/// The quoted includes of a source or header; none for other files.
std::vector<std::string> IncludesOf(const path& file) {
    static const std::regex include("#include \"([^\"]+)\"");
    std::vector<std::string> included;
    if (file.extension() != ".h" && file.extension() != ".cpp")
        return included;
    std::ifstream text(file);
    for (std::string line; std::getline(text, line);)
        if (std::smatch match; std::regex_search(line, match, include))
            included.push_back(match[1]);
    return included;
}

}  // namespace

TEST(Project, FoldersIncludeOnlyWhatStandsBelowThem) {
    size_t seen = 0;
    for (const char* top :
         {"engine", "foundation", "astronomy", "resources", "sky", "ui", "services", "app"}) {
        if (!std::filesystem::exists(top))
            continue;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(top)) {
            const std::string from = FolderOf(entry.path().string());
            for (const std::string& included : IncludesOf(entry.path())) {
                const std::string to = FolderOf(included);
                EXPECT_TRUE(from == to || to.empty() || Arrows.at(from).contains(to))
                    << entry.path() << " includes " << included;
                ++seen;
            }
        }
    }
    EXPECT_GT(seen, 1000u);
}
