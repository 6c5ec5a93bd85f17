/*
 * Draws the textures of the drawings named on the command line, or of the whole art folder when
 * none is named. Names are turned into paths before the first drawing starts, so an unknown one
 * ends the run with nothing written. Each file then becomes a Drawing, and the numbers of textures
 * written are added up for the closing line.
 */
#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <exception>
#include <filesystem>
#include <vector>

#include "tools/interfaceart/Drawing.h"

namespace {

constexpr const char* Art = "tools/interfaceart/art";
constexpr const char* Textures = "content/resources/Textures/Interface";

std::vector<std::filesystem::path> AllDrawings() {
    std::vector<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::directory_iterator(Art)) {
        if (entry.path().extension() == ".svg")
            files.push_back(entry.path());
    }
    // A directory is listed in no particular order; sorting makes the runs alike.
    std::sort(files.begin(), files.end());
    return files;
}

std::filesystem::path FindDrawing(const std::string& name) {
    // The plain ending is tried first and wins if both files exist.
    for (const char* ending : {".svg", ".colour.svg"}) {
        auto file = std::filesystem::path(Art) / (name + ending);
        if (std::filesystem::exists(file))
            return file;
    }
    throw std::runtime_error(fmt::format("there is no drawing {}/{}.svg", Art, name));
}

}  // namespace

/// interfaceart [NAME…]: draws the interface's textures, started in the project's root.
int main(int argc, char** argv) {
    try {
        std::vector<std::filesystem::path> files;
        std::transform(argv + 1, argv + argc, std::back_inserter(files), FindDrawing);
        if (files.empty())
            files = AllDrawings();
        int written = 0;
        for (const auto& file : files)
            written += Drawing(file).WriteTextures(Textures);
        std::printf("%zu drawings, %d textures written\n", files.size(), written);
    } catch (const std::exception& fault) {
        // Textures written before the failure stay.
        std::fprintf(stderr, "interfaceart: %s\n", fault.what());
        return 1;
    }
}
