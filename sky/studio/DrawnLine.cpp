/*
 * Rebuilds a drawn line as pieces in scene coordinates and measures how far from it a place
 * appears on the screen. The constructor copies what it needs from mesh, material and node, so the
 * pieces show the line at that moment. `DistanceTo` then projects them with the viewer it is
 * given.
 */
#include "sky/studio/DrawnLine.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/scene/Node.h"
#include "sky/model/IViewer.h"
#include "sky/render/lines/LineMesh.h"

namespace Corvane::Sky {

using MathLib::Vector3D;

DrawnLine::DrawnLine(LineMesh& line) {
    const Engine::Material& material = *line.meshRenderer->OwnMaterial();
    const Engine::Mesh& mesh = *line.meshFilter->SharedMesh();
    const int from = material.GetInt("_From");
    const int first = material.GetInt("_FirstVisible"), last = material.GetInt("_LastVisible");
    isRing = material.GetInt("_Cycle") == 1;

    const Engine::DoubleVector origin = line.GetNode()->PrecisePosition();
    const double scale = line.GetNode()->LocalScale().x;
    const auto inScene = [&](const Engine::Vector3& place) {
        return Vector3D(origin.x, origin.y, origin.z) + Vector3D(place) * scale;
    };
    const auto point = [&](const char* name) { return inScene(material.GetVector(name).XYZ()); };
    const Vector3D object = point("_FromPoint");
    // Each quad has six indices and four vertices, so 600 indices make 100 quads, whose first
    // vertices are 0, 4, 8 and so on.
    const int quads = mesh.SubMeshCount() ? int(mesh.Triangles().size() / 6) : 0;
    for (int quad = 0; quad < quads; ++quad) {
        const auto vertex = size_t(4 * quad);
        // The tangent holds the next point and, in `w`, this point's number as a float, hence the
        // rounding. The normal holds the previous point.
        const int j = int(std::lround(mesh.Tangents()[vertex].w));
        if (j < first || j > last)
            continue;
        const Vector3D here = inScene(mesh.Vertices()[vertex]);
        const Vector3D next = inScene(mesh.Tangents()[vertex].XYZ());
        // The last visible piece of a ring leads to the first point and closes it.
        if (isRing)
            pieces.push_back({here, j == last ? point("_FirstPoint") : next});
        else if (j <= from)
            pieces.push_back({here, j == from ? object : next});
        else
            pieces.push_back(
                {j == from + 1 ? object : inScene(mesh.Normals()[vertex]), here, true});
    }
}

double DrawnLine::DistanceTo(const Vector3D& place, IViewer& viewer) const {
    const Vector3D forward = viewer.Forward(), up = viewer.Up();
    const Vector3D right = Vector3D::Cross(up, forward);
    const Vector3D eye = viewer.Position();
    // Pixels per unit of tangent: a height of 1000 and a field of 60 degrees give 500 / 0.577 =
    // 866.
    const double focus = 0.5 * viewer.Height() / viewer.Tan();
    const double near = viewer.Near();
    const auto seen = [&](const Vector3D& p) {
        const Vector3D way = p - eye;
        return Vector3D{Vector3D::Dot(way, right), Vector3D::Dot(way, up),
                        Vector3D::Dot(way, forward)};
    };
    const auto pixel = [&](const Vector3D& p) {
        return Vector3D{p.x / p.z * focus, p.y / p.z * focus, 0};
    };
    if (seen(place).z < near)
        return 0;
    const Vector3D centre = pixel(seen(place));
    // Stays infinite if no piece reaches beyond the near plane.
    double nearest = std::numeric_limits<double>::infinity();
    for (const Piece& piece : pieces) {
        Vector3D a = seen(piece.from), b = seen(piece.to);
        if (a.z < near && b.z < near)
            continue;
        if (a.z < near || b.z < near)
            (a.z < near ? a : b) = a + (b - a) * ((near - a.z) / (b.z - a.z));
        a = pixel(a);
        const Vector3D way = pixel(b) - a;
        const double length = way.sqrMagnitude();
        // The clamp keeps the nearest point within the piece; a piece without length is treated as
        // its first end.
        const double along =
            length > 0 ? std::clamp(Vector3D::Dot(centre - a, way) / length, 0.0, 1.0) : 0;
        nearest = std::min(nearest, Vector3D::Distance(centre, a + way * along));
    }
    return nearest;
}

}  // namespace Corvane::Sky
