/*
 * Draws a belt of asteroids as one mesh of squares that is built once and moved by its shaders.
 * OnCreate places the belt's edges relative to the two planets' orbits and fills the mesh with
 * random orbits; OnStart looks up the planets. From then on OnFrame only derives the present
 * edges, the camera and the date and hands them to both materials. The vertex channels carry orbit
 * data instead of ordinary geometry, so the layout in MakeMesh and the shaders must change
 * together.
 */
#include "app/core/belt/Belt.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "astronomy/frames/AstroConstants.h"
#include "engine/core/Log.h"
#include "engine/runtime/Clock.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "foundation/numbers/NormalRandom.h"
#include "sky/model/IViewer.h"
#include "sky/model/Objects.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/SkyUtils.h"
#include "sky/model/SolarObject.h"
#include "sky/model/TimeManager.h"

ENGINE_REGISTER(Corvane::Kelvara2::Belt, "Belt")

namespace Corvane::Kelvara2 {

using Astronomy::AstroConstants::AU;
using Engine::Vector3;
using Engine::Vector4;
using MathLib::Vector3D;

namespace {

/// What one square of the mesh carries.
struct Asteroid {
    Vector3 orbit;   // longitude at J2000, how far out and how high in deviations
    Vector3 motion;  // a chance from 0 to 1, radians a year along the orbit and around itself
    Engine::Color tint;
    int picture;
};

// Takes 0 to 2: 0 is red, 1 green and 2 blue, and 0.5 lies halfway between red and green.
Engine::Color Tint(double t) {
    constexpr Engine::Color Red{1, 0.7f, 0.7f, 1}, Green{0.9f, 1, 0.9f, 1}, Blue{0.7f, 0.9f, 1, 1};
    return t > 1 ? Engine::Color::Lerp(Green, Blue, float(t - 1))
                 : Engine::Color::Lerp(Red, Green, float(t));
}

class Maker {
public:
    Maker(int seed, double meanRadius, double halfWidth)
        : normal_(seed), even_(seed), meanRadius_(meanRadius), halfWidth_(halfWidth) {}

