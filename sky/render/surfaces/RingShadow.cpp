/*
 * Projects the shadow of a ring onto a globe by a matrix that turns surface points into
 * coordinates on the ring's disc as seen from the light. WriteRingShadow works in the globe's own
 * space, with the ring around the origin and its axis along Up, and gives the material the matrix,
 * the proportions of the ring and its texture.
 */
#include "sky/render/surfaces/RingShadow.h"

#include <cmath>

#include "engine/scene/Node.h"
#include "sky/render/helpers/Helper.h"

namespace Corvane::Sky {

using Engine::Matrix4x4;
using Engine::Quaternion;
using Engine::Vector3;

Matrix4x4 RingShadow::CalculateCircleShadowMatrix(
    float occluderRadius, const Vector3& occluderPosition, const Vector3& occluderUp,
    const Vector3& lightSourcePosition, const Vector3& receiverPosition, float uniformScale) {
    const Quaternion q = Quaternion::LookRotation(lightSourcePosition - occluderPosition);
    // u.z is the cosine of the angle between the ring's axis and the light. With a radius of 2 and
    // the light 30° above the plane it is 0.5, so the ellipse has half-axes 2 and 1.
    const Vector3 u = q.Inverse() * occluderUp;
    // Seen from the light, the disc is an ellipse.
    const Vector3 size{occluderRadius, -u.z * occluderRadius, 1};
    // The roll lays the short half-axis along the ring's axis as it appears from the light.
    const float roll = -std::atan2(u.x, u.y) * Engine::Math::RadToDeg;
    return Matrix4x4::TRS(receiverPosition, q * Quaternion::AngleAxis(roll, Vector3::Forward),
                          size * uniformScale)
        .Inverse();
}

void RingShadow::WriteRingShadow(const BaseSurface& globe) const {
    const auto material = globe.meshRenderer->SharedMaterial();
    if (!material)
        return;
    IBodyProvider& body = *globe.baseBody->bodyObject;
    const float scale = body.CurrentRadiusScale();
    const float ratio = minRingRadius / maxRingRadius;
    const float outer = maxRingRadius * scale;
    const Vector3 light =
        globe.GetNode()->InverseTransformPoint(static_cast<Vector3>(body.LightPosition()));
    const Matrix4x4 matrix = CalculateCircleShadowMatrix(
        outer, {}, Vector3::Up, light, {}, 1 / static_cast<float>(body.SurfaceRadius()));
    if (matrix == Matrix4x4{}) {
        // The rings throw no shadow while the Sun stands in their plane.
        material->DisableKeyword(Keyword);
        return;
    }
    material->SetMatrix("shadowMatrix", matrix);
    // Radii 1.5 and 2.5 at scale 1 give 0.6, 1 / 0.4 = 2.5 and 3.5.
    material->SetVector("shadowValues", {ratio, Helper::Reciprocal(1 - ratio), outer + 1, 0});
    material->SetTexture("shadowTexture", TextureFor(*globe.baseBody));
}

Engine::Ref<Engine::Texture> RingShadow::TextureFor(const BaseBody& body) const {
    // A texture set here wins over that of the body's "Ring" surface.
    if (shadowTexture)
        return shadowTexture;
    const BaseSurface* ring = body.GetSurface("Ring");
    const auto material = ring ? ring->meshRenderer->SharedMaterial() : nullptr;
    return material ? material->MainTexture() : nullptr;
}

}  // namespace Corvane::Sky
