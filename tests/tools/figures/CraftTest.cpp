/*
 * Reads the spacecraft from the content folder and checks that three of them, found by tag, have
 * the right day of landing, whether they stayed there or returned.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "astronomy/time/DateText.h"
#include "engine/runtime/Runtime.h"
#include "tools/figures/Figures.h"

using namespace Corvane::Figures;

TEST(Craft, TellWhenTheyLandedAlsoIfTheyCameBack) {
    const Engine::Runtime runtime;
    const std::vector<Craft> all = ReadCraft("content");
    const struct {
        const char *tag, *landing;
    } cases[] = {{"196905903", "1969-07-20"},   // Apollo 11
                 {"197007201", "1970-09-20"},   // Luna 16
                 {"201107001", "2012-08-06"}};  // Curiosity
    for (const auto& [tag, landing] : cases) {
        const auto craft = std::ranges::find(all, tag, &Craft::tag);
        ASSERT_NE(craft, all.end()) << tag;
        // Compared exactly: a landing that carried a time of day would differ from the parsed
        // date.
        EXPECT_EQ(craft->landing, Corvane::Astronomy::ParseDate(landing)) << tag;
    }
}
