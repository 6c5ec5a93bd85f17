/*
 * Exercises a scrolling list whose rows are made while they are in view and handed back once they
 * leave. TestList answers the list's questions from plain vectors and logs each creation, removal
 * and tap as a short word. The fixture moves time on with Frame, which steps the runtime and then
 * lays the list out, so rows for a new position appear in the log after the next Frame. Calls
 * returns that log and empties it, so a test has to drain it before the part it wants to look at.
 * Positions are points from the start of the content, and the view is 300 points long.
 */
#include "ui/toolkit/widgets/ListControl.h"

#include <fmt/format.h>
#include <fmt/ranges.h>
#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/runtime/Runtime.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "tests/support/FixedTime.h"

using namespace Engine;

namespace Corvane::Interface {
namespace {

/// Writes down what it is asked for.
class TestList : public ListControl {
public:
    float header = 0;
    // One inner vector per section, one number per row: rows[1][2] is the space of row 2 in
    // section 1. The section and row counts come from the same vectors.
    std::vector<std::vector<float>> rows;
    // "+0" is header 0 being made and "+0.2" row 2 of section 0; "-" marks the question before a
    // removal, "tap" a click.
    std::vector<std::string> calls;
    // When set, WillItemDestroy answers false and the row outlives its removal from the list.
    bool keepsRows = false;
    // When unset, CreateItem still logs the question but answers null.
    bool givesRows = true;

    int SectionCount() override { return static_cast<int>(rows.size()); }
    int ItemCount(int s) override { return static_cast<int>(rows[s].size()); }
    float GetHeaderSpace(int) override { return header; }
    float GetItemSpace(int s, int i) override { return rows[s][i]; }
    Control* CreateHeader(int s) override {
        calls.push_back(fmt::format("+{}", s));
        return Node::Create("Header")->Add<Control>();
    }
    Control* CreateItem(int s, int i) override {
        calls.push_back(fmt::format("+{}.{}", s, i));
        return givesRows ? Node::Create("Row")->Add<Control>() : nullptr;
    }
    bool WillHeaderDestroy(Control*, int s) override {
        calls.push_back(fmt::format("-{}", s));
        return true;
    }
    bool WillItemDestroy(Control*, int s, int i) override {
        calls.push_back(fmt::format("-{}.{}", s, i));
        return !keepsRows;
    }
    void OnItemClick(int s, int i) override { calls.push_back(fmt::format("tap {}.{}", s, i)); }
    void OnHeaderClick(int s) override { calls.push_back(fmt::format("tap {}", s)); }
    void OnBesideClick() override { calls.push_back("tap beside"); }

    using ListControl::HeaderPos;
    using ListControl::scrollSpeed;
    using ListControl::targetPosition;
};

/// A list of 100 × 300 points in the middle of a screen of 200 × 400 pixels, at one pixel a point.
class ListControlTest : public testing::Test {
protected:
    // The 300 points of the list lie centred in 400 pixels, so its edges are at y = 350 and y =
    // 50. The taps further down count on this.
    ListControlTest() : runtime_(FixedTime(200, 400)) {
        runtime_.Step();
        list = Node::Create("List")->Add<TestList>();
        list->forcedScale = 1;
        list->DesignSize = {100, 300};
        // With the magnet off, a fling may end between two rows. Tests that want whole rows turn
        // it on themselves.
        list->discreteMagnet = false;
    }

    void Fill(int sections, int rows, float space) {
        list->rows.assign(sections, std::vector<float>(rows, space));
    }

    void Frame(int count = 1) {
        for (int i = 0; i < count; ++i) {
            runtime_.Step();
            list->Layout(nullptr);
        }
    }

    /// What the list did since the last question.
    std::string Calls() {
        // The exchange leaves an empty log behind. The old one is a temporary that lives until the
        // whole expression ends, which is long enough for join, as that merely refers to it.
        return fmt::format("{}", fmt::join(std::exchange(list->calls, {}), " "));
    }

