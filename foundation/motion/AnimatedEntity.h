#pragma once

#include <algorithm>
#include <functional>

#include "engine/math/Quaternion.h"
#include "engine/math/Vector2.h"
#include "engine/math/Vector3.h"
#include "engine/math/Vector4.h"
#include "foundation/motion/Curve.h"
#include "foundation/numbers/QuaternionD.h"
#include "foundation/numbers/Vector3D.h"
#include "foundation/numbers/Vector4D.h"

namespace Corvane::MathLib {

/// A value that glides from a source to a target. Its owner steps it, normally once a frame and
/// only while `Processing()`.
///
/// The step that arrives returns exactly the target; **the finish is reported one step later**.
/// An animation that the finish callback starts gets its first step in that same `Update`.
/// The callback stays set over all animations; one that is replaced on its way isn't reported.
template <class T>
class AnimatedEntity {
public:
    T target{};
    T src{};
    T current{};
    float time = 0;  // share of the duration that is left
    float progress = 0;
    float wholeTime = 1;      // seconds
    bool processing = false;  // started, and the finish isn't reported yet
    std::function<void()> OnFinish;
    Curve curve = Curve::NonLinear;

    virtual ~AnimatedEntity() = default;

    /// Mind the order: the target comes first. A duration of 0 finishes inside this call.
    void StartAnimation(const T& targetEntity, const T& srcEntity, Curve animationCurve,
                        float animationTime) {
        // Copies first: the arguments may be this value's own fields.
        const T to = targetEntity, from = srcEntity;
        target = to;
        src = current = from;
        wholeTime = animationTime;
        curve = animationCurve;
        time = 1;
        progress = 0;
        processing = true;
        if (animationTime == 0) {
            Arrive();
            StopAnimation();
        }
    }

    /// Goes on by `deltaTime` seconds and returns the new current value.
    T Update(float deltaTime) {
        if (time == 0)
            StopAnimation();
        if (time == 0)
            return current = target;
        time = wholeTime > 0 ? std::max(0.0f, time - deltaTime / wholeTime) : 0;
        if (time > 0) {
            progress = ProgressCurveValue(1 - time, curve);
            return current = Interpolate(src, target, 1 - progress, progress);
        }
        Arrive();
        return current;
    }

    /// Reports the finish of a running animation. Further steps still lead to the target.
    void StopAnimation() {
        if (!processing)
            return;
        processing = false;
        // The callback may replace itself.
        if (const auto callback = OnFinish)
            callback();
    }

    bool Processing() const { return processing; }
    const T& Current() const { return current; }
    float Progress() const { return progress; }
    float PartElapsed() const { return 1 - time; }
    float PartLeft() const { return time; }

    static float ProgressCurveValue(float t, Curve curve) {
        return MathLib::ProgressCurveValue(t, curve);
    }

protected:
    /// The weights belong to x1 and x2 and add up to 1.
    virtual T Interpolate(const T& x1, const T& x2, float alpha1, float alpha2) const = 0;

private:
    void Arrive() {
        current = target;
        time = 0;
        progress = 1;
    }
};

/// For values that can be scaled and added.
template <class T, class Weight>
class AnimatedSum : public AnimatedEntity<T> {
protected:
    T Interpolate(const T& x1, const T& x2, float alpha1, float alpha2) const override {
        return x1 * Weight(alpha1) + x2 * Weight(alpha2);
    }
};

class AnimatedFloat : public AnimatedSum<float, float> {};
class AnimatedDouble : public AnimatedSum<double, double> {};
class AnimatedVector2 : public AnimatedSum<Engine::Vector2, float> {};
class AnimatedVector3 : public AnimatedSum<Engine::Vector3, float> {};
class AnimatedVector4 : public AnimatedSum<Engine::Vector4, float> {};
class AnimatedVector3D : public AnimatedSum<Vector3D, double> {};
class AnimatedVector4D : public AnimatedSum<Vector4D, double> {};

class AnimatedQuaternion : public AnimatedEntity<Engine::Quaternion> {
protected:
    Engine::Quaternion Interpolate(const Engine::Quaternion& x1, const Engine::Quaternion& x2,
                                   float, float alpha2) const override {
        return Engine::Quaternion::Slerp(x1, x2, alpha2);
    }
};

class AnimatedQuaternionD : public AnimatedEntity<QuaternionD> {
protected:
    QuaternionD Interpolate(const QuaternionD& x1, const QuaternionD& x2, float,
                            float alpha2) const override {
        return QuaternionD::Slerp(x1, x2, alpha2);
    }
};

}  // namespace Corvane::MathLib
