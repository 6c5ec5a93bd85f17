#pragma once

#include <string>
#include <string_view>

/// "ababab" of "ab": for texts that are too much of something.
inline std::string Repeated(int times, std::string_view text) {
    std::string all;
    all.reserve(times * text.size());
    for (int i = 0; i < times; ++i)
        all += text;
    return all;
}
