#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Engine {

/// The shortest decimal text of a number, taken apart so that it can be rounded as people do it.
class Decimal {
public:
    /// Both must be finite.
    explicit Decimal(double value);
    explicit Decimal(float value);
    explicit Decimal(int64_t value);

    /// Halves go away from zero.
    void RoundTo(int decimals);

    /// At least `integers` digits before the mark and `decimals` behind it. Zero has no sign.
    std::string Plain(size_t integers, size_t decimals, std::string_view mark) const;
    /// All digits, with an exponent where the number is very large or small: "1.5E+20".
    std::string General(std::string_view mark) const;

private:
    template <class T>
    void Read(T value);
    std::string WithSign(std::string text) const;

    bool negative_ = false;
    std::string digits_;  // Without zeros at either end; empty for 0.
    int point_ = 0;       // The value is 0.DIGITS times 10 to this power.
};

}  // namespace Engine
