#pragma once

#include <functional>

#include "engine/core/Event.h"
#include "sky/model/TimeManager.h"

namespace Corvane::Kelvara2 {

/// The application's clock: a sky clock with a range of speeds that follows the view, and the place
/// of the speed slider in that range. Speeds are days a second.
///
/// Beside now mode it can run at the optimal speed, an eighth of the largest or less, and follow
/// that when the range changes. At any other speed the slider keeps its place and the speed
/// changes.
class KelvaraTimeManager : public Sky::TimeManager {
public:
    /// Takes the place of a plain sky clock.
    static KelvaraTimeManager& Instance();

    KelvaraTimeManager();

    double MAX_SPEED_COEF = 1;  // factor on the largest speeds that are asked for

    // The main screen listens.
    Engine::Event<> UpdateProgress;  // the slider has to move
    std::function<void()> OnStopTime, OnSpeedChanged;

    double OptimalSpeed() const { return optimalSpeed_; }
    void SetOptimalSpeed(double speed);
    bool IsOptimal() const { return isOptimal_; }
    void IsOptimal(bool optimal);

    void Stop();
    /// A speed that somebody else than the slider chose.
    void SetSpeedExternal(double newSpeed);
    void SetSpeed(double speed);
    using TimeManager::NowMode;
    void SetNowMode(bool on) override;

    void UpdateSpeeds(double newMaxSpeed, double newOptimalSpeed);
    /// Between 10 times real time and 1500 days a second; the optimal speed is an eighth.
    void UpdateSpeeds(double newMaxSpeed);

    // The slider runs from -1 to 1; 0 is a stopped clock.

    double SpeedProgress() const { return ProgressBySpeed(JDspeed()); }
    double SpeedByProgress(double progress) const;
    double ProgressBySpeed(double speed) const;
    void SetProgress(double progress);

    /// Narrows the dates, at most to those of the sky clock. A present date outside moves to the
    /// nearer limit.
    void SetJDLimits(double minJDLimit, double maxJDLimit);
    void SetJDAndLimits(double newJD, double minJDLimit, double maxJDLimit);

private:
    double optimalSpeed_ = 1;
    bool isOptimal_ = false;
};

}  // namespace Corvane::Kelvara2
