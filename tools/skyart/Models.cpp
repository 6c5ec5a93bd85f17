/*
 * Builds the data bundles for the sun's prominences and for the aurora: models and materials as
 * JSON, shapes as meshes. Strips collects ribbons point by point; LoopMesh bends them into arches,
 * while AddCurtain and AddGlow lay them along an Oval around a magnetic pole. The parts of a
 * bundle refer to one another by names such as "./Loop" or "./Arches", so a file and the
 * references to it have to be renamed together. Chance comes from hashes of fixed numbers, which
 * keeps the shapes the same from run to run.
 */
#include "tools/skyart/Models.h"

#include <array>
#include <cmath>
#include <numbers>

#include "engine/core/Json.h"
#include "engine/math/Quaternion.h"
#include "engine/render/MeshFile.h"
#include "tools/maps/Noise.h"
#include "tools/skyart/Output.h"

namespace Corvane::Art {

using Engine::Vector2;
using Engine::Vector3;
namespace fs = std::filesystem;

namespace {

constexpr float Pi = std::numbers::pi_v<float>;
constexpr float Degree = Pi / 180;

/// Strips of pairs of points; uv runs along each strip and across it.
class Strips {
public:
    // Call before each new ribbon, or its first pair will be joined to the last pair of the one
    // before.
    void Begin() { first_ = true; }
    // Joins the new pair to the previous one by two triangles that wind the same way. The second
    // pair of the first strip has next = 2, which gives 0, 1, 2 and 3, 2, 1. The first pair after
    // Begin has nothing to join and adds only vertices.
    void Add(const Vector3& a, const Vector3& b, float along, float level = 0) {
        const int next = static_cast<int>(vertices_.size());
        vertices_.insert(vertices_.end(), {a, b});
        uv_.insert(uv_.end(), {{along, level}, {along, level + 1}});
        if (!first_)
            triangles_.insert(triangles_.end(),
                              {next - 2, next - 1, next, next + 1, next, next - 1});
        first_ = false;
    }
    std::string File() const {
        Engine::Mesh mesh;
        mesh.SetVertices(vertices_);
        mesh.SetUv(uv_);
        mesh.SetTriangles(triangles_);
        return Engine::MeshFile::Write(mesh);
    }

private:
    std::vector<Vector3> vertices_;
    std::vector<Vector2> uv_;
    std::vector<int> triangles_;
    bool first_ = true;
};

/// Three nested arches whose height is along z, each of two ribbons that cross.
std::string LoopMesh() {
    struct Arch {
        float halfWidth, height, ribbon;
    };
    constexpr std::array Arches{Arch{0.5f, 1, 0.3f}, Arch{0.34f, 0.7f, 0.22f},
                                Arch{0.7f, 0.8f, 0.18f}};
    constexpr int Pieces = 24;
    Strips strips;
    for (const Arch& arch : Arches) {
        // One ribbon lies across the plane of the arch and the other within it, so the arch does
        // not vanish when seen edge-on.
        for (const bool flat : {true, false}) {
            strips.Begin();
            for (int i = 0; i <= Pieces; ++i) {
                // Runs over half an ellipse from one foot to the other. Halfway, the first arch
                // stands at height 1, and its upright ribbon spans 0.85 to 1.15.
                const float t = float(i) / Pieces, c = std::cos(Pi * t), s = std::sin(Pi * t);
                const Vector3 place{-arch.halfWidth * c, 0, arch.height * s};
                const Vector3 across =
                    (flat ? Vector3{0, 1, 0} : Vector3{-c, 0, s}) * (arch.ribbon / 2);
                strips.Add(place - across, place + across, t);
            }
        }
    }
    return strips.File();
}

// The direction must have length 1. The emitter then sits just beneath a surface of radius 1, and
// its rotation carries Up onto the direction, so what it sends out can stand upright on the
// sphere.
Json Emitter(int number, const Vector3& direction) {
    const Engine::Quaternion turn = Engine::Quaternion::FromToRotation(Vector3::Up, direction);
    const Vector3 place = direction * 0.998f;
    // In a braced Json, a list made up of pairs that begin with a string becomes an object; other
    // lists become arrays, as the position does.
    return {{"name", "Emitter" + std::to_string(number)},
            {"position", {place.x, place.y, place.z}},
            {"rotation", {turn.x, turn.y, turn.z, turn.w}},
            {"components",
             {{{"class", "Corvane.Sky.ProEmmiter"},
               {"count", 3},
               {"itemTemplate", "./Loop"},
               {"manager", "/Prominences"},
               {"rotationMin", {225, 0, 0}},
               {"rotationMax", {315, 360, 0}}}}}};
}

/// A closed line around a magnetic pole, `distance` degrees from it, waved by chance.
class Oval {
public:
    static constexpr int Pieces = 180;

    // Makes two directions at right angles to the pole and to each other. The pole must have
    // length 1 and must not lie along x, where the cross product vanishes and cannot be
    // normalized.
    Oval(const Vector3& pole, uint32_t seed)
        : pole_(pole),
          side_(Vector3::Cross(pole, {1, 0, 0}).Normalized()),
          other_(Vector3::Cross(pole, side_)),
          seed_(seed) {}

