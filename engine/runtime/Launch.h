#pragma once

#include <string>

namespace Engine {

/// How somebody opened the program, or came back to it; all empty when they just started it.
///
/// Anybody may write a link or call the program, so the functions take only what is its own. They
/// leave out anything else, with a line in the log.
struct Launch {
    static constexpr const char* Schemes[] = {"kelvara2", "kelvara2free", "kelvara2edu"};
    /// In the order of the desktop's menu.
    static constexpr const char* Shortcuts[] = {"Search", "Sun", "Earth"};

    std::string link;          // "kelvara2://select/typeID=2&objectID=6"
    std::string shortcut;      // "com.corvane.kelvara2.Search"
    std::string notification;  // what a notice carries, as JSON

    bool IsEmpty() const { return link.empty() && shortcut.empty() && notification.empty(); }

    void SetLink(const std::string& value);
    void SetShortcut(const std::string& value);
    void SetNotification(const std::string& value);
};

}  // namespace Engine
