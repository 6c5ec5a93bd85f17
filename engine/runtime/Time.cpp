#include "engine/runtime/Time.h"

#include "engine/runtime/Application.h"
#include "engine/runtime/Clock.h"
#include "engine/runtime/TimeState.h"

namespace Engine {

namespace {

// Sum of the fixed frame times; worker threads read the clock too.
std::atomic<double> fixedSum = 0;

DateTime MachineNow() {
    return DateTime::From(std::chrono::system_clock::now());
}

}  // namespace

// --- TimeState ---

TimeState& TimeState::Current() {
    static auto& state = Application::PerRun<TimeState>();
    return state;
}

void TimeState::Begin(std::optional<DateTime> now, std::optional<double> frameTime) {
    *this = TimeState();
    fixedSum = 0;
    frameTime_ = frameTime;
    if (now || frameTime)
        clockStart_ = now.value_or(MachineNow()).ToUtc();
}

void TimeState::BeginFrame() {
    const Steady::time_point now = Steady::now();
    unscaledDelta_ = frameTime_.value_or(std::chrono::duration<double>(now - lastFrame_).count());
    lastFrame_ = now;
    if (frameTime_)
        fixedSum = fixedSum + *frameTime_;
    delta_ = unscaledDelta_ * scale;
    now_ += delta_;
    ++frame_;
}

void TimeState::SkipPause() {
    lastFrame_ = Steady::now();
}

double TimeState::Real() const {
    return frameTime_ ? fixedSum.load()
                      : std::chrono::duration<double>(Steady::now() - start_).count();
}

DateTime TimeState::UtcNow() const {
    if (!clockStart_)
        return MachineNow();
    return *clockStart_ +
           std::chrono::duration_cast<DateTime::Duration>(std::chrono::duration<double>(Real()));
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

// --- Clock ---

DateTime Clock::UtcNow() {
    return TimeState::Current().UtcNow();
}

DateTime Clock::LocalNow() {
    return UtcNow().ToLocal();
}

}  // namespace Engine
