#include "tools/catalog/StarFiles.h"

#include <fmt/format.h>

#include <cmath>

#include "engine/render/Mesh.h"
#include "engine/render/MeshFile.h"
#include "engine/runtime/Files.h"
#include "sky/model/SkyUtils.h"
#include "sky/model/Star.h"

namespace Corvane::Catalog {

namespace fs = std::filesystem;
using Engine::Vector2;

namespace {

constexpr size_t ChunkSize = 16384;

// Corners of a star's square, in the order in which its two triangles name them
constexpr Vector2 Corners[] = {{-1, -1}, {-1, 1}, {1, -1}, {1, 1}};

/// The star's picture is a cell of a 2 by 4 grid, chosen by its colour.
Vector2 CellCorner(int colorIndex, const Vector2& corner) {
    const int column = (colorIndex >> 6) & 3, row = (colorIndex >> 4) & 3;
    const float x = corner.x > 0 ? 1.f : 0.f, y = corner.y > 0 ? 1.f : 0.f;
    return {(x + static_cast<float>(column)) * 0.5f, (y + 3 - static_cast<float>(row)) * 0.25f};
}

std::string ChunkMesh(std::span<const Sky::StarRow> stars) {
    std::vector<Engine::Vector3> vertices;
    std::vector<Vector2> cells, sizes;
    std::vector<int> triangles;
    for (const Sky::StarRow& row : stars) {
        Sky::Star star;
        star.SetMagnitude(row.magnitude);
        star.Place(row.ra, row.dec, row.distance);
        const int first = static_cast<int>(vertices.size());
        for (const Vector2& corner : Corners) {
            vertices.push_back(static_cast<Engine::Vector3>(star.realPosition));
            cells.push_back(CellCorner(Sky::SkyUtils::ColorIndexFromBV(row.bv), corner));
            sizes.push_back(corner * (star.MagnitudeIndex() * 0.25f));
        }
        for (const int corner : {0, 1, 2, 2, 1, 3})
            triangles.push_back(first + corner);
    }
    const auto mesh = Engine::Make<Engine::Mesh>();
    mesh->SetVertices(std::move(vertices));
    mesh->SetUv(std::move(cells));
    mesh->SetUv2(std::move(sizes));
    mesh->SetTriangles(std::move(triangles));
    return Engine::MeshFile::Write(*mesh);
}

}  // namespace

std::string SpectralLetter(float bv, float magnitude, float distance) {
    // The bluest of each class. The larger a star, the redder it is at the same temperature.
    constexpr struct {
        const char* letter;
        float dwarf, giant, supergiant;
    } Classes[] = {{"M", 1.4f, 1.565f, 1.6f},        {"K", 0.81f, 0.96f, 1.1f},
                   {"G", 0.58f, 0.58f, 0.72f},       {"F", 0.3f, 0.3f, 0.15f},
                   {"A", -0.025f, -0.025f, -0.025f}, {"B", -0.295f, -0.295f, -0.295f}};
    // Most stars of unknown distance are seen from far away: giants.
    const float absolute = std::isinf(distance) ? 0 : magnitude - 5 * std::log10(distance / 10);
    for (const auto& [letter, dwarf, giant, supergiant] : Classes)
        if (bv >= (absolute < -3.5f ? supergiant : absolute < 2.5f ? giant : dwarf))
            return letter;
    return "O";
}

void WriteStarFiles(const std::vector<Sky::StarRow>& stars, const fs::path& content) {
    std::vector<int32_t> index(stars.size(), -1);
    for (size_t from = 0, chunk = 0; from < stars.size(); from += ChunkSize, ++chunk) {
        const std::span part(stars.data() + from, std::min(ChunkSize, stars.size() - from));
        for (size_t i = 0; i < part.size(); ++i)
            index[part[i].id] = static_cast<int32_t>(chunk * ChunkSize + i);
        const fs::path file = content / fmt::format("resources/Stars/Chunk{}.mesh", chunk);
        fs::create_directories(file.parent_path());
        Engine::Files::WriteAtomically(file, ChunkMesh(part));
    }
    const std::string_view bytes(reinterpret_cast<const char*>(index.data()),
                                 index.size() * sizeof(int32_t));
    Engine::Files::WriteAtomically(content / "data/catalogs/StarsIndex", bytes);
}

}  // namespace Corvane::Catalog
