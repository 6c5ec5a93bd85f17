#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "engine/core/Json.h"
#include "engine/math/Vector3.h"

namespace Corvane::DeepSky {

/// An object of a file that people write. What is missing has its default; what is wrong throws a
/// FormatError with file, line, what was expected and what came.
class Description {
public:
    /// A whole file, with comments. Its objects know where they stand.
    static Json Read(const std::filesystem::path& file);

    explicit Description(const Json& json) : json_(json) {}

    bool Has(const char* name) const { return json_.contains(name); }
    float Number(const char* name, float otherwise) const;
    Engine::Vector3 Vector(const char* name, const Engine::Vector3& otherwise) const;
    /// Lists of `size` numbers each.
    std::vector<std::vector<float>> Lists(const char* name, size_t size) const;
    /// Empty when it is missing.
    std::vector<Json> Objects(const char* name) const;

private:
    std::vector<float> Numbers(const char* name, const Json& list, size_t size) const;
    [[noreturn]] void Fail(const char* name, const std::string& expected, const Json& got) const;

    const Json& json_;
};

}  // namespace Corvane::DeepSky
