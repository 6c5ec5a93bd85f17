/*
 * Holds a mesh's vertex streams and index lists in main memory and brings them to the card only
 * when it is drawn. Setters replace a whole stream and note the change; drawing checks the
 * indices, makes the card's side if there is none for this context, sends what is due and draws
 * one submesh. Bounds and the result of the index check are likewise worked out when needed and
 * kept until something they depend on changes. The functions that join or build meshes go through
 * the same setters, so these notes stay right.
 */
#include "engine/render/Mesh.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/core/Log.h"
#include "engine/render/MeshCard.h"

namespace Engine {

Mesh::Mesh() = default;
Mesh::~Mesh() = default;

// The card's side isn't copied, so the copy sends all its streams when it is first drawn.
Mesh::Mesh(const Mesh& source)
    : Asset(source),
      vertices_(source.vertices_),
      normals_(source.normals_),
      tangents_(source.tangents_),
      colors_(source.colors_),
      colors32_(source.colors32_),
      uv_(source.uv_),
      uv2_(source.uv2_),
      subMeshes_(source.subMeshes_),
      dynamic_(source.dynamic_),
      bounds_(source.bounds_),
      boundsKnown_(source.boundsKnown_),
      boundsSet_(source.boundsSet_) {}

// At most one of the two lists is filled, since each `SetColors` clears the other. So this is
// either a plain copy or a conversion.
std::vector<Color> Mesh::Colors() const {
    std::vector<Color> colors = colors_;
    for (const Color32& color : colors32_)
        colors.push_back(color.ToColor());
    return colors;
}

std::vector<Color32> Mesh::Colors32() const {
    std::vector<Color32> colors = colors32_;
    for (const Color& color : colors_)
        colors.push_back(Color32::FromColor(color));
    return colors;
}

void Mesh::SetVertices(std::vector<Vector3> vertices) {
    // The other streams are filled up to the number of vertices.
    if (vertices.size() != vertices_.size()) {
        // All bits: every stream is sent again, not just the positions.
        changed_ = ~0u;
        // The same indices may be out of range for another number of vertices.
        validity_ = Validity::Unknown;
    }
    vertices_ = std::move(vertices);
    // Bounds set by hand stay; calculated ones are out of date from here on.
    boundsKnown_ = boundsSet_;
    Changed(Position);
}

void Mesh::SetNormals(std::vector<Vector3> normals) {
    normals_ = std::move(normals);
    Changed(Normal);
}

void Mesh::SetTangents(std::vector<Vector4> tangents) {
    tangents_ = std::move(tangents);
    Changed(Tangent);
}

void Mesh::SetUv(std::vector<Vector2> uv) {
    uv_ = std::move(uv);
    Changed(Uv1Stream);
}

void Mesh::SetUv2(std::vector<Vector2> uv) {
    uv2_ = std::move(uv);
    Changed(Uv2Stream);
}

void Mesh::SetColors(std::vector<Color> colors) {
    colors_ = std::move(colors);
    colors32_.clear();
    Changed(ColorStream);
}

void Mesh::SetColors(std::vector<Color32> colors) {
    colors32_ = std::move(colors);
    colors_.clear();
    Changed(ColorStream);
}

// A negative count means 0. New submeshes are empty, and `Draw` passes over them.
void Mesh::SetSubMeshCount(int count) {
    subMeshes_.resize(std::max(0, count));
    IndicesChanged();
}

// On a wrong count or submesh the old triangles stay. Whether the indices fit the vertices isn't
// tested until `Draw`, so either may be set first.
void Mesh::SetTriangles(std::vector<int> indices, int subMesh) {
    if (subMesh < 0 || indices.size() % 3 != 0) {
        Log::Error(
            fmt::format("Mesh {}: expected three indices a triangle and a submesh from 0, "
                        "got {} indices for submesh {}",
                        Name(), indices.size(), subMesh));
        return;
    }
    // Setting submesh 3 of a mesh that has one leaves 1 and 2 empty.
    if (subMesh >= SubMeshCount())
        subMeshes_.resize(subMesh + 1);
    subMeshes_[subMesh] = std::move(indices);
    IndicesChanged();
}

const std::vector<int>& Mesh::Triangles(int subMesh) const {
    static const std::vector<int> none;
    return subMesh >= 0 && subMesh < SubMeshCount() ? subMeshes_[subMesh] : none;
}

void Mesh::IndicesChanged() {
    indicesChanged_ = true;
    validity_ = Validity::Unknown;
}

Engine::Bounds Mesh::Bounds() const {
    if (!boundsKnown_) {
        boundsKnown_ = true;
        bounds_ = {};
        // Starts at a vertex, as the box would otherwise take in the origin: x from 4 to 6 would
        // become 0 to 6.
        if (!vertices_.empty())
            bounds_.center = vertices_[0];
        for (const Vector3& vertex : vertices_)
            bounds_.Encapsulate(vertex);
    }
    return bounds_;
}

// Holds through later `SetVertices` calls until `RecalculateBounds` or `Clear`.
void Mesh::SetBounds(const Engine::Bounds& bounds) {
    bounds_ = bounds;
    boundsKnown_ = boundsSet_ = true;
}

// Only marks them; the next call of `Bounds` does the work.
void Mesh::RecalculateBounds() {
    boundsKnown_ = boundsSet_ = false;
}

// Each vertex gets the sum over its triangles, so large ones weigh more. Vertices at the same
// place aren't joined, which keeps an edge hard where they are doubled. Triangles with an index
// out of range are left out.
void Mesh::RecalculateNormals() {
    std::vector<Vector3> normals(vertices_.size());
    const auto outside = [&](int index) { return index < 0 || index >= VertexCount(); };
    for (const auto& triangles : subMeshes_) {
        for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
            const int a = triangles[i], b = triangles[i + 1], c = triangles[i + 2];
            if (outside(a) || outside(b) || outside(c))
                continue;
            // Its length is twice the triangle's area.
            const Vector3 direction =
                Vector3::Cross(vertices_[b] - vertices_[a], vertices_[c] - vertices_[a]);
            normals[a] += direction;
            normals[b] += direction;
            normals[c] += direction;
        }
    }
    for (Vector3& normal : normals)
        normal = normal.Normalized();
    SetNormals(std::move(normals));
}

