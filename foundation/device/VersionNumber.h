#pragma once

#include <array>
#include <compare>
#include <optional>
#include <string>
#include <string_view>

/// "2.5.1": two to four numbers from 0. One that isn't written differs from 0: 1.2 isn't 1.2.0.
class VersionNumber {
public:
    static constexpr int Absent = -1;

    /// 0.0
    VersionNumber() = default;
    VersionNumber(int major, int minor, int build = Absent, int revision = Absent)
        : parts_{major, minor, build, revision} {}
    /// None for any other text.
    static std::optional<VersionNumber> Parse(std::string_view text);

    int Major() const { return parts_[0]; }
    int Minor() const { return parts_[1]; }
    int Build() const { return parts_[2]; }
    int Revision() const { return parts_[3]; }
    std::string ToString() const;

    auto operator<=>(const VersionNumber&) const = default;

private:
    std::array<int, 4> parts_{0, 0, Absent, Absent};
};
