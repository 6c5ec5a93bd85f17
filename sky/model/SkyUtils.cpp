#include "sky/model/SkyUtils.h"

#include <cmath>
#include <numbers>

#include "astronomy/frames/AstroConstants.h"
#include "engine/runtime/Screen.h"
#include "foundation/numbers/MathEx.h"

namespace Corvane::Sky::SkyUtils {

using Astronomy::AstroConstants::J2000EquatorFrameRotD;
using MathLib::QuaternionD;
using MathLib::Vector3D;
namespace MathEx = MathLib::MathEx;
constexpr double Pi = std::numbers::pi;

Vector3D RaDecToWorld(float ra, float dec) {
    const double alpha = ra / 12.0 * Pi;
    const double theta = (1 - dec / 90.0) * Pi / 2;  // from the north pole
    const Vector3D v{-std::cos(alpha) * std::sin(theta), std::cos(theta),
                     -std::sin(alpha) * std::sin(theta)};
    return QuaternionD::Conjugate(J2000EquatorFrameRotD) * v;
}

Engine::Vector2 WorldToRaDec(const Vector3D& position) {
    const Vector3D v = J2000EquatorFrameRotD * position;
    double alpha = std::atan2(-v.x, -v.z) - Pi / 2;
    if (alpha < 0)
        alpha += 2 * Pi;
    const double theta = std::atan2(std::hypot(v.x, v.z), v.y);
    return {static_cast<float>(24 - alpha * MathEx::Rad2Deg / 15),
            static_cast<float>(90 - theta * MathEx::Rad2Deg)};
}

Vector3D Polar(double alpha, double theta) {
    return {-std::cos(theta) * std::sin(alpha), std::sin(theta), std::cos(theta) * std::cos(alpha)};
}

double Azimuth(const Vector3D& position, const QuaternionD& observerRot) {
    const Vector3D v = QuaternionD::Inverse(observerRot) * position;
    return std::atan2(v.x, v.z) * MathEx::Rad2Deg;
}

double Altitude(const Vector3D& position, const Vector3D& observerUp) {
    return 90 - Vector3D::Angle(position, observerUp) * MathEx::Rad2Deg;
}

double Longitude(const Vector3D& position, const QuaternionD& planetLocalRotation) {
    const Vector3D v = QuaternionD::Inverse(planetLocalRotation) * position;
    return std::atan2(v.z, v.x) * MathEx::Rad2Deg;
}

double Latitude(const Vector3D& position, const QuaternionD& planetLocalRotation) {
    const Vector3D v = QuaternionD::Inverse(planetLocalRotation) * position;
    return std::asin(v.normalized().y) * MathEx::Rad2Deg;
}

float PixelSizeByRadius(float cameraHeight, double cameraTan, double radius, double distance) {
    return static_cast<float>(radius / distance * cameraHeight / cameraTan);
}

float RadiusByPixelSize(float cameraHeight, double cameraTan, double distance, double pixelSize) {
    return static_cast<float>(cameraTan * pixelSize / cameraHeight * distance);
}

bool IsVisible(const Vector3D& direction, const QuaternionD& rotation, double tan,
               float pixelSize) {
    const Vector3D p = MathEx::WorldToScreenCenteredPoint(direction, rotation, tan);
    return p.z > 0 && std::abs(p.x) - Engine::Screen::Width() / 2.0 < pixelSize / 2 &&
           std::abs(p.y) - Engine::Screen::Height() / 2.0 < pixelSize / 2;
}

float GetBigScaleKoef(float scale) {
    return std::clamp((scale - MAX_SCALE) / (LARGE_SCALE - MAX_SCALE), 0.f, 1.f);
}

float GetSmallScaleKoef(float scale) {
    return std::clamp(scale / MAX_SCALE, 0.f, 1.f);
}

double Star3DDistance(double distanceInParsec) {
    return distanceInParsec == 0 ? StarMaxDistance
                                 : std::min(distanceInParsec * StarDistanceCoef, StarMaxDistance);
}

float CalculateTemperatureByBV(float bv) {
    constexpr float Coefficients[] = {-0.35949573f, 2.1929703f, -5.3969097f,  6.7925997f,
                                      -4.608815f,   1.74069f,   -0.65449923f, 3.979145f};
    float logarithm = 0;
    for (const float coefficient : Coefficients)
        logarithm = logarithm * bv + coefficient;
    return std::nearbyint(std::pow(10.f, logarithm));
}

SpectralType SpectralTypeByBV(float bv) {
    const float temperature = CalculateTemperatureByBV(bv);
    for (const SpectralType type : {SpectralType::M, SpectralType::K, SpectralType::G,
                                    SpectralType::F, SpectralType::A, SpectralType::B})
        if (temperature < static_cast<float>(type))
            return type;
    return SpectralType::O;
}

uint8_t ColorIndexFromBV(float bv) {
    return static_cast<uint8_t>(std::clamp((bv + 0.5f) * 127 * 0.25f, 0.f, 127.f));
}

Engine::Color ColorFromBV(float bv) {
    return ColorTableBV()[ColorIndexFromBV(bv)];
}

const std::array<Engine::Color, 128>& ColorTableBV() {
    // The table is linear between these rows.
    struct Anchor {
        int row;
        float r, g, b;
    };
    static constexpr Anchor Anchors[] = {
        {0, 0.602745f, 0.713725f, 1},  {5, 0.613529f, 0.721569f, 1},  {6, 0.63549f, 0.737255f, 1},
        {11, 0.713333f, 0.799347f, 1}, {16, 0.798196f, 0.858824f, 1}, {21, 0.868627f, 0.905882f, 1},
        {26, 0.948627f, 0.960784f, 1}, {29, 0.996078f, 0.996078f, 1}, {30, 1, 1, 1},
        {41, 1, 0.996078f, 0.992157f}, {68, 1, 0.862745f, 0.705882f}, {87, 1, 0.784319f, 0.517647f},
        {127, 1, 0.772549f, 0.647059f}};
    static const auto table = [] {
        std::array<Engine::Color, 128> colors;
        for (size_t i = 0; i + 1 < std::size(Anchors); ++i) {
            const Anchor &a = Anchors[i], &b = Anchors[i + 1];
            for (int row = a.row; row <= b.row; ++row) {
                const float t = static_cast<float>(row - a.row) / static_cast<float>(b.row - a.row);
                colors[row] = {std::lerp(a.r, b.r, t), std::lerp(a.g, b.g, t),
                               std::lerp(a.b, b.b, t), 1};
            }
        }
        return colors;
    }();
    return table;
}

Engine::Color HSV2Color(float hue, float saturation, float value) {
    if (saturation == 0)
        return {value, value, value, value};
    const float h = hue / 60;
    const float i = std::floor(h), f = h - i;
    const float p = value * (1 - saturation);
    const float q = value * (1 - f * saturation);
    const float t = value * (1 - (1 - f) * saturation);
    switch (static_cast<int>(i)) {
        case 0:
            return {value, t, p, 1};
        case 1:
            return {q, value, p, 1};
        case 2:
            return {p, value, t, 1};
        case 3:
            return {p, q, value, 1};
        case 4:
            return {t, p, value, 1};
        default:
            return {value, p, q, 1};
    }
}

}  // namespace Corvane::Sky::SkyUtils
