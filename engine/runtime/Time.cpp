#include "engine/runtime/Time.h"

#include "engine/runtime/Application.h"
#include "engine/runtime/TimeState.h"

namespace Engine {

// --- TimeState ---

TimeState& TimeState::Current() {
    static TimeState state;
    static const bool reset = (Application::OnReset([] { state = TimeState(); }), true);
    (void)reset;
    return state;
}

std::chrono::sys_time<std::chrono::microseconds> TimeState::SystemNow() {
    return std::chrono::floor<std::chrono::microseconds>(std::chrono::system_clock::now());
}

void TimeState::Begin(std::optional<std::chrono::sys_seconds> now,
                      std::optional<double> frameTime) {
    *this = TimeState();
    frameTime_ = frameTime;
    if (now)
        clockStart_ = *now;
}

void TimeState::BeginFrame() {
    const Steady::time_point now = Steady::now();
    unscaledDelta_ = frameTime_.value_or(std::chrono::duration<double>(now - lastFrame_).count());
    lastFrame_ = now;
    if (frameTime_)
        fixedSum_ += *frameTime_;
    delta_ = unscaledDelta_ * scale;
    now_ += delta_;
    ++frame_;
}

void TimeState::SkipPause() {
    lastFrame_ = Steady::now();
}

double TimeState::Real() const {
    return frameTime_ ? fixedSum_ : std::chrono::duration<double>(Steady::now() - start_).count();
}

std::chrono::sys_time<std::chrono::microseconds> TimeState::UtcNow() const {
    return clockStart_ + std::chrono::round<std::chrono::microseconds>(
                             std::chrono::duration<double>(Real()));
}

// --- Time ---

namespace Time {

float Delta() {
    return float(TimeState::Current().Delta());
}

float UnscaledDelta() {
    return float(TimeState::Current().UnscaledDelta());
}

int FrameCount() {
    return TimeState::Current().Frame();
}

double Now() {
    return TimeState::Current().Now();
}

double SinceSceneLoad() {
    return TimeState::Current().SinceSceneLoad();
}

double RealSinceStart() {
    return TimeState::Current().Real();
}

float Scale() {
    return TimeState::Current().scale;
}

void SetScale(float scale) {
    TimeState::Current().scale = scale;
}

int TargetFrameRate() {
    return TimeState::Current().targetFrameRate;
}

void SetTargetFrameRate(int rate) {
    TimeState::Current().targetFrameRate = rate;
}

}  // namespace Time

}  // namespace Engine
