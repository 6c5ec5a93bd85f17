#pragma once

namespace Corvane::Interface {

/// How a list, a drum or a strip comes to rest after a drag or a notch of the wheel: the way that
/// is left shrinks by the `rate`-th power of e a second, and its last piece, `steadyEnd` long, goes
/// by at a steady speed. Places are in any unit, times are seconds of any clock.
class Glide {
public:
    Glide(double rate, double steadyEnd) : rate_(rate), steadyEnd_(steadyEnd) {}

    void Start(double from, double to, double now);
    /// Under a finger: it stays there until something else is said.
    void Hold(double at, double now);
    void Stop() { running_ = false; }

    bool Running() const { return running_; }
    double StartTime() const { return start_; }
    /// Where it ends, or ended.
    double Target() const { return to_; }
    void SetTarget(double to) { to_ = to; }

    /// The place at this time. At the target the glide ends.
    double Step(double now);

private:
    double rate_, steadyEnd_;
    double from_ = 0, to_ = 0, start_ = 0;
    bool running_ = false, held_ = false;
};

/// Whole notches of a wheel, also from touchpads that report small parts of them.
class Notches {
public:
    int Take(float notches);

private:
    float rest_ = 0;
};

}  // namespace Corvane::Interface
