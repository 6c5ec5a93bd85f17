#pragma once

#include <limits>
#include <memory>

namespace Corvane::Sky {

/// The clock of the sky: the moment that is shown, as a Julian date (UTC). It follows the device's
/// clock ("now mode") or runs at a speed of its own, in days a second. Main thread.
class TimeManager {
public:
    static constexpr double NowSpeed = 1.0 / 86400;
    // 1 January -998 and 1 January 6000
    static constexpr double FromJD = 1356538.5;
    static constexpr double ToJD = 3912514.5;

    /// The installed clock; a plain one until somebody installs another.
    static TimeManager& Instance();
    static void SetInstance(std::unique_ptr<TimeManager> clock);

    /// Shows the present.
    TimeManager();
    virtual ~TimeManager() = default;

    // The present limits. They hold from the next change on.
    double MinJD = FromJD;
    double MaxJD = ToJD;
    double MaxSpeed = std::numeric_limits<double>::infinity();
    /// Nobody can see time pass: it waits, and keeps its speed. Now mode goes on.
    bool IsWaiting = false;

    /// The device's clock at the last update.
    double NowJD() const { return nowJD_; }
    virtual bool NowMode() const { return nowMode_; }
    virtual void SetNowMode(bool on);
    double JD() const { return JD_; }
    /// Leaves now mode; so does setting the speed.
    void SetJD(double JD);
    bool Stopped() const { return stopped_; }
    double JDspeed() const { return JDspeed_; }
    void SetJDspeed(double speed);
    /// Days that this frame takes.
    double JDstep() const;

    /// Once a frame; answers the new date.
    virtual double Update();

protected:
    double nowJD_;
    bool nowMode_ = true;
    double JD_;
    bool stopped_ = false;  // by the user; subclasses set it
    double JDspeed_ = NowSpeed;
};

/// The date that the installed clock shows.
inline double ShownJD() {
    return TimeManager::Instance().JD();
}

}  // namespace Corvane::Sky
