/*
 * Reports the beginning and end of a user's action, with its title and url, to the platform bridge
 * under the action's text name.
 */
#include "sky/model/AppIndexing.h"

#include "engine/bridge/Bridge.h"

namespace AppIndexing {

namespace {

const char* NameOf(Action action) {
    // Indexed by the enum's value, so the order must match `Action`: VIEW_ACTION is 8.
    static constexpr const char* Names[] = {
        "ACTIVATE_ACTION", "ADD_ACTION",  "BOOKMARK_ACTION", "COMMENT_ACTION", "LIKE_ACTION",
        "LISTEN_ACTION",   "SEND_ACTION", "SHARE_ACTION",    "VIEW_ACTION",    "WATCH_ACTION"};
    return Names[static_cast<int>(action)];
}

}  // namespace

void BeginAction(Action action, const std::string& title, const std::string& url) {
    Engine::Bridge::Current().AppIndexing().Begin(NameOf(action), title, url);
}

void EndAction(Action action, const std::string& title, const std::string& url) {
    Engine::Bridge::Current().AppIndexing().End(NameOf(action), title, url);
}

}  // namespace AppIndexing
