/*
 * Compares figures, temperatures and dates, written by one FigureWriter for each language, with
 * the exact text expected, including spaces that don't break.
 */
#include "tools/texts/FigureWriter.h"

#include <gtest/gtest.h>

using Corvane::Texts::FigureWriter;

TEST(FigureWriter, WritesFiguresAsEachLanguageDoes) {
    // The last pattern joins an amount and its unit. The word "million" isn't in these tables: {0}
    // already holds "150 million" or "150 millones".
    const FigureWriter english("en", {{"km", "km"}, {"kg", "kg"}, {"millions", "{0} {1}"}});
    const FigureWriter spanish("es", {{"km", "km"}, {"millions", "{0} de {1}"}});
    const FigureWriter german("de", {{"kg", "kg"}}), french("fr", {});
    // Julian days begin at noon, so dates that end in .5 stand for midnight.
    const std::pair<std::string, const char*> cases[] = {
        {english.Quantity(6371, "km", 5), "6,371\u00A0km"},
        {english.Quantity(149.598e6, "km", 4), "150 million km"},
        {spanish.Quantity(149.598e6, "km", 4), "150 millones de km"},
        {english.LargeQuantity(5.9722e24, "kg"), "5.97\u00A0×\u00A010²⁴\u00A0kg"},
        {german.LargeQuantity(5.9722e24, "kg"), "5,97\u00A0·\u00A010²⁴\u00A0kg"},
        {english.LargeQuantity(722, "kg"), "722\u00A0kg"},
        {english.Hours(24.6229), "24 hr, 37 min"},
        {english.Hours(1407.6), "58.6 days"},
        {english.Temperatures(-153, 20, true), "-243\u00A0… 68°F"},
        {english.Date(2443391.5), "5 September 1977"},
        {german.Date(2443391.5), "5. September 1977"},
        {french.Date(2443391.5), "5 septembre 1977"},
        {french.Date(2443387.5), "1ᵉʳ septembre 1977"}};
    for (const auto& [text, expected] : cases)
        EXPECT_EQ(text, expected);
}
