/*
 * Builds and steps the four kinds of animators. Queues and parallel groups pass each step on to
 * their children through `Update`, which skips those that have ended, so they can be nested
 * freely.
 */
#include "foundation/motion/Animator.h"

#include <algorithm>
#include <cmath>

namespace Corvane {

std::shared_ptr<Animator> Animator::Single(std::function<void()> action) {
    return std::make_shared<SingleAnimator>(std::move(action));
}

std::shared_ptr<Animator> Animator::Lerp(float x0, float x1, float speed,
                                         std::function<void(float)> action) {
    return std::make_shared<LerpAnimator>(x0, x1, speed, std::move(action));
}

std::shared_ptr<Animator> Animator::Queue(List animators) {
    return std::make_shared<QueueAnimator>(std::move(animators));
}

std::shared_ptr<Animator> Animator::Parallel(List animators) {
    return std::make_shared<ParallelAnimator>(std::move(animators));
}

void SingleAnimator::UpdateImpl(float) {
    // Set before the action runs, so an `Update` from inside the action doesn't run it again.
    hasEnded_ = true;
    action_();
}

LerpAnimator::LerpAnimator(float x0, float x1, float speed, std::function<void(float)> action)
    : x0_(x0), x1_(x1), duration_(std::abs(x0 - x1) / speed), action_(std::move(action)) {}

void LerpAnimator::UpdateImpl(float deltaTime) {
    currentTime_ += deltaTime;
    const float share = std::min(1.0f, std::max(0.0f, currentTime_ / duration_));
    // The last step hands over x1 itself, free of rounding.
    action_(HasEnded() ? x1_ : x0_ + (x1_ - x0_) * share);
}

void QueueAnimator::UpdateImpl(float deltaTime) {
    // Time left over when a child ends isn't passed to the next one.
    CurrentAnimator()->Update(deltaTime);
    if (CurrentAnimator()->HasEnded())
        ++currentAnimatorIndex_;
}

bool ParallelAnimator::HasEnded() const {
    // An empty list counts as ended.
    return std::all_of(animators_.begin(), animators_.end(),
                       [](const auto& animator) { return animator->HasEnded(); });
}

void ParallelAnimator::UpdateImpl(float deltaTime) {
    for (const auto& animator : animators_)
        animator->Update(deltaTime);
}

}  // namespace Corvane
