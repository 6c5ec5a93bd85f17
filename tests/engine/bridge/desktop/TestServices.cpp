#include "tests/engine/bridge/desktop/TestServices.h"

#include <sstream>
#include <stdexcept>

#include "engine/runtime/Files.h"
#include "tests/support/StepUntil.h"

namespace Engine::Desktop {

TestServices::TestServices() {
    const auto tests = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    const std::string program = tests.parent_path() / "desktop_test_services";
    const std::string command = "exec '" + program + "' > '" + (folder_ / "lines").string() + "'";
    input_ = popen(command.c_str(), "w");
    if (!input_ || !Prints("ready"))
        throw std::runtime_error("desktop_test_services doesn't start");
}

TestServices::~TestServices() {
    Do("die");
    pclose(input_);
}

void TestServices::Do(const std::string& command) {
    std::fputs((command + "\n").c_str(), input_);
    std::fflush(input_);
}

std::vector<std::string> TestServices::Lines(const std::string& beginning) const {
    std::istringstream text(Files::TryRead(folder_ / "lines").value_or(""));
    std::vector<std::string> lines;
    for (std::string line; std::getline(text, line);)
        if (line.starts_with(beginning))
            lines.push_back(line);
    return lines;
}

bool TestServices::Prints(const std::string& beginning) const {
    return StepUntil([&] { return !Lines(beginning).empty(); });
}

}  // namespace Engine::Desktop
