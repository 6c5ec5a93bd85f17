#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Matrix4x4.h"
#include "engine/math/Random.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture2D.h"
#include "engine/scene/Node.h"

/// What the layers of bodies share: gliding values, nodes, materials, small matrices, air.
/// Main thread.
namespace Corvane::Sky::Helper {

using Materials = std::span<const Engine::Ref<Engine::Material>>;

// --- Gliding towards a target, which is never passed. `elapsed` is in seconds. ---

/// The share of the way that is covered in this time.
float DampenFactor(float dampening, float elapsed);
float MoveTowards(float current, float target, float maxDelta);
/// In degrees.
Engine::Quaternion MoveTowards(const Engine::Quaternion& current, const Engine::Quaternion& target,
                               float maxDelta);
/// `minStep` is the least speed, a second.
float Dampen(float current, float target, float dampening, float elapsed, float minStep = 0);
Engine::Quaternion Dampen(const Engine::Quaternion& current, const Engine::Quaternion& target,
                          float dampening, float elapsed, float minStep = 0);
Engine::Vector3 Dampen3(const Engine::Vector3& current, const Engine::Vector3& target,
                        float dampening, float elapsed, float minStep = 0);

// --- Arithmetic that answers 0 where there is no result ---

float Divide(float a, float b);
Engine::Vector2 Divide2(float x, float y, float x2, float y2);
bool Zero(float v);
float Reciprocal(float v);
Engine::Vector3 Reciprocal3(const Engine::Vector3& xyz);
float Acos(float v);

/// Longitude from +z towards +x, then latitude, in radians.
Engine::Vector2 CartesianToPolar(const Engine::Vector3& xyz);
/// The same as a place on a map of 1 by 1, whose left half holds positive longitudes.
Engine::Vector2 CartesianToPolarUV(const Engine::Vector3& xyz);

/// 0 from the ground and below.
float DistanceToHorizon(float radius, float distanceToCenter);
/// How much air lies on the way to the horizon, and on the whole way past it.
void CalculateAtmosphereThicknessAtHorizon(float groundRadius, float skyRadius, float distance,
                                           float& groundThickness, float& skyThickness);

// --- Nodes and components ---

Engine::Node* CreateSceneObject(const std::string& name, Engine::Node* parent = nullptr);
Engine::Node* CreateSceneObject(const std::string& name, Engine::Node* parent,
                                const Engine::Vector3& localPosition,
                                const Engine::Quaternion& localRotation,
                                const Engine::Vector3& localScale);
/// Null for no node, like the next one.
template <class T>
T* AddComponent(Engine::Node* node) {
    return node ? node->Add<T>() : nullptr;
}
template <class T>
T* GetOrAddComponent(Engine::Node* node) {
    T* found = node ? node->Get<T>() : nullptr;
    return found ? found : AddComponent<T>(node);
}
/// Always null, so that callers forget the object in the same line.
template <class T>
std::nullptr_t Destroy(const T& object) {
    if (object)
        Engine::Destroy(&*object);
    return nullptr;
}
void DestroyManaged(const std::function<void()>& destroyAction);
bool Enabled(const Engine::Component* behaviour);

/// Flags of objects that aren't saved with their scene, or not shown in lists either.
enum ObjectFlags { NotSaved = 1, Hidden = 2 };
/// The object isn't saved until the end of the set, which brings its own flags back.
void BeginStealthSet(Engine::Object* object);
void EndStealthSet();

// --- Materials and textures ---

/// Null and an error line when there is no such shader.
Engine::Ref<Engine::Material> CreateTempMaterial(const std::string& shaderName);
Engine::Ref<Engine::Texture2D> CreateTempTexture2D(int width, int height,
                                                   Engine::TextureFormat format, bool mips,
                                                   bool linear);
Engine::Ref<Engine::Texture2D> CreateTexture2D(int width, int height, Engine::TextureFormat format,
                                               bool mips, bool linear);

/// Behind the others, unless it is among them. Empty slots go, here and in the next two.
void AddMaterial(Engine::MeshRenderer* renderer, const Engine::Ref<Engine::Material>& material);
/// In place of those with the same shader.
void ReplaceMaterial(Engine::MeshRenderer* renderer, const Engine::Ref<Engine::Material>& material);
void RemoveMaterial(Engine::MeshRenderer* renderer, const Engine::Ref<Engine::Material>& material);

/// These keywords and no others. Writes nothing when the material has them in this order.
template <class Set>
void SetKeywords(Engine::Material* material, const Set& keywords);
void SetKeywords(Engine::Material* material, const std::vector<std::string>& keywordsOn,
                 const std::vector<std::string>& keywordsOff);
/// Element by element, in the order in which the set lists them. None is only equal to none.
template <class T, class Set>
bool ArraysEqual(const std::vector<T>* array, const Set* set) {
    if (!array || !set)
        return !array && !set;
    return std::equal(array->begin(), array->end(), set->begin(), set->end());
}

/// Left, bottom, right and top of the sprite in its texture, 0 to 1.
Engine::Vector4 CalculateSpriteUV(const Engine::Sprite* sprite);

/// The coefficients of light scattered forwards (Henyey and Greenstein, 1941), as "_Mie".
void WriteMie(float sharpness, float strength, Materials materials);
void WriteRayleigh(float strength, Materials materials);

// --- Matrices ---

Engine::Matrix4x4 Rotation(const Engine::Quaternion& q);
Engine::Matrix4x4 Translation(const Engine::Vector3& xyz);
Engine::Matrix4x4 Scaling(float s);
Engine::Matrix4x4 Scaling(const Engine::Vector3& xyz);
/// Each moves one coordinate by shares of the other two.
Engine::Matrix4x4 ShearingX(const Engine::Vector2& yz);
Engine::Matrix4x4 ShearingY(const Engine::Vector2& xz);
Engine::Matrix4x4 ShearingZ(const Engine::Vector2& xy);

// --- Colours and random numbers ---

Engine::Color Brighten(const Engine::Color& color, float brightness);
Engine::Color Premultiply(const Engine::Color& color);

/// Repeatable random numbers until the end, which goes back to those from before. Nests.
void BeginRandomSeed(int newSeed);
/// The state that the numbers of this seed had reached.
Engine::SeededRandom::State EndRandomSeed();

template <class Set>
void SetKeywords(Engine::Material* material, const Set& keywords) {
    if (!material)
        return;
    const std::vector<std::string> present = material->Keywords();
    if (!ArraysEqual(&present, &keywords))
        material->SetKeywords({keywords.begin(), keywords.end()});
}

}  // namespace Corvane::Sky::Helper
