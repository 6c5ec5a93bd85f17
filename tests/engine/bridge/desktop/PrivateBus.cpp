#include "tests/engine/bridge/desktop/PrivateBus.h"

#include <csignal>
#include <cstdio>
#include <cstdlib>

#include <sys/wait.h>

#include <stdexcept>

namespace Engine::Desktop {

PrivateBus::PrivateBus(const char* variable) : variable_(variable) {
    if (const char* address = std::getenv(variable))
        earlier_ = address;
    FILE* output =
        popen("dbus-daemon --session --fork --nopidfile --print-address=1 --print-pid=1", "r");
    char address[512] = "";
    const bool started =
        output && std::fgets(address, sizeof address, output) && fscanf(output, "%d", &process_);
    if (output)
        pclose(output);
    if (!started)
        throw std::runtime_error("dbus-daemon doesn't start");
    address[std::strcspn(address, "\n")] = 0;
    setenv(variable, address, 1);
}

PrivateBus::~PrivateBus() {
    End();
    setenv(variable_, earlier_.c_str(), 1);
}

void PrivateBus::End() {
    if (process_)
        kill(process_, SIGTERM);
    process_ = 0;
}

}  // namespace Engine::Desktop
