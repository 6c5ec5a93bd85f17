#pragma once

#include <functional>
#include <memory>
#include <vector>

namespace Corvane {

/// A step-by-step piece of work, put together from the four kinds below. Its owner calls `Update`
/// once a frame until `HasEnded`.
class Animator {
public:
    virtual ~Animator() = default;

    virtual bool HasEnded() const = 0;
    /// An animator that has ended ignores it.
    void Update(float deltaTime) {
        if (!HasEnded())
            UpdateImpl(deltaTime);
    }

    using List = std::vector<std::shared_ptr<Animator>>;

    /// Runs the action once.
    static std::shared_ptr<Animator> Single(std::function<void()> action);
    /// Hands evenly changing values from x0 to x1 to the action; the speed is in values a second.
    static std::shared_ptr<Animator> Lerp(float x0, float x1, float speed,
                                          std::function<void(float)> action);
    /// One after the other, at least one step for each.
    static std::shared_ptr<Animator> Queue(List animators);
    /// Side by side, until the last has ended.
    static std::shared_ptr<Animator> Parallel(List animators);

protected:
    virtual void UpdateImpl(float deltaTime) = 0;
};

class SingleAnimator : public Animator {
public:
    explicit SingleAnimator(std::function<void()> action) : action_(std::move(action)) {}
    bool HasEnded() const override { return hasEnded_; }

protected:
    void UpdateImpl(float deltaTime) override;

private:
    bool hasEnded_ = false;
    std::function<void()> action_;
};

class LerpAnimator : public Animator {
public:
    LerpAnimator(float x0, float x1, float speed, std::function<void(float)> action);
    bool HasEnded() const override { return currentTime_ >= duration_; }

protected:
    void UpdateImpl(float deltaTime) override;

private:
    float x0_;
    float x1_;
    float currentTime_ = 0;  // seconds
    float duration_;
    std::function<void(float)> action_;
};

class QueueAnimator : public Animator {
public:
    explicit QueueAnimator(List animators) : animators_(std::move(animators)) {}
    bool HasEnded() const override { return currentAnimatorIndex_ >= animators_.size(); }
    const std::shared_ptr<Animator>& CurrentAnimator() const {
        return animators_.at(currentAnimatorIndex_);
    }

protected:
    void UpdateImpl(float deltaTime) override;

private:
    List animators_;
    size_t currentAnimatorIndex_ = 0;
};

class ParallelAnimator : public Animator {
public:
    explicit ParallelAnimator(List animators) : animators_(std::move(animators)) {}
    bool HasEnded() const override;

protected:
    void UpdateImpl(float deltaTime) override;

private:
    List animators_;
};

}  // namespace Corvane
