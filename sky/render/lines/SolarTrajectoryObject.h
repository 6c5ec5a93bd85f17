#pragma once

#include "sky/model/ITrajectoryObject.h"

namespace Corvane::Sky {

class SolarObject;

/// The way of a body, spacecraft or satellite around its parent, or around another body that was
/// chosen for it. Also without a line it tells how large and long orbits are.
class SolarTrajectoryObject : public ITrajectoryObject {
public:
    explicit SolarTrajectoryObject(SolarObject& solar) : solar(&solar) {}
    ~SolarTrajectoryObject() override;
    SolarTrajectoryObject(const SolarTrajectoryObject&) = delete;

    SolarObject* solar;

    SolarOrbit* TrajectoryOrbit(double JD) override;
    void SetTrajectoryParent(BaseSolarObject* parent) override;
    BaseSolarObject* TrajectoryParent() override;
    /// The body that was chosen for the line; null for the object's own parent.
    BaseSolarObject* UserParent() const { return userParent_; }
    MathLib::Vector3D TrajectoryPosition(double JD, bool scaled) override;
    MathLib::Vector3D TrajectoryFocus(double JD, IViewer& viewer, bool scaled) override;
    double TrajectoryPeriod(double JD) override;
    double TrajectorySize(double JD, bool scaled) override;
    double TrajectoryObjectSize(bool scaled) override;
    double TrajectoryTimeShift() override { return 0; }
    void TrajectoryLocalNearFar(const MathLib::Vector3D& objectPos, double JD, IViewer& viewer,
                                double& near, double& farmnear) override;

    /// The body whose orbit the line shows: the ancestor that goes round the line's parent.
    BaseSolarObject* ReferenceObject(double JD);

private:
    /// The last answer for one date
    template <class T>
    struct Remembered {
        double JD = 0;
        T value{};
    };

    void Forget();

    BaseSolarObject* userParent_ = nullptr;
    Remembered<BaseSolarObject*> reference_;
    Remembered<double> period_;
};

/// Lets the bodies of the solar system have trajectories, those that exist already too. To be
/// called each time the layer starts, best before the catalogue is filled.
void InstallTrajectoryHooks();

}  // namespace Corvane::Sky
