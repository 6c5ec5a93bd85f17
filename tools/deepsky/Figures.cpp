/*
 * Turns the lines of constellations into ribbon meshes on the sky and checks how well such meshes
 * fit the stars. ReadFigures joins stars, constellations and pairs from the catalogue, and
 * MakeMesh sends a figure's lines through RibbonMesh. CountRibbons and MeasureErrors know a mesh
 * only by its vertices: they find the ribbons again by the zero that RibbonMesh writes into uv.x
 * at both ends.
 */
#include "tools/deepsky/Figures.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/core/Errors.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/SkyUtils.h"
#include "sky/model/database/Rows.h"
#include "sky/model/database/SQLite.h"
#include "sky/render/stars/ConstellationSceneObject.h"

namespace Corvane::DeepSky {

using Engine::Mesh;
using Engine::Vector2;
using Engine::Vector3;
using MathLib::QuaternionD;
using MathLib::Vector3D;
using MathLib::MathEx::Deg2Rad;
using Placement = Sky::ConstellationSceneObject::Placement;

namespace {

constexpr double HalfWidth = 0.03 * Deg2Rad;
constexpr double StarRoom = 0.5 * Deg2Rad, LeastShare = 0.25;  // free beside a star; of short lines
constexpr double SoftEnd = 0.6 * Deg2Rad;
constexpr double Step = 4 * Deg2Rad;  // of long lines, which follow the great circle

std::unique_ptr<Sky::Constellation> MakeConstellation(const Sky::ConstellationRow& row) {
    auto constellation = std::make_unique<Sky::Constellation>();
    constellation->id = row.id;
    constellation->name = row.name;
    constellation->model = row.model;
    constellation->scale = row.scale;
    constellation->imageRa = row.imageRa;
    constellation->imageDec = row.imageDec;
    constellation->angle = row.angle;
    constellation->Place(row.ra, row.dec, row.distance);
    return constellation;
}

/// Where on the way between two stars the ribbon has its vertices, in radians from the first.
std::vector<double> Stations(double length) {
    // A line of 10 degrees keeps 0.5 free at each star and fades over 0.6, which leaves 7.8 in two
    // steps: stations at 0.5, 1.1, 5, 8.9 and 9.5. One of 1 degree has 0.25 free and fades over a
    // third of the rest: 0.25, 0.42, 0.58 and 0.75.
    const double room = std::min(StarRoom, LeastShare * length), seen = length - 2 * room;
    const double soft = std::min(SoftEnd, seen / 3), inner = seen - 2 * soft;
    // At least one step, as the loop below divides by it.
    const int steps = std::max(1, int(std::ceil(inner / Step)));
    std::vector<double> stations{room};
    for (int i = 0; i <= steps; ++i)
        stations.push_back(room + soft + inner * i / steps);
    stations.push_back(length - room);
    return stations;
}

class RibbonMesh {
public:
    explicit RibbonMesh(const Placement& placement) : placement_(placement) {}

    void Add(const Figure::Line& line) {
        const auto& [from, to] = line;
        // Serves twice: as the axis that turns the first star towards the second, and as the
        // sideways direction of the ribbon, since it is at right angles to the whole great circle.
        // It needs two directions that are neither equal nor opposite.
        const Vector3D pole = Vector3D::Cross(from, to).normalized();
        const std::vector<double> stations = Stations(Vector3D::Angle(from, to));
        for (size_t i = 0; i < stations.size(); ++i) {
            const bool isEnd = i == 0 || i + 1 == stations.size();
            AddStation(QuaternionD::AngleAxis(stations[i], pole) * from, pole, isEnd ? 0.f : 1.f);
            // The first station has no partner; joining it would tie this ribbon to the one
            // before.
            if (i > 0)
                ConnectLastTwo();
        }
    }

    Engine::Ref<Mesh> Finish() {
        auto mesh = Engine::Make<Mesh>();
        // The lists are moved out, so a RibbonMesh can be finished once.
        mesh->SetVertices(std::move(places_));
        mesh->SetNormals(std::move(offsets_));
        mesh->SetUv(std::move(uv_));
        mesh->SetTriangles(std::move(indices_));
        return mesh;
    }

private:
    /// From the world into the frame of the mesh.
    Vector3 Into(const Vector3D& way) const {
        // Undoes rotation and scale but not the position, which suits offsets; for places the
        // caller subtracts the position first.
        return Vector3(QuaternionD::Conjugate(placement_.rotation) * way / placement_.scale);
    }

