#include "engine/bridge/desktop/ScheduledNotices.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/runtime/Files.h"
#include "tests/support/TemporaryFolder.h"

namespace Engine::Desktop {
namespace {

using std::chrono::hours;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

class ScheduledNoticesTest : public testing::Test {
protected:
    static Notice Make(int id, const std::string& payload) {
        return {id, ten_, "Kelvara 2", "text", payload, ""};
    }

    static inline const DateTime ten_{2026, 3, 1, 10, 0, 0, 0, DateTimeKind::Utc};
    const TemporaryFolder folder_;
    const std::filesystem::path file_ = folder_ / "notices.json";
    ScheduledNotices list_{file_};
};

TEST_F(ScheduledNoticesTest, WhatIsPlannedAnewUnderAnotherIdIsTheSame) {
    list_.Apply({{1, Make(1, "eclipse")}});
    list_.Apply({{2, Make(2, "eclipse")}, {3, Make(3, "comet")}});
    EXPECT_THAT(list_.Times(), SizeIs(2));
    list_.Apply({{2, std::nullopt}, {3, std::nullopt}});
    EXPECT_THAT(list_.Times(), IsEmpty());
}

TEST_F(ScheduledNoticesTest, WhatWasShownDoesNotComeAgainWhenTheClockIsSetBack) {
    list_.Apply({{1, Make(1, "eclipse")}});
    EXPECT_THAT(list_.TakeDue(ten_ - hours(1)), IsEmpty());
    EXPECT_THAT(list_.TakeDue(ten_), SizeIs(1));
    list_.Apply({{1, std::nullopt}, {2, Make(2, "eclipse")}, {3, Make(3, "comet")}});
    const std::vector<Notice> due = list_.TakeDue(ten_ + hours(1));
    ASSERT_THAT(due, SizeIs(1));
    EXPECT_EQ(due[0].payload, "comet");
    list_.PutBack(due);
    EXPECT_THAT(list_.TakeDue(ten_ + hours(2)), SizeIs(1));
}

TEST_F(ScheduledNoticesTest, GoodEntriesOfADamagedListStay) {
    list_.Apply({{1, Make(1, "good")}});
    Json list = ParseJson(Files::Read(file_));
    for (const char* damaged : {R"({"id": 2})", R"(7)", R"({"id": "x", "time": "2026-03-01"})"})
        list.push_back(ParseJson(damaged));
    const struct {
        std::string text;
        size_t warnings, left;
    } cases[] = {{list.dump(), 3, 1}, {list.dump().substr(0, 99), 1, 0}, {"{}", 1, 0}, {"", 1, 0}};
    for (const auto& c : cases) {
        Files::WriteAtomically(file_, c.text);
        const Log::Capture log;
        list_.Apply({{5, Make(5, "new")}});
        EXPECT_THAT(log.Texts(LogLevel::Warning), SizeIs(c.warnings)) << c.text;
        EXPECT_THAT(log.Texts(LogLevel::Warning), testing::Each(HasSubstr(file_.string())));
        EXPECT_THAT(list_.Times(), SizeIs(c.left + 1)) << c.text;
    }
}

}  // namespace
}  // namespace Engine::Desktop
