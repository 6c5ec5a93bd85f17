#pragma once

#include <string>
#include <variant>
#include <vector>

namespace Corvane {

/// Values that differ between builds of the program, found by the names of class and field.
class BuildConstants {
public:
    using Value = std::variant<std::string, std::vector<std::string>>;

    static bool HasClass(const std::string& name);
    /// Null when there is none.
    static const Value* Find(const std::string& className, const std::string& field);
};

}  // namespace Corvane
