#include "ui/toolkit/widgets/Glide.h"

#include <cmath>

namespace Corvane::Interface {

void Glide::Start(double from, double to, double now) {
    from_ = from;
    to_ = to;
    start_ = now;
    running_ = true;
    held_ = false;
}

void Glide::Hold(double at, double now) {
    Start(at, at, now);
    held_ = true;
}

double Glide::Step(double now) {
    constexpr double Over = 1e-5;  // share of the way that is left
    const double way = to_ - from_, time = now - start_;
    if (way == 0) {
        running_ = held_;
        return to_;
    }
    const double steadyFrom = std::log(std::abs(way) / steadyEnd_) / rate_;
    // From there on along the curve's tangent
    const double left = time <= steadyFrom
                            ? std::exp(-rate_ * time)
                            : std::exp(-rate_ * steadyFrom) * (1 + rate_ * (steadyFrom - time));
    if (left > Over)
        return to_ - left * way;
    running_ = false;
    return to_;
}

int Notches::Take(float notches) {
    if (rest_ * notches < 0)  // turned back
        rest_ = 0;
    rest_ += notches;
    const float whole = std::trunc(rest_ + std::copysign(0.01f, rest_));
    rest_ -= whole;
    return static_cast<int>(whole);
}

}  // namespace Corvane::Interface
