#pragma once

#include <functional>
#include <memory>

#include "astronomy/motion/BaseBodyMath.h"
#include "astronomy/motion/OrbitCache.h"

namespace Corvane::Astronomy {

/// A motion model with the exact cache that it needs before others start from it.
/// Its parent stands in the scene's origin.
template <class T>
struct CachedModel {
    template <class... A>
    explicit CachedModel(A&&... arguments)
        : model(std::make_shared<T>(std::forward<A>(arguments)...)),
          cache("", model, nullptr, false, 0) {
        model->SetCache(&cache);
    }
    MathLib::Vector3D At(double jd) { return cache.GetRealPositionFromCache(jd); }

    std::shared_ptr<T> model;
    OrbitCache cache;
};

/// Whatever path a test needs.
class PathBodyMath : public BaseBodyMath {
public:
    using Path = std::function<MathLib::Vector3D(double jd)>;
    explicit PathBodyMath(Path path, double period = Infinity) : path_(std::move(path)) {
        orbitPeriod_ = period;
    }
    MathLib::Vector3D GetPosition(double jd) override { return path_(jd); }

private:
    Path path_;
};

/// A circle in a tilted plane, in Earth radii, days and radians.
inline PathBodyMath::Path Circle(double radius, double period, double tilt = 0) {
    return [=](double jd) {
        const double angle = -jd * 2 * std::numbers::pi / period;
        return MathLib::QuaternionD::XRotation(tilt) *
               MathLib::Vector3D{radius * std::cos(angle), 0, radius * std::sin(angle)};
    };
}

}  // namespace Corvane::Astronomy
