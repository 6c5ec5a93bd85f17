#pragma once

#include <memory>
#include <vector>

#include "engine/core/Event.h"
#include "sky/model/INavigator.h"
#include "sky/model/IViewer.h"

namespace Corvane::Sky {

/// Takes the scene core's place in tools and tests: an observer who stands on the Earth, and a
/// camera at their eyes. Make it after `Objects::FillSolarObjects`.
class SkyStandIn : public INavigator, public IViewer {
public:
    /// In the Earth's centre, for places as almanacs print them.
    SkyStandIn() : SkyStandIn(MathLib::Vector3D::zero) {}
    /// Degrees, east and north positive.
    SkyStandIn(double latitude, double longitude);
    SkyStandIn(const SkyStandIn&) = delete;

    /// What people would have selected.
    SkyObject* selected = nullptr;
    float fieldOfView = 60;

    /// Sets the clock and places all bodies around the Earth's centre.
    void Show(double JD);

    // The observer
    MathLib::Vector3D Position(double JD) override;
    MathLib::Vector3D Center(double JD) override;
    MathLib::Vector3D Forward(double JD) override;
    MathLib::Vector3D Up(double JD) override;
    MathLib::QuaternionD LookRotation(double JD) override;
    MathLib::QuaternionD PlanetLocalRotation(double JD) override;

    // The camera
    MathLib::Vector3D Position() override;
    MathLib::Vector3D ZeroPoint() override;
    MathLib::Vector3D Forward() override { return rotation_ * MathLib::Vector3D::forward; }
    MathLib::Vector3D Up() override { return rotation_ * MathLib::Vector3D::up; }
    MathLib::QuaternionD Rotation() override { return rotation_; }
    void SetRotation(const MathLib::QuaternionD& rotation) override { rotation_ = rotation; }
    float UniversalFieldOfView() override { return fieldOfView; }
    float FieldOfView() override { return fieldOfView; }
    float MaxFOV() override { return 90; }
    void UpdateFOV(float value) override { fieldOfView = value; }
    float Scale() override { return MaxFOV() / fieldOfView; }
    float Height() override;
    float UniversalHeight() override { return Height(); }
    double UniversalTan() override { return Tan(); }
    double UniversalCos() override;
    double Tan() override;
    double Near() override { return 1e-4; }
    double Far() override { return 1e12; }
    double FarMNear() override { return Far() - Near(); }
    MathLib::Vector3D WorldToScreenCenteredPoint(const MathLib::Vector3D& world) override;
    SkyObject* TrackedObject() override { return selected; }
    bool IsNeeded(SkyObject&) override { return true; }
    bool IsVisible(SkyObject& object) override;
    float PixelSize(SkyObject& object) override;
    double SurfaceRadius(SkyObject& object) override;
    double TargetFov(SkyObject& object) override;
    int LODNumber(SolarObject&) override { return 0; }
    float LODCoef(SolarObject&, int, int) override { return 1; }
    float TrajectoryAlpha(ITrajectoryObject&) override { return 1; }

private:
    explicit SkyStandIn(const MathLib::Vector3D& place);

    MathLib::Vector3D place_;  // on the turning Earth
    MathLib::QuaternionD rotation_;
    std::vector<Engine::Subscription> hooks_;
};

}  // namespace Corvane::Sky
