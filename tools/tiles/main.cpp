/*
 * Runs one of three commands on tile archives: cutting a world's maps, reporting on a folder of
 * archives, or drawing packs. Run picks the command by the first word and the number of words, and
 * its result becomes the exit code: 0 for success, 1 for a report with missing files, 2 for wrong
 * usage. Exceptions from the commands end in main as a message and 1.
 */
#include <fmt/format.h>

#include <cstdio>
#include <exception>
#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "engine/assets/ZipArchive.h"
#include "engine/core/Errors.h"
#include "engine/runtime/Files.h"
#include "sky/render/hires/CubeFace.h"
#include "tools/tiles/Packs.h"
#include "tools/tiles/Worlds.h"

namespace fs = std::filesystem;
using namespace Corvane::Maps;

namespace {

constexpr const char* Usage =
    "tiles cut WORLD SOURCES [--out FOLDER]   cuts a world's maps into FOLDER/WORLD.zip\n"
    "                                         (default build/HighRes)\n"
    "tiles report [FOLDER]                    levels, sizes and missing files of the archives\n"
    "                                         (default content/data/HighRes)\n"
    "tiles packs OUT [NAME...]                 draws the worlds that people can install, as a "
    "server\n"
    "                                         has them, and notes their sizes in the catalogue\n"
    "SOURCES is the folder that tools/mappacker/sources has filled; only the Moon and the Earth "
    "need "
    "it.\n";

int Cut(const std::string& world, const fs::path& sources, const fs::path& out) {
    const std::string archive = Engine::ZipArchive::Pack(CutTiles(MapsOf(world, sources)), false);
    const fs::path file = out / (world + ".zip");
    Engine::Files::WriteAtomically(file, archive);
    fmt::print("{}: {:.1f} MB\n", file.string(), archive.size() / 1e6);
    return 0;
}

// Sums for one folder and level of tiles within an archive.
struct Level {
    int tiles = 0;
    size_t bytes = 0;
};

/// Prints an archive's levels; answers how many tiles it lacks.
int ReportArchive(const fs::path& file) {
    const Engine::ZipArchive archive(file);
    std::map<std::pair<std::string, int>, Level> levels;
    for (const std::string& name : archive.Names()) {
        const fs::path path(name);
        // The folder's name and the number at the start of the file's name make the key:
        // zm/_MainTex/0_0_0.jpeg counts for _MainTex, level 0, as atoi stops at the underscore.
        Level& level = levels[{path.parent_path().filename(), std::atoi(path.filename().c_str())}];
        ++level.tiles;
        level.bytes += archive.Read(name)->size();
    }
    int missing = 0;
    fmt::print("{} {:.1f} MB\n", file.stem().string(), fs::file_size(file) / 1e6);
    for (const auto& [key, level] : levels) {
        // Six faces, each with four times the tiles of the level before: 6, 24, 96, 384.
        const int all = 6 << 2 * key.second;
        missing += all - level.tiles;
        fmt::print("  {} level {}: {:4} of {:4} tiles, {:5} kB\n", key.first, key.second,
                   level.tiles, all, level.bytes / 1000);
    }
    return missing;
}

int Report(const fs::path& folder) {
    int missing = 0;
    uintmax_t bytes = 0;
    for (const auto& entry : fs::directory_iterator(folder)) {
        if (entry.path().extension() != ".zip")
            continue;
        missing += ReportArchive(entry.path());
        bytes += entry.file_size();
    }
    fmt::print("together {:.1f} MB, {} files missing\n", bytes / 1e6, missing);
    // Becomes the exit code, so a script can notice missing files.
    return missing ? 1 : 0;
}

int Run(std::vector<std::string> words) {
    // Comes before the search for --out, so all words after the folder are names of packs.
    if (words.size() >= 2 && words[0] == "packs") {
        MakePacks(words[1], {words.begin() + 2, words.end()});
        return 0;
    }
    fs::path out = "build/HighRes";
    // Only the last two words can name the folder; they are cut off so that the counts below see
    // just the command's own words.
    if (words.size() > 2 && words[words.size() - 2] == "--out") {
        out = words.back();
        words.resize(words.size() - 2);
    }
    if ((words.size() == 2 || words.size() == 3) && words[0] == "cut")
        return Cut(words[1], words.size() == 3 ? words[2] : "", out);
    if ((words.size() == 1 || words.size() == 2) && words[0] == "report")
        return Report(words.size() == 2 ? words[1] : "content/data/HighRes");
    std::fputs(Usage, stderr);
    return 2;
}

}  // namespace

int main(int count, char** arguments) {
    try {
        return Run({arguments + 1, arguments + count});
    } catch (const std::exception& error) {
        fmt::print(stderr, "tiles: {}\n", error.what());
        return 1;
    }
}
