/*
 * Runs a notification center against the test's HTTP server and counts at which visit of a place
 * its message comes up. Publish has to come before Start, which waits for the center's
 * notifications.json; Visit then asks for an alert again and again and may press a button. What
 * was answered has to outlast a restart.
 */
#include "services/engagement/ServerNotificationCenter.h"

#include <filesystem>

#include "engine/core/Json.h"
#include "tests/services/ServiceTest.h"

using Corvane::Service::ServerNotificationCenter;

namespace {

class ServerNotifications : public ServiceTest {
protected:
    /// One message is active on the server.
    void Publish(const std::string& id, const Json& places, const std::string& link) {
        HttpTestServer& server = server_.Server();
        // Captured by value, as the handler is called after Publish has returned and its arguments
        // may be gone.
        server.Handle("GET", "/notes/", [=](const auto&) {
            return HttpTestServer::Response{
                .body = Json{{"_id", id},
                             {"title", "Title"},
                             {"text", nullptr},
                             {"appear_after", places},
                             {"ok_button", {{"title", "Go"}, {"action", link}}},
                             {"cancel_button", {{"title", "No"}}}}
                            .dump()};
        });
        server.Serve("/notes/active-message-test", Json{{"current_ids", {id}}}.dump());
    }
    std::unique_ptr<ServerNotificationCenter> Start(const std::string& id) {
        auto center = std::make_unique<ServerNotificationCenter>("test", server_.Url("/notes"));
        const std::string file = Paths::TemporaryCachePath() + "/notifications.json";
        // The file is the sign that the message has arrived. One left by an earlier center ends
        // the wait at once, so remove it where a fresh download matters.
        EXPECT_TRUE(StepUntil([&] { return std::filesystem::exists(file); })) << id;
        return center;
    }
    /// At which visit of a place a message came; 0: not in the first five.
    int Visit(ServerNotificationCenter& center, const std::string& place,
              const std::string& button = "") {
        const auto show = [&](const auto&, const auto& title, const auto&, const auto&, const auto&,
                              const auto& answer) {
            EXPECT_EQ(title, "Title");
            // Without a button the alert counts as shown but stays unanswered.
            if (!button.empty())
                answer(button);
        };
        for (int i = 1; i <= 5; ++i)
            if (center.TryShowAlert(place, show))
                return i;
        return 0;
    }
};

}  // namespace

TEST_F(ServerNotifications, ComeAfterSomeVisits) {
    struct Case {
        const char *id, *appears, *place;
        int visit;
    };
    // A number at the end is the visit that brings the message, and without one it is the first:
    // "info_panel" gives 1, "info_panel_2" gives 2. The last case visits a place its message
    // doesn't name.
    const Case cases[] = {{"a", "search_3", "search", 3},
                          {"b", "search", "search", 1},
                          {"c", "info_panel", "info_panel", 1},
                          {"d", "info_panel_2", "info_panel", 2},
                          {"../../../e", "search_3", "menu", 0}};
    for (const Case& c : cases) {
        Restart();
        std::filesystem::remove(Paths::TemporaryCachePath() + "/notifications.json");
        Publish(c.id, {c.appears}, "https://example.org");
        EXPECT_EQ(Visit(*Start(c.id), c.place), c.visit) << c.appears;
    }
    // Slashes of an id are escaped in the file name, here three times "%2F", so "../" can't lead
    // out of the cache folder.
    EXPECT_TRUE(std::filesystem::exists(Paths::TemporaryCachePath() + "/action-..%2F..%2F..%2Fe"));
}

TEST_F(ServerNotifications, AreAnsweredOnce) {
    Publish("a", {"search_1", "menu_4"}, "https://example.org");
    const auto center = Start("a");
    device_->TakeCalls();
    EXPECT_EQ(Visit(*center, "menu", "ButtonOk"), 4);
    EXPECT_EQ(device_->TakeCalls(),
              std::vector<std::string>{"Addresses.Open(https://example.org)"});
    // "search_1" alone would come at the first visit, but the answer given in the menu settles the
    // message for both places.
    EXPECT_EQ(Visit(*center, "search"), 0);
    Restart();
    EXPECT_EQ(Visit(*Start("a"), "search"), 0) << "in the next run";
}
