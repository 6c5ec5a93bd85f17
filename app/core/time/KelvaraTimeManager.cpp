/*
 * Keeps the clock's speed, its largest speed and the slider's place in step. Speed and place are
 * tied by a logarithmic scale that depends on `MaxSpeed`, so a new range either moves the slider
 * or changes the speed. Speeds are set with `SetJDspeed` and read back with `JDspeed`;
 * `isOptimal_` tells whether the speed follows `optimalSpeed_`.
 */
#include "app/core/time/KelvaraTimeManager.h"

#include <cmath>

#include "foundation/numbers/MathEx.h"

namespace Corvane::Kelvara2 {

using MathLib::MathEx::clamp;

KelvaraTimeManager& KelvaraTimeManager::Instance() {
    auto* clock = dynamic_cast<KelvaraTimeManager*>(&TimeManager::Instance());
    if (!clock) {
        auto made = std::make_unique<KelvaraTimeManager>();
        clock = made.get();
        TimeManager::SetInstance(std::move(made));
    }
    return *clock;
}

KelvaraTimeManager::KelvaraTimeManager() {
    MaxSpeed = 8;
}

void KelvaraTimeManager::SetOptimalSpeed(double speed) {
    optimalSpeed_ = clamp(speed, -MaxSpeed, MaxSpeed);
}

void KelvaraTimeManager::IsOptimal(bool optimal) {
    isOptimal_ = optimal;
    if (optimal)
        SetJDspeed(optimalSpeed_);
}

void KelvaraTimeManager::Stop() {
    SetJDspeed(0);
    stopped_ = true;
    if (OnStopTime)
        OnStopTime();
}

void KelvaraTimeManager::SetSpeedExternal(double newSpeed) {
    SetJDspeed(newSpeed);
    // Compares the speed that the clock now has, not the one asked for. This clears the flag but
    // never sets it.
    if (JDspeed() != optimalSpeed_)
        isOptimal_ = false;
    if (JDspeed() == 0) {
        stopped_ = true;
        if (OnStopTime)
            OnStopTime();
    } else if (OnSpeedChanged) {
        OnSpeedChanged();
    }
}

void KelvaraTimeManager::SetSpeed(double speed) {
    SetJDspeed(speed);
    isOptimal_ = false;
}

void KelvaraTimeManager::SetNowMode(bool on) {
    if (on && !NowMode())
        isOptimal_ = false;
    TimeManager::SetNowMode(on);
}

void KelvaraTimeManager::UpdateSpeeds(double newMaxSpeed, double newOptimalSpeed) {
    // Read before `MaxSpeed` changes, as the scale depends on it. With a largest speed of 8, a
    // speed of 2 sits at 0.5; when the largest becomes 24, that place means a speed of 4.
    const double progress = SpeedProgress();
    MaxSpeed = newMaxSpeed;
    SetOptimalSpeed(newOptimalSpeed);
    if (isOptimal_)
        SetJDspeed(optimalSpeed_);
    if (isOptimal_ || NowMode())
        UpdateProgress.Raise();
    else
        SetJDspeed(SpeedByProgress(progress));
}

void KelvaraTimeManager::UpdateSpeeds(double newMaxSpeed) {
    const double speed = clamp(MAX_SPEED_COEF * newMaxSpeed, 10 * NowSpeed, 1500);
    UpdateSpeeds(speed, 0.125 * speed);
}

double KelvaraTimeManager::SpeedByProgress(double progress) const {
    // The 1 that is added and taken off again makes place 0 a speed of 0 and place 1 exactly
    // `MaxSpeed`.
    return std::copysign(std::pow(MaxSpeed + 1, std::abs(progress)) - 1, progress);
}

double KelvaraTimeManager::ProgressBySpeed(double speed) const {
    return std::copysign(std::log(std::abs(speed) + 1) / std::log(MaxSpeed + 1), speed);
}

void KelvaraTimeManager::SetProgress(double progress) {
    SetSpeed(SpeedByProgress(progress));
}

void KelvaraTimeManager::SetJDLimits(double minJDLimit, double maxJDLimit) {
    MinJD = std::max(FromJD, minJDLimit);
    MaxJD = std::min(ToJD, maxJDLimit);
    const double clamped = clamp(JD(), MinJD, MaxJD);
    if (clamped != JD())
        SetJD(clamped);
}

void KelvaraTimeManager::SetJDAndLimits(double newJD, double minJDLimit, double maxJDLimit) {
    MinJD = std::max(FromJD, minJDLimit);
    MaxJD = std::min(ToJD, maxJDLimit);
    SetJD(newJD);
}

}  // namespace Corvane::Kelvara2
