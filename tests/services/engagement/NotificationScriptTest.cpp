/*
 * Tests local and remote notifications from planning to opening, with a recording device in place
 * of the system. Planned ones live in a JSON file below the temporary folder, which survives
 * `Start`, so a test can end the run and look at what the next one remembers. `Planned` shows what
 * the script believes, `Calls` what the device was told; several tests compare the two. Taps and
 * messages are raised on the device and reach the handlers as the runtime is stepped.
 */
#include "services/engagement/NotificationScript.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Runtime.h"
#include "foundation/device/PlayerPrefsEx.h"
#include "foundation/threads/Dispatcher.h"
#include "tests/support/RecordingBridge.h"
#include "tests/support/TemporaryFolder.h"

using Corvane::LocalNotification;
using Corvane::NotificationEventArgs;
using Corvane::NotificationScript;
using Engine::DateTime;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

constexpr auto Hour = std::chrono::hours(1);

class Notifications : public testing::Test {
protected:
    Notifications() { Start(); }

    /// Ends the run and begins another one.
    void Start() {
        // The bridge goes before the runtime, the reverse of how they are made; `folder_` is left
        // alone, so the files and settings of the last run are found again.
        device_.reset();
        runtime_.reset();
        Engine::Application::SetFolders({.data = folder_ / "data", .config = folder_ / "config"});
        runtime_.emplace();
        device_.emplace();
        Corvane::Dispatcher::Instance()->Ensure();
    }
    NotificationScript& Script() { return *NotificationScript::Instance(); }
    std::vector<std::string> Calls(const std::string& operation) {
        std::vector<std::string> calls;
        // `TakeCalls` empties the record, so calls that don't match are lost as well and a second
        // question sees only what came later.
        for (const std::string& call : device_->TakeCalls())
            if (call.starts_with(operation))
                calls.push_back(call);
        return calls;
    }
    std::vector<std::string> Planned() {
        std::vector<std::string> texts;
        for (const LocalNotification& notification : Script().ScheduledLocalNotifications())
            texts.push_back(notification.AlertBody);
        return texts;
    }
    std::filesystem::path File() const { return folder_ / "data/local_notifications.json"; }

    static LocalNotification In(std::chrono::hours time, const std::string& text) {
        LocalNotification notification;
        // Counted from the system's clock, so a negative number of hours gives a notification that
        // is already past.
        notification.FireDate = DateTime::From(std::chrono::system_clock::now() + time);
        notification.AlertBody = text;
        // The text doubles as the event's ID, so a test can tell whether the user info came back
        // with the right notification.
        notification.UserInfo = {{"KLV2_CalendarEventID", text}, {"sound_name", "bell"}};
        return notification;
    }

    TemporaryFolder folder_;
    std::optional<Engine::Runtime> runtime_;
    std::optional<Engine::RecordingBridge> device_;
};

}  // namespace

TEST_F(Notifications, OutliveTheRunUntilTheyAreCancelled) {
    Script().ScheduleLocalNotifications({In(5 * Hour, "eclipse"), In(7 * Hour, "full Moon")});
    EXPECT_THAT(Calls("LocalNotifications.Schedule"),
                ElementsAre(testing::AllOf(HasSubstr("Schedule(1, "), HasSubstr("eclipse"),
                                           HasSubstr("bell")),
                            HasSubstr("Schedule(2, ")));
    Start();
    const auto planned = Script().ScheduledLocalNotifications();
    ASSERT_THAT(Planned(), ElementsAre("eclipse", "full Moon"));
    EXPECT_EQ(planned[0].UserInfo.at("KLV2_CalendarEventID"), "eclipse");
    // These were read back from the file and are still planned. The bridge is new since `Start`,
    // so its record would show a schedule call only if they were planned a second time.
    Script().ScheduleLocalNotifications(planned);
    Script().CancelLocalNotifications({planned[0]});
    EXPECT_THAT(Calls("LocalNotifications.Schedule"), IsEmpty()) << "they are known";
    Start();
    EXPECT_THAT(Planned(), ElementsAre("full Moon"));
}

TEST_F(Notifications, PastOnesAndThoseThatTheDeviceRefusesAreForgotten) {
    // The past one is dropped at once, without keeping the one beside it from being planned.
    Script().ScheduleLocalNotifications({In(-Hour, "past"), In(Hour, "soon")});
    EXPECT_THAT(Planned(), ElementsAre("soon"));
    device_->localNotifications.enabled = false;
    Script().ScheduleLocalNotifications({In(Hour, "refused")});
    EXPECT_THAT(Planned(), ElementsAre("soon"));
    // The device is still switched off here, so the cancelling doesn't get through and the entry
    // has to stay in the list.
    Script().CancelLocalNotifications(Script().ScheduledLocalNotifications());
    EXPECT_THAT(Planned(), ElementsAre("soon")) << "the device still has it";
}

TEST_F(Notifications, IdsBeginAnewWithoutZeroWhichMeansNone) {
    // Puts the stored counter at its upper end, so that the ids of the two notifications cross it.
    Corvane::PlayerPrefsEx::SetInt("NotificationScript.LocalNotificationId", 999'999'999);
    Script().ScheduleLocalNotifications({In(Hour, "a"), In(Hour, "b")});
    EXPECT_THAT(Planned(), ElementsAre("a", "b"));
}

