#pragma once

#include <cstddef>
#include <functional>
#include <string>

namespace Corvane::Sky {
class SkyObject;
}

namespace Corvane::Kelvara2 {

/// Which date a selection jumps to. Dates are Julian dates.
class SelectTime {
public:
    enum class SelectionMode { Nothing = 0, Exact = 1, Now = 2, ExactOrNothing = 3 };

    static SelectTime Now() { return {SelectionMode::Now, 0, 0}; }
    /// Stays where the clock is.
    static SelectTime Nothing() { return {SelectionMode::Nothing, 0, 0}; }
    static SelectTime Exact(double jd) { return {SelectionMode::Exact, jd, 0}; }
    /// Jumps to the start unless the clock is between the two.
    static SelectTime ExactOrNothing(double startJD, double endJD) {
        return {SelectionMode::ExactOrNothing, startJD, endJD};
    }

    /// Within the time of the object. A spacecraft is met where it has a model, if the date is
    /// free.
    double TargetJD(Sky::SkyObject* object) const;
    /// Sets the clock, and its limits to those of the object.
    void Select(Sky::SkyObject* object) const;
    /// For logs.
    std::string Log() const;

    /// The same mode and first date: the end of `ExactOrNothing` doesn't count.
    bool operator==(const SelectTime& other) const {
        return mode_ == other.mode_ && jd1_ == other.jd1_;
    }
    size_t GetHashCode() const;

private:
    SelectTime(SelectionMode mode, double jd1, double jd2) : mode_(mode), jd1_(jd1), jd2_(jd2) {}

    /// Whatever the object.
    double WantedJD() const;

    SelectionMode mode_;
    double jd1_, jd2_;
};

}  // namespace Corvane::Kelvara2

template <>
struct std::hash<Corvane::Kelvara2::SelectTime> {
    size_t operator()(const Corvane::Kelvara2::SelectTime& time) const {
        return time.GetHashCode();
    }
};
