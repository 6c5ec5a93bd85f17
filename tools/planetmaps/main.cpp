/*
 * Command-line tool that paints the maps of one body, or of each description in a folder, and
 * saves them as pictures. Run reads the options, gathers the files and hands them one by one to
 * Draw, which loads, paints, saves and reports. Failures travel up to main as exceptions, so the
 * first one ends the run, while pictures saved before it remain.
 */
#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <string>
#include <vector>

#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "tools/maps/Noise.h"
#include "tools/maps/Picture.h"
#include "tools/planetmaps/Layer.h"
#include "tools/planetmaps/Painting.h"

namespace fs = std::filesystem;
using namespace Corvane::Maps;

namespace {

// Also serves as the message of the ArgumentError, which main prints as it stands.
constexpr const char* Usage = "planetmaps BODY|all [--width PIXELS] --out FOLDER\n";
// Relative, so "all" finds the folder only from the directory that contains tools.
constexpr const char* Descriptions = "tools/planetmaps/bodies";

struct Options {
    std::string body;
    int width = 0;  // 0: as the body's description says
    fs::path out;
};

// An option without its value, an unknown option and a second body all end up in the last branch
// and throw.
Options ReadOptions(int count, char** arguments) {
    Options options;
    for (int i = 1; i < count; ++i) {
        const std::string word = arguments[i];
        if (word == "--width" && i + 1 < count)
            options.width = std::atoi(arguments[++i]);
        else if (word == "--out" && i + 1 < count)
            options.out = arguments[++i];
        else if (options.body.empty() && !word.starts_with("-"))
            options.body = word;
        else
            throw Engine::ArgumentError(Usage);
    }
    // Widths must be even and at most 8192; 0 passes, as it stands for the description's own
    // width.
    if (options.body.empty() || options.out.empty() || options.width < 0 || options.width % 2 ||
        options.width > 8192)
        throw Engine::ArgumentError(Usage);
    return options;
}

void SavePictures(const Globe& globe, const Json& description, const std::string& name,
                  const fs::path& out) {
    const fs::path folder = out / description.value("group", "Planets");
    const bool solid = description.value("solid", true);
    Picture colours(globe.width, globe.height);
    for (int y = 0; y < globe.height; ++y)
        for (int x = 0; x < globe.width; ++x)
            colours.At(x, y) = globe.spots[size_t(y) * globe.width + x].colour;
    colours.Save(folder / "Main" / (name + ".png"));
    // Bodies that are not solid get no picture of their relief.
    if (solid)
        NormalsOf(HeightsOf(globe), Number(description, "relief", 3))
            .Save(folder / "Bump" / (name + ".png"));
}

void Draw(const fs::path& file, const Options& options) {
    // Only the name without folder and extension goes on to DescriptionOf.
    const std::string name = file.stem().string();
    const Json description = DescriptionOf(name);
    const Globe globe = PaintGlobe(description, options.width);
    SavePictures(globe, description, name, options.out);
    fmt::print("{} {}x{}\n", name, globe.width, globe.height);
}

int Run(int count, char** arguments) {
    const Options options = ReadOptions(count, arguments);
    std::vector<fs::path> files{fs::path(Descriptions) / (options.body + ".json")};
    if (options.body == "all") {
        // Drops the path made from the word "all" itself.
        files.clear();
        for (const auto& entry : fs::directory_iterator(Descriptions))
            files.push_back(entry.path());
        // The order of a directory listing is unspecified; sorting makes runs and their output
        // repeatable.
        std::sort(files.begin(), files.end());
    }
    for (const fs::path& file : files) {
        try {
            Draw(file, options);
        } catch (const Json::exception& error) {
            // The Json error does not know which file it came from, so the path is added here.
            // Other exceptions pass through unchanged.
            throw Engine::FormatError(fmt::format("{}: {}", file.string(), error.what()));
        }
    }
    return 0;
}

}  // namespace

int main(int count, char** arguments) {
    try {
        return Run(count, arguments);
    } catch (const Engine::ArgumentError& error) {
        // Wrong usage returns 2 and other failures 1, so scripts can tell them apart. Handlers are
        // tried in order, so the general one has to come last.
        std::fputs(error.what(), stderr);
        return 2;
    } catch (const std::exception& error) {
        fmt::print(stderr, "planetmaps: {}\n", error.what());
        return 1;
    }
}
