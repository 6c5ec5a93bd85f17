/*
 * Turns a list of sprites into a mesh of quads and, before a camera draws it, tells the shader
 * where the flares stand for that camera, how large and how strong they are. Start-up fills the
 * tables by distance, builds material and mesh, and listens to the base body, whose events enter
 * cameras into a map by their id. Drawing looks the camera up there and starts fades, which the
 * frame update carries on. A camera that isn't in the map gets an opacity of 0.
 */
#include "app/core/camera/Flares.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

#include "app/core/state/States.h"
#include "engine/render/Camera.h"
#include "engine/runtime/Time.h"
#include "engine/scene/HitSphere.h"
#include "engine/scene/Node.h"
#include "foundation/numbers/MathEx.h"
#include "sky/render/helpers/Helper.h"
#include "sky/render/helpers/ProceduralMesh.h"

ENGINE_REGISTER(Corvane::Kelvara2::FlareItem, "FlareItem")
ENGINE_REGISTER(Corvane::Kelvara2::Flares, "Flares")

namespace Corvane::Kelvara2 {

using Engine::Vector3;
namespace Helper = Sky::Helper;
namespace ProceduralMesh = EngineLib::ProceduralMesh;

namespace {

constexpr float FadeTime = 0.25f;  // seconds
constexpr float UnknownCameraSize = 0.15f;
constexpr float CentreSize = 0.002f;      // of half the screen
// Its depth of 1 counts as in front of the camera, so the visibility test goes on to look for
// bodies in the way.
constexpr Vector3 Middle{0.5f, 0.5f, 1};  // of the picture

float Between(float from, float to, float d, float fromDistance, float toDistance) {
    return MathLib::MathEx::RemapToRange(d, fromDistance, toDistance, from, to);
}

/// What stands before a camera that looks at that place, as this one sees it.
Engine::Matrix4x4 Towards(const Vector3& place, const Engine::Camera& camera) {
    // The place mustn't coincide with the camera, or there is no direction to look in.
    const Vector3 way = place - camera.GetNode()->Position();
    Engine::Matrix4x4 turn =
        camera.WorldToCamera() *
        Engine::Matrix4x4::TRS(Vector3::Zero, Engine::Quaternion::LookRotation(way), Vector3::One);
    // Reverses the sign of the resulting z, so what the camera's matrix puts at negative depth
    // comes out positive.
    turn.SetRow(2, turn.Row(2) * -1);
    return turn;
}

}  // namespace

void FlareItem::Describe(Engine::ClassBuilder<FlareItem>& c) {
    c.Field("sprite", &FlareItem::sprite)
        .Field("position", &FlareItem::position)
        .Field("size", &FlareItem::size)
        .Field("color", &FlareItem::color);
}

void Flares::Describe(Engine::ClassBuilder<Flares>& c) {
    c.Field("items", &Flares::items)
        .Field("baseBody", &Flares::baseBody)
        .Field("immediateFlares", &Flares::immediateFlares);
}

// How strong they are

float Flares::VisibilityInfo::GetSize(float d) const {
    // Gives the previous row's size at the previous distance and this row's size at its own, so
    // neighbouring rows meet without a jump.
    return Between(prevSize, size, d, prevDistance, distance);
}

float Flares::VisibilityInfo::GetOpacity(float d) const {
    return Between(prevOpacity, opacity, d, prevDistance, distance);
}

// Copies each row's values into the next, so that a single row describes a whole interval. The
// first row has no predecessor and keeps the start values it came with.
void Flares::InitArray(std::span<VisibilityInfo> rows) {
    for (size_t i = 1; i < rows.size(); ++i) {
        rows[i].prevDistance = rows[i - 1].distance;
        rows[i].prevSize = rows[i - 1].size;
        rows[i].prevOpacity = rows[i - 1].opacity;
    }
}

const Flares::VisibilityInfo& Flares::GetVisibilityInfoByDistance(float distance) const {
    const std::span<const VisibilityInfo> rows =
        States::isOrreryMode ? std::span<const VisibilityInfo>(visibilityOrrery_) : visibility_;
    // Finds the first row that ends beyond the distance. In the ordinary table 7500 already
    // belongs to the row of 23500, as the comparison is strict. The search stops before the last
    // row, so a distance past the end, such as 2e7, gets that row and not the end of the span.
    const auto found = std::find_if(rows.begin(), rows.end() - 1, [&](const VisibilityInfo& row) {
        return row.distance > distance;
    });
    return *found;
}

// The mesh

void Flares::OnStart() {
    // Rows must stand in order of rising distance: the search takes the first that fits, and each
    // interval begins where the row before it ends.
    visibility_ = {{{5000, 0.3f, 0},
                    {7500, 0.3f, 0.08f},
                    {23500, 0.15f, 0.3f},
                    {936677, 0.1f, 0.2f},
                    {1e7f, 0.1f, 0.15f}}};
    visibilityOrrery_ = {
        {{5000, 0.3f, 0}, {7500, 0.2f, 0.1f}, {15000, 0.15f, 0.2f}, {40000, 0.1f, 0.15f}}};
    // Works on the finished tables; rows changed afterwards would leave old values in their
    // neighbours.
    InitArray(visibility_);
    InitArray(visibilityOrrery_);

    material_ = Helper::CreateTempMaterial("Corvane/Flares");
    meshFilter_ = Helper::GetOrAddComponent<Engine::MeshFilter>(GetNode());
    meshRenderer_ = Helper::GetOrAddComponent<Engine::MeshRenderer>(GetNode());
    meshRenderer_->SetSharedMaterial(material_);
    RegenerateMeshes();
    // The handler keeps a pointer to this object, so the subscription mustn't outlive it.
    if (baseBody)
        willRender_ = baseBody->eventMainSurfaceWillRender.Add(
            [this](const WillRenderInfo& info) { OnMainSurfaceWillRender(info); });
}

void Flares::RegenerateMeshes() {
    float largest = 0;
    // Items without a sprite count here too, although they get no quad.
    for (const FlareItem& item : items)
        largest = std::max(largest, item.size);
    ProceduralMesh::Clear();
    for (const FlareItem& item : items) {
        if (!item.sprite)
            continue;
        // The four corners share one position, which carries the size relative to the largest item
        // (0.5 for one half as large) and the place along the flare. The shader makes the real
        // place out of it.
        ProceduralMesh::PushPosition(item.size / largest, item.position, 0, 4);
        ProceduralMesh::PushColor(item.color, 4);
        const Engine::Vector4 uv = Helper::CalculateSpriteUV(item.sprite.Get());
        // The normal says which corner a vertex is: upper left, upper right, lower left, lower
        // right. The texture coordinates follow the same order.
        for (const float y : {1.f, -1.f}) {
            for (const float x : {-1.f, 1.f}) {
                ProceduralMesh::PushNormal(x, y, 0);
                ProceduralMesh::PushCoord1(x < 0 ? uv.x : uv.z, y > 0 ? uv.y : uv.w);
            }
        }
        // One material holds one texture, and the last sprite's stays, so all sprites have to lie
        // in the same texture.
        if (material_)
            material_->SetMainTexture(item.sprite->Texture());
    }
    ProceduralMesh::SplitQuads(Helper::NotSaved);
    while (const Engine::Ref<Engine::Mesh> mesh = ProceduralMesh::Pop()) {
        // It's drawn wherever the node is: the shader puts it somewhere else.
        mesh->SetBounds({Vector3::Zero, Vector3::One * std::numeric_limits<float>::max()});
        meshFilter_->SetSharedMesh(mesh);
    }
}

// Each frame

void Flares::OnMainSurfaceWillRender(const WillRenderInfo& info) {
    // The first event creates the camera's entry; later ones replace only the info, so its fade
    // and last angle live on.
    cameras_[info.cameraId].info = info;
}

void Flares::OnFrame() {
    for (auto& [id, camera] : cameras_)
        camera.visibilityAnim.Update(Engine::Time::Delta());
}

bool Flares::IsSeen(const Engine::Camera& camera, const Vector3& viewportPoint) const {
    const Vector3& p = viewportPoint;
    // Viewport coordinates run from 0 to 1 across the picture. Written as a negated condition, it
    // also turns away values that aren't numbers.
    if (!(p.x >= 0 && p.x <= 1 && p.y >= 0 && p.y <= 1 && p.z > 0))
        return false;
    const Engine::DoubleVector from = camera.GetNode()->PrecisePosition();
    const Engine::DoubleVector to = GetNode()->PrecisePosition();
    // The ray's length is the distance to the flare itself, worked out in doubles.
    const Engine::DoubleVector way{to.x - from.x, to.y - from.y, to.z - from.z};
    // What stands behind the body hides nothing.
    return !Engine::HitSphere::Cast(from, way, std::hypot(way.x, way.y, way.z));
}

void Flares::OnWillRender(Engine::Camera& camera) {
    if (!material_)
        return;
    const auto found = cameras_.find(camera.InstanceId());
    // Without a base body, or with one that has no object, nothing can say that it is out of the
    // scene, so it counts as in it.
    const bool isInScene = !baseBody || !baseBody->bodyObject || baseBody->bodyObject->IsInScene();
    if (found == cameras_.end() || !isInScene) {
        material_->SetFloat("_Size", UnknownCameraSize);
        material_->SetFloat("_Opacity", 0);
        return;
    }
    RenderInfo& view = found->second;
    const Vector3 place = GetNode()->Position();
    const Vector3 p = immediateFlares ? Middle : camera.WorldToViewportPoint(place);
    // From 0..1 to -1..1 with 0 in the middle: 0.75 becomes 0.5. The angle kept for the shader is
    // an eighth of a turn ahead, so a flare exactly to the right gives 45 degrees.
    const float x = 2 * p.x - 1, y = 2 * p.y - 1;
    // In the very middle the angle would jump about.
    if (std::hypot(x, y) > CentreSize)
        view.lastAngle = std::atan2(y, x) + std::numbers::pi_v<float> / 4;
    const float visible = IsSeen(camera, p) ? 1 : 0;
    // Compares with the fade's target, not its current value, so a running fade isn't started anew
    // in each frame. A fade that turns round midway begins at the current value and doesn't jump.
    if (std::abs(view.visibilityAnim.target - visible) > 1e-3f)
        view.visibilityAnim.StartAnimation(visible, view.visibilityAnim.current,
                                           MathLib::Curve::Linear, FadeTime);
    const float distance = Vector3::Distance(camera.GetNode()->Position(), place);
    const VisibilityInfo& row = GetVisibilityInfoByDistance(distance);
    // A side of a panorama is wider than the screen.
    const float scale =
        immediateFlares ? std::tan(camera.FieldOfView() * std::numbers::pi_v<float> / 360) : 1;
    material_->SetMatrix("_Towards",
                         immediateFlares ? Towards(place, camera) : Engine::Matrix4x4::Identity);
    material_->SetVector("_SunPosition", {x, y, 0, 0});
    material_->SetFloat("_CameraAspect", camera.Aspect());
    material_->SetFloat("_Angle", view.lastAngle);
    // The scale is the tangent of half the field of view, as degrees * pi / 360 is the half angle
    // in radians: 1 at 90 degrees, about 0.58 at 60.
    material_->SetFloat("_Size", scale * row.GetSize(distance));
    // Immediate flares are fully there or gone at once; the others follow the fade.
    material_->SetFloat("_Opacity", row.GetOpacity(distance) *
                                        (immediateFlares ? visible : view.visibilityAnim.current));
}

}  // namespace Corvane::Kelvara2
