#pragma once

#include <string>

/// Tells the device's search what somebody does with the program's content. A desktop has no such
/// search: nothing happens there. Main thread.
namespace AppIndexing {

enum class Action {
    ACTIVATE_ACTION,
    ADD_ACTION,
    BOOKMARK_ACTION,
    COMMENT_ACTION,
    LIKE_ACTION,
    LISTEN_ACTION,
    SEND_ACTION,
    SHARE_ACTION,
    VIEW_ACTION,
    WATCH_ACTION
};

void BeginAction(Action action, const std::string& title, const std::string& url);
void EndAction(Action action, const std::string& title, const std::string& url);

}  // namespace AppIndexing
