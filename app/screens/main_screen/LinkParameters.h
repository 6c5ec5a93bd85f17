#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// Reads links that open the program: "kelvara2://select/typeID=2&objectID=6&jd=2460409.26".
namespace Corvane::Kelvara2::Links {

struct Command {
    std::string name;        // "select"
    std::string parameters;  // what follows its slash; may be empty
};
/// None for links of other schemes. `withSisters` also takes those of the sister program and
/// "self", as they stand in news.
std::optional<Command> Parse(std::string_view link, bool withSisters = false);

struct Object {
    int64_t typeID = 0, objectID = 0;
    std::string organization;  // who shows it in an exhibit
    double jd = 0;
};
/// What a "select" names; zeros where it names nothing. Throws an ArgumentError for numbers that no
/// object can have.
Object ParseSelect(std::string_view parameters);
/// None unless it names an object.
std::optional<Object> ParseLock(std::string_view parameters);

}  // namespace Corvane::Kelvara2::Links
