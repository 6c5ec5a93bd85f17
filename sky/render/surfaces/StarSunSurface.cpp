/*
 * Draws the Sun as one textured square whose four vertices share a single point, with the pixel
 * offsets of its corners in the second texture channel. OnCreate makes the renderer parts and an
 * empty mesh before UpdateMesh fills it; from then on OnFrame changes only the material, through
 * UpdateMaterial. Draw order comes from the body's sorting event, which is heard between OnEnable
 * and OnDisable.
 */
#include "sky/render/surfaces/StarSunSurface.h"

#include <cmath>

#include "astronomy/frames/AstroConstants.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "sky/model/IViewer.h"
#include "sky/model/Objects.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/SkyUtils.h"
#include "sky/model/SolarObject.h"
#include "sky/render/bodies/TextureProvider.h"
#include "sky/render/helpers/Helper.h"

ENGINE_REGISTER(Corvane::Sky::StarSunSurface, "Corvane.Sky.StarSunSurface")

namespace Corvane::Sky {

using Engine::Vector2;
using Engine::Vector3;
using MathLib::Vector3D;

namespace {

// Where the atlas of star pictures has the one for this colour: two columns of four rows.
Vector2 AtlasCell() {
    // Bits 6 and 7 of the index choose the column, bits 4 and 5 the row, counted from the other
    // end. Index 80 gives column 1 and row 3 − 1 = 2, which UpdateMesh turns into u from 0.5 to 1
    // and v from 0.5 to 0.75.
    const int color = SkyUtils::ColorIndexFromBV(6);
    return {float((color >> 6) & 3), float(3 - ((color >> 4) & 3))};
}

}  // namespace

void StarSunSurface::Describe(Engine::ClassBuilder<StarSunSurface>& c) {
    using This = StarSunSurface;
    c.Field("material", &This::material)
        .Field("scaleFactor", &This::scaleFactor)
        .Field("minMagnitude", &This::minMagnitude)
        .Field("maxMagnitude", &This::maxMagnitude)
        .Field("scaleMultiplier", &This::scaleMultiplier)
        .Field("usePixelSize", &This::usePixelSize);
}

float StarSunSurface::SunMinRadius() {
    return 8 * Utils::PixelScale(Utils::BigScale);
}

float StarSunSurface::SunMaxRadius() {
    return 48 * Utils::PixelScale(Utils::BigScale);
}

void StarSunSurface::OnCreate() {
    meshRenderer = Helper::GetOrAddComponent<Engine::MeshRenderer>(GetNode());
    meshFilter = Helper::GetOrAddComponent<Engine::MeshFilter>(GetNode());
    // The mesh must be in place before UpdateMesh, which dereferences it, clears it and refills
    // it.
    meshFilter->SetSharedMesh(Engine::Make<Engine::Mesh>());
    meshFilter->SharedMesh()->MarkDynamic();
    UpdateMesh();
}

Vector3 StarSunSurface::GetStarPositionForMesh() const {
    return Objects::sun() ? static_cast<Vector3>(Objects::sun()->position) : Vector3{};
}

void StarSunSurface::UpdateMesh() {
    meshRenderer->SetEnabled(true);
    meshRenderer->SetOwnMaterial(material);
    if (!firstStarTexture) {
        firstStarTexture = TextureProvider::Instance()->GetMipMapedTexture("Textures/Stars/Main/");
        if (const auto own = meshRenderer->OwnMaterial())
            own->SetMainTexture(firstStarTexture);
    }

    constexpr float HalfSize = 16;  // of the largest star, in pixels
    const Vector2 cell = AtlasCell();
    std::vector<Vector2> uv, corners;
    for (const float x : {0.0f, 1.0f}) {
        for (const float y : {0.0f, 1.0f}) {
            uv.push_back({(x + cell.x) * 0.5f, (y + cell.y) * 0.25f});
            corners.push_back({(2 * x - 1) * HalfSize, (2 * y - 1) * HalfSize});
        }
    }
    Engine::Mesh& mesh = *meshFilter->SharedMesh();
    mesh.Clear();
    // All four vertices stand on the Sun. Only the corner offsets, from −16 to 16, tell them
    // apart, so the square has no area until the shader spreads them.
    mesh.SetVertices(std::vector<Vector3>(4, GetStarPositionForMesh()));
    mesh.SetUv(std::move(uv));
    mesh.SetUv2(std::move(corners));
    mesh.SetTriangles({0, 1, 2, 2, 1, 3});
}

float StarSunSurface::RadiusScale(float magnitude, float zoom) const {
    const float s = Engine::Math::Clamp01(zoom);
    // The magnitude is a share of the way from minMagnitude to maxMagnitude. With the default
    // fields and zoom 0, a share of 0.5 gives 1.25 · 3 = 3.75 and a share of 1 gives 2 · 6 = 12,
    // both times the pixel scale.
    const float size = Engine::Math::Lerp(minMagnitude, maxMagnitude, magnitude);
    return (magnitude * magnitude + 1) * (s * s + 1) * std::max(0.0f, size + s * scaleFactor) *
           Utils::PixelScale(Utils::BigScale);
}

float StarSunSurface::CalculateScale(float magnitude, float zoom) const {
    if (!usePixelSize)
        return RadiusScale(magnitude, zoom);
    IViewer& viewer = *SkyCoreBase::Viewer();
    // Only this branch reads the Sun itself, so Objects::sun() must be set before usePixelSize is
    // switched on.
    SolarObject& sun = *Objects::sun();
    const double distance = Vector3D::Distance(sun.position, viewer.Position());
    return static_cast<float>(viewer.SurfaceRadius(sun) / distance * viewer.Height() /
                              viewer.Tan());
}

void StarSunSurface::UpdateMaterial() {
    const auto own = meshRenderer->OwnMaterial();
    if (!own)
        return;
    IViewer& viewer = *SkyCoreBase::Viewer();
    const Vector3D place = viewer.Position() + viewer.ZeroPoint();
    const float k = static_cast<float>(30 * Astronomy::AstroConstants::AU / place.magnitude() /
                                       viewer.UniversalTan());
    // The two formulas meet at k = 0.0002, where both give 1, so the size doesn't jump. As the
    // viewer recedes k falls and m grows: 0 at k = 0.8, 3 at about 0.000022. After clamping, the
    // share passed on runs from 0.5 to 2; at the origin k is infinite and m clamps to 0.
    const float m = k > 0.0002f ? (0.8f - k) / 0.7998f : std::sqrt(0.0002f / k);
    scale = CalculateScale(Engine::Math::Clamp(m, 0.0f, 3.0f) * 0.5f + 0.5f, 0);

    const Vector3 camera = static_cast<Vector3>(place);
    own->SetFloat("_Alpha", 1);
    own->SetVector("_CameraPos", {camera.x, camera.y, camera.z, 0});
    own->SetFloat("_Scale", scaleMultiplier * scale);
    own->SetFloat("_AnimationTime",
                  static_cast<float>(Engine::Time::RealSinceStart()) - selectionTime);
    own->SetColor("_Color", mainColor);
    // Both limits are computed anew on each call, so a change of the pixel scale reaches the
    // shader with the next update.
    own->SetFloat("_MaxRadius", SunMaxRadius());
    own->SetFloat("_MinRadius", SunMinRadius());
}

void StarSunSurface::OnFrame() {
    UpdateMaterial();
}

void StarSunSurface::OnTransparentSorted(const BaseBody::TransparentOrderInfo& info) {
    if (const auto own = meshRenderer->OwnMaterial())
        own->SetRenderQueue(10 * info.order + 2000);
}

void StarSunSurface::OnEnable() {
    if (baseBody) {
        // The handler holds a bare pointer to this surface, so OnDisable has to drop the
        // subscription. The body must be known before enabling, or no order arrives.
        sorted_ = baseBody->eventTransparentSort.Add(
            [this](const BaseBody::TransparentOrderInfo& info) { OnTransparentSorted(info); });
    }
}

void StarSunSurface::OnDisable() {
    sorted_.Reset();
}

}  // namespace Corvane::Sky
