#pragma once

#include "sky/model/ITrajectoryObject.h"

namespace Corvane::Astronomy {
class OrbitCache;
}

namespace Corvane::Sky {

/// The way of an Earth satellite, straight from its orbit. It has no segments, so no line is drawn
/// from it; it tells sizes, periods and clip distances.
class OrbitTrajectoryObject : public ITrajectoryObject {
public:
    /// The orbit must live longer. The radius is in Earth radii.
    OrbitTrajectoryObject(Astronomy::OrbitCache& orbit, double objectRadius)
        : orbit_(orbit), objectRadius_(objectRadius) {}
    ~OrbitTrajectoryObject() override;
    OrbitTrajectoryObject(const OrbitTrajectoryObject&) = delete;

    SolarOrbit* TrajectoryOrbit(double) override { return nullptr; }
    void SetTrajectoryParent(BaseSolarObject*) override {}
    /// The Earth.
    BaseSolarObject* TrajectoryParent() override;
    MathLib::Vector3D TrajectoryPosition(double JD, bool scaled) override;
    MathLib::Vector3D TrajectoryFocus(double, IViewer&, bool) override { return {}; }
    double TrajectoryPeriod(double JD) override;
    double TrajectorySize(double JD, bool scaled) override;
    double TrajectoryObjectSize(bool) override { return objectRadius_; }
    double TrajectoryTimeShift() override { return 0; }
    void TrajectoryLocalNearFar(const MathLib::Vector3D& objectPos, double JD, IViewer& viewer,
                                double& near, double& farmnear) override;

    /// Clip distances that hold a sphere of radius `space` around the object.
    static void GetLocalNearFar(const MathLib::Vector3D& objectPos, IViewer& viewer, double space,
                                double& near, double& farmnear);

private:
    Astronomy::OrbitCache& orbit_;
    double objectRadius_;
};

}  // namespace Corvane::Sky
