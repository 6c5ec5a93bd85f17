#pragma once

#include <functional>

namespace Corvane::Calendar {

/// Of a Julian date.
using Quantity = std::function<double(double jd)>;

/// Where it is 0, to a tenth of a second. Its sign must differ at both ends.
double Root(const Quantity& quantity, double from, double to);

/// Where it is least, between these dates or close by.
double Lowest(const Quantity& quantity, double from, double to);

}  // namespace Corvane::Calendar
