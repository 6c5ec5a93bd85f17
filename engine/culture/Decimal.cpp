/*
 * Takes a number apart into sign, significant digits and a power of ten, so that rounding follows
 * the written digits and not the binary value. The constructors fill these fields, RoundTo
 * shortens them in place, and Plain and General only read them. Trailing zeros are stripped after
 * each change, because empty digits are how zero is recognised.
 */
#include "engine/culture/Decimal.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>

namespace Engine {

Decimal::Decimal(double value) {
    Read(value);
}

Decimal::Decimal(float value) {
    Read(value);
}

// The sign is cut from the text, since negating the smallest int64_t would overflow. 1200 becomes
// "12" with point 4.
Decimal::Decimal(int64_t value) : negative_(value < 0), digits_(fmt::to_string(value)) {
    digits_.erase(0, negative_ ? 1 : 0);
    point_ = static_cast<int>(digits_.size());
    digits_.erase(digits_.find_last_not_of('0') + 1);
}

template <class T>
void Decimal::Read(T value) {
    char buffer[64];
    const auto end =
        std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::scientific).ptr;
    const std::string_view text(buffer, end);
    const size_t exponent = text.find('e');
    // from_chars accepts a minus but no plus, so a plus is skipped. "1.5e+20" ends as "15" with
    // point 21.
    std::from_chars(text.data() + exponent + (text[exponent + 1] == '+' ? 2 : 1), end, point_);
    ++point_;
    for (const char letter : text.substr(0, exponent)) {
        if (letter == '-')
            negative_ = true;
        else if (letter != '.')
            digits_ += letter;
    }
    digits_.erase(digits_.find_last_not_of('0') + 1);
}

void Decimal::RoundTo(int decimals) {
    const int kept = point_ + decimals;
    if (kept >= static_cast<int>(digits_.size()))
        return;
    const bool up = kept >= 0 && digits_[kept] >= '5';
    digits_.resize(std::max(kept, 0));
    // A nine carries into the digit before it: 0.995 to two decimals keeps "99", drops both, and
    // becomes "1" with point 1.
    if (up) {
        while (!digits_.empty() && digits_.back() == '9')
            digits_.pop_back();
        if (digits_.empty()) {
            digits_ = "1";
            ++point_;
        } else {
            ++digits_.back();
        }
    }
    digits_.erase(digits_.find_last_not_of('0') + 1);
}

std::string Decimal::Plain(size_t integers, size_t decimals, std::string_view mark) const {
    std::string whole;
    std::string fraction;
    if (!digits_.empty()) {
        // With point 3, "12" gives "120"; with point -2, "15" gives the fraction "0015".
        const size_t split = std::min<size_t>(std::max(point_, 0), digits_.size());
        whole = digits_.substr(0, split) + std::string(std::max(point_, 0) - split, '0');
        fraction = std::string(std::max(-point_, 0), '0') + digits_.substr(split);
    }
    if (whole.size() < integers)
        whole.insert(0, integers - whole.size(), '0');
    if (fraction.size() < decimals)
        fraction.append(decimals - fraction.size(), '0');
    return WithSign(fraction.empty() ? whole : whole + std::string(mark) + fraction);
}

std::string Decimal::General(std::string_view mark) const {
    const int exponent = point_ - 1;
    if (digits_.empty() || (exponent >= -5 && exponent < 15))
        return Plain(1, 0, mark);
    std::string text = digits_.substr(0, 1);
    if (digits_.size() > 1)
        text += std::string(mark) + digits_.substr(1);
    return WithSign(fmt::format("{}E{:+03}", text, exponent));
}

// Checked after rounding, so -0.4 rounded to no decimals gives "0".
std::string Decimal::WithSign(std::string text) const {
    return negative_ && !digits_.empty() ? "-" + text : text;
}

}  // namespace Engine