    Asteroid Next() {
        constexpr double Turn = 2 * std::numbers::pi;
        const double longitude = even_.NextDouble() * Turn;
        const double r1 = normal_.Next(1), r2 = normal_.Next(1);
        // Makes the belt thinner away from its middle: r1 = 0.6 leaves sqrt(1 - 0.36) = 0.8 of the
        // height. The clamp keeps the root real for deviations beyond 1, where about 0.32 remains.
        const double height = r2 * std::sqrt(1 - std::clamp(r1 * r1, 0.0, 0.9));
        // The normal distribution has no lower end; without this floor a far outlier could get a
        // zero or negative axis, which the power below can't take.
        const double axis = std::max(meanRadius_ + r1 * halfWidth_, 0.1);
        // Kepler's third law in astronomical units and years: an axis of 4 takes 4^1.5 = 8 years,
        // about 0.785 radians a year.
        const double speed = Turn / std::pow(axis, 1.5);
        const double spin = (even_.NextDouble() * 200 - 100) * speed;
        const double chance = even_.NextDouble();
        const Engine::Color tint = Tint(even_.NextDouble() * 2);
        return {{float(longitude), float(r1), float(height)},
                {float(chance), float(speed), float(spin)},
                tint,
                even_.Next(4)};
    }

private:
    MathLib::NormalRandom normal_;
    Engine::SeededRandom even_;
    double meanRadius_, halfWidth_;
};

int Milliseconds() {
    constexpr double Most = 1 << 30;
    // Milliseconds since 1970 don't fit into an int, so the remainder below 2^30 is taken. It
    // serves as the seed and starts again after about 12.4 days.
    return int(std::fmod(Engine::Clock::UtcNow().UnixSeconds() * 1000, Most));
}

}  // namespace

void Belt::Describe(Engine::ClassBuilder<Belt>& c) {
    c.Field("N", &Belt::N)
        .Field("MinRadius", &Belt::MinRadius)
        .Field("MaxRadius", &Belt::MaxRadius)
        .Field("yVariance", &Belt::yVariance)
        .Field("smallName", &Belt::smallName)
        .Field("bigName", &Belt::bigName)
        .Field("smallRadius", &Belt::smallRadius)
        .Field("bigRadius", &Belt::bigRadius);
}

void Belt::OnCreate() {
    auto* renderer = GetNode()->Get<Engine::MeshRenderer>();
    const auto& materials = renderer->OwnMaterials();
    pointMaterial = materials.at(0);
    stoneMaterial = materials.at(1);
    MeanRadius = (MinRadius + MaxRadius) / 2;
    // With the default radii the edges lie at 0.265 and 0.564 of the way from the small orbit to
    // the big one.
    minRelative = (MinRadius - smallRadius) / (bigRadius - smallRadius);
    maxRelative = (MaxRadius - smallRadius) / (bigRadius - smallRadius);
    // A node with its own mesh keeps it; mesh_ then stays null and SetMeshBounds does nothing.
    if (GetNode()->Get<Engine::MeshFilter>())
        return;
    mesh_ = MakeMesh();
    GetNode()->Add<Engine::MeshFilter>()->SetOwnMesh(mesh_);
    SetMeshBounds(MaxRadius);
}

Engine::Ref<Engine::Mesh> Belt::MakeMesh() const {
    std::vector<Vector3> orbits, motions;
    std::vector<Vector4> corners;
    std::vector<Engine::Color> tints;
    std::vector<int> triangles;
    Maker maker(Milliseconds(), MeanRadius, (MaxRadius - MinRadius) / 2);
    for (int k = 0; k < N; ++k) {
        const Asteroid asteroid = maker.Next();
        // All four corners repeat the asteroid's data, and only the tangent tells them apart.
        for (int corner = 0; corner < 4; ++corner) {
            const auto u = float(corner / 2), v = float(corner % 2);
            orbits.push_back(asteroid.orbit);
            motions.push_back(asteroid.motion);
            tints.push_back(asteroid.tint);
            // The last two numbers pick one quarter of a unit square. For picture 3 the corner u =
            // 0, v = 1 gets (0 + 1) / 2 = 0.5 and (1 + 1) / 2 = 1.
            corners.push_back({u, v, (u + float(asteroid.picture / 2)) * 0.5f,
                               (v + float(asteroid.picture % 2)) * 0.5f});
        }
        // Two triangles share the edge between corners 1 and 2; the second asteroid gets 4, 5, 6,
        // 6, 5, 7.
        for (const int corner : {0, 1, 2, 2, 1, 3})
            triangles.push_back(4 * k + corner);
    }
    auto mesh = Engine::Make<Engine::Mesh>();
    mesh->SetVertices(std::move(orbits));
    mesh->SetNormals(std::move(motions));
    mesh->SetTangents(std::move(corners));
    mesh->SetColors(std::move(tints));
    mesh->SetTriangles(std::move(triangles));
    return mesh;
}

void Belt::SetMeshBounds(double maxRadius) {
    if (!mesh_)
        return;
    // The vertices hold orbit numbers rather than places, so usable bounds can't be computed from
    // them.
    const auto reach = float(maxRadius * 5 * AU);
    mesh_->SetBounds({{0, 0, 0}, {reach, reach, reach}});
}

void Belt::OnStart() {
    const auto baseOf = [](const std::string& tag) {
        Sky::SolarObject* planet = Sky::Objects::Instance().SolarObjectByTag(tag);
        return planet ? planet->baseObject.get() : nullptr;
    };
    smallBase = baseOf(smallName);
    bigBase = baseOf(bigName);
    if (!smallBase || !bigBase)
        Engine::Log::Error("Belt: expected the planets " + smallName + " and " + bigName +
                           "; the belt won't follow them into the orrery");
}

Belt::Edges Belt::ScaledEdges() const {
    // Without both planets the belt keeps its plain radii.
    if (!smallBase || !bigBase)
        return {MinRadius, MaxRadius};
    const double global = smallBase->OrbitGlobalMultiplier;
    const double inner = smallRadius * global * smallBase->OrbitLocalMultiplier;
    const double outer = bigRadius * global * bigBase->OrbitLocalMultiplier;
    // If the planets' scaled orbits were 2 and 4, the default edges would come to about 2.53 and
    // 3.13.
    return {std::lerp(inner, outer, minRelative), std::lerp(inner, outer, maxRelative)};
}

void Belt::OnFrame() {
    Sky::IViewer& viewer = *Sky::SkyCoreBase::Viewer();
    GetNode()->SetLocalPosition(Vector3(-viewer.ZeroPoint()));

    const Edges edges = ScaledEdges();
    const double mean = (edges.inner + edges.outer) / 2;
    // Adding the zero point undoes the shift of the node above, which gives the camera's place
    // relative to the belt's centre.
    const Vector3D camera = viewer.Position() + viewer.ZeroPoint();
    const float pixels = Sky::SkyUtils::PixelSizeByRadius(
        viewer.UniversalHeight(), viewer.UniversalTan(), edges.inner * AU, camera.magnitude());
    const float p = Utils::NotRoundedPixelScale();
    // Fades the belt with the apparent size of its inner edge: at a pixel scale of 1 it is gone at
    // 10 pixels, half there at 12.5 and full from 15.
    const float alpha = std::clamp((pixels - 10 * p) / (5 * p), 0.f, 1.f);
    // Julian years since J2000, the epoch of the longitudes in the mesh.
    const double year = (Sky::ShownJD() - 2451545) / 365.25;
    pointMaterial->SetFloat("_PixelScale", Utils::PixelScale());
    for (const auto& material : {pointMaterial, stoneMaterial}) {
        material->SetFloat("_MeanRadius", float(mean * AU));
        material->SetFloat("_rVariance", float((edges.outer - edges.inner) / 2 * AU));
        // Grows with the mean radius, so the belt keeps its proportions when the orbits are
        // scaled.
        material->SetFloat("_yVariance", float(yVariance * AU * mean / MeanRadius));
        material->SetVector("_CameraPos", {float(camera.x), float(camera.y), float(camera.z), 0});
        material->SetFloat("_MeanDistance", float(mean * AU / viewer.UniversalTan()));
        material->SetFloat("_Year", float(year));
        material->SetFloat("_Alpha", alpha);
    }
    SetMeshBounds(edges.outer);
}

}  // namespace Corvane::Kelvara2
