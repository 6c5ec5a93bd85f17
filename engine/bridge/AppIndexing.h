#pragma once

#include <string>

namespace Engine::Android {

/// Tells the device's search what is being looked at. A desktop has no such search.
class AppIndexing {
public:
    virtual ~AppIndexing() = default;

    /// `action` is a name such as "VIEW_ACTION".
    virtual void Begin(const std::string& action, const std::string& title,
                       const std::string& url) {
        (void)action, (void)title, (void)url;
    }
    virtual void End(const std::string& action, const std::string& title, const std::string& url) {
        (void)action, (void)title, (void)url;
    }
};

}  // namespace Engine::Android
