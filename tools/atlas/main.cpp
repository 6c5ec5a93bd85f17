/*
 * A command line tool for the atlas of named places: it imports the Moon's table, turns all text
 * tables into binary files, and reports on or searches those files. Run picks the command by its
 * first word and the number of words. Report and Find read what Build has written, so a change in
 * a table shows up there after the next build. An exception in any command ends in main as a
 * message and the exit code 1.
 */
#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <exception>
#include <filesystem>
#include <string>
#include <vector>

#include "engine/culture/Culture.h"
#include "foundation/Utils.h"
#include "sky/render/atlas/LocationConverter.h"
#include "tools/atlas/Import.h"

namespace fs = std::filesystem;
namespace LocationConverter = Corvane::Sky::LocationConverter;
using Corvane::Sky::Category;
using Corvane::Sky::FeatureData;

namespace {

constexpr const char* Usage =
    "atlas import SOURCES     the Moon's named places, from the folder that "
    "tools/mappacker/sources\n"
    "                         has filled, into content/catalog/atlas/moon.csv\n"
    "atlas build              content/data/Atlas out of all tables in content/catalog/atlas\n"
    "atlas report             names by world, kind and size\n"
    "atlas find WORLD TEXT    what a search finds\n";

// Relative paths, so the tool has to be started in the folder that holds content.
const fs::path Tables = "content/catalog/atlas", Data = "content/data/Atlas";

std::vector<fs::path> AllTables() {
    std::vector<fs::path> tables;
    for (const auto& entry : fs::directory_iterator(Tables))
        if (entry.path().extension() == ".csv")
            tables.push_back(entry.path());
    // A directory lists its files in no particular order; sorting keeps the output the same from
    // run to run.
    std::ranges::sort(tables);
    return tables;
}

int Build() {
    for (const fs::path& table : AllTables()) {
        const LocationConverter::Atlas atlas = LocationConverter::LoadDataText(table);
        // "moon.csv" leads to "moon_features.bin" and "moon_categories.bin". Tables are done one
        // after the other, so those before a faulty one have already been written when it stops
        // the run.
        const std::string base = Data / table.stem();
        LocationConverter::WriteFeaturesBinary(base + "_features.bin", atlas.features);
        LocationConverter::WriteCategoriesBinary(base + "_categories.bin", atlas.categories);
        fmt::print("{}: {} names\n", table.stem().string(), atlas.features.size());
    }
    return 0;
}

int Report() {
    // Lower bounds of the columns, from large to small. The loop over them needs this order,
    // because each bound is also the upper end of the next column.
    constexpr float Sizes[] = {500, 200, 100, 50, 20, 10, 0};  // km
    // The text tables supply the names of the worlds, the numbers come from the binary files. A
    // table that hasn't been built yet has none to load.
    for (const fs::path& table : AllTables()) {
        const LocationConverter::Atlas atlas = LocationConverter::LoadDataBinary(table.stem());
        fmt::print("{:<28}{:>7}", table.stem().string(), "names");
        for (const float size : Sizes)
            fmt::print("{:>6}+", size);
        fmt::print("  km\n");
        for (size_t kind = 0; kind < atlas.categories.size(); ++kind) {
            const Category& category = atlas.categories[kind];
            // Counts the features of this kind from one size up to, but not including, the other.
            // A feature's kind is an index into the categories of its own atlas.
            const auto count = [&](float from, float to) {
                return std::ranges::count_if(atlas.features, [&](const FeatureData& feature) {
                    return size_t(feature.kind) == kind && feature.realSize >= from &&
                           feature.realSize < to;
                });
            };
            fmt::print("  {:<26}{:>7}", category.name, count(0, 1e9f));
            float above = 1e9f;
            // The exchange hands over the previous bound and stores the present one, so the
            // columns are 500 to 1e9, then 200 to 500, and so on down to 0 to 10. A feature of 96
            // km counts under "50+" alone, one of exactly 200 km under "200+".
            for (const float size : Sizes)
                fmt::print("{:>7}", count(size, std::exchange(above, size)));
            fmt::print("\n");
        }
        // All features of the table, whatever their kind or size.
        fmt::print("  {:<26}{:>7}\n", "together", atlas.features.size());
    }
    return 0;
}

int Find(const std::string& world, const std::string& text) {
    // Files are named in lower case, so "Moon" finds "moon". The invariant culture keeps this free
    // of the rules of a language.
    const auto atlas =
        LocationConverter::LoadDataBinary(Engine::Culture::Invariant().ToLower(world));
    for (const FeatureData& feature : atlas.features)
        if (Utils::SearchFunction(feature.name, text))
            fmt::print("{:<28}{:>7} km  {:>6.1f}, {:>6.1f}  {}\n", feature.name, feature.realSize,
                       feature.lat, feature.lon, atlas.categories[size_t(feature.kind)].name);
    return 0;
}

// A command with too few or too many words falls through to the usage text, which goes to the
// error stream with the exit code 2.
int Run(const std::vector<std::string>& words) {
    const std::string command = words.empty() ? "" : words[0];
    if (command == "import" && words.size() == 2) {
        const fs::path table = Tables / "moon.csv";
        // The import runs before anything is printed, so if it fails, this line doesn't appear.
        fmt::print("{}: {} lines\n", table.string(), Corvane::Maps::ImportMoon(words[1], table));
        return 0;
    }
    if (command == "build" && words.size() == 1)
        return Build();
    if (command == "report" && words.size() == 1)
        return Report();
    if (command == "find" && words.size() == 3)
        return Find(words[1], words[2]);
    std::fputs(Usage, stderr);
    return 2;
}

}  // namespace

int main(int count, char** arguments) {
    try {
        // The same order of names on every machine.
        Engine::Culture::SetCurrent(Engine::Culture::Invariant());
        // Leaves out the name of the program, so words[0] is the command.
        return Run({arguments + 1, arguments + count});
    } catch (const std::exception& error) {
        fmt::print(stderr, "atlas: {}\n", error.what());
        return 1;
    }
}
