#pragma once

#include <span>
#include <vector>

#include "engine/render/Mesh.h"

/// Builds meshes out of vertices that are pushed one by one: `Clear`, push, `SplitQuads`, `Pop`.
/// There is one builder for all; main thread. Every stream that isn't empty needs a value for each
/// position; what lacks is filled up as `Engine::Mesh` does.
namespace Corvane::EngineLib::ProceduralMesh {

/// More vertices are split over several meshes.
constexpr int MaxVertices = 65000;

extern std::vector<Engine::Vector3> positions;
extern std::vector<Engine::Color> colors;
extern std::vector<Engine::Color32> color32s;
extern std::vector<Engine::Vector2> coords1;
extern std::vector<Engine::Vector2> coords2;
extern std::vector<Engine::Vector3> normals;
extern std::vector<Engine::Vector4> tangents;

/// Built meshes that nobody has taken.
int Count();
/// Forgets all pushed values, but no built mesh.
void Clear();

// With a count, the same value so many times.
void PushPosition(const Engine::Vector3& position, int count = 1);
void PushPosition(float x, float y, float z, int count = 1);
void PushColor(const Engine::Color& color, int count = 1);
void PushColor32(const Engine::Color32& color);
void PushCoord1(const Engine::Vector2& coord, int count = 1);
void PushCoord1(float x, float y, int count = 1);
void PushCoord2(const Engine::Vector2& coord, int count = 1);
void PushCoord2(float x, float y, int count = 1);
void PushNormal(const Engine::Vector3& normal, int count = 1);
void PushNormal(const Engine::Vector2& xy, float z, int count = 1);
void PushNormal(float x, float y, float z, int count = 1);
void PushTangent(const Engine::Vector4& tangent, int count = 1);
void PushTangent(float x, float y, float z, float w, int count = 1);

/// Four vertices each; the diagonal runs from the second to the third.
void SplitQuads(int hideFlags = 0);
/// Pairs of vertices, one after the other.
void SplitStrip(int hideFlags = 0);
/// Vertices only, in groups that stay together. A group that isn't whole is left out.
void Split(int verticesStep, int hideFlags = 0);

/// The mesh built last; none when there is none left.
Engine::Ref<Engine::Mesh> Pop();
/// Forgets the meshes that nobody took, with a warning if there are any.
void Discard(bool warning);

/// The pattern again for each of so many groups of vertices.
std::vector<int> CalculateIndices(std::span<const int> indexStructure, int verticesStep, int stepC);

template <class T>
std::vector<T> GetRange(const std::vector<T>& list, int first, int count) {
    return {list.begin() + first, list.begin() + first + count};
}

}  // namespace Corvane::EngineLib::ProceduralMesh
