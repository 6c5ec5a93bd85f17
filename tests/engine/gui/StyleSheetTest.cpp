/*
 * Checks how a style sheet is rewritten before use: variables are replaced by their values,
 * comments and unusable declarations go, and sheets that would grow or nest without bound are cut
 * down.
 */
#include "engine/gui/StyleSheet.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "tests/support/Repeated.h"

namespace Engine {
namespace {

TEST(StyleSheet, PutsTheValuesOfVariablesIn) {
    // Of two definitions the first wins. A declaration whose variable has no value, or names
    // itself, is dropped while its semicolon stays. The semicolon inside "url(...)" separates
    // nothing.
    const std::pair<const char*, const char*> cases[] = {
        {"a{color:red}", "a{color:red}"},
        {":root{--x:#123} a{color:var(--x)}", ":root{} a{color:#123}"},
        {":root{--x:#123;--x:#456} a{color:var( --x , red)}", ":root{;} a{color:#123}"},
        {"a{color:var(--none, var(--other, blue));margin:0}", "a{color:blue;margin:0}"},
        {"a{color:var(--none);margin:0}", "a{;margin:0}"},
        {":root{--x:var(--x)} a{color:var(--x)}", ":root{} a{}"},
        {"a{background:url(data:image/png;base64,AA=)}",
         "a{background:url(data:image/png;base64,AA=)}"},
        {"a{background-color:inherit;color:inherit}", "a{;color:inherit}"},
        {"a{color:var(--x", "a{"},
        {"a{/* } */color:red}/**/b{/*", "a{ color:red} b{"},
    };
    for (const auto& [sheet, expected] : cases) {
        // New for each sheet, so definitions don't carry over to the next case.
        StyleVariables variables;
        EXPECT_EQ(SimplifyStyleSheet(sheet, variables), expected);
    }
}

TEST(StyleSheet, LeavesOutWhatTakesAllMemory) {
    // Written out in full, the last variable would hold 30 to the power of 7, about 21.9 billion,
    // uses of the first.
    std::string powers = "--0:;";  // Each names the one before thirty times.
    for (int i = 1; i < 8; ++i)
        powers += fmt::format("--{}:{};", i, Repeated(30, fmt::format("var(--{})", i - 1)));
    // The eight semicolons are what remains of the eight definitions. An overlong chain of nested
    // selectors loses just its selector, while an equally long list with commas stays whole.
    const std::pair<std::string, std::string> cases[] = {
        {Repeated(10'000, "@media screen{"), ""},
        {Repeated(10'000, "@media screen{/*}*/"), ""},
        {"a{color:" + Repeated(10'000, "("), ""},
        {Repeated(500'000, "b{}"), ""},
        {powers + "a{color:var(--7)}", ";;;;;;;;a{}"},
        {Repeated(10'000, "a ") + "{color:red}b{color:blue}", "{color:red}b{color:blue}"},
        {Repeated(10'000, "a,") + "b{color:red}", Repeated(10'000, "a,") + "b{color:red}"},
    };
    for (const auto& [sheet, expected] : cases) {
        StyleVariables variables;
        EXPECT_EQ(SimplifyStyleSheet(sheet, variables), expected) << sheet.substr(0, 20);
    }
}

}  // namespace
}  // namespace Engine