// Bounds set by hand would survive the empty vertices, so they are dropped separately at the end.
void Mesh::Clear() {
    SetVertices({});
    SetNormals({});
    SetTangents({});
    SetColors(std::vector<Color>{});
    SetUv({});
    SetUv2({});
    SetSubMeshCount(0);
    RecalculateBounds();
}

namespace {

// Adds a part's stream behind those of the parts before it, filled up to its vertices. Streams that
// no part has stay empty.
template <class T, class Change>
void AppendStream(std::vector<T>& to, const std::vector<T>& from, size_t before, size_t count,
                  const T& missing, Change&& change) {
    if (from.empty() && to.empty())
        return;
    // Makes up for earlier parts without this stream. If 4 vertices without uv come before 3 with
    // it, 4 missing values are put in first and the total is 7.
    to.resize(before, missing);
    // A stream longer than the part's vertices is cut, a shorter one filled up, so all filled
    // streams stay equally long.
    for (size_t i = 0; i < count; ++i)
        to.push_back(i < from.size() ? change(from[i]) : missing);
}

}  // namespace

void Mesh::Combine(std::span<const Part> parts) {
    // What is joined in each frame keeps its memory.
    const bool isPart = std::ranges::find(parts, this, &Part::mesh) != parts.end();
    const auto emptied = [isPart]<class Stream>(Stream& stream) {
        // When this mesh is one of the parts, its streams are still to be read below and must not
        // be moved out. Otherwise the vector is taken over, and `clear` leaves its capacity.
        Stream taken = isPart ? Stream() : std::move(stream);
        taken.clear();
        return taken;
    };
    std::vector<Vector3> vertices = emptied(vertices_), normals = emptied(normals_);
    std::vector<Vector4> tangents = emptied(tangents_);
    std::vector<Color> colors = emptied(colors_);
    std::vector<Vector2> uv = emptied(uv_), uv2 = emptied(uv2_);
    std::vector<int> indices;
    // The result has a single submesh, so only the first list is worth reusing.
    if (!subMeshes_.empty())
        indices = emptied(subMeshes_.front());
    const auto same = [](const auto& value) { return value; };
    for (const auto& [mesh, matrix] : parts) {
        if (!mesh)
            continue;
        // Also the number by which this part's indices shift.
        const size_t before = vertices.size();
        const size_t count = mesh->vertices_.size();
        // Directions of surfaces turn with the inverse transposed matrix.
        const Matrix4x4 turn = matrix.Inverse().Transpose();
        // Stretching x to double halves a normal's x, which keeps it upright on the surface. The
        // length it had is restored; if nothing is left of the direction, the normal stays as it
        // was.
        const auto turned = [&](const Vector3& normal) {
            const Vector3 direction = turn.TransformVector(normal);
            const float length = direction.Length();
            return length > 0 ? direction * (normal.Length() / length) : normal;
        };
        // Tangents lie within the surface and so turn with the matrix itself. w only tells a side
        // and is kept.
        const auto along = [&](const Vector4& tangent) {
            const Vector3 direction = matrix.TransformVector(tangent.XYZ()).Normalized();
            return Vector4{direction.x, direction.y, direction.z, tangent.w};
        };
        AppendStream(vertices, mesh->vertices_, before, count, {},
                     [&](const Vector3& vertex) { return matrix.TransformPoint(vertex); });
        AppendStream(normals, mesh->normals_, before, count, {0, 0, 1}, turned);
        AppendStream(tangents, mesh->tangents_, before, count, {1, 0, 0, 1}, along);
        AppendStream(colors, mesh->Colors(), before, count, Color::White, same);
        AppendStream(uv, mesh->uv_, before, count, {}, same);
        AppendStream(uv2, mesh->uv2_, before, count, {}, same);
        // All submeshes run together into one list. Behind 4 vertices, index 2 becomes 6.
        for (const auto& triangles : mesh->subMeshes_) {
            for (const int index : triangles)
                indices.push_back(index + static_cast<int>(before));
        }
    }
    // Not before the loop, which may read this very mesh. Takes away the other submeshes and
    // bounds set by hand as well.
    Clear();
    SetVertices(std::move(vertices));
    SetNormals(std::move(normals));
    SetTangents(std::move(tangents));
    SetColors(std::move(colors));
    SetUv(std::move(uv));
    SetUv2(std::move(uv2));
    SetTriangles(std::move(indices));
}

