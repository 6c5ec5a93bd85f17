/*
 * Keeps the shown date and moves it once a frame, either along with the device's clock or by the
 * current speed. Setting a date or a speed ends now mode; dates are held between `MinJD` and
 * `MaxJD`.
 */
#include "sky/model/TimeManager.h"

#include "astronomy/time/TimeUtils.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Time.h"
#include "foundation/numbers/MathEx.h"

namespace Corvane::Sky {

using MathLib::MathEx::clamp;

namespace {

std::unique_ptr<TimeManager>& Installed() {
    static auto& clock = Engine::Application::PerRun<std::unique_ptr<TimeManager>>();
    return clock;
}

}  // namespace

TimeManager& TimeManager::Instance() {
    if (!Installed())
        Installed() = std::make_unique<TimeManager>();
    return *Installed();
}

void TimeManager::SetInstance(std::unique_ptr<TimeManager> clock) {
    Installed() = std::move(clock);
}

TimeManager::TimeManager() : nowJD_(TimeUtils::GetNowJD()), JD_(nowJD_) {}

void TimeManager::SetNowMode(bool on) {
    if (on == nowMode_)
        return;
    nowMode_ = on;
    // Switching off leaves date and speed alone, so the clock runs on from where it was.
    if (on) {
        nowJD_ = JD_ = TimeUtils::GetNowJD();
        JDspeed_ = NowSpeed;
    }
}

void TimeManager::SetJD(double JD) {
    SetNowMode(false);
    JD_ = clamp(JD, MinJD, MaxJD);
}

void TimeManager::SetJDspeed(double speed) {
    JDspeed_ = clamp(speed, -MaxSpeed, MaxSpeed);
    SetNowMode(false);
    // A speed of 0 leaves the flag as it is.
    if (JDspeed_ != 0)
        stopped_ = false;
}

double TimeManager::JDstep() const {
    return IsWaiting ? 0 : JDspeed_ * Engine::Time::Delta();
}

double TimeManager::Update() {
    nowJD_ = TimeUtils::GetNowJD();
    double next = JD_ + JDstep();
    if (NowMode()) {
        JD_ = nowJD_;
        next = clamp(nowJD_, MinJD, MaxJD);
        // Equal means that the clamp changed nothing and the present lies within the limits. With
        // a `MaxJD` before today, now mode ends and the date becomes `MaxJD`.
        if (next == JD_)
            return JD_;
        // The present isn't allowed: wait at the limit.
        SetNowMode(false);
    }
    return JD_ = clamp(next, MinJD, MaxJD);
}

}  // namespace Corvane::Sky
