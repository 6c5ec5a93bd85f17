#pragma once

#include <memory>

#include "astronomy/motion/BaseBodyMath.h"
#include "astronomy/orbits/Orbit.h"

namespace Corvane::Astronomy {

/// A motion model made of an orbit, a rotation model and their frames.
class BodyMath : public BaseBodyMath {
public:
    using OrbitPtr = std::shared_ptr<Planets::Theories::Orbit>;
    using RotationPtr = std::shared_ptr<const Planets::Theories::RotationModel>;
    using FramePtr = std::shared_ptr<const ReferenceFrame>;

    // Shared by all models that need these frames.
    inline static const FramePtr EquatorFrame = std::make_shared<J2000EquatorFrame>();
    inline static const FramePtr EclipticFrame = std::make_shared<J2000EclipticFrame>();

    /// The rotation model and its frame may be missing, the orbit frame may not.
    BodyMath(OrbitPtr orbit, RotationPtr rotation, FramePtr bodyFrame, FramePtr orbitFrame);
    /// The orbit lies in the parent's equator of date.
    BodyMath(OrbitPtr orbit, RotationPtr rotation, FramePtr bodyFrame,
             std::shared_ptr<IBodyMath> parent);
    /// The body's frame is the parent's equator, too.
    BodyMath(OrbitPtr orbit, RotationPtr rotation, std::shared_ptr<IBodyMath> parent);

    MathLib::Vector3D GetPosition(double jd) override;

private:
    OrbitPtr orbit_;
};

}  // namespace Corvane::Astronomy
