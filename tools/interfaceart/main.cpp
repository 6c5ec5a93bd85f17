#include <algorithm>
#include <cstdio>
#include <exception>
#include <filesystem>
#include <vector>

#include "tools/interfaceart/Drawing.h"

namespace {

constexpr const char* Art = "tools/interfaceart/art";
constexpr const char* Textures = "content/resources/Textures/Interface";

/// Those whose files begin with one of the names; without names all.
std::vector<std::filesystem::path> FindDrawings(const std::vector<std::string>& names) {
    std::vector<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::directory_iterator(Art)) {
        const std::string file = entry.path().filename().string();
        const auto isNamed = [&](const std::string& name) { return file.starts_with(name + "."); };
        if (names.empty() || std::any_of(names.begin(), names.end(), isNamed))
            files.push_back(entry.path());
    }
    std::sort(files.begin(), files.end());
    return files;
}

}  // namespace

/// interfaceart [NAME…]: draws the interface's textures, started in the project's root.
int main(int argc, char** argv) {
    try {
        const auto files = FindDrawings({argv + 1, argv + argc});
        int written = 0;
        for (const auto& file : files)
            written += Drawing(file).WriteTextures(Textures);
        std::printf("%zu drawings, %d textures written\n", files.size(), written);
    } catch (const std::exception& fault) {
        std::fprintf(stderr, "interfaceart: %s\n", fault.what());
        return 1;
    }
}