Ref<Mesh> Mesh::Quad(const Rect& rect, float z) {
    Ref<Mesh> mesh = Make<Mesh>();
    mesh->SetVertices({{rect.xMin(), rect.yMin(), z},
                       {rect.xMin(), rect.yMax(), z},
                       {rect.xMax(), rect.yMin(), z},
                       {rect.xMax(), rect.yMax(), z}});
    mesh->SetUv({{0, 0}, {0, 1}, {1, 0}, {1, 1}});
    mesh->SetNormals(std::vector<Vector3>(4, {0, 0, -1}));  // Towards the viewer
    // Both triangles share the diagonal from 1 to 2 and run the way that gives (0, 0, -1) in
    // `RecalculateNormals` too.
    mesh->SetTriangles({0, 1, 2, 2, 1, 3});
    return mesh;
}

// A sphere of radius 1 around the origin. Two segments make 4 rows and 8 columns: 3 rings of 9
// vertices and 8 at each pole, 43 in all, with 48 triangles. Less than one segment counts as one,
// so there is at least one ring between the poles.
Ref<Mesh> Mesh::Sphere(int segments) {
    const int rows = std::max(1, segments) * 2;
    const int columns = rows * 2;
    std::vector<Vector3> vertices;
    std::vector<Vector4> tangents;
    std::vector<Vector2> uv;
    std::vector<int> indices;
    // A pole has one vertex for each triangle that meets there, with that triangle's longitude.
    const auto add = [&](double column, int row) {
        const double longitude = (column / columns - 0.5) * 2 * std::numbers::pi;
        const double latitude = (static_cast<double>(row) / rows - 0.5) * std::numbers::pi;
        // Exactly 0 at the poles, where the cosine of a rounded angle would leave a tiny rest and
        // the vertices would not meet.
        const double radius = row == 0 || row == rows ? 0 : std::cos(latitude);
        vertices.push_back({static_cast<float>(radius * std::cos(longitude)),
                            static_cast<float>(std::sin(latitude)),
                            static_cast<float>(radius * std::sin(longitude))});
        // Points to where the longitude, and with it u, grows.
        tangents.push_back({static_cast<float>(-std::sin(longitude)), 0,
                            static_cast<float>(std::cos(longitude)), -1});
        uv.push_back({static_cast<float>(column / columns), static_cast<float>(row) / rows});
        return static_cast<int>(vertices.size()) - 1;
    };
    std::vector<int> below;
    for (int row = 1; row < rows; ++row) {
        std::vector<int> line;
        // One vertex more than columns: the first and last are at the same place but have u 0 and
        // 1. With a shared one the last column would run through the whole picture backwards.
        for (int column = 0; column <= columns; ++column)
            line.push_back(add(column, row));
        for (int column = 0; column < columns; ++column) {
            const int west = line[column], east = line[column + 1];
            if (row == 1) {
                // Half a column on is the middle of this triangle, for the pole's u and tangent.
                indices.insert(indices.end(), {add(column + 0.5, 0), west, east});
                continue;
            }
            const int southWest = below[column], southEast = below[column + 1];
            indices.insert(indices.end(), {southWest, west, southEast, southEast, west, east});
        }
        // The last ring is left here for the upper pole.
        below = std::move(line);
    }
    for (int column = 0; column < columns; ++column)
        indices.insert(indices.end(), {below[column], add(column + 0.5, rows), below[column + 1]});

    Ref<Mesh> mesh = Make<Mesh>();
    // On this sphere a position is its own normal. It must be copied before the next line moves
    // the vertices away.
    mesh->SetNormals(vertices);
    mesh->SetVertices(std::move(vertices));
    mesh->SetTangents(std::move(tangents));
    mesh->SetUv(std::move(uv));
    mesh->SetTriangles(std::move(indices));
    return mesh;
}

