/*
 * Builds the vertex streams of a line, four vertices to a point, and hands them to a mesh.
 * MakeRoom sizes the streams, SetPoint fills in the places, Connect derives the neighbours,
 * SetMark adds the marks and GiveTo sends the result. The order matters, since Connect reads the
 * places and sets the marks back to 0.
 */
#include "sky/render/lines/LineStrip.h"

#include <algorithm>

#include "engine/render/Mesh.h"

namespace Corvane::Sky {

using Engine::Vector2;
using Engine::Vector3;

void LineStrip::MakeRoom(int points) {
    const auto count = static_cast<size_t>(4 * points);
    if (vertices.size() >= count)
        return;
    vertices.resize(count);
    normals.resize(count);
    tangents.resize(count);
}

void LineStrip::SetPoint(int point, const Vector3& place) {
    std::fill_n(vertices.begin() + 4 * point, 4, place);
}

// An open line needs at least two points, because its missing neighbours are mirrored: places 1
// and 3 at the start give 1 * 2 - 3 = -1 as the place before.
void LineStrip::Connect(int points, bool cyclic) {
    const auto place = [this](int point) { return vertices[size_t(4 * point)]; };
    const int last = points - 1;
    for (int i = 0; i < points; ++i) {
        const Vector3 before = i > 0    ? place(i - 1)
                               : cyclic ? place(last)
                                        : place(0) * 2 - place(1);
        const Vector3 after = i < last ? place(i + 1)
                              : cyclic ? place(0)
                                       : place(last) * 2 - place(last - 1);
        std::fill_n(normals.begin() + 4 * i, 4, before);
        std::fill_n(tangents.begin() + 4 * i, 4, Engine::Vector4{after.x, after.y, after.z, 0});
    }
}

void LineStrip::SetMark(int point, float mark) {
    for (int corner = 0; corner < 4; ++corner)
        tangents[size_t(4 * point + corner)].w = mark;
}

void LineStrip::GiveTo(Engine::Mesh& mesh, int points) {
    mesh.SetVertices(vertices);
    mesh.SetNormals(normals);
    mesh.SetTangents(tangents);
    if (uv.size() < size_t(4 * points)) {
        constexpr Vector2 Corners[] = {{-1, -1}, {-1, 1}, {1, -1}, {1, 1}};
        uv.resize(size_t(4 * points));
        for (size_t i = 0; i < uv.size(); ++i)
            uv[i] = Corners[i % 4];
        mesh.SetUv(uv);
    }
    // Fewer points need new triangles too, or the rest of a longer line would still be drawn. This
    // test and the one above look at the strip's own arrays and not at the mesh, so a strip has to
    // go to the same mesh each time.
    if (indices.size() != size_t(6 * points)) {
        indices.clear();
        for (int first = 0; first < 4 * points; first += 4)
            for (int corner : {0, 1, 2, 2, 1, 3})
                indices.push_back(first + corner);
        mesh.SetTriangles(indices);
    }
    mesh.RecalculateBounds();
}

}  // namespace Corvane::Sky
