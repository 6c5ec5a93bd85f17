#pragma once

namespace Corvane::Sky {
class SkyObject;
}

namespace Corvane::Kelvara2 {

class CameraManager;

/// The way between two neighbouring stages of zooming, such as a moon and its planet.
class StageRoute {
public:
    /// `distance` is that from which the camera will see `to`.
    StageRoute(CameraManager& camera, Sky::SkyObject& from, Sky::SkyObject& to, double distance)
        : camera_(camera), from_(from), to_(to), distance_(distance) {}

    // Hand the legs to the camera's flight.

    /// `stage` is the new one, 0 that of the selection.
    void FlyInwards(int stage);
    void FlyOutwards();

private:
    CameraManager& camera_;
    Sky::SkyObject &from_, &to_;
    double distance_;
};

}  // namespace Corvane::Kelvara2
