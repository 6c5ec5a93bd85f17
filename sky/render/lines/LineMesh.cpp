/*
 * Turns numbered points into a strip with four vertices a point and controls through the material
 * which part is shown. GenerateMesh places the strip around the object, measures the way along it,
 * fills the mesh and ends with RefreshParameters. That one can also be called alone when only the
 * object, the shift or the shown range has changed. OnFrame keeps widths and colours up to date.
 */
#include "sky/render/lines/LineMesh.h"

#include <algorithm>

#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "sky/render/helpers/Helper.h"

ENGINE_REGISTER(Corvane::Sky::LineMesh, "Corvane.Sky.LineMesh")

namespace Corvane::Sky {

using MathLib::Vector3D;

void LineMesh::Describe(Engine::ClassBuilder<LineMesh>& c) {
    c.FrameOrder(-590)
        .Field("material", &LineMesh::material)
        .Field("lineWidth", &LineMesh::lineWidth)
        .Field("dotWidth", &LineMesh::dotWidth)
        .Field("lineColor", &LineMesh::lineColor)
        .Field("dotColor", &LineMesh::dotColor)
        .Field("alpha", &LineMesh::alpha);
}

void LineMesh::OnCreate() {
    MakeParts();
}

void LineMesh::MakeParts() {
    // A set meshFilter means that the parts are there. GenerateBaseMesh and RefreshParameters call
    // this as well, so they don't depend on OnCreate having run.
    if (meshFilter)
        return;
    meshRenderer = Helper::GetOrAddComponent<Engine::MeshRenderer>(GetNode());
    meshRenderer->SetOwnMaterial(material);
    meshFilter = Helper::GetOrAddComponent<Engine::MeshFilter>(GetNode());
    const auto mesh = Engine::Make<Engine::Mesh>();
    mesh->MarkDynamic();
    meshFilter->SetOwnMesh(mesh);
}

void LineMesh::GenerateMesh(const Points& points, int from, int firstVisible, int lastVisible,
                            const Vector3D& current, const Vector3D& trajectoryShift) {
    GenerateBaseMesh(points, from, firstVisible, lastVisible, current, trajectoryShift);
}

void LineMesh::GenerateBaseMesh(const Points& points, int from, int firstVisible, int lastVisible,
                                const Vector3D& current, const Vector3D& trajectoryShift) {
    MakeParts();
    Engine::Mesh& mesh = *meshFilter->OwnMesh();
    const int count = points.Count();
    if (count < 2) {
        strip_ = {};
        mesh.Clear();
        return;
    }
    basePos_ = current;
    firstVertexIndex_ = points.FirstIndex();
    strip_.MakeRoom(count);
    // The subtraction comes before the conversion to Engine::Vector3, so that large coordinates
    // cancel out first.
    for (int i = 0; i < count; ++i)
        strip_.SetPoint(i, Engine::Vector3(points[firstVertexIndex_ + i] - basePos_));
    strip_.Connect(count, false);
    // Marks are the points' lasting numbers, counted like _From, _FirstVisible and _LastVisible,
    // and not positions in the strip.
    for (int i = 0; i < count; ++i)
        strip_.SetMark(i, static_cast<float>(firstVertexIndex_ + i));
    // Reads the strip's vertices, so the points must be set by now.
    MeasureWay(count, from);
    mesh.SetUv2(way_);
    strip_.GiveTo(mesh, count);
    RefreshParameters(from, firstVisible, lastVisible, current, trajectoryShift);
}

// Ways are negative behind the object and positive ahead. With points at -5, -2, 3 and 7 on a
// straight line and the object at 0 after the second, the pairs are (-5, -5), (-5, -2), (-2, 3)
// and (3, 7).
void LineMesh::MeasureWay(int points, int from) {
    way_.resize(strip_.vertices.size());
    const auto place = [this](int point) { return strip_.vertices[size_t(4 * point)]; };
    const auto set = [this](int point, float before, float here) {
        std::fill_n(way_.begin() + 4 * point, 4, Engine::Vector2{before, here});
    };
    // From the object outwards, since sums are most exact where they begin.
    const int middle = std::clamp(from - firstVertexIndex_, 0, points - 1);
    double way = -place(middle).Length();
    for (int i = middle; i >= 0; --i) {
        const double before = i > 0 ? way - Engine::Vector3::Distance(place(i), place(i - 1)) : way;
        set(i, float(before), float(way));
        way = before;
    }
    way = way_[size_t(4 * middle)].y;
    for (int i = middle + 1; i < points; ++i) {
        const double before = way;
        // The object lies between this point and the one before, so the way is counted from the
        // object itself and not added to the negative one.
        way = i == middle + 1 ? place(i).Length()
                              : way + Engine::Vector3::Distance(place(i - 1), place(i));
        set(i, float(before), float(way));
    }
}

// Adds the distance from the point before the object to that point's way. In the example above
// this gives -2 + 2 = 0 at the build, and 3 + 2 = 5 once the object is at 5, past the third point.
// A number beyond the strip gives 0.
float LineMesh::WayTo(const Engine::Vector3& place, int from) const {
    const auto vertex = size_t(4 * std::max(from - firstVertexIndex_, 0));
    return vertex < way_.size()
               ? way_[vertex].y + Engine::Vector3::Distance(strip_.vertices[vertex], place)
               : 0;
}

void LineMesh::RefreshParameters(int from, int firstVisible, int lastVisible,
                                 const Vector3D& current, const Vector3D& shift) {
    MakeParts();
    // The node stays at basePos_, around which the vertices were built; what the object has moved
    // since then goes into _FromPoint and _FromWay.
    GetNode()->SetPosition(Engine::Vector3(basePos_ + shift));
    Engine::Material& own = *meshRenderer->OwnMaterial();
    own.SetInt("_From", from);
    own.SetInt("_FirstVisible", firstVisible);
    own.SetInt("_LastVisible", lastVisible);
    const Engine::Vector3 place(current - basePos_);
    own.SetVector("_FromPoint", {place.x, place.y, place.z, 0});
    own.SetFloat("_FromWay", WayTo(place, from));
}

void LineMesh::OnFrame() {
    Engine::Material& own = *meshRenderer->OwnMaterial();
    // Asked for each frame, so a new pixel scale, width or colour shows without building the mesh
    // again.
    const float scale = Utils::PixelScale(1);
    own.SetFloat("_DotWidth", dotWidth * scale);
    own.SetFloat("_LineWidth", lineWidth * scale);
    own.SetColor("_DotColor", ApplyAlpha(dotColor, alpha));
    own.SetColor("_LineColor", ApplyAlpha(lineColor, alpha));
}

}  // namespace Corvane::Sky
