#pragma once

#include <functional>
#include <memory>
#include <utility>

#include "engine/core/Errors.h"
#include "engine/runtime/Routine.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Component.h"
#include "foundation/motion/AnimatedEntity.h"

namespace Corvane {

/// An animated value that steps itself: each change runs as a routine of the owner component and
/// hands the value to a callback, once inside the call and then once a frame.
///
/// A newer change takes over from where the value stands. The completion of the older one gets
/// false a frame later, that of a change which arrived gets true. Main thread only.
template <class T, class TAnimation>
class EngineAnimatedEntity {
public:
    using Update = std::function<void(const T&)>;
    using Completion = std::function<void(bool)>;

    /// Target of the newest change.
    T Target{};

    /// The callback receives the initial value before this returns.
    EngineAnimatedEntity(const T& initialValue, Update animationUpdate, Engine::Component* owner)
        : owner_(owner), state_(std::make_shared<State>()) {
        if (!owner)
            throw Engine::ArgumentNullError("owner");
        state_->update = std::move(animationUpdate);
        SetValue(initialValue);
    }

    const T& Value() const { return state_->animation.Current(); }
    /// At once.
    void SetValue(const T& value) { ChangeValue(value, 0); }

    /// The duration is in seconds of scaled frame time. 0 completes inside the call, also when the
    /// owner's node is inactive; anything else needs an active one.
    void ChangeValue(const T& targetValue, float animationDuration, Completion completion = {}) {
        Target = targetValue;
        if (animationDuration == 0)
            state_->Jump(T(targetValue), completion);
        else if (owner_)
            owner_->StartRoutine(
                Animate(state_, targetValue, animationDuration, std::move(completion)));
    }

private:
    struct State {
        TAnimation animation;
        int animationId = 0;  // of the newest change
        Update update;

        void Start(const T& target, float duration) {
            ++animationId;
            animation.StartAnimation(target, T(animation.Current()), MathLib::Curve::NonLinear,
                                     duration);
        }
        void Report(T value) const {
            if (update)
                update(value);
        }

        void Jump(const T& target, const Completion& completion) {
            Start(target, 0);
            Report(target);
            if (completion)
                completion(true);
        }
        int Begin(const T& target, float duration) {
            Start(target, duration);
            const int id = animationId;
            Report(animation.Current());
            return id;
        }
        /// False once the target was reported the second time.
        bool Step() {
            animation.Update(Engine::Time::Delta());
            const bool isMoving = animation.Processing();
            Report(animation.Current());
            return isMoving;
        }
    };

    /// Ends silently when the value is gone, since its callbacks belong to whoever owned it.
    static Engine::Routine Animate(std::weak_ptr<State> value, T target, float duration,
                                   Completion completion) {
        const int id = value.lock()->Begin(target, duration);
        while (true) {
            co_await Engine::NextFrame();
            const std::shared_ptr<State> state = value.lock();
            if (!state)
                co_return;
            const bool isOvertaken = id != state->animationId;
            if (!isOvertaken && state->Step())
                continue;
            if (completion)
                completion(!isOvertaken);
            co_return;
        }
    }

    Engine::Ref<Engine::Component> owner_;
    std::shared_ptr<State> state_;
};

using EngineAnimatedFloat = EngineAnimatedEntity<float, MathLib::AnimatedFloat>;
using EngineAnimatedDouble = EngineAnimatedEntity<double, MathLib::AnimatedDouble>;
using EngineAnimatedVector2 = EngineAnimatedEntity<Engine::Vector2, MathLib::AnimatedVector2>;
using EngineAnimatedVector3 = EngineAnimatedEntity<Engine::Vector3, MathLib::AnimatedVector3>;
using EngineAnimatedVector4 = EngineAnimatedEntity<Engine::Vector4, MathLib::AnimatedVector4>;
using EngineAnimatedVector3D = EngineAnimatedEntity<MathLib::Vector3D, MathLib::AnimatedVector3D>;
using EngineAnimatedVector4D = EngineAnimatedEntity<MathLib::Vector4D, MathLib::AnimatedVector4D>;
using EngineAnimatedQuaternion =
    EngineAnimatedEntity<Engine::Quaternion, MathLib::AnimatedQuaternion>;
using EngineAnimatedQuaternionD =
    EngineAnimatedEntity<MathLib::QuaternionD, MathLib::AnimatedQuaternionD>;

}  // namespace Corvane
