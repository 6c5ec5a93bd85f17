/*
 * Answers questions about a satellite's path by asking its orbit directly, with period and size
 * capped at the limits of Trajectory. The clip distances build on the size, half of which serves
 * as the radius of the space to keep visible.
 */
#include "sky/render/trajectories/OrbitTrajectoryObject.h"

#include <algorithm>

#include "astronomy/motion/OrbitCache.h"
#include "sky/model/IViewer.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"
#include "sky/render/trajectories/TrajectoryManager.h"

namespace Corvane::Sky {

using MathLib::Vector3D;

OrbitTrajectoryObject::~OrbitTrajectoryObject() {
    // The manager must not keep a reference to an object that is gone.
    TrajectoryManager::Forget(*this);
}

BaseSolarObject* OrbitTrajectoryObject::TrajectoryParent() {
    return Objects::earth() ? Objects::earth()->baseObject.get() : nullptr;
}

Vector3D OrbitTrajectoryObject::TrajectoryPosition(double JD, bool) {
    return orbit_.GetPositionFromCache(JD);
}

double OrbitTrajectoryObject::TrajectoryPeriod(double JD) {
    return std::min(orbit_.OrbitPeriod(JD), Trajectory::MaxPeriod);
}

double OrbitTrajectoryObject::TrajectorySize(double JD, bool) {
    return std::min(orbit_.OrbitSize(JD), Trajectory::MaxSize);
}

void OrbitTrajectoryObject::TrajectoryLocalNearFar(const Vector3D& objectPos, double JD,
                                                   IViewer& viewer, double& near,
                                                   double& farmnear) {
    GetLocalNearFar(objectPos, viewer, TrajectorySize(JD, false) * 0.5, near, farmnear);
}

void OrbitTrajectoryObject::GetLocalNearFar(const Vector3D& objectPos, IViewer& viewer,
                                            double space, double& near, double& farmnear) {
    const double distance = Vector3D::Distance(objectPos, viewer.Position());
    // At the edge of the view a point's depth is its distance times the cosine. Distance 100,
    // cosine 0.8 and space 30 give near 50 and farmnear 80, the depth from near to the far end at
    // 130. Close up, the viewer's own near distance is the lower limit.
    near = std::max(viewer.Near(), distance * viewer.UniversalCos() - space);
    farmnear = distance + space - near;
}

}  // namespace Corvane::Sky
