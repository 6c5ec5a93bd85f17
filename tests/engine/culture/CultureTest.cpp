#include "engine/culture/Culture.h"

#include <gtest/gtest.h>

#include <limits>

#include "engine/core/Errors.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/DeviceProfile.h"

namespace Engine {

TEST(Culture, RoundsHalvesAwayFromZeroOnTheShortestText) {
    struct Case {
        double value;
        const char* pattern;
        const char* expected;
    };
    const Case cases[] = {
        {0.25, "0.0", "0.3"},
        {-0.25, "0.0", "-0.3"},
        {1.005, "0.00", "1.01"},
        {0.5, "0", "1"},
        {2.5, "F0", "3"},
        {9.96, "0.0", "10.0"},
        {999.999, "F2", "1000.00"},
        {-0.04, "0.0", "0.0"},
        {-0.0, "", "0"},
        {0.04, "0.##", "0.04"},
        {0.004, "0.##", "0"},
        {1.5, "0.##", "1.5"},
        {7, "00", "07"},
        {1234.5678, "0.###", "1234.568"},
        {0, "F4", "0.0000"},
        {1e20, "0", "100000000000000000000"},
        {0.1 + 0.2, "", "0.30000000000000004"},
        {1e20, "", "1E+20"},
        {-1.25e-7, "", "-1.25E-07"},
        {149597870.7, "", "149597870.7"},
    };
    for (const Case& c : cases)
        EXPECT_EQ(Culture::Invariant().FormatNumber(c.value, c.pattern), c.expected)
            << c.value << " with " << c.pattern;
    EXPECT_EQ(Culture::Invariant().FormatNumber(std::numeric_limits<double>::quiet_NaN(), "0.0"),
              "NaN");
}

TEST(Culture, TakesTheShortestTextOfEachType) {
    const Culture culture = Culture::Invariant();
    EXPECT_EQ(culture.FormatNumber(0.1f), "0.1");
    EXPECT_EQ(culture.FormatNumber(0.35f, "0.0"), "0.4");  // As a double it lies below the half.
    EXPECT_EQ(culture.FormatNumber(1200, "0.0"), "1200.0");
    EXPECT_EQ(culture.FormatNumber(std::numeric_limits<int64_t>::min()), "-9223372036854775808");
}

TEST(Culture, WritesNumbersAndDatesOfEachLanguage) {
    const DateTime time(2024, 3, 5, 15, 6, 7);
    struct Case {
        const char* culture;
        const char* pattern;
        const char* expected;
    };
    const Case cases[] = {
        {"en-US", "MMM d, yyyy h:mm tt", "Mar 5, 2024 3:06 PM"},
        {"en-US", "MMM d, yyyy H:mm", "Mar 5, 2024 15:06"},
        {"en-US", "yyyy-MMM-dd hh:mm:ss", "2024-Mar-05 03:06:07"},
        {"en-US", "d", "3/5/2024"},
        {"en-US", "t", "3:06 PM"},
        {"en-US", "D", "Tuesday, March 5, 2024"},
        {"de-DE", "d MMMM", "5 März"},
        {"de-DE", "d", "05.03.2024"},
        {"de-DE", "t", "15:06"},
        {"ru-RU", "d MMMM", "5 марта"},
        {"ru-RU", "MMMM yyyy", "март 2024"},
        {"ar-EG", "dd.MM.yyyy", "05.03.2024"},
        {"th-TH", "yyyy", "2024"},
    };
    for (const Case& c : cases)
        EXPECT_EQ(Culture::Named(c.culture).FormatDate(time, c.pattern), c.expected)
            << c.culture << " with " << c.pattern;
    EXPECT_EQ(Culture::Invariant().FormatDate(time, "d"), "03/05/2024");
    EXPECT_EQ(Culture::Invariant().FormatDate(DateTime(1500, 3, 1), "d MMMM yyyy"), "1 March 1500");
    EXPECT_EQ(Culture::Named("de").FormatNumber(1234.5, "0.0"), "1234,5");
    EXPECT_EQ(Culture::Named("de").FormatGrouped(384400.25), "384.400,25");
    EXPECT_EQ(Culture::Named("ar-EG").FormatGrouped(-0.5).back(), '5') << "Western digits";
}

TEST(Culture, OrdersWordsAndChangesCase) {
    EXPECT_LT(Culture::Invariant().Compare("Äpfel", "Birne"), 0);
    EXPECT_LT(Culture::Named("de").Compare("Öl", "Zeit"), 0);
    EXPECT_GT(Culture::Named("sv").Compare("Öl", "Zeit"), 0);
    EXPECT_EQ(Culture::Named("tr").ToUpper("i"), "İ");
    EXPECT_EQ(Culture::Invariant().ToUpper("ß straße é"), "SS STRASSE É");
}

TEST(Culture, FollowsTheDeviceUntilItIsSet) {
    DeviceProfile::Current().SetLocale("de_AT.UTF-8");
    EXPECT_EQ(Culture::Current().Name(), "de-AT");
    Culture::SetCurrent(Culture::Invariant());
    EXPECT_EQ(Culture::Current().Name(), "");
    Application::RunResetActions();
    EXPECT_NE(Culture::Current().Name(), "");
}

TEST(Culture, RefusesUnknownLanguages) {
    for (const char* name : {"US", "xx-YY", "", "../../etc"})
        EXPECT_THROW(Culture::Named(name), ArgumentError) << name;
}

}  // namespace Engine
