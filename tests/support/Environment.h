#pragma once

#include <cstdlib>
#include <optional>
#include <string>

/// A variable of the environment as long as it lives; null takes it away.
class Environment {
public:
    Environment(const char* name, const char* value) : name_(name) {
        if (const char* earlier = std::getenv(name))
            earlier_ = earlier;
        Set(value);
    }
    ~Environment() { Set(earlier_ ? earlier_->c_str() : nullptr); }
    Environment(const Environment&) = delete;
    Environment& operator=(const Environment&) = delete;

private:
    void Set(const char* value) { value ? setenv(name_, value, true) : unsetenv(name_); }

    const char* name_;
    std::optional<std::string> earlier_;
};