    // Declared before the list, so that the reference to the list is given up before the runtime
    // ends.
    Runtime runtime_;
    Ref<TestList> list;
};

TEST_F(ListControlTest, OnlyRowsInViewExist) {
    Fill(2, 4, 100);
    list->header = 50;
    Frame();
    EXPECT_EQ(Calls(), "+0 +0.0 +0.1 +0.2");  // 50 + 2.5 rows
    Frame(3);
    EXPECT_EQ(Calls(), "");
    // Counted from the middle of the list: its upper edge is at 150, the row starts 150 further
    // down (header 50 and row 100), and its own middle is another 50 below.
    EXPECT_EQ(list->GetItem(0, 1)->position.y, 150 - 150 - 50);

    // Header 1 pushes header 0 out.
    list->ScrollToPos(420, false, false);
    Frame();
    // The view now covers 420 to 720. Section 0 ends at 450, so row 0.3 (350 to 450) is still
    // seen, and row 1.2 starts at 700, just inside.
    EXPECT_EQ(Calls(), "-0.0 -0.1 -0.2 +1 +0.3 +1.0 +1.1 +1.2");
    // Header 1 lies 450 - 420 = 30 below the edge. Header 0 is 50 long and has to end there, hence
    // 30 - 50 = -20.
    EXPECT_EQ(list->HeaderPos(0), -20);
    EXPECT_EQ(list->HeaderPos(1), 30);

    // Drops the rows of section 1 from row 1 on, at once and without a frame. Row 1.0 and both
    // headers stay until the full reset.
    list->ResetContent(1, 1);
    EXPECT_EQ(Calls(), "-1.1 -1.2");
    list->ResetContent();
    EXPECT_EQ(Calls(), "-0 -1 -0.3 -1.0");
}

TEST_F(ListControlTest, RowsGoBackToTheirSource) {
    Fill(1, 10, 100);
    list->keepsRows = true;
    Frame();
    const Ref<Control> first(list->GetItem(0, 0));
    list->ScrollToItem(0, 5, false);
    Frame(2);
    ASSERT_TRUE(first);
    // The row was refused for destruction, so it still exists but is switched off.
    EXPECT_FALSE(first->GetNode()->ActiveSelf());

    list->givesRows = false;
    Calls();
    list->ScrollToPos(0, false, false);
    Frame(3);
    EXPECT_EQ(Calls(), "-0.5 -0.6 -0.7 +0.0 +0.1 +0.2");  // Asked once each, though it gave none
}

TEST_F(ListControlTest, ScrollsToRowsBelowTheirHeader) {
    Fill(2, 5, 100);
    list->header = 50;
    Frame();
    // A row is brought to just below its header, which stays at the edge: row 1.0 starts at 600,
    // less the header's 50 gives 550. Row 1.4 would need 950, but the content ends at 1100, so 800
    // is the furthest. Section 7 does not exist and leads from there back to 0.
    const std::tuple<int, int, float> cases[] = {{0, 0, 0},          {0, 2, 200}, {1, 0, 550},
                                                 {1, 4, 1100 - 300}, {7, 0, 0},   {0, 9, 0}};
    for (const auto& [s, i, position] : cases) {
        list->ScrollToItem(s, i, false);
        EXPECT_EQ(list->ScrollPosition(), position) << s << "." << i;
    }
}

// The way that is left shrinks by e^(-4t) down to ten points, then by 40 points a second.
TEST_F(ListControlTest, GlidesByItsLaw) {
    Fill(1, 100, 100);
    Frame();
    list->ScrollToPos(1000, true, false);
    const double start = Time::Now();
    while (Time::Now() - start < 1.5) {
        Frame();
        const double t = Time::Now() - start;
        // 1000 * e^(-4t) comes down to ten when t = ln(100) / 4, about 1.15 seconds. The last ten
        // points take 0.25 seconds more, so the glide is over before the loop ends at 1.5.
        const double steadyFrom = std::log(100) / 4;
        const double left = t < steadyFrom ? 1000 * std::exp(-4 * t) : 10 - 40 * (t - steadyFrom);
        EXPECT_NEAR(list->ScrollPosition(), 1000 - std::max(0.0, left), 0.05) << t;
    }
    EXPECT_FALSE(list->ScrollMousePriority());
}

TEST_F(ListControlTest, FlingsEndOnRowsAndAtTheEnds) {
    struct Case {
        float from;
        float speed;  // Points a second
        bool magnet;
        float end;
    };
    // A fling ends half its speed further on: 0 + 420 / 2 = 210, which the magnet draws to the row
    // at 200, while 250 goes on to 300. Ends are held between 0 and 1000 - 300 = 700, however fast
    // the fling was.
    const Case cases[] = {{0, 420, false, 210},  {0, 420, true, 200},    {0, 500, true, 300},
                          {300, -5000, true, 0}, {300, 9000, true, 700}, {500, 0, true, 500},
                          {640, 100, true, 700}, {640, 100, false, 690}};
    Fill(1, 10, 100);
    Frame();
    for (const Case& c : cases) {
        list->discreteMagnet = c.magnet;
        list->ScrollToPos(c.from, false, false);
        Frame(20);
        // Moving speed / 50 points in 0.02 seconds gives back the speed of the case.
        list->OnSlide({100, 200}, {0, c.speed / 50}, 0.02f);
        EXPECT_FLOAT_EQ(list->targetPosition(), c.end) << c.from << " " << c.speed;
        Frame(200);
        EXPECT_EQ(list->ScrollPosition(), list->targetPosition());
    }
}

TEST_F(ListControlTest, TheWheelMovesByRowsAndQuickTurnsGoFurther) {
    Fill(1, 100, 100);
    Frame();
    const auto turn = [&](float notches, int frames) {
        list->OnWheel(notches);
        Frame(frames);
        return list->ScrollPosition();
    };
    list->discreteMagnet = true;  // Rows are longer than the way of a notch.
    // One notch moves one row. Two halves add up to one, so the first half leaves the list where
    // it is. Two notches in one turn still move a single row, and five from row 1 stop at the
    // start.
    EXPECT_EQ(turn(-1, 100), 100);
    EXPECT_EQ(turn(-0.5f, 100), 100);  // A touchpad
    EXPECT_EQ(turn(-0.5f, 100), 200);
    EXPECT_EQ(turn(2, 100), 100);
    EXPECT_EQ(turn(5, 100), 0);
    list->discreteMagnet = false;
    // The list stands at 0 here, so this is the way of one lone notch.
    const float slowly = turn(-1, 100);
    for (int i = 0; i < 10; ++i)
        turn(-1, 3);
    Frame(100);
    // Ten lone notches would give 10 times that way. With three frames between them they have to
    // give more than 15 times.
    EXPECT_GT(list->ScrollPosition() - slowly, 15 * slowly);
    // Rows can be clicked while they still move.
    turn(1, 2);
    EXPECT_FALSE(list->ScrollMousePriority());
}

TEST_F(ListControlTest, DragsResistBeyondTheEnds) {
    Fill(1, 10, 100);
    Frame();
    list->OnMove({100, 200}, {0, -60});
    EXPECT_EQ(list->ScrollPosition(), -60);  // The step that leaves is still whole.
    list->OnMove({100, 200}, {0, -100});
    // The list is 60 beyond its start, so a drag counts for 0.5 - 60 / 300 = 0.3 of its length:
    // 100 points move it by 30, to -90.
    EXPECT_FLOAT_EQ(list->ScrollPosition(), -60 - 100 * (0.5f - 60 / 300.0f));
    list->OnMove({100, 200}, {0, -1000});
    list->OnMove({100, 200}, {0, -1000});
    const float furthest = list->ScrollPosition();
    list->OnMove({100, 200}, {0, -1000});
    EXPECT_EQ(list->ScrollPosition(), furthest);
    // Letting go without speed sends the list back to its start.
    list->OnSlide({100, 200}, {0, 0}, 0.02f);
    Frame(200);
    EXPECT_EQ(list->ScrollPosition(), 0);
}

TEST_F(ListControlTest, ShortContentStaysWhereItIs) {
    Fill(1, 2, 100);
    Frame();
    // Two rows of 100 leave 100 of the 300 points free, so there is nowhere to scroll to and
    // neither the drag nor the fling has an effect.
    list->OnMove({100, 200}, {0, 50});
    list->OnSlide({100, 200}, {0, 50}, 0.02f);
    Frame(2);
    EXPECT_EQ(list->ScrollPosition(), 0);
    EXPECT_EQ(Calls(), "+0.0 +0.1");
}

TEST_F(ListControlTest, LiesOnItsSide) {
    Fill(1, 10, 60);
    list->Dimension = 0;
    Frame();
    EXPECT_EQ(Calls(), "+0.0 +0.1");
    // Along x the signs are turned round: a drag to the left goes forward, where along y it is a
    // drag upwards.
    list->OnMove({100, 200}, {-70, 0});
    Frame();
    EXPECT_EQ(list->ScrollPosition(), 70);
    // Row 2 starts at 120, which is 50 into the view after scrolling by 70. From the left edge at
    // -50, its middle is 50 + 30 further on.
    EXPECT_EQ(list->GetItem(0, 2)->position.x, -50 + 50 + 30);
}

TEST_F(ListControlTest, TapsFindHeadersBeforeRows) {
    Fill(1, 2, 100);
    list->header = 50;
    Frame();
    Calls();
    // The list's upper edge is at 350.
    const std::pair<float, const char*> cases[] = {
        {340, "tap 0"}, {250, "tap 0.0"}, {101, "tap 0.1"}, {60, "tap beside"}};
    for (const auto& [y, call] : cases) {
        list->OnClick({100, y});
        EXPECT_EQ(Calls(), call);
    }
    // A tap on a quick glide only stops it.
    Fill(1, 50, 100);
    list->ResetContent();
    Frame();
    Calls();
    list->ScrollToPos(3000, true, false);
    Frame(2);
    Calls();
    const float stopped = list->ScrollPosition();
    list->OnClick({100, 250});
    EXPECT_EQ(Calls(), "");
    EXPECT_EQ(list->ScrollPosition(), stopped);
    list->OnClick({100, 250});
    EXPECT_THAT(Calls(), testing::StartsWith("tap 0."));
}

TEST_F(ListControlTest, StaysAtItsPlaceWhenContentBehindChanges) {
    Fill(1, 1000, 100);
    Frame();
    list->ScrollToPos(50'030, false, false);
    Frame(2);
    Calls();
    for (const float space : {100.0f, 150.0f}) {
        list->rows[0].resize(800);
        list->rows[0][501] = space;
        // The view starts in row 500, so every change from row 501 on lies behind it and the sum
        // of the spaces before it stays the same.
        list->ResetContent(0, 501);
        Frame(5);
        EXPECT_EQ(list->ScrollPosition(), 50'030);
    }
    // Fewer rows than it had scrolled past
    Fill(1, 10, 100);
    list->SimpleResetContent();
    Frame(300);
    // Ten rows end at 1000, so the list has to come back to 700, where rows 7, 8 and 9 fill the
    // view.
    EXPECT_EQ(list->ScrollPosition(), 700);
    EXPECT_EQ(list->VisibleItems().size(), 3);
}

TEST_F(ListControlTest, BadAnswersAreLoggedAndCountAsNothing) {
    Fill(1, 4, 100);
    list->rows[0][1] = -20;
    list->rows[0][2] = std::numeric_limits<float>::quiet_NaN();
    Log::Capture log;
    Frame(2);
    EXPECT_EQ(log.Texts(LogLevel::Error).size(), 2);
    // Both bad spaces count as 0, which leaves 100 + 100. Two frames pass, yet each is logged
    // once.
    EXPECT_EQ(list->TotalSpace(), 200);
}

}  // namespace
}  // namespace Corvane::Interface
