/*
 * Converts between directions and places on the six sides of a cube. Each side is the one at -z,
 * turned by its `rotation`; `Under` finds the side whose `PlaceOf` suits a direction.
 */
#include "sky/render/hires/CubeFace.h"

#include <algorithm>

namespace Corvane::Sky::HiRes {

using Engine::Quaternion;
using Engine::Vector2;
using Engine::Vector3;

Vector3 CubeFace::DirectionAt(const Vector2& place) const {
    return rotation * Vector3{place.x - 0.5f, place.y - 0.5f, -0.5f}.Normalized();
}

Vector2 CubeFace::PlaceOf(const Vector3& direction) const {
    // Turned back, the direction is stretched until z is -0.5. So (0.2, 0, -0.4) becomes (0.25, 0,
    // -0.5), which is the place (0.75, 0.5).
    const Vector3 unturned = rotation.Inverse() * direction;
    return {0.5f - 0.5f * unturned.x / unturned.z, 0.5f - 0.5f * unturned.y / unturned.z};
}

const std::array<CubeFace, 6>& CubeFace::All() {
    static const std::array<CubeFace, 6> faces{{
        {"zm", Quaternion::Identity},
        {"xp", Quaternion::AngleAxis(-90, Vector3::Up)},
        {"zp", Quaternion::AngleAxis(180, Vector3::Up)},
        {"xm", Quaternion::AngleAxis(90, Vector3::Up)},
        {"yp", Quaternion::AngleAxis(90, Vector3::Right)},
        {"ym", Quaternion::AngleAxis(-90, Vector3::Right)},
    }};
    return faces;
}

int CubeFace::Under(const Vector3& direction) {
    // The side whose middle points most nearly the same way wins; in a tie, the first.
    const auto towards = [&](const CubeFace& face) {
        return Vector3::Dot(face.rotation * -Vector3::Forward, direction);
    };
    return int(std::ranges::max_element(All(), {}, towards) - All().begin());
}

}  // namespace Corvane::Sky::HiRes
