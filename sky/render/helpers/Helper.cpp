/*
 * Free functions shared by the sky's effects: easing that doesn't depend on the frame rate,
 * divisions that give 0 instead of infinity, angles and the geometry of atmospheres, temporary
 * materials and textures, edits of a renderer's materials, matrices and seeded random numbers.
 * Only two pairs of calls keep state between them, BeginStealthSet with EndStealthSet and
 * BeginRandomSeed with EndRandomSeed. The first has a single slot and can't be nested, the second
 * has a stack and can.
 */
#include "sky/render/helpers/Helper.h"

#include "engine/core/Log.h"
#include "engine/render/Shader.h"
#include "engine/runtime/Application.h"
#include "foundation/numbers/Matrix4x4Extensions.h"

namespace Corvane::Sky::Helper {

using Engine::Color;
using Engine::Matrix4x4;
using Engine::Quaternion;
using Engine::Ref;
using Engine::Vector2;
using Engine::Vector3;
using Engine::Vector4;

namespace {

struct StealthSet {
    Ref<Engine::Object> object;
    int flags = 0;
};
auto& stealthSet = Engine::Application::PerRun<StealthSet>();
auto& randomStates = Engine::Application::PerRun<std::vector<Engine::SeededRandom::State>>();

// Builds a new list from the materials that keep accepts, in their old order, with the added one
// last. Empty slots are dropped on the way, whatever keep says.
template <class Keep>
void EditMaterials(Engine::MeshRenderer& renderer, const Ref<Engine::Material>& added, Keep keep) {
    Engine::MeshRenderer::Materials list;
    for (const Ref<Engine::Material>& material : renderer.SharedMaterials()) {
        if (material && keep(*material))
            list.push_back(material);
    }
    if (added)
        list.push_back(added);
    renderer.SetSharedMaterials(std::move(list));
}

bool Has(const Engine::MeshRenderer& renderer, const Ref<Engine::Material>& material) {
    const auto& materials = renderer.SharedMaterials();
    return std::find(materials.begin(), materials.end(), material) != materials.end();
}

// Rounds down rather than towards zero, so negative values wrap too: -0.25 gives 0.75.
float Fraction(float v) {
    return v - std::floor(v);
}

}  // namespace

// The share of the way to go in this time. A dampening of 10 over 0.1 seconds gives 1 - 1/e, about
// 0.63, and two steps of 0.05 seconds lead to the same place.
float DampenFactor(float dampening, float elapsed) {
    return 1 - std::exp(-dampening * elapsed);
}

// Stops at the target instead of passing it, as long as maxDelta isn't negative.
float MoveTowards(float current, float target, float maxDelta) {
    return current < target ? std::min(target, current + maxDelta)
                            : std::max(target, current - maxDelta);
}

Quaternion MoveTowards(const Quaternion& current, const Quaternion& target, float maxDelta) {
    // Turns the step into a share of the remaining angle. If both rotations are equal, Divide
    // gives 0 and current stays.
    return Quaternion::Slerp(current, target, Divide(maxDelta, Quaternion::Angle(current, target)));
}

// The share alone would only ever approach the target; minStep, in units a second, makes it
// arrive. From 0 to 10 with dampening 10, 0.1 seconds and minStep 1, the step is 6.32 + 0.1.
float Dampen(float current, float target, float dampening, float elapsed, float minStep) {
    const float step = std::abs(target - current) * DampenFactor(dampening, elapsed);
    return MoveTowards(current, target, elapsed * minStep + step);
}

Quaternion Dampen(const Quaternion& current, const Quaternion& target, float dampening,
                  float elapsed, float minStep) {
    const float step = Quaternion::Angle(current, target) * DampenFactor(dampening, elapsed);
    return MoveTowards(current, target, elapsed * minStep + step);
}

Vector3 Dampen3(const Vector3& current, const Vector3& target, float dampening, float elapsed,
                float minStep) {
    const Vector3 way = target - current;
    const float length = way.Length();
    const float step = elapsed * minStep + length * DampenFactor(dampening, elapsed);
    // Also catches a length of 0, which would otherwise be divided by.
    return step >= length ? target : current + way * (step / length);
}

float Divide(float a, float b) {
    return b == 0 ? 0 : a / b;
}

Vector2 Divide2(float x, float y, float x2, float y2) {
    return {Divide(x, x2), Divide(y, y2)};
}

bool Zero(float v) {
    return Engine::Math::Approximately(v, 0);
}

float Reciprocal(float v) {
    // Values close to 0 count as 0 here, while Divide tests for exactly 0.
    return Zero(v) ? 0 : 1 / v;
}

Vector3 Reciprocal3(const Vector3& xyz) {
    return {Reciprocal(xyz.x), Reciprocal(xyz.y), Reciprocal(xyz.z)};
}

float Acos(float v) {
    // Anything outside the range gives 0, also below -1, where the nearest valid angle would be
    // Pi.
    return v >= -1 && v <= 1 ? std::acos(v) : 0;
}

Vector2 CartesianToPolar(const Vector3& xyz) {
    const float sine = Divide(xyz.y, xyz.Length());
    // Longitude from the z axis towards x, then latitude. Rounding can push the sine slightly past
    // 1, where asin has no result, hence the clamp. A zero vector gives 0 for both.
    return {std::atan2(xyz.x, xyz.z), std::asin(Engine::Math::Clamp(sine, -1.0f, 1.0f))};
}

Vector2 CartesianToPolarUV(const Vector3& xyz) {
    const Vector2 polar = CartesianToPolar(xyz);
    // Straight along z lies in the middle at u = 0.5, along x at 0.25; the latitude from -Pi / 2
    // to Pi / 2 becomes 0 to 1.
    return {Fraction(polar.x / (-2 * Engine::Math::Pi) + 0.5f), polar.y / Engine::Math::Pi + 0.5f};
}

float DistanceToHorizon(float radius, float distanceToCenter) {
    // The tangent by Pythagoras: radius 3 seen from 5 gives 4. On or below the surface it is 0.
    return radius < distanceToCenter
               ? std::sqrt(distanceToCenter * distanceToCenter - radius * radius)
               : 0;
}

void CalculateAtmosphereThicknessAtHorizon(float groundRadius, float skyRadius, float distance,
                                           float& groundThickness, float& skyThickness) {
    // Half the way through the air along a line that touches the ground.
    const float half = std::sin(Acos(Divide(groundRadius, skyRadius))) * skyRadius;
    // With ground 3 and sky 5, half is 4. From a distance of 5 the results are 4 for the ground
    // and 8 for the sky; standing on the ground, at 3, the horizon is 0 and they are 2 and 4, the
    // 2 being the air straight up.
    const float horizon = std::min(DistanceToHorizon(groundRadius, distance), half);
    groundThickness = std::max(horizon, skyRadius - groundRadius);
    skyThickness = half + horizon;
}

Engine::Node* CreateSceneObject(const std::string& name, Engine::Node* parent) {
    return Engine::Node::Create(name, parent);
}

Engine::Node* CreateSceneObject(const std::string& name, Engine::Node* parent,
                                const Vector3& localPosition, const Quaternion& localRotation,
                                const Vector3& localScale) {
    Engine::Node* node = Engine::Node::Create(name, parent);
    node->SetLocalPosition(localPosition);
    node->SetLocalRotation(localRotation);
    node->SetLocalScale(localScale);
    return node;
}

void DestroyManaged(const std::function<void()>& destroyAction) {
    if (destroyAction)
        destroyAction();
}

bool Enabled(const Engine::Component* behaviour) {
    return behaviour && behaviour->IsActiveAndEnabled();
}

void BeginStealthSet(Engine::Object* object) {
    // The old flags are kept whole, so an object that was NotSaved before is still so after
    // EndStealthSet. A second call before that would lose the first object's flags.
    stealthSet = {object, object->Flags()};
    object->SetFlags(object->Flags() | NotSaved);
}

void EndStealthSet() {
    if (stealthSet.object)
        stealthSet.object->SetFlags(stealthSet.flags);
    stealthSet = {};
}

Ref<Engine::Material> CreateTempMaterial(const std::string& shaderName) {
    Engine::Shader* shader = Engine::Shader::Find(shaderName);
    if (!shader) {
        Engine::Log::Error("Failed to find shader: " + shaderName);
        // Callers have to check for null.
        return nullptr;
    }
    auto material = Engine::Make<Engine::Material>(shader);
    material->SetFlags(NotSaved | Hidden);
    return material;
}

Ref<Engine::Texture2D> CreateTempTexture2D(int width, int height, Engine::TextureFormat format,
                                           bool mips, bool linear) {
    auto texture = CreateTexture2D(width, height, format, mips, linear);
    texture->SetFlags(NotSaved);
    return texture;
}

Ref<Engine::Texture2D> CreateTexture2D(int width, int height, Engine::TextureFormat format,
                                       bool mips, bool linear) {
    return Engine::Make<Engine::Texture2D>(width, height, format, mips, linear);
}

void AddMaterial(Engine::MeshRenderer* renderer, const Ref<Engine::Material>& material) {
    if (renderer && material && !Has(*renderer, material))
        EditMaterials(*renderer, material, [](const Engine::Material&) { return true; });
}

void ReplaceMaterial(Engine::MeshRenderer* renderer, const Ref<Engine::Material>& material) {
    // If the material is already there nothing changes, even if others with its shader are
    // present. Otherwise those are dropped and it goes to the end of the list, not into their
    // slot.
    if (renderer && material && !Has(*renderer, material)) {
        EditMaterials(*renderer, material, [&](const Engine::Material& other) {
            return other.GetShader() != material->GetShader();
        });
    }
}

void RemoveMaterial(Engine::MeshRenderer* renderer, const Ref<Engine::Material>& material) {
    if (renderer) {
        EditMaterials(*renderer, nullptr,
                      [&](const Engine::Material& other) { return &other != material.Get(); });
    }
}

void SetKeywords(Engine::Material* material, const std::vector<std::string>& keywordsOn,
                 const std::vector<std::string>& keywordsOff) {
    if (!material)
        return;
    for (const std::string& keyword : keywordsOn) {
        if (!material->IsKeywordEnabled(keyword))
            material->EnableKeyword(keyword);
    }
    // Comes second, so a keyword in both lists ends up off.
    for (const std::string& keyword : keywordsOff) {
        if (material->IsKeywordEnabled(keyword))
            material->DisableKeyword(keyword);
    }
}

// Left, bottom, right and top as shares of the texture: an area of 64 by 64 at (128, 0) in a
// texture of 256 by 256 gives 0.5, 0, 0.75, 0.25. Without a sprite or texture all are 0.
Vector4 CalculateSpriteUV(const Engine::Sprite* sprite) {
    if (!sprite || !sprite->Texture())
        return {};
    const Engine::Rect& area = sprite->Rect();
    const float width = static_cast<float>(sprite->Texture()->Width());
    const float height = static_cast<float>(sprite->Texture()->Height());
    return {Divide(area.x, width), Divide(area.y, height), Divide(area.x + area.width, width),
            Divide(area.y + area.height, height)};
}

void WriteMie(float sharpness, float strength, Materials materials) {
    // A sharpness of 1 gives p = 10 and g = 0.9, so the vector is -1.8, 0.19, 1.81 and 1.5 times
    // the strength. At 0, g is 0 too.
    const float p = std::pow(10.0f, sharpness);
    const float g = 1 - 1 / p;
    const Vector4 mie{-2 * g, 1 - g * g, 1 + g * g, (std::log10(p) + 1) * 0.75f * strength};
    for (size_t i = materials.size(); i-- > 0;) {
        if (materials[i])
            materials[i]->SetVector("_Mie", mie);
    }
}

void WriteRayleigh(float strength, Materials materials) {
    for (size_t i = materials.size(); i-- > 0;) {
        if (materials[i])
            materials[i]->SetFloat("_Rayleigh", strength);
    }
}

Matrix4x4 Rotation(const Quaternion& q) {
    return MathLib::Matrix4x4Extensions::Rotation(q);
}

Matrix4x4 Translation(const Vector3& xyz) {
    return MathLib::Matrix4x4Extensions::Translation(xyz);
}

Matrix4x4 Scaling(float s) {
    return MathLib::Matrix4x4Extensions::Scaling(s);
}

Matrix4x4 Scaling(const Vector3& xyz) {
    return MathLib::Matrix4x4Extensions::Scaling(xyz);
}

Matrix4x4 ShearingX(const Vector2& yz) {
    Matrix4x4 matrix = Matrix4x4::Identity;
    matrix.m01 = yz.x;
    matrix.m02 = yz.y;
    return matrix;
}

Matrix4x4 ShearingY(const Vector2& xz) {
    Matrix4x4 matrix = Matrix4x4::Identity;
    matrix.m10 = xz.x;
    matrix.m12 = xz.y;
    return matrix;
}

Matrix4x4 ShearingZ(const Vector2& xy) {
    Matrix4x4 matrix = Matrix4x4::Identity;
    matrix.m20 = xy.x;
    matrix.m21 = xy.y;
    return matrix;
}

Color Brighten(const Color& color, float brightness) {
    // Alpha stays as it is, which Premultiply relies on: (1, 0.5, 0, 0.5) becomes (0.5, 0.25, 0,
    // 0.5).
    return {color.r * brightness, color.g * brightness, color.b * brightness, color.a};
}

Color Premultiply(const Color& color) {
    return Brighten(color, color.a);
}

void BeginRandomSeed(int newSeed) {
    randomStates.push_back(Engine::Random::State());
    Engine::Random::Seed(newSeed);
}

Engine::SeededRandom::State EndRandomSeed() {
    // Taken before the former state returns, so that a caller can go on from where the seeded
    // draws stopped. Without a matching BeginRandomSeed the generator is left alone.
    const Engine::SeededRandom::State reached = Engine::Random::State();
    if (!randomStates.empty()) {
        Engine::Random::SetState(randomStates.back());
        randomStates.pop_back();
    }
    return reached;
}

}  // namespace Corvane::Sky::Helper
