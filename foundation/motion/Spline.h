#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <unordered_map>

#include "engine/math/Vector3.h"
#include "foundation/motion/SplineD.h"

namespace Corvane::MathLib {

struct SplinePoint {
    Engine::Vector3 val;
    Engine::Vector3 dir;  // change per interval
};

/// The older, single-precision form of SplineD. It tests an interval each time it comes to it, and
/// one accuracy holds for all. Set `CalcVal` and `Step` before the first `GetValue`. Nothing in
/// this program uses it.
class Spline {
public:
    std::function<Engine::Vector3(double)> CalcVal;
    std::function<std::string()> GetName;

    double Step() const { return step_; }
    void SetStep(double step);

    Engine::Vector3 GetValue(double jd);

    static Engine::Vector3 GetHermiteInternal(const SplinePoint& t0, const SplinePoint& t1,
                                              float t);
    SplinePoint FindSplinePoint(int64_t ijd);

private:
    void LoadInterval(int64_t i);
    bool IsAccurate(int64_t i) const;

    double step_ = 0;
    double lastStep_ = 0;
    int32_t stepLevel_ = 1;
    std::unordered_map<SplineKey, SplinePoint, SplineKey::Hash> hashPositions_;
    SplinePoint lastSplineT0_;
    SplinePoint lastSplineT1_;
    int64_t lastSplineN_ = -1;
    bool firstCall_ = true;
};

}  // namespace Corvane::MathLib
