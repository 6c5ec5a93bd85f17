/*
 * Makes the stack of squares on which a nebula's slices are drawn, and the texture with colours
 * and passing light that goes with it.
 */
#include "tools/deepsky/Slices.h"

#include <fmt/format.h>
#include <unistd.h>

#include "engine/render/MeshFile.h"
#include "engine/runtime/Files.h"
#include "tools/craft/Bundles.h"

namespace Corvane::DeepSky {

namespace fs = std::filesystem;

namespace {

constexpr int Quality = 93;

size_t WriteGrid(const std::string& name, int squares) {
    return Craft::WriteBundle("DSOTomography/Mesh/" + name,
                              {{name + ".mesh", Engine::MeshFile::Write(*MakeGrid(squares))}});
}

}  // namespace

Engine::Ref<Engine::Mesh> MakeGrid(int squares) {
    std::vector<Engine::Vector3> corners;
    std::vector<int> triangles;
    for (int i = 0; i < squares; ++i) {
        // Each square lies in the middle of its layer, so none touches ±1: with 32 of them z runs
        // from 0.96875 down to −0.96875.
        const float z = 1 - 2 * (i + 0.5f) / squares;
        const int first = int(corners.size());
        corners.insert(corners.end(), {{-1, -1, z}, {-1, 1, z}, {1, -1, z}, {1, 1, z}});
        // Both triangles share the edge from corner 1 to 2 and turn the same way round.
        for (const int corner : {0, 1, 2, 2, 1, 3})
            triangles.push_back(first + corner);
    }
    auto mesh = Engine::Make<Engine::Mesh>();
    mesh->SetVertices(std::move(corners));
    mesh->SetTriangles(std::move(triangles));
    return mesh;
}

size_t WriteGrids() {
    return WriteGrid("Grid", Nebula::Slices / 2) + WriteGrid("GridFull", Nebula::Slices);
}

size_t WriteSlices(const std::string& name, const Nebula::Sheet& sheet) {
    // The process number keeps two runs at the same time from overwriting each other's file.
    const fs::path file = fs::temp_directory_path() / fmt::format("slices-{}.webp", getpid());
    sheet.colours.SaveWithAlpha(file, sheet.passing, Quality);
    const std::string bytes = Engine::Files::Read(file);
    fs::remove(file);
    return Craft::WriteBundle("DSOTomography/Main/" + name, {{name + ".webp", bytes}});
}

}  // namespace Corvane::DeepSky
