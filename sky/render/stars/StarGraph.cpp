/*
 * Builds a constellation as a figure in space and animates its reveal and selection. Set measures
 * the distances, places the stars, sorts them into waves and only then writes three meshes, which
 * carry the places and the moments at which stars and lines light up. After that no mesh changes:
 * OnFrame turns the fade from UpdateParameters and the state of the info view into two clocks, and
 * passes these with sizes and colours to the materials. The clocks start only once the fade is
 * complete.
 */
#include "sky/render/stars/StarGraph.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Random.h"
#include "engine/render/MeshFilter.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "foundation/device/Audio.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/Constellation.h"
#include "sky/model/IViewer.h"
#include "sky/model/InfoState.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/SkyUtils.h"
#include "sky/model/Star.h"
#include "sky/model/VisualState.h"
#include "sky/model/database/ObjectsDB.h"
#include "sky/render/bodies/TextureProvider.h"
#include "sky/render/stars/StarWaves.h"

ENGINE_REGISTER(Corvane::Sky::StarGraph, "Corvane.Sky.StarGraph")

namespace Corvane::Sky {

using Engine::Color;
using Engine::Mesh;
using Engine::MeshRenderer;
using Engine::Ref;
using Engine::Vector2;
using Engine::Vector3;
using MathLib::Vector3D;
namespace MathEx = MathLib::MathEx;

namespace {

constexpr int FakeStars = 100;
constexpr Vector2 uvTemplate[] = {{0, 0}, {0, 1}, {1, 0}, {1, 1}};
constexpr Vector2 Corners[] = {{-1, -1}, {-1, 1}, {1, -1}, {1, 1}};

// Also turns away NaN, which would upset the sorting in MeasureStars.
bool IsKnown(double distance) {
    return std::isfinite(distance) && distance > 0;
}

Vector3D DirectionOf(const Star& star) {
    return SkyUtils::RaDecToWorld(star.ra(), star.dec());
}

/// A divisor that may be missing.
double OrOne(double value) {
    // Where the difference is 0, the distances multiplied by the coefficient differ by 0 as well,
    // so any finite divisor will do; an infinite coefficient would make NaN of it.
    return value > 0 ? value : 1;
}

/// Lines to stars that the catalogue lacks are left out.
StarGraph::Figure FigureOf(const Constellation& constellation) {
    auto figure = ObjectsDB::GetStarsPairs(constellation);
    if (!figure)
        return StarGraph::Figure(0);
    // Later steps dereference both ends of each arc and look them up with `at`, so a null must not
    // get through.
    std::erase_if(figure->arcs, [](const auto& arc) { return !arc.first || !arc.second; });
    return std::move(*figure);
}

/// The child's own mesh, empty.
Mesh& EmptyMesh(MeshRenderer& renderer) {
    auto* filter = renderer.GetNode()->Get<Engine::MeshFilter>();
    if (!filter)
        filter = renderer.GetNode()->Add<Engine::MeshFilter>();
    if (!filter->SharedMesh())
        filter->SetOwnMesh(Engine::Make<Mesh>());
    // The returned reference is good only while the filter holds the mesh; the callers fill it at
    // once and don't keep it.
    const Ref<Mesh> mesh = filter->OwnMesh();
    mesh->Clear();
    return *mesh;
}

/// Two triangles for each four vertices.
void SetQuads(Mesh& mesh) {
    // Reads the vertex count, so the vertices have to be set first. Corners 1 and 2 are the shared
    // edge: the second quad gets 4, 5, 6, 6, 5, 7.
    std::vector<int> indices;
    indices.reserve(size_t(mesh.VertexCount()) / 4 * 6);
    for (int i = 0; i < mesh.VertexCount(); i += 4)
        for (const int corner : {0, 1, 2, 2, 1, 3})
            indices.push_back(i + corner);
    mesh.SetTriangles(std::move(indices));
}

}  // namespace

void StarGraph::Describe(Engine::ClassBuilder<StarGraph>& c) {
    c.FrameOrder(-460)
        .Field("AnimationTime", &StarGraph::AnimationTime)
        .Field("StepTime", &StarGraph::StepTime)
        .Field("starBaseScale", &StarGraph::starBaseScale)
        .Field("starSelectedScale", &StarGraph::starSelectedScale)
        .Field("starInfoScale", &StarGraph::starInfoScale)
        .Field("lineBaseWidth", &StarGraph::lineBaseWidth)
        .Field("lineSelectedWidth", &StarGraph::lineSelectedWidth)
        .Field("lineOffset", &StarGraph::lineOffset)
        .Field("lineFade", &StarGraph::lineFade)
        .Field("lineBaseAlpha", &StarGraph::lineBaseAlpha)
        .Field("lineInfoAlpha", &StarGraph::lineInfoAlpha);
}

// The figure

MeshRenderer* StarGraph::FindChild(const char* name) const {
    // Null for a missing child; the Make methods and OnFrame test for it.
    const Engine::Node* child = GetNode()->Find(name);
    return child ? child->Get<MeshRenderer>() : nullptr;
}

// The order matters: PlaceStars needs the coefficients from MeasureStars, the wave time needs
// `depth_` from FindWaves, and the meshes need places, waves and wave time.
void StarGraph::Set(Constellation& shown) {
    constellation = &shown;
    graph = FigureOf(shown);
    verticesRenderer = FindChild("Vertices");
    linesRenderer = FindChild("Lines");
    fakeStarsRenderer = FindChild("FakeStars");
    MeasureStars();
    PlaceStars();
    FindWaves();
    // The whole reveal must fit into AnimationTime. With 1.5 and 0.15, 5 waves keep 0.15 each,
    // while 20 waves get 1.5 / 20 = 0.075.
    stepTime = std::min(StepTime, AnimationTime / float(depth_ + 1));
    // Both clocks stand still until StepClocks finds the figure fully faded in.
    visibilityAnimationTime = selectionAnimationTime = 0;
    soundTrack = 0;
    MakeVertices();
    MakeLines();
    MakeFakeStars();
}

void StarGraph::MeasureStars() {
    std::vector<double> distances;
    minMagnitude = std::numeric_limits<double>::infinity();
    maxMagnitude = -minMagnitude;
    for (const StarRef& star : graph.vertices) {
        if (IsKnown(star->distance()))
            distances.push_back(star->distance());
        minMagnitude = std::min<double>(minMagnitude, -star->magnitude());
        maxMagnitude = std::max<double>(maxMagnitude, -star->magnitude());
    }
    // Without any known distance all three measures become 1, and the whole figure gets the same
    // depth.
    if (distances.empty())
        distances.push_back(1);
    std::sort(distances.begin(), distances.end());
    minParsecDistance = distances.front();
    maxParsecDistance = distances.back();
    // Of an even number this is the upper of the two middle ones.
    medianParsecDistance = distances[distances.size() / 2];
    const double depth = 2 * constellation->RadiusInScene();
    // Each half of the stars gets the same depth, so that one remote star can't press the others
    // together. Distances of 10, 20 and 100 parsecs land at 0, 1 and 2 times `depth`, and 60 would
    // land at 1.5.
    distanceCoef1 = depth / OrOne(medianParsecDistance - minParsecDistance);
    distanceCoef2 = depth / OrOne(maxParsecDistance - medianParsecDistance);
}

double StarGraph::FakeDistance(double distance) const {
    // Up to the median only the first term grows, beyond it only the second, so the two scales
    // meet there without a jump.
    const double near = std::min(distance, medianParsecDistance);
    return (near - minParsecDistance) * distanceCoef1 + (distance - near) * distanceCoef2 +
           (constellation->scale * 0.25 + 1) * Constellation::MagicDistance;
}

void StarGraph::PlaceStars() {
    starPos.clear();
    for (const StarRef& star : graph.vertices) {
        // Stars of unknown distance stand amid the others, or they would pull the figure apart.
        const double distance = IsKnown(star->distance()) ? star->distance() : medianParsecDistance;
        // The keys are plain pointers; the shared ones in `graph.vertices` keep the stars alive.
        starPos[star.get()] = Vector3(DirectionOf(*star) * FakeDistance(distance));
    }
    const double near = FakeDistance(minParsecDistance), far = FakeDistance(maxParsecDistance);
    const Vector3D direction = constellation->direction;
    constellationCenter = direction * ((near + far) / 2);
    constellationRadius = (far - near) / 2;
    // Halfway between the sphere of the figures and the middle of the figure's depth.
    rotationCenter = (direction * Constellation::MagicDistance + constellationCenter) / 2;
}

Vector3D StarGraph::GetStarPos(const Star& star) const {
    // Throws std::out_of_range for a star that isn't in the figure.
    return Vector3D(starPos.at(&star));
}

double StarGraph::FunCameraDistance(const Vector3D& ray) const {
    const Vector3D& C = constellationCenter;
    const Vector3D& R = rotationCenter;
    // `ray` must have length 1, since `t` is used as a distance. P is the point of the ray's line
    // closest to C, and the root leads from there to where the line leaves the sphere round C that
    // passes through the origin. With C at 3 and R at 2 on one axis, a ray back to the origin may
    // go −1 + 3 = 2; the opposite one would reach 4 but is held at 1.25 · 2 = 2.5.
    const double t = Vector3D::Dot(C - R, ray);
    const Vector3D P = R + ray * t;
    return std::min(1.25 * R.magnitude(), t + std::sqrt(C.sqrMagnitude() - (C - P).sqrMagnitude()));
}

// Waves

void StarGraph::FindWaves() {
    // A copy, because the loop at the end overwrites `graph.vertices` while it still reads the old
    // order.
    const std::vector<StarRef> stars = graph.vertices;
    std::map<StarRef, int> numbers;
    // The numbers equal the indices in `stars` as long as no star occurs twice.
    for (const StarRef& star : stars)
        numbers.emplace(star, int(numbers.size()));
    std::vector<StarWaves::Line> lines;
    for (const auto& [a, b] : graph.arcs)
        lines.emplace_back(numbers.at(a), numbers.at(b));
    const auto fromMiddle = [this](const StarRef& star) {
        return (DirectionOf(*star) - constellation->direction).sqrMagnitude();
    };
    // Compares directions only, so the start is the star nearest the middle as seen in the sky,
    // whatever its distance.
    const auto first = std::ranges::min_element(stars, {}, fromMiddle);
    const StarWaves found = StarWaves::Find(int(stars.size()), lines, int(first - stars.begin()));

    starOrder.clear();
    depth_ = found.last;
    // `i` has two meanings here: in `waves` it is a star's old number, in `sequence` a place in
    // the new order, which holds an old number. A sequence of 2, 0, 1 puts star 2 first.
    for (size_t i = 0; i < stars.size(); ++i) {
        starOrder[stars[i].get()] = found.waves[i];
        graph.vertices[i] = stars[found.sequence[i]];
    }
}

// Meshes

void StarGraph::MakeVertices() {
    if (!verticesRenderer)
        return;
    std::vector<Vector3> places, normals;
    std::vector<Vector2> uv;
    const double range = maxMagnitude - minMagnitude;
    for (const StarRef& star : graph.vertices) {
        const double brightness = -star->magnitude() - minMagnitude;
        // From 0.5 for the faintest to 1.5 for the brightest: magnitudes 1 and 3 are kept as −1
        // and −3, which gives 2 / 2 + 0.5 and 0 / 2 + 0.5. Equally bright stars get 1.
        const float size = range > 0 ? float(brightness / range + 0.5) : 1;
        // The pictures of all colours stand in 2 columns and 4 rows.
        const int color = SkyUtils::ColorIndexFromBV(star->bv);
        // Bits 6 and 7 are the column, bits 4 and 5 the row. Rows count against v, so an index of
        // 80, column 1 and row 1, covers u from 0.5 to 1 and v from 0.5 to 0.75.
        const int column = color >> 6 & 3, row = color >> 4 & 3;
        for (int i = 0; i < 4; ++i) {
            places.push_back(starPos.at(star.get()));
            // All four vertices share the star's place; the normal carries the corner's offset in
            // x and y and the time of lighting up in z.
            normals.push_back({Corners[i].x * size, Corners[i].y * size, TimeOf(*star)});
            uv.push_back({(uvTemplate[i].x + float(column)) * 0.5f,
                          (uvTemplate[i].y + float(3 - row)) * 0.25f});
        }
    }
    Mesh& mesh = EmptyMesh(*verticesRenderer);
    mesh.SetVertices(std::move(places));
    mesh.SetNormals(std::move(normals));
    mesh.SetUv(std::move(uv));
    SetQuads(mesh);
    verticesRenderer->OwnMaterial()->SetMainTexture(
        TextureProvider::Instance()->GetMipMapedTexture("Textures/Stars/Main/"));
}

void StarGraph::MakeLines() {
    if (!linesRenderer)
        return;
    std::vector<Vector3> places, ends;
    std::vector<Vector2> corners, times;
    for (const auto& [first, second] : graph.arcs) {
        // Makes `a` the end that lights up first, so that the first time in `times` is never the
        // later one.
        const bool turned = starOrder.at(second.get()) < starOrder.at(first.get());
        const Star &a = turned ? *second : *first, &b = turned ? *first : *second;
        for (const Vector2& corner : Corners) {
            // Each vertex knows both ends of its line, the second one in the normal, so the quad
            // has no width until it is drawn.
            places.push_back(starPos.at(&a));
            ends.push_back(starPos.at(&b));
            corners.push_back(corner);
            times.push_back({TimeOf(a), TimeOf(b)});
        }
    }
    Mesh& mesh = EmptyMesh(*linesRenderer);
    mesh.SetVertices(std::move(places));
    mesh.SetNormals(std::move(ends));
    mesh.SetUv(std::move(corners));
    mesh.SetUv2(std::move(times));
    SetQuads(mesh);
}

void StarGraph::MakeFakeStars() {
    if (!fakeStarsRenderer)
        return;
    const double reach = 0.75 * constellationCenter.magnitude();
    std::vector<Vector3> places;
    std::vector<Vector2> corners;
    for (int i = 0; i < FakeStars; ++i) {
        const auto offset = [] { return Engine::Random::Range(-1.f, 1.f); };
        const float x = offset(), y = offset(), z = offset();
        const Vector3 place(rotationCenter + Vector3D(x, y, z) * reach);
        // The fourth power makes big ones rare: 0.5 gives 0.06, which is raised to 0.2, and 0.9
        // gives 0.66. About two thirds of the draws end at the lower limit.
        const float size =
            starInfoScale * std::clamp(std::pow(Engine::Random::Range(0.f, 1.f), 4.f), 0.2f, 1.f);
        for (const Vector2& corner : Corners) {
            places.push_back(place);
            corners.push_back(corner * size);
        }
    }
    Mesh& mesh = EmptyMesh(*fakeStarsRenderer);
    mesh.SetVertices(std::move(places));
    mesh.SetUv(std::move(corners));
    SetQuads(mesh);
}

// The frame

void StarGraph::UpdateParameters(bool targetVisible, bool imageVisible, float magnitude) {
    // The step is the frame's time but at least 0.05. StepClocks compares `alpha_` with exactly 0
    // and 1, so the fade has to end on these values.
    MathEx::go_to(alpha_, targetVisible ? 1.f : 0.f, std::max(0.05f, Engine::Time::Delta()));
    // Holds back both clocks by a quarter of a second.
    delay = imageVisible ? 0.25f : 0;
    magCoef = magnitude * 0.25f + 1;
}

float StarGraph::ScreenScale() {
    return (SkyCoreBase::Viewer()->Scale() * 2.5f + 1) * Utils::PixelScale();
}

void StarGraph::OnFrame() {
    if (!constellation || !verticesRenderer || !linesRenderer || !fakeStarsRenderer)
        return;
    const Color color = VisualState::Current().GetColorByKey("FilterColor", "");
    const InfoState& info = InfoState::Current();
    const float fade = info.infoFade;
    const float fov = SkyCoreBase::Viewer()->UniversalFieldOfView();
    const float zoom = std::clamp((fov - 0.01f) / 0.99f, 0.f, 1.f);
    const auto brightness = float(constellation->ScaleBrightness(fov));
    // For any other object's info the fourth power clears the figure away early: at a fade of 0.5
    // only 0.06 is left.
    float lines = brightness * alpha_ * std::pow(fade, 4.f);
    float stars = zoom * alpha_ * std::pow(fade, 4.f);
    float background = 0;
    // In its own info view the figure goes to full light instead, whatever `alpha_` and zoom say.
    // At a fade of 0.5, a line light of 0.4 becomes 0.2 + 0.5 = 0.7, and the dust gets 0.4.
    if (fade < 1 && info.skyObject == constellation) {
        lines = fade * brightness * alpha_ + 1 - fade;
        stars = zoom * alpha_ * fade + 1 - fade;
        background = (1 - fade) * 0.8f;
    }
    const Clocks clocks = StepClocks();
    UpdateVertices(clocks, fade, color * stars);
    UpdateLines(clocks, fade, color * lines);
    const Ref<Engine::Material> dust = fakeStarsRenderer->OwnMaterial();
    dust->SetFloat("_Scale", ScreenScale());
    dust->SetColor("_Color", color * background);
    fakeStarsRenderer->SetEnabled(background > 0);
    PlaySounds(clocks.selection);
}

StarGraph::Clocks StarGraph::StepClocks() {
    const double now = Engine::Time::Now();
    const bool isSelected = SkyCoreBase::SelectedObject() == constellation;
    // A clock starts at full `alpha_` only, but then runs on through a fade-out until `alpha_` is
    // 0 or it may no longer run.
    const auto step = [&](double& start, bool mayRun) {
        if (alpha_ == 0 || !mayRun)
            start = 0;
        else if (alpha_ == 1 && start == 0)
            start = now;
        // Negative during the delay: started at 10 with a delay of 0.25, it gives −0.05 at 10.2.
        // The difference is taken in double, as float would lose fractions of a second in a large
        // `now`.
        return start == 0 ? 0 : float(now - start) - delay;
    };
    const float selection = step(selectionAnimationTime, isSelected);
    return {step(visibilityAnimationTime, true), selection};
}

void StarGraph::UpdateVertices(const Clocks& clocks, float fade, const Color& light) {
    const float scale = ScreenScale();
    // An empty figure has −infinity here, which the clamp makes −1. The factor before `scale` runs
    // from 1 at −1 to 1.25 at 1, so figures with a bright star get larger ones.
    const auto m = float(std::clamp(maxMagnitude, -1.0, 1.0));
    const float k = ((1 - m) + (m + 1) * 1.25f) * 0.5f * scale * magCoef;
    Engine::Material& material = *verticesRenderer->OwnMaterial();
    material.SetFloat("_BaseScale", k * starBaseScale);
    // In the info view the size no longer depends on `k`, and so not on the magnitudes.
    material.SetFloat("_SelectedScale",
                      k * starSelectedScale * fade + scale * starInfoScale * (1 - fade));
    material.SetFloat("_MinStar", fade);
    material.SetFloat("_AnimationTime", clocks.selection);
    material.SetFloat("_VisibilityTime", clocks.reveal);
    material.SetColor("_Color", light);
}

void StarGraph::UpdateLines(const Clocks& clocks, float fade, const Color& light) {
    const float scale = Utils::PixelScale(), e = clocks.reveal, s = clocks.selection;
    const Vector3 forward(SkyCoreBase::Viewer()->Forward()), centre(constellationCenter);
    Engine::Material& material = *linesRenderer->OwnMaterial();
    // Lines are wider while they are young.
    material.SetFloat("_BaseWidth", lineBaseWidth * (e > 0 ? (e + 1.75f) / (e + 1) : 1) * scale);
    // 2.25 times the width at the start, 1.625 times after one second, then ever closer to 1.
    material.SetFloat("_SelectedWidth",
                      lineSelectedWidth * (s > 0 ? (s + 2.25f) / (s + 1) : 1) * scale);
    material.SetFloat("_StarOffset", lineOffset * scale);
    material.SetFloat("_StarFade", lineFade * scale);
    material.SetVector("_CameraDir", {forward.x, forward.y, forward.z, 0});
    material.SetVector("_Center", {centre.x, centre.y, centre.z, 0});
    material.SetFloat("_Radius", float(constellationRadius));
    material.SetFloat("_InfoFade", fade);
    material.SetFloat("_Alpha", (1 - fade) * lineInfoAlpha + fade * lineBaseAlpha);
    material.SetFloat("_VisibilityTime", e);
    material.SetFloat("_SelectionTime", s);
    material.SetColor("_Color", light);
}

void StarGraph::PlaySounds(float selectionTime) {
    int wave = 0;
    // The first wave lights up one `stepTime` after the start, as in TimeOf: at 0.31 with steps of
    // 0.15 the count is 2. It ends at the number of waves.
    if (selectionTime > 0 && stepTime > 0)
        wave = std::min(int(selectionTime / stepTime), depth_ + 1);
    if (wave > soundTrack)
        Audio::PlayOneOfCategory("Stars");
    // Falls back to 0 when the selection ends, so the next one sounds again. A long frame that
    // passes several waves plays one sound.
    soundTrack = wave;
}

}  // namespace Corvane::Sky
