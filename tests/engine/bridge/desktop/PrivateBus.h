#pragma once

#include <string>

namespace Engine::Desktop {

/// A session bus of the test's own, which ends with it. `DBUS_SESSION_BUS_ADDRESS` names it.
class PrivateBus {
public:
    PrivateBus();
    ~PrivateBus();
    PrivateBus(const PrivateBus&) = delete;
    PrivateBus& operator=(const PrivateBus&) = delete;

    /// As when the person's session ends.
    void End();

private:
    int process_ = 0;
    std::string earlier_;
};

}  // namespace Engine::Desktop
