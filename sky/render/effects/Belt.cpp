/*
 * Scatters asteroids from a seed and turns them into meshes of quads whose vertices carry orbits
 * instead of places. Each frame adds to the age, rebuilds the meshes if they are marked as
 * changed, then writes colour, scale and age to each group's material and lets its models pick up
 * mesh and material. A rebuild draws the whole list first, sorts it into groups by pair of
 * textures, then cuts each group's quads into meshes. All groups go through the same mesh builder,
 * so one must be cleared, pushed, split and popped before the next begins.
 */
#include "sky/render/effects/Belt.h"

#include <algorithm>
#include <numbers>
#include <utility>

#include "engine/math/Random.h"
#include "engine/runtime/Time.h"
#include "sky/render/helpers/Helper.h"
#include "sky/render/helpers/ProceduralMesh.h"

ENGINE_REGISTER(Corvane::Sky::Vexa::BeltAsteroidVariant, "Corvane.Sky.Vexa.BeltAsteroidVariant")
ENGINE_REGISTER(Corvane::Sky::Vexa::Belt, "Corvane.Sky.Vexa.Belt")

namespace Corvane::Sky::Vexa {

namespace Build = EngineLib::ProceduralMesh;
namespace Random = Engine::Random;

namespace {

constexpr float Pi = std::numbers::pi_v<float>;

// The four vertices of an asteroid share everything but their corner, which the normal gives as -1
// or 1 in x and y. Normals and texture coordinates must be pushed in the same order of corners, or
// the picture is torn.
void PushQuad(const BeltAsteroid& asteroid) {
    Build::PushPosition(asteroid.OrbitAngle, asteroid.OrbitDistance, asteroid.OrbitSpeed, 4);
    Build::PushColor(asteroid.Color, 4);
    Build::PushNormal(-1, 1, 0);
    Build::PushNormal(1, 1, 0);
    Build::PushNormal(-1, -1, 0);
    Build::PushNormal(1, -1, 0);
    // Both go in as multiples of Pi: an angle of Pi / 2 becomes 0.5, and the full range from 0 to
    // 2 Pi becomes 0 to 2.
    Build::PushTangent(asteroid.Angle / Pi, asteroid.Spin / Pi, 0, 0, 4);
    const auto [left, bottom, right, top] = Helper::CalculateSpriteUV(asteroid.MainTex.Get());
    Build::PushCoord1(left, bottom);
    Build::PushCoord1(right, bottom);
    Build::PushCoord1(left, top);
    Build::PushCoord1(right, top);
    Build::PushCoord2(asteroid.Radius, asteroid.Height, 4);
}

}  // namespace

void BeltAsteroidVariant::Describe(Engine::ClassBuilder<BeltAsteroidVariant>& c) {
    c.Field("MainTex", &BeltAsteroidVariant::MainTex)
        .Field("HeightTex", &BeltAsteroidVariant::HeightTex);
}

void Belt::Describe(Engine::ClassBuilder<Belt>& c) {
    c.Field("Color", &Belt::Color)
        .Field("Brightness", &Belt::Brightness)
        .Field("RenderQueue", &Belt::RenderQueue)
        .Field("RenderQueueOffset", &Belt::RenderQueueOffset)
        .Field("Age", &Belt::Age)
        .Field("TimeScale", &Belt::TimeScale)
        .Field("AutoRegenerate", &Belt::AutoRegenerate)
        .Field("Seed", &Belt::Seed)
        .Field("Thickness", &Belt::Thickness)
        .Field("InnerRadius", &Belt::InnerRadius)
        .Field("InnerSpeed", &Belt::InnerSpeed)
        .Field("OuterRadius", &Belt::OuterRadius)
        .Field("OuterSpeed", &Belt::OuterSpeed)
        .Field("AsteroidCount", &Belt::AsteroidCount)
        .Field("AsteroidSpin", &Belt::AsteroidSpin)
        .Field("AsteroidRadiusMin", &Belt::AsteroidRadiusMin)
        .Field("AsteroidRadiusMax", &Belt::AsteroidRadiusMax)
        .Field("AsteroidVariants", &Belt::AsteroidVariants);
}

void Belt::OnFrame() {
    Age += Engine::Time::Delta() * TimeScale;
    UpdateState();
}

void Belt::UpdateState() {
    UpdateDirty();
    UpdateGroups();
}

void Belt::UpdateDirty() {
    // With AutoRegenerate off only the first build happens here. Later changes stay marked, so
    // switching it on again rebuilds at the next update.
    if (meshDirty && (AutoRegenerate || !meshGenerated))
        Regenerate();
}

void Belt::Regenerate() {
    meshDirty = false;
    meshGenerated = true;
    for (const auto& group : groups) {
        if (group)
            Engine::Destroy(group->GetNode());
    }
    // The list must be empty before the rebuild, since GetGroup would otherwise find the old
    // groups by their textures and fill them again.
    groups.clear();
    RegenerateMeshes();
}

const BeltAsteroidVariant* Belt::GetRandomAsteroidVariant() const {
    // The upper end of this range must not be drawn, as it is one past the last variant. The
    // pointer holds only while AsteroidVariants isn't changed.
    return AsteroidVariants.empty()
               ? nullptr
               : &AsteroidVariants[Random::Range(0, int(AsteroidVariants.size()))];
}

std::vector<BeltAsteroid> Belt::CalculateAsteroids() const {
    std::vector<BeltAsteroid> asteroids;
    // Every way out has to pass EndRandomSeed, which gives the generator's former state back to
    // the rest of the program. Without variants the loop just runs through and the list stays
    // empty.
    Helper::BeginRandomSeed(Seed);
    for (int i = 0; i < AsteroidCount; ++i) {
        const BeltAsteroidVariant* variant = GetRandomAsteroidVariant();
        if (!variant)
            continue;
        // The order of these draws decides what a seed looks like.
        BeltAsteroid& asteroid = asteroids.emplace_back();
        const float place = Random::Value();
        asteroid.MainTex = variant->MainTex;
        asteroid.HeightTex = variant->HeightTex;
        asteroid.Radius = Random::Range(AsteroidRadiusMin, AsteroidRadiusMax);
        asteroid.Height = Random::Range(-Thickness, Thickness);
        asteroid.Angle = Random::Range(0.f, 2 * Pi);
        asteroid.Spin = Random::Range(-AsteroidSpin, AsteroidSpin);
        asteroid.OrbitAngle = Random::Range(0.f, 2 * Pi);
        // One draw sets both speed and distance, so neighbours move alike: with the default
        // settings a place of 0.5 gives a distance of 1.5 and a speed of 0.075.
        asteroid.OrbitSpeed = InnerSpeed + (OuterSpeed - InnerSpeed) * place;
        asteroid.OrbitDistance = InnerRadius + (OuterRadius - InnerRadius) * place;
    }
    Helper::EndRandomSeed();
    return asteroids;
}

// Compares textures, not sprites, so that sprites cut from one atlas end up in one group. A
// missing sprite counts as a null texture, which matches other null ones.
BeltGroup* Belt::GetGroup(const Engine::Sprite* diffuse, const Engine::Sprite* depth) {
    const auto mainTex = diffuse ? diffuse->Texture() : nullptr;
    const auto heightTex = depth ? depth->Texture() : nullptr;
    for (const auto& group : groups) {
        if (group && group->mainTex == mainTex && group->heightTex == heightTex)
            return group.Get();
    }
    BeltGroup* group = BeltGroup::Create(*this);
    group->mainTex = mainTex;
    group->heightTex = heightTex;
    groups.emplace_back(group);
    return group;
}

void Belt::RegenerateMeshes() {
    const std::vector<BeltAsteroid> asteroids = CalculateAsteroids();
    for (auto i = asteroids.rbegin(); i != asteroids.rend(); ++i)
        GetGroup(i->MainTex.Get(), i->HeightTex.Get())->asteroids.push_back(*i);
    for (const auto& group : groups)
        BuildMeshes(*group);
}

void Belt::BuildMeshes(BeltGroup& group) {
    Build::Clear();
    float widest = 0, highest = 0;
    for (const BeltAsteroid& asteroid : group.asteroids) {
        PushQuad(asteroid);
        widest = std::max(widest, asteroid.Radius + asteroid.OrbitDistance);
        highest = std::max(highest, asteroid.Radius + asteroid.Height);
    }
    Build::SplitQuads(Helper::NotSaved);
    // Pop is called until it has no mesh left. A mesh without a model at its index gets a new one,
    // which enters itself in group.models.
    for (size_t k = 0; const auto mesh = Build::Pop(); ++k) {
        BeltModel* model =
            k < group.models.size() ? group.models[k].Get() : BeltModel::Create(group);
        // The vertices hold orbits, which say nothing about the size.
        mesh->SetBounds({{0, 0, 0}, {widest, highest, widest}});
        model->mesh = mesh;
    }
}

void Belt::UpdateGroups() {
    for (const auto& group : groups) {
        if (!group)
            continue;
        // Has to come before ManualUpdate, which hands this material to the renderers.
        UpdateGroupMaterial(*group);
        Helper::SetKeywords(group->material.Get(), keywords);
        group->ManualUpdate();
    }
}

void Belt::UpdateGroupMaterial(BeltGroup& group) {
    // The flag is set even if no material comes back, so a missing shader is looked for and logged
    // once per group, not at every frame.
    if (!std::exchange(group.hasMaterial, true))
        group.material = Helper::CreateTempMaterial("Corvane/VexaBelt");
    if (!group.material)  // Without its shader
        return;
    Engine::Material& material = *group.material;
    material.SetRenderQueue(int(RenderQueue) + RenderQueueOffset);
    material.SetTexture("_MainTex", group.mainTex);
    material.SetTexture("_HeightTex", group.heightTex);
    material.SetColor("_Color", Helper::Brighten(Color, Brightness));
    // Takes the x axis for all three, so the node should be scaled evenly.
    material.SetFloat("_Scale", GetNode()->LossyScale().x);
    material.SetFloat("_Age", Age);
}

}  // namespace Corvane::Sky::Vexa
