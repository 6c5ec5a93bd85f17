#pragma once

#include <string>

namespace Corvane {

/// An interval, kept as its start and length. Nothing refuses a negative length.
template <class T>
class Range {
public:
    constexpr Range() = default;
    constexpr Range(T low, T length) : low_(low), length_(length) {}
    static constexpr Range CreateFromBounds(T low, T high) { return {low, high - low}; }

    constexpr T Low() const { return low_; }
    constexpr void SetLow(T low) { low_ = low; }
    constexpr T Length() const { return length_; }
    constexpr void SetLength(T length) { length_ = length; }
    constexpr T High() const { return low_ + length_; }

    constexpr bool operator==(const Range&) const = default;

    /// For people: "(2 ; 5)".
    std::string ToString() const;

private:
    T low_ = 0;
    T length_ = 0;
};

using DoubleRange = Range<double>;
using FloatRange = Range<float>;

}  // namespace Corvane
