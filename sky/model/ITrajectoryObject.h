#pragma once

#include "foundation/numbers/Vector3D.h"

namespace Corvane::Sky {

class BaseSolarObject;
class IViewer;
struct SolarOrbit;

/// From which a trajectory's line is drawn. Lengths are Earth radii, times days and Julian dates;
/// `scaled` asks for the sizes of the compact orrery.
class ITrajectoryObject {
public:
    virtual ~ITrajectoryObject() = default;

    /// The segment of that date; null for a source without segments.
    virtual SolarOrbit* TrajectoryOrbit(double JD) = 0;
    /// The body around which the line is drawn; null stands for the object's own parent.
    virtual void SetTrajectoryParent(BaseSolarObject* parent) = 0;
    virtual BaseSolarObject* TrajectoryParent() = 0;
    /// Relative to that body.
    virtual MathLib::Vector3D TrajectoryPosition(double JD, bool scaled) = 0;
    /// Where that body is in the scene.
    virtual MathLib::Vector3D TrajectoryFocus(double JD, IViewer& viewer, bool scaled) = 0;
    virtual double TrajectoryPeriod(double JD) = 0;
    virtual double TrajectorySize(double JD, bool scaled) = 0;
    virtual double TrajectoryObjectSize(bool scaled) = 0;
    virtual double TrajectoryTimeShift() = 0;
    virtual void TrajectoryLocalNearFar(const MathLib::Vector3D& objectPos, double JD,
                                        IViewer& viewer, double& near, double& farmnear) = 0;
};

}  // namespace Corvane::Sky
