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

/// What the first group of the pattern matches in the lines of a file.
std::vector<std::string> FindAll(const path& file, const std::regex& pattern) {
    std::vector<std::string> found;
    std::ifstream text(file);
    for (std::string line; std::getline(text, line);)
        for (std::sregex_iterator match(line.begin(), line.end(), pattern), end; match != end;
             ++match)
            found.push_back((*match)[1]);
    return found;
}

/// The quoted includes of a source or header; none for other files.
std::vector<std::string> IncludesOf(const path& file) {
    static const std::regex include("#include \"([^\"]+)\"");
    if (file.extension() != ".h" && file.extension() != ".cpp")
        return {};
    return FindAll(file, include);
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

TEST(Project, ReadmesNameOnlyFilesThatAreThere) {
    // In backticks, with as much of the path as the reader needs. NAME stands for any.
    const std::regex named("`(?:\\.\\./)*([\\w/.-]+\\.(?:h|cpp|glsl|inc|tsv|script|sh|cmake))`");
    std::vector<path> readmes{"README.md"};
    std::string files;
    for (const char* top : {"engine", "foundation", "astronomy", "resources", "sky", "ui",
                            "services", "app", "content", "cmake", "tools", "tests"})
        for (const auto& entry : std::filesystem::recursive_directory_iterator(top)) {
            files += "/" + entry.path().string() + "\n";
            if (entry.path().filename() == "README.md")
                readmes.push_back(entry.path());
        }
    EXPECT_GT(readmes.size(), 20u);
    for (const path& readme : readmes)
        for (const std::string& file : FindAll(readme, named))
            EXPECT_TRUE(file.find("NAME") != file.npos ||
                        files.find("/" + file + "\n") != files.npos)
                << readme << " names " << file;
}
