#pragma once

#include <memory>

#include "astronomy/frames/ReferenceFrame.h"

namespace Corvane::Astronomy {

class IBodyMath;

/// A body's equator at the date, or for ever as it was at one epoch.
class BodyMeanEquatorFrame : public ReferenceFrame {
public:
    explicit BodyMeanEquatorFrame(std::shared_ptr<IBodyMath> equatorObject);
    BodyMeanEquatorFrame(std::shared_ptr<IBodyMath> equatorObject, double freezeEpoch);

    /// The identity without a body.
    MathLib::QuaternionD getOrientation(double tjd) const override;

private:
    std::shared_ptr<IBodyMath> equatorObject_;
    double freezeEpoch_ = AstroConstants::J2000;
    bool isFrozen_ = false;
};

}  // namespace Corvane::Astronomy