    void AddStation(const Vector3D& direction, const Vector3D& pole, float seen) {
        constexpr double Radius = Sky::Constellation::MagicDistance;
        for (const double side : {-1.0, 1.0}) {
            // An angle times the radius gives the length on the sphere.
            const Vector3D offset = pole * (side * HalfWidth * Radius);
            places_.push_back(Into(direction * Radius + offset - placement_.position));
            offsets_.push_back(Into(offset));
            uv_.push_back({seen, float(side)});
        }
    }

    void ConnectLastTwo() {
        // Two stations are four vertices, with side -1 before side 1 in each pair. The two
        // triangles share the edge between corners 1 and 2.
        const int first = int(places_.size()) - 4;
        for (const int corner : {0, 1, 2, 2, 1, 3})
            indices_.push_back(first + corner);
    }

    Placement placement_;
    std::vector<Vector3> places_, offsets_;
    std::vector<Vector2> uv_;
    std::vector<int> indices_;
};

/// The first and the last pair of vertices of each ribbon: those that aren't to be seen.
std::vector<size_t> Ends(const Mesh& mesh) {
    // Both vertices of a station have the same uv.x, so looking at the even ones is enough. The
    // exact comparison holds because AddStation stores a plain 0. The result follows the order of
    // the lines, with two entries for each.
    std::vector<size_t> ends;
    for (size_t i = 0; i + 1 < mesh.Uv().size(); i += 2)
        if (mesh.Uv()[i].x == 0)
            ends.push_back(i);
    return ends;
}

}  // namespace

std::string Figure::File() const {
    return "Constellations/Mesh/" + constellation->model;
}

std::vector<Figure> ReadFigures() {
    using namespace Sky;
    const auto database = SQLite::SQLiteFactory::Instance().OpenReadOnly(Catalogue);
    std::map<int32_t, Vector3D> stars;
    for (const StarRow& star : database->Table<StarRow>().ToList())
        stars[star.id] = SkyUtils::RaDecToWorld(star.ra, star.dec);

    std::vector<Figure> figures;
    std::map<int32_t, size_t> places;
    for (const ConstellationRow& row : database->Table<ConstellationRow>().ToList()) {
        // Pairs name their constellation by id, so this keeps its index in the list.
        places[row.id] = figures.size();
        figures.push_back({MakeConstellation(row), {}});
    }
    for (const StarsPair& pair : database->Table<StarsPair>().ToList()) {
        const auto a = stars.find(pair.star1), b = stars.find(pair.star2);
        const auto place = places.find(pair.constellationID);
        // A pair that points nowhere stops the reading instead of leaving a figure with a line
        // less.
        if (place == places.end() || a == stars.end() || b == stars.end())
            throw Engine::FormatError(fmt::format(
                "{}: expected a constellation and two stars, got {}", Catalogue, pair.ToString()));
        figures[place->second].lines.emplace_back(a->second, b->second);
    }
    return figures;
}

Engine::Ref<Mesh> MakeMesh(const Figure& figure) {
    // MeasureErrors has to use the same placement to get back to the sky.
    RibbonMesh mesh(Sky::ConstellationSceneObject::ImagePlacement(*figure.constellation));
    for (const Figure::Line& line : figure.lines)
        mesh.Add(line);
    return mesh.Finish();
}

size_t CountRibbons(const Mesh& mesh) {
    return Ends(mesh).size() / 2;
}

std::vector<double> MeasureErrors(const Figure& figure, const Mesh& mesh) {
    const Placement placement =
        Sky::ConstellationSceneObject::ImagePlacement(*figure.constellation);
    const std::vector<size_t> ends = Ends(mesh);
    const auto direction = [&](size_t vertex) {
        // The normal holds the offset from the middle line, in the same frame as the vertex, so
        // taking it away leaves a point on that line.
        const Vector3 middle = mesh.Vertices()[vertex] - mesh.Normals()[vertex];
        return (placement.position + placement.rotation * Vector3D(middle) * placement.scale)
            .normalized();
    };
    std::vector<double> errors;
    // Ribbon i belongs to line i, as MakeMesh adds them in that order.
    for (size_t i = 0; i < figure.lines.size() && 2 * i + 1 < ends.size(); ++i) {
        const auto& [from, to] = figure.lines[i];
        // The sum of two directions of equal length points halfway between them. Both ends keep
        // the same distance from their stars, so the two middles should agree and the error be
        // near 0.
        const Vector3D middle = direction(ends[2 * i]) + direction(ends[2 * i + 1]);
        errors.push_back(Vector3D::Angle(middle.normalized(), (from + to).normalized()) / Deg2Rad);
    }
    return errors;
}

}  // namespace Corvane::DeepSky
