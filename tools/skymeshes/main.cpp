/*
 * Builds globes, moons and rings and packs each mesh into a bundle of its own below the folder
 * given as the argument. MakeAll pairs shapes with names, SaveLevels makes one Globe of a shape
 * for each level in a table of cells, and Save writes the result. Save clears the same scratch
 * folder before and after its work, so two saves must not overlap.
 */
#include <fmt/format.h>

#include <array>
#include <cstdio>
#include <filesystem>

#include "engine/assets/AssetBundle.h"
#include "engine/render/MeshFile.h"
#include "engine/runtime/Files.h"
#include "tools/skymeshes/Flattening.h"
#include "tools/skymeshes/Globes.h"
#include "tools/skymeshes/RingSizes.h"

namespace fs = std::filesystem;
using namespace Corvane::Meshes;

namespace {

/// Columns and rows by level
using Cells = std::array<std::pair<int, int>, 6>;

// Small triangles cost much where the processor draws: there are no more than a smooth edge needs.
constexpr Cells Smooth = {{{16, 8}, {24, 12}, {48, 24}, {72, 36}, {112, 56}, {256, 128}}};
// Levels 2 to 4 have more cells than in Smooth, for instance 64 × 32 instead of 48 × 24; the
// others are equal.
constexpr Cells Rough = {{{16, 8}, {24, 12}, {64, 32}, {96, 48}, {160, 80}, {256, 128}}};

/// `name` without a level: "Planets/Mesh/Default03".
void Save(const Engine::Mesh& mesh, const fs::path& out, const std::string& name) {
    const fs::path folder = fs::temp_directory_path() / "skymeshes";
    fs::remove_all(folder);
    // Inside the bundle only the last part of the name remains: "Planets/Mesh/Default03" holds
    // Default03.mesh.
    Engine::Files::WriteAtomically(folder / fs::path(name).filename().concat(".mesh"),
                                   Engine::MeshFile::Write(mesh));
    Engine::Files::WriteAtomically(out / (name + ".bundle"), Engine::AssetBundle::Pack(folder));
    fs::remove_all(folder);
    fmt::print("{:32} {:6} vertices\n", name, mesh.VertexCount());
}

// `levels` must not exceed the six entries of the table. The same shape serves each level, so they
// differ only in fineness.
void SaveLevels(const Shape& shape, const fs::path& out, const std::string& name,
                const Cells& cells = Smooth, size_t levels = std::size(Smooth)) {
    for (size_t level = 0; level < levels; ++level)
        Save(*Globe(cells[level].first, cells[level].second, shape), out,
             fmt::format("{}{:02}", name, level));
}

void MakeAll(const fs::path& out) {
    SaveLevels(Round(), out, "Planets/Mesh/Default");
    for (const Flattening& globe : Flattenings)
        SaveLevels(Flattened(globe.value), out, std::string("Planets/Mesh/") + globe.body);
    constexpr size_t SmallMoon = 5;  // Nobody comes so near that the last level would show.
    SaveLevels(Lumpy(13.5, 9, 11, {{1, 311, 0.42f, 0.16f}}, 60, 1), out, "Moons/Mesh/Phobos", Rough,
               SmallMoon);
    // The half axes are divided by their mean in Lumpy, so only their proportions count here. The
    // last number is the seed, which differs from moon to moon.
    SaveLevels(Lumpy(7.5, 5.2, 6.1, {{-60, 20, 0.7f, 0.1f}}, 30, 2), out, "Moons/Mesh/Deimos",
               Rough, SmallMoon);
    SaveLevels(Lumpy(180, 103, 133, {{10, 40, 0.45f, 0.1f}}, 110, 3), out, "Moons/Mesh/Hyperion",
               Rough, SmallMoon);
    // Rings get a single level, 00. Saturn's run from 1.28 to 2.35 radii of the planet.
    for (const RingSize& ring : Rings)
        Save(*Ring(ring.Inner(), ring.Outer(), 256), out,
             fmt::format("Planets/Mesh/{}00", ring.name));
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 2) {
        std::fputs("skymeshes OUT\n", stderr);
        return 2;
    }
    try {
        MakeAll(arguments[1]);
    } catch (const std::exception& error) {
        fmt::print(stderr, "skymeshes: {}\n", error.what());
        return 1;
    }
}
