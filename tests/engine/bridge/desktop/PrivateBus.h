#pragma once

#include <string>

namespace Engine::Desktop {

/// A message bus of the test's own, which ends with it. It stands for the session's, or for the
/// system's with "DBUS_SYSTEM_BUS_ADDRESS".
class PrivateBus {
public:
    explicit PrivateBus(const char* variable = "DBUS_SESSION_BUS_ADDRESS");
    ~PrivateBus();
    PrivateBus(const PrivateBus&) = delete;
    PrivateBus& operator=(const PrivateBus&) = delete;

    /// As when the person's session ends.
    void End();

private:
    const char* variable_;
    int process_ = 0;
    std::string earlier_;
};

}  // namespace Engine::Desktop
