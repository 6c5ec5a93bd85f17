#pragma once

#include <cstdio>
#include <string>
#include <vector>

#include "tests/support/TemporaryFolder.h"

namespace Engine::Desktop {

/// The program `desktop_test_services` on the present bus, until the end of this object.
class TestServices {
public:
    /// Returns when they are there.
    TestServices();
    ~TestServices();
    TestServices(const TestServices&) = delete;
    TestServices& operator=(const TestServices&) = delete;

    /// "click 1"; the program's source lists what else it does.
    void Do(const std::string& command);
    /// What it has printed that begins with this.
    std::vector<std::string> Lines(const std::string& beginning) const;
    /// Waits for such a line.
    bool Prints(const std::string& beginning) const;

private:
    TemporaryFolder folder_;
    std::FILE* input_;
};

}  // namespace Engine::Desktop
