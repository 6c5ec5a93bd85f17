// Writes the simple shapes that scenes use: make_meshes [FOLDER], by default into
// content/resources/Meshes.

#include <fmt/format.h>

#include <filesystem>

#include "engine/math/Quaternion.h"
#include "engine/render/MeshFile.h"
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

}  // namespace

int main(int argc, char** argv) {
    const std::filesystem::path folder = argc > 1 ? argv[1] : "content/resources/Meshes";
    const std::pair<const char*, Ref<Mesh>> meshes[] = {
        {"Sphere", Mesh::Sphere(16)}, {"Quad", Mesh::Quad({-0.5f, -0.5f, 1, 1})}, {"Cube", Cube()}};
    for (const auto& [name, mesh] : meshes) {
        const auto file = folder / (std::string(name) + ".mesh");
        Files::WriteAtomically(file, MeshFile::Write(*mesh));
        fmt::print("{}: {} vertices\n", file.string(), mesh->VertexCount());
    }
}
