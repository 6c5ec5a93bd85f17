// Writes the simple shapes that scenes use: make_meshes [FOLDER], by default into
// content/resources/Meshes. Run it again when the Milky Way's picture has changed.

#include <fmt/format.h>

#include <algorithm>
#include <filesystem>

#include "engine/math/Quaternion.h"
#include "engine/render/ImageCodec.h"
#include "engine/render/MeshFile.h"
#include "engine/render/Mipmaps.h"
#include "engine/runtime/Files.h"

using namespace Engine;

namespace {

/// Sides of length 1 around the origin, each with a whole texture.
Ref<Mesh> Cube() {
    const Ref<Mesh> side = Mesh::Quad({-0.5f, -0.5f, 1, 1}, -0.5f);
    std::vector<Mesh::Part> parts;
    const Vector3 turns[] = {{0, 0, 0},   {0, 90, 0}, {0, 180, 0},
                             {0, 270, 0}, {90, 0, 0}, {270, 0, 0}};
    for (const Vector3& turn : turns)
        parts.push_back({side.Get(), Matrix4x4::TRS({}, Quaternion::Euler(turn), Vector3::One)});
    const Ref<Mesh> cube = Make<Mesh>();
    cube->Combine(parts);
    return cube;
}

/// The part of a sphere on which the Milky Way's picture isn't black, about half of it.
Ref<Mesh> LitSky(const std::filesystem::path& pictureFile) {
    ImageCodec::Image picture = ImageCodec::Decode(Files::Read(pictureFile));
    const TextureFormatInfo& format = InfoOf(picture.format);
    // The level that its shader reads, which shows nothing of what is darker than this.
    const std::vector<std::byte> pixels =
        HalfSize(format, picture.pixels, picture.width, picture.height);
    constexpr auto Dark = std::byte(12);
    const int width = picture.width / 2, height = picture.height / 2;
    const auto isLit = [&](const Rect& part) {
        const int fromX = std::max(0, int(part.xMin() * float(width)) - 1);
        const int toX = std::min(width - 1, int(part.xMax() * float(width)) + 1);
        const int fromY = std::max(0, int(part.yMin() * float(height)) - 1);
        const int toY = std::min(height - 1, int(part.yMax() * float(height)) + 1);
        for (int y = fromY; y <= toY; ++y) {
            const auto row = pixels.begin() + long(y) * width * format.blockBytes;
            if (std::any_of(row + fromX * format.blockBytes, row + (toX + 1) * format.blockBytes,
                            [](std::byte channel) { return channel > Dark; }))
                return true;
        }
        return false;
    };

    const Ref<Mesh> sphere = Mesh::Sphere(24), sky = Make<Mesh>();
    std::vector<Vector3> vertices;
    std::vector<Vector2> uv;
    std::vector<int> indices, places(sphere->VertexCount(), -1);
    const std::vector<int>& all = sphere->Triangles();
    for (size_t i = 0; i < all.size(); i += 3) {
        const Vector2 a = sphere->Uv()[all[i]], b = sphere->Uv()[all[i + 1]],
                      c = sphere->Uv()[all[i + 2]];
        if (!isLit(Rect::MinMax(std::min({a.x, b.x, c.x}), std::min({a.y, b.y, c.y}),
                                std::max({a.x, b.x, c.x}), std::max({a.y, b.y, c.y}))))
            continue;
        for (size_t corner = i; corner < i + 3; ++corner) {
            int& place = places[all[corner]];
            if (place < 0) {
                place = int(vertices.size());
                vertices.push_back(sphere->Vertices()[all[corner]]);
                uv.push_back(sphere->Uv()[all[corner]]);
            }
            indices.push_back(place);
        }
    }
    sky->SetVertices(std::move(vertices));
    sky->SetUv(std::move(uv));
    sky->SetTriangles(std::move(indices));
    return sky;
}

}  // namespace

int main(int argc, char** argv) {
    const std::filesystem::path folder = argc > 1 ? argv[1] : "content/resources/Meshes";
    const std::pair<const char*, Ref<Mesh>> meshes[] = {
        {"Sphere", Mesh::Sphere(16)},
        {"Quad", Mesh::Quad({-0.5f, -0.5f, 1, 1})},
        {"Cube", Cube()},
        {"MilkyWay", LitSky("content/resources/Textures/MilkyWay.jpg")}};
    for (const auto& [name, mesh] : meshes) {
        const auto file = folder / (std::string(name) + ".mesh");
        Files::WriteAtomically(file, MeshFile::Write(*mesh));
        fmt::print("{}: {} vertices\n", file.string(), mesh->VertexCount());
    }
}
