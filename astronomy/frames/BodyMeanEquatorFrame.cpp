/*
 * Gives a frame its orientation by asking a body for its equator, either at the date asked for or,
 * once frozen, at the stored epoch. A missing body is logged at construction but tolerated, and
 * getOrientation then falls back to the identity.
 */
#include "astronomy/frames/BodyMeanEquatorFrame.h"

#include "astronomy/motion/IBodyMath.h"
#include "engine/core/Log.h"
#include "foundation/device/LaterServices.h"

namespace Corvane::Astronomy {

BodyMeanEquatorFrame::BodyMeanEquatorFrame(std::shared_ptr<IBodyMath> equatorObject)
    : equatorObject_(std::move(equatorObject)) {
    if (!equatorObject_) {
        const std::string message = "BodyMeanEquatorFrame.ctor.Null equatorObject";
        LaterServices::Current().CrashLog(message);
        Engine::Log::Error(message);
    }
}

BodyMeanEquatorFrame::BodyMeanEquatorFrame(std::shared_ptr<IBodyMath> equatorObject,
                                           double freezeEpoch)
    : BodyMeanEquatorFrame(std::move(equatorObject)) {
    // Set after the delegated constructor has run, which also covers the null check.
    freezeEpoch_ = freezeEpoch;
    isFrozen_ = true;
}

MathLib::QuaternionD BodyMeanEquatorFrame::getOrientation(double tjd) const {
    if (!equatorObject_)
        return MathLib::QuaternionD::identity;
    return equatorObject_->GetEquatorOrientation(isFrozen_ ? freezeEpoch_ : tjd);
}

}  // namespace Corvane::Astronomy
