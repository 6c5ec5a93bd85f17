#pragma once

#include <limits>
#include <string>

namespace Corvane::Sky {
class SkyObject;
class SolarObject;
}  // namespace Corvane::Sky

namespace Corvane::Kelvara2 {

/// The largest time speed, which follows what the camera shows: time may run fast where a planet's
/// whole system is in view, and slowly beside a moon. Speeds are days a second.
class SpeedRange {
public:
    // Without `immediately` the range grows little by little; it shrinks at once.

    void UpdateForCurrentView(bool immediately);
    void UpdateForStar(Sky::SkyObject* star, bool immediately);
    void UpdateForNaturalObject(Sky::SolarObject& body, bool immediately);
    /// `body` is what the camera follows while a spacecraft is selected.
    void UpdateForArtificialObject(Sky::SolarObject& body, bool immediately);
    /// `reason` goes into the log while the scene core wants that; empty: none.
    void Set(double newSpeed, bool immediately, const std::string& reason = {});

private:
    double target_ = std::numeric_limits<double>::max();
    double current_ = 0;
    /// Of the speed that time has unless somebody chose one.
    double greatestOptimal_ = std::numeric_limits<double>::infinity();
};

}  // namespace Corvane::Kelvara2