// The result is kept until the indices or the number of vertices change, so a bad mesh is logged
// once and not in each frame. One bad index keeps all submeshes from being drawn.
bool Mesh::CheckIndices() {
    if (validity_ != Validity::Unknown)
        return validity_ == Validity::Good;
    validity_ = Validity::Good;
    for (const auto& triangles : subMeshes_) {
        const auto bad = std::ranges::find_if(
            triangles, [this](int index) { return index < 0 || index >= VertexCount(); });
        if (bad == triangles.end())
            continue;
        Log::Error(fmt::format("Mesh {} isn't drawn: index {} beyond {} vertices", Name(), *bad,
                               VertexCount()));
        validity_ = Validity::Bad;
        break;
    }
    return validity_ == Validity::Good;
}

// False when nothing was drawn: no such submesh or an empty one, no context, or bad indices.
bool Mesh::Draw(int subMesh) {
    if (Triangles(subMesh).empty() || !CardContext() || !CheckIndices())
        return false;
    // What is on the card belongs to one context. In a new one it is made again, with every stream
    // and all indices due.
    if (!card_ || card_->Context() != CardContext()) {
        card_ = std::make_unique<Card>();
        changed_ = ~0u;
        indicesChanged_ = true;
    }
    // However often the mesh was changed since it was last drawn, it is sent once, here.
    if (changed_ || indicesChanged_)
        card_->Send(*this);
    card_->Draw(subMesh);
    return true;
}

}  // namespace Engine
