/*
 * Collects vertices in parallel streams and cuts them into meshes that wait on a stack. The push
 * functions only append; `Split` copies ranges of the streams into new meshes, and `SplitQuads`
 * and `SplitStrip` then give these their triangles. Splitting leaves the streams as they are, so
 * `Clear` has to come before the vertices of the next shape. `Pop` and `Discard` touch the stack
 * alone.
 */
#include "sky/render/helpers/ProceduralMesh.h"

#include "engine/core/Log.h"
#include "engine/runtime/Application.h"

namespace Corvane::EngineLib::ProceduralMesh {

using Engine::Mesh;
using Engine::Ref;
using Engine::Vector2;
using Engine::Vector3;
using Engine::Vector4;

std::vector<Vector3> positions;
std::vector<Engine::Color> colors;
std::vector<Engine::Color32> color32s;
std::vector<Vector2> coords1;
std::vector<Vector2> coords2;
std::vector<Vector3> normals;
std::vector<Vector4> tangents;

namespace {

std::vector<Ref<Mesh>> meshes;

// The comma expression registers the reset while the file's globals are initialised. The streams
// and `meshes` stand above it, so they exist by then.
const bool resets = (Engine::Application::OnReset([] {
                         Clear();
                         meshes.clear();
                     }),
                     true);

template <class T>
void Push(std::vector<T>& stream, const T& value, int count) {
    // Tested before the cast, which would turn a negative count into a huge one.
    if (count > 0)
        stream.insert(stream.end(), static_cast<size_t>(count), value);
}

/// The mesh's part of a stream; nothing when nobody pushed to it.
template <class T>
std::vector<T> Part(const std::vector<T>& stream, int first, int count) {
    // With 10 values, a mesh of 4 from vertex 8 gets 2 of them, and one from vertex 12 gets none.
    const int size = static_cast<int>(stream.size());
    return GetRange(stream, std::min(first, size), std::clamp(size - first, 0, count));
}

void FillMesh(Mesh& mesh, int first, int count) {
    // Positions need no clamping as the other streams do, because `Split` derives the range from
    // their number.
    mesh.SetVertices(GetRange(positions, first, count));
    if (!colors.empty())
        mesh.SetColors(Part(colors, first, count));
    if (!color32s.empty())
        mesh.SetColors(Part(color32s, first, count));
    mesh.SetUv(Part(coords1, first, count));
    mesh.SetUv2(Part(coords2, first, count));
    mesh.SetNormals(Part(normals, first, count));
    mesh.SetTangents(Part(tangents, first, count));
}

/// Two triangles for every four vertices that begin `step` after the last four.
void SetTriangles(int step) {
    // In a strip the second group is 2, 3, 4, 5, 4, 3: it shares vertices 2 and 3 with the first.
    static constexpr int Pattern[] = {0, 1, 2, 3, 2, 1};
    for (const Ref<Mesh>& mesh : meshes) {
        // Six vertices give (6 - 4) / 2 + 1 = 2 groups in a strip. Fewer than four need the test:
        // for three, the division rounds to 0 and would leave one group that points past the end.
        const int count = mesh->VertexCount() < 4 ? 0 : (mesh->VertexCount() - 4) / step + 1;
        mesh->SetTriangles(CalculateIndices(Pattern, step, count));
    }
}

}  // namespace

int Count() {
    return static_cast<int>(meshes.size());
}

void Clear() {
    positions.clear();
    colors.clear();
    color32s.clear();
    coords1.clear();
    coords2.clear();
    normals.clear();
    tangents.clear();
}

void PushPosition(const Vector3& position, int count) {
    Push(positions, position, count);
}
void PushPosition(float x, float y, float z, int count) {
    Push(positions, {x, y, z}, count);
}
void PushColor(const Engine::Color& color, int count) {
    Push(colors, color, count);
}
void PushColor32(const Engine::Color32& color) {
    color32s.push_back(color);
}
void PushCoord1(const Vector2& coord, int count) {
    Push(coords1, coord, count);
}
void PushCoord1(float x, float y, int count) {
    Push(coords1, {x, y}, count);
}
void PushCoord2(const Vector2& coord, int count) {
    Push(coords2, coord, count);
}
void PushCoord2(float x, float y, int count) {
    Push(coords2, {x, y}, count);
}
void PushNormal(const Vector3& normal, int count) {
    Push(normals, normal, count);
}
void PushNormal(const Vector2& xy, float z, int count) {
    Push(normals, {xy.x, xy.y, z}, count);
}
void PushNormal(float x, float y, float z, int count) {
    Push(normals, {x, y, z}, count);
}
void PushTangent(const Vector4& tangent, int count) {
    Push(tangents, tangent, count);
}
void PushTangent(float x, float y, float z, float w, int count) {
    Push(tangents, {x, y, z, w}, count);
}

void SplitQuads(int hideFlags) {
    // Has to come first, since the triangles are counted from the vertices of the finished meshes.
    Split(4, hideFlags);
    SetTriangles(4);
}

void SplitStrip(int hideFlags) {
    Split(2, hideFlags);
    SetTriangles(2);
}

void Split(int verticesStep, int hideFlags) {
    const int total = static_cast<int>(positions.size());
    // Rounded down so that no group is torn apart: groups of 3 give 64998. The step must lie
    // between 1 and `MaxVertices`, or the loop can't advance.
    const int perMesh = MaxVertices / verticesStep * verticesStep;
    // Of 10 vertices in groups of 4, 8 are used. With only 3 there is still one mesh, without
    // vertices.
    const int whole = total / verticesStep * verticesStep;
    for (int first = 0; first < total; first += perMesh) {
        auto mesh = Engine::Make<Mesh>();
        mesh->SetFlags(hideFlags);
        FillMesh(*mesh, std::min(first, whole), std::clamp(whole - first, 0, perMesh));
        meshes.push_back(std::move(mesh));
    }
}

Ref<Mesh> Pop() {
    if (meshes.empty())
        return nullptr;
    // The last mesh comes first, so a caller who needs the order of pushing has to reverse it.
    Ref<Mesh> last = std::move(meshes.back());
    meshes.pop_back();
    return last;
}

void Discard(bool warning) {
    if (warning && !meshes.empty()) {
        Engine::Log::Warning(
            fmt::format("ProceduralMesh generated too many meshes: {} left", Count()));
    }
    meshes.clear();
}

std::vector<int> CalculateIndices(std::span<const int> indexStructure, int verticesStep,
                                  int stepC) {
    std::vector<int> indices;
    // A negative number of groups reserves nothing and returns an empty list.
    indices.reserve(indexStructure.size() * static_cast<size_t>(std::max(stepC, 0)));
    for (int group = 0; group < stepC; ++group) {
        for (const int index : indexStructure)
            indices.push_back(verticesStep * group + index);
    }
    return indices;
}

}  // namespace Corvane::EngineLib::ProceduralMesh
