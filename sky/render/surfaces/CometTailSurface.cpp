/*
 * Draws a tail behind a comet's sprite while the comet is near the Sun. Each frame OnFrame
 * measures the distance to the Sun, switches the tail and sets the haze; UpdateTail then lays a
 * straight line of points away from the Sun and hands the material a sideways lag. The length
 * comes from CalculateComaParameters, bounded and faded in TailLength.
 */
#include "sky/render/surfaces/CometTailSurface.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/Node.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/IViewer.h"
#include "sky/model/Objects.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/SkyUtils.h"
#include "sky/model/SolarObject.h"
#include "sky/model/TimeManager.h"

ENGINE_REGISTER(Corvane::Sky::CometTailSurface, "Corvane.Sky.CometTailSurface")

namespace Corvane::Sky {

using MathLib::Vector3D;
namespace MathEx = MathLib::MathEx;

namespace {

constexpr double AU = SolarObject::MaxCometTailDistance;  // in Earth radii

}  // namespace

void CometTailSurface::Describe(Engine::ClassBuilder<CometTailSurface>& c) {
    c.Field("tail", &CometTailSurface::tail)
        .Field("scaleDistanceKoef", &CometTailSurface::scaleDistanceKoef)
        .Field("fadeDistanceKoef", &CometTailSurface::fadeDistanceKoef)
        .Field("tailSigmentLength", &CometTailSurface::tailSigmentLength);
}

void CometTailSurface::CalculateComaParameters(double distance, float& diameter,
                                               float& tailLength) {
    // The distance must be above 0, because its logarithm is taken below. At 1 AU the logarithm is
    // 0, m is 8.5, and the results are about 0.0016 for the diameter and 0.0058 for the tail.
    const float r = float(distance / AU);
    const auto power = [](float exponent) { return std::pow(10.f, exponent); };
    const float m = absMagnitude + slope * std::log10(r);
    const float size = power(m * (-0.0033f * m - 0.07f) + 3.25f);
    const float near = 1 - power(-2 * r);
    diameter = size * near * (1 - power(-r)) * 6.684587e-6f;
    const float length = power(m * (-0.0075f * m - 0.19f) + 2.1f);
    tailLength = float(near * length * (1 - power(-4 * r)) * 0.006684587064179629);
}

void CometTailSurface::OnFrame() {
    SpriteSurface::OnFrame();
    if (!tail)
        return;
    const Vector3D fromSun = baseBody->bodyObject->Position() - Objects::sun()->position;
    const double distance = fromSun.magnitude();
    // Leaving out 0 protects the logarithm and the direction from the Sun, which UpdateTail needs.
    const bool isNear = distance > 0 && distance < SolarObject::MaxCometTailDistance;
    if (tail->GetNode()->ActiveSelf() != isNear)
        tail->GetNode()->SetActive(isNear);
    meshRenderer->OwnMaterial()->SetFloat("_Haze", isNear ? 0.7f * Activity(distance) : 0);
    if (isNear)
        UpdateTail(fromSun);
}

float CometTailSurface::Activity(double distance) const {
    // With a fadeDistanceKoef of 0.8, a comet at 0.9 of the farthest distance gets 0.5. The clamp
    // holds it at 1 closer in.
    return float(std::clamp(
        MathEx::RemapToRange(distance, fadeDistanceKoef * SolarObject::MaxCometTailDistance,
                             SolarObject::MaxCometTailDistance, 1.0, 0.0),
        0.0, 1.0));
}

double CometTailSurface::TailLength(double distance) const {
    float diameter, length;
    CalculateComaParameters(distance, diameter, length);
    IViewer& viewer = *SkyCoreBase::Viewer();
    const auto sine = [](double degrees) { return std::sin(degrees * MathEx::Deg2Rad); };
    // Shortens the tail as the viewer zooms in: 30 degrees against a maximum of 90 gives 0.5. The
    // cap at 90 is there because the sine falls again beyond it.
    const double zoom = sine(viewer.UniversalFieldOfView()) / sine(std::min(viewer.MaxFOV(), 90.f));
    // Among the planets' orbits it would shrink to nothing: like points, it has a least size there.
    constexpr float LeastLength = 12;  // times the point's size
    const double away = Vector3D::Distance(baseBody->bodyObject->Position(), viewer.Position());
    const double least =
        LeastLength * 2 *
        SkyUtils::RadiusByPixelSize(viewer.UniversalHeight(), viewer.UniversalTan(), away,
                                    solarObject()->MinAllowablePixelSize());
    // The tail reaches at most half the way to the Sun, unless the least size asks for more, since
    // that is applied last. Activity and opacity then shrink even the least size, so the tail can
    // still vanish.
    return std::max(std::min(scaleDistanceKoef * length * AU * zoom, distance / 2), least) *
           Activity(distance) * opacity;
}

void CometTailSurface::UpdateTail(const Vector3D& fromSun) {
    const Vector3D comet = baseBody->bodyObject->Position();
    const Vector3D whole = fromSun.normalized() * TailLength(fromSun.magnitude());
    // Two points at least, or the division by count - 1 would be by 0.
    const int count = std::max(2, tailSigmentLength);
    // Runs from the tail's end to the comet: with 8 points the shares go 1, 6/7 and so on down to
    // 0.
    for (int i = 0; i < count; ++i)
        tailPath[i] = comet + whole * (double(count - 1 - i) / (count - 1));
    // The body's node is as small as the comet; the line counts in units of the scene.
    Engine::Node& line = *tail->GetNode();
    // The inverse cancels the parent's scale: 0.01 there gives 100 here. At 0 the line keeps the
    // scale it had.
    const float scale = line.Parent()->LossyScale().x;
    if (scale > 0)
        line.SetLocalScale(Engine::Vector3::One / scale);
    tail->GenerateMesh(tailPath, 0, count, comet);
    tail->meshRenderer->OwnMaterial()->SetVector("_Lag", Lag(fromSun));
}

Engine::Vector4 CometTailSurface::Lag(const Vector3D& fromSun) const {
    const double jd = ShownJD();
    SolarObject& object = *solarObject();
    // Today's place less tomorrow's, so it points back along the orbit.
    const Vector3D day = object.GetPosition(jd, {}) - object.GetPosition(jd + 1, {});
    const Vector3D away = fromSun.normalized();
    constexpr double Curved = 0.35;  // At the tail's end, as a share of its length
    // Only the part across the tail is kept: a day of (3, 4, 0) with the Sun's direction along x
    // leaves (0, 4, 0), and so a lag of (0, 0.35, 0). The comet's speed doesn't count.
    const Engine::Vector3 lag((day - away * Vector3D::Dot(day, away)).normalized() * Curved);
    return {lag.x, lag.y, lag.z, 0};
}

}  // namespace Corvane::Sky