TEST_F(Notifications, ReadsTheGoodEntriesOfADamagedFile) {
    const auto soon = In(Hour, "good");
    // The accessor returns a reference, so the assignment replaces the conversion. Any Julian date
    // now gives a time one hour ahead, which keeps the entries with "jd" from being dropped as
    // past.
    NotificationScript::ConvertJDToUTC() = [&](double) { return soon.FireDate; };
    // The first entry has two dates, and "jd" must win, as 1 tick lies far in the past. The others
    // lack a date, a text or a numeric id, or aren't objects; each is skipped without costing its
    // neighbours. The result doesn't follow the file's order: "good" is appended last and comes
    // first.
    Json list = {{{"id", 3}, {"alertBody", "by jd"}, {"jd", 2460000.5}, {"fireDateTicks", 1}},
                 {{"id", 4}, {"alertBody", "no date"}},
                 {{"id", 5}, {"alertBody", ""}, {"jd", 2460000.5}},
                 {{"id", "6"}, {"alertBody", "no id"}, {"jd", 2460000.5}},
                 7};
    list.push_back(soon.ToJson());
    Engine::Files::WriteAtomically(File(), list.dump());
    EXPECT_THAT(Planned(), ElementsAre("good", "by jd"));
    // A new run is needed before the file is replaced, so that a new script reads it; text that
    // breaks off gives an empty list instead of an exception.
    Start();
    Engine::Files::WriteAtomically(File(), "[{");
    EXPECT_THAT(Planned(), IsEmpty());
}

TEST_F(Notifications, OpenedOnesWaitForAListenerAndComeOneByOne) {
    std::vector<std::string> opened;
    const auto tap = [&](const char* event) {
        // "more" is JSON text inside a string, and the handler below expects it as an object.
        device_->localNotifications.Open(std::string(R"({"id": ")") + event +
                                         R"(", "more": "{\"a\": 1}"})");
        runtime_->Step();
    };
    tap("first");
    Script().RegisterForNotifications();
    tap("second");
    const auto subscription = Script().OnLocalNotificationReceived(
        [&](NotificationScript&, const NotificationEventArgs& args) {
            opened.push_back(args.dict.at("id").get<std::string>());
            EXPECT_EQ(args.dict.at("more").at("a"), 1) << args.Json;
        });
    // Nothing was stepped since the subscription, so the first tap is delivered while subscribing.
    // "second" waits until the next tap's step, and "third" is then still waiting.
    EXPECT_THAT(opened, ElementsAre("first"));
    tap("third");
    EXPECT_THAT(opened, ElementsAre("first", "second"));
}

TEST_F(Notifications, AMessageOfTwoServicesComesOnce) {
    device_->cloudBackend.status.atOnce = {"available"};
    std::vector<std::string> received;
    Script().RegisterForNotifications();
    const auto subscription = Script().OnRemoteNotificationReceived(
        [&](NotificationScript&, const NotificationEventArgs& args) {
            received.push_back(args.Json);
        });
    runtime_->Step();
    // Both services deliver the id "id7". The expected text has the fields of "a" lifted to the
    // top, the title added, and "custom" itself gone; "0007" stays a string and keeps its zeros.
    device_->messaging.Message.Raise(
        {"m1",
         {{"custom", R"({"i": "id7", "a": {"newsId": "0007"}})"}, {"x", "1"}},
         "Title",
         "",
         ""});
    runtime_->Step();
    device_->pushService.opened.Answer("id7", {{"newsId", "0007"}});
    runtime_->Step();
    EXPECT_THAT(received, ElementsAre(R"({"newsId":"0007","x":"1","NotificationTitle":"Title"})"));
}

TEST_F(Notifications, FollowTheTimeZone) {
    device_->cloudBackend.status.atOnce = {"available"};
    Script().RegisterForNotifications();
    runtime_->Step();
    // Pretends that the last run was in zone -3, and must happen before the token arrives, which
    // sets off the subscriptions. The new zone depends on the machine, so only the start of its
    // topic is compared.
    Corvane::PlayerPrefsEx::SetInt("Corvane.CloudMessaging.LastTimeZoneHour.V1", -3);
    device_->messaging.Token.Raise("token");
    runtime_->Step();
    EXPECT_THAT(Calls("Messaging"),
                ElementsAre("Messaging.Subscribe(All)", "Messaging.Subscribe(Android)",
                            "Messaging.Unsubscribe(TZ-3)", HasSubstr("Messaging.Subscribe(TZ")));
}

TEST_F(Notifications, AFailedQuestionForPermissionMeansNo) {
    struct Broken : Engine::Android::LocalNotifications {
        bool AreEnabled() override { throw std::runtime_error("no service"); }
    };
    // Takes the place of the device's own notifications, so the question throws; the script has to
    // answer no and stay active.
    Engine::Bridge::Current().Install<Engine::Android::LocalNotifications>(
        std::make_shared<Broken>());
    EXPECT_FALSE(Script().IsRegisteredNotifications());
    EXPECT_TRUE(Script().IsActiveAndEnabled());
}
