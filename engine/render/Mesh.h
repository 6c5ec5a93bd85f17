#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <utility>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/math/Bounds.h"
#include "engine/math/Color.h"
#include "engine/math/Color32.h"
#include "engine/math/Matrix4x4.h"
#include "engine/math/Rect.h"

namespace Engine {

/// Triangles between points that carry up to five further streams of numbers. The streams are
/// general data for shaders: nothing here normalises, compresses or rounds them.
///
/// Each stream is set as a whole, in any order; only what was set is sent to the card again. One
/// longer than the vertices is legal; a shorter one is filled up: normal (0, 0, 1), tangent
/// (1, 0, 0, 1), white, 0. Front faces run clockwise on the screen.
class Mesh : public Asset {
public:
    Mesh();
    Mesh(const Mesh& source);
    ~Mesh() override;

    int VertexCount() const { return static_cast<int>(vertices_.size()); }
    const std::vector<Vector3>& Vertices() const { return vertices_; }
    const std::vector<Vector3>& Normals() const { return normals_; }
    const std::vector<Vector4>& Tangents() const { return tangents_; }
    const std::vector<Vector2>& Uv() const { return uv_; }
    const std::vector<Vector2>& Uv2() const { return uv2_; }
    /// Whichever kind was set, as the one that is asked for.
    std::vector<Color> Colors() const;
    std::vector<Color32> Colors32() const;

    void SetVertices(std::vector<Vector3> vertices);
    void SetNormals(std::vector<Vector3> normals);
    void SetTangents(std::vector<Vector4> tangents);
    void SetUv(std::vector<Vector2> uv);
    void SetUv2(std::vector<Vector2> uv);
    /// Either replaces the other.
    void SetColors(std::vector<Color> colors);
    void SetColors(std::vector<Color32> colors);

    /// Parts of the mesh that are drawn with a material each.
    int SubMeshCount() const { return static_cast<int>(subMeshes_.size()); }
    void SetSubMeshCount(int count);
    /// Three numbers of vertices for each triangle. Makes the submesh when it is missing.
    void SetTriangles(std::vector<int> indices, int subMesh = 0);
    const std::vector<int>& Triangles(int subMesh = 0) const;

    /// Of the vertices, until somebody sets others.
    Engine::Bounds Bounds() const;
    void SetBounds(const Engine::Bounds& bounds);
    void RecalculateBounds();
    /// Each vertex gets the mean of its triangles' directions, weighted by their size.
    void RecalculateNormals();

    /// No vertices, no submeshes.
    void Clear();
    /// The mesh will change often.
    void MarkDynamic() { dynamic_ = true; }

    struct Part {
        const Mesh* mesh;
        Matrix4x4 matrix;
    };
    /// Takes over all parts, moved by their matrices, as one submesh. Parts without a mesh are
    /// skipped.
    void Combine(std::span<const Part> parts);

    /// Longitude λ and latitude φ lie at (cos φ cos λ, sin φ, cos φ sin λ) of radius 1, with the
    /// texture coordinates λ/360° + 0.5 and φ/180° + 0.5 and a seam at ±180°. Seen from outside
    /// with north up, east is right. The tangent is east, its w −1: a bump map's green means north.
    /// `segments` are those of a quarter of the equator.
    static Ref<Mesh> Sphere(int segments);
    /// Lower left, upper left, lower right, upper right.
    static Ref<Mesh> Quad(const Rect& rect, float z = 0);

    /// Binds the mesh on the card and draws one submesh; false when there is nothing to draw.
    /// An index beyond the vertices gives one error line, and nothing is drawn.
    bool Draw(int subMesh);

private:
    class Card;
    enum Stream { Position, Normal, Tangent, ColorStream, Uv1Stream, Uv2Stream, StreamCount };

    void Changed(Stream stream) { changed_ |= 1u << stream; }
    void IndicesChanged();
    bool CheckIndices();

    std::vector<Vector3> vertices_;
    std::vector<Vector3> normals_;
    std::vector<Vector4> tangents_;
    std::vector<Color> colors_;
    std::vector<Color32> colors32_;
    std::vector<Vector2> uv_;
    std::vector<Vector2> uv2_;
    std::vector<std::vector<int>> subMeshes_;
    bool dynamic_ = false;

    mutable Engine::Bounds bounds_;
    mutable bool boundsKnown_ = false;
    bool boundsSet_ = false;

    enum class Validity { Unknown, Good, Bad };
    Validity validity_ = Validity::Unknown;
    uint32_t changed_ = ~0u;  // Streams to be sent, one bit each
    bool indicesChanged_ = true;
    std::unique_ptr<Card> card_;
};

}  // namespace Engine
