/*
 * Checks that each call to the search index answers its callback with false before it returns, as
 * there is no index to ask.
 */
#include "services/engagement/Spotlight.h"

#include <gtest/gtest.h>

#include "engine/runtime/Runtime.h"

using Corvane::Spotlight;

// Nobody may wait for an index that isn't there.
TEST(Spotlight, SaysAtOnceThatThereIsNone) {
    const Engine::Runtime runtime;
    Spotlight& spotlight = *Spotlight::Instance();
    std::string answers;
    const auto note = [&](bool status) { answers += status ? "yes " : "no "; };
    EXPECT_FALSE(spotlight.CheckAvailability(note));
    spotlight.IndexItems({Spotlight::Item()}, note);
    spotlight.DeleteItems({"Mars"}, note);
    spotlight.DeleteAllItems(note);
    // Without a callback the call must do no harm and adds no answer, hence four below.
    spotlight.DeleteAllItems(nullptr);
    EXPECT_EQ(answers, "no no no no ");
    EXPECT_EQ(Spotlight::Item().Domain, "com.corvane.kelvara2.searchobjects");
}