    Vector3 At(int piece, float distance) const {
        const float a = 2 * Pi * piece / Pieces;
        // Whole numbers of waves per turn, 3, 7 and 17, make the line meet itself at the end.
        // Together they move it by at most 2.3 degrees.
        const float wave = 1.2f * std::sin(3 * a + Phase(1)) + 0.7f * std::sin(7 * a + Phase(2)) +
                           0.4f * std::sin(17 * a + Phase(3));
        const float from = (distance + wave) * Degree;
        // Tilts from the pole by the given angle, towards the side that the piece has reached. The
        // result has length 1, so callers can set the height by scaling.
        return pole_ * std::cos(from) +
               (side_ * std::cos(a) + other_ * std::sin(a)) * std::sin(from);
    }

private:
    // Depends on the seed but not on the distance, so lines of one oval at different distances
    // wave in step.
    float Phase(uint32_t wave) const { return 2 * Pi * Maps::HashFraction(seed_, wave); }

    Vector3 pole_, side_, other_;
    uint32_t seed_;
};

void AddCurtain(Strips& strips, const Oval& oval, float distance, float top) {
    strips.Begin();
    // Both edges use the same point at two heights, so the curtain stands upright on the globe.
    // The loop includes the last piece, which falls on the first and closes the ring.
    for (int i = 0; i <= Oval::Pieces; ++i)
        strips.Add(oval.At(i, distance) * 1.015f, oval.At(i, distance) * top,
                   float(i) / Oval::Pieces);
}

/// The soft light between the curtains lies flat; its uv begins at 2.
void AddGlow(Strips& strips, const Oval& oval) {
    strips.Begin();
    // Both edges keep one height, and the band from 16.5 to 26 degrees takes in the curtains at
    // 19.5 to 23. Curtains have v from 0 to 1 and the glow from 2 to 3, which tells them apart
    // within one mesh.
    for (int i = 0; i <= Oval::Pieces; ++i)
        strips.Add(oval.At(i, 16.5f) * 1.017f, oval.At(i, 26) * 1.017f, float(i) / Oval::Pieces, 2);
}

}  // namespace

void MakeProminences(const fs::path& data) {
    Json emitters = Json::array();
    for (int i = 0; i < 26; ++i) {
        // Most of them rise where the spots are.
        const float chance = Maps::HashFraction(i, 7), side = i % 2 ? 1.f : -1.f;
        // The first twenty lie 5 to 38 degrees from the equator, the other six 45 to 75. Odd
        // numbers go north and even ones south: number 3 with a chance of 0.5 stands at 21.5
        // degrees north.
        const float latitude = side * (i < 20 ? 5 + 33 * chance : 45 + 30 * chance) * Degree;
        // Steps of 0.618 of a turn, the golden ratio, spread the emitters without clumps: about 0,
        // 222 and 85 degrees before the shift by chance, which is at most 18 degrees.
        const float longitude = 360 * Degree * (i * 0.618f + 0.05f * Maps::HashFraction(i, 8));
        emitters.push_back(Emitter(i, {std::cos(latitude) * std::cos(longitude), std::sin(latitude),
                                       std::cos(latitude) * std::sin(longitude)}));
    }
    const Json model{
        {"name", "Prominences"},
        {"components", {{{"class", "Corvane.Sky.ProManager"}, {"material", "./Fire"}}}},
        {"children", emitters}};
    const Json loop{
        {"name", "Loop"},
        {"components",
         {{{"class", "MeshFilter"}, {"mesh", "./Arches"}}, {{"class", "MeshRenderer"}}}}};
    const Json fire{{"shader", "Sky/Prominence"}, {"_MainTex", "Textures/Sun/CoronaNoise"}};
    SaveBundle(data / "Stars/Template/Prominences", {{"Prominences.template.json", model.dump()},
                                                     {"Loop.template.json", loop.dump()},
                                                     {"Arches.mesh", LoopMesh()},
                                                     {"Fire.material.json", fire.dump()}});
}

void MakeAurora(const fs::path& data) {
    constexpr float Latitude = 80.7f * Degree, Longitude = -72.7f * Degree;
    // The y axis points to the geographic north; the opposite magnetic pole is this vector
    // negated.
    const Vector3 north{std::cos(Latitude) * std::cos(Longitude), std::sin(Latitude),
                        std::cos(Latitude) * std::sin(Longitude)};
    Strips strips;
    uint32_t seed = 1;
    for (const Vector3& pole : {north, -north}) {
        // Shares the seed of the first curtain at this pole and so waves in step with it.
        AddGlow(strips, Oval(pole, seed));
        for (const float distance : {19.5f, 20.6f, 21.8f, 23.0f}) {
            AddCurtain(strips, Oval(pole, seed), distance,
                       1.04f + 0.015f * Maps::HashFraction(seed));
            // Gives the next curtain its own waves and top. The count runs on to the second pole,
            // which uses 5 to 8, so the two auroras differ.
            ++seed;
        }
    }
    const Json model{{"name", "Aurora"},
                     {"components",
                      {{{"class", "MeshFilter"}, {"mesh", "./Curtains"}},
                       {{"class", "MeshRenderer"}, {"materials", {"./Light"}}}}}};
    const Json light{{"shader", "Sky/Aurora"}, {"_MainTex", "Textures/Sun/CoronaNoise"}};
    SaveBundle(data / "Planets/Template/Aurora", {{"Aurora.template.json", model.dump()},
                                                  {"Curtains.mesh", strips.File()},
                                                  {"Light.material.json", light.dump()}});
}

}  // namespace Corvane::Art
