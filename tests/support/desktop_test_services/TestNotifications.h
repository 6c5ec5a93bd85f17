#pragma once

#include <map>
#include <mutex>

#include "tests/support/desktop_test_services/TestObject.h"

/// A notification service that is as awkward as some desktops: it closes what belongs to a program
/// that has ended, and leaves open what was clicked.
class TestNotifications : TestObject {
public:
    explicit TestNotifications(sdbus::IConnection& bus);

    /// As when a person does it.
    void Click(uint32_t id);
    void Close(uint32_t id);

private:
    using Hints = std::map<std::string, sdbus::Variant>;

    uint32_t Notify(const std::string& program, uint32_t replaced, const std::string& icon,
                    const std::string& title, const std::string& text,
                    const std::vector<std::string>& actions, const Hints& hints, int32_t duration);
    void Close(uint32_t id, uint32_t reason);
    void CloseThoseOf(const std::string& sender);

    std::mutex mutex_;
    uint32_t lastId_ = 0;
    std::map<uint32_t, std::string> senders_;  // of those that are open
    std::unique_ptr<sdbus::IProxy> names_;
};
