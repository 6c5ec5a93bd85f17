#pragma once

#include <string>
#include <vector>

namespace Engine::Android {

/// Other programs on this device.
class Packages {
public:
    virtual ~Packages() = default;

    /// Those of our maker: names that begin with "com.corvane". This program is always among them.
    virtual std::vector<std::string> Installed();
};

}  // namespace Engine::Android
