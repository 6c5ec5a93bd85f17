#include "engine/runtime/Options.h"

#include <gtest/gtest.h>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"

namespace Engine {

TEST(Options, SayWhatIsAllowedInPlaceOfABadValue) {
    const std::pair<std::vector<std::string>, std::string> cases[] = {
        {{"--size", "0x5"}, "--size: expected WxH, got \"0x5\""},
        {{"--size"}, "--size: expected WxH, got nothing"},
        {{"--locale=x"}, "--locale: expected de_DE, got \"x\""},
        {{"--time-zone", "Mars/Base"}, "--time-zone: expected NAME, got \"Mars/Base\""},
        {{"--now", "2026-02-30"}, "--now: expected 2026-03-01T12:00:00Z, got \"2026-02-30\""},
        {{"--frame-time", "nan"}, "--frame-time: expected SECONDS, got \"nan\""},
        {{"--offline=1"}, "--offline takes no value"},
        {{"mars"}, "unknown option \"mars\"; --help lists those there are"}};
    for (const auto& [arguments, message] : cases) {
        try {
            Options::Parse(arguments);
            ADD_FAILURE() << "no error, expected: " << message;
        } catch (const ArgumentError& error) {
            EXPECT_EQ(error.what(), message);
        }
    }
}

TEST(Options, TakeValuesBehindABlankOrAnEqualsSign) {
    const Options options =
        Options::Parse({"--size=320x200", "--locale", "de_DE.UTF-8", "--set", "Greeting=a=b"});
    EXPECT_EQ(options.size, std::pair(320, 200));
    EXPECT_EQ(options.locale, "de_DE.UTF-8");
    EXPECT_EQ(options.settings.front(), (std::pair<std::string, std::string>("Greeting", "a=b")));
}

TEST(Options, OpenTheProgramWithoutLinksAndShortcutsOfOthers) {
    const std::pair<std::string, bool> cases[] = {
        {"--link=kelvara2://select/typeID=2&objectID=6", true},
        {"--link=kelvara2edu://", true},
        {"--link=https://example.org/kelvara2://", false},
        {"--link=kelvara2:news", false},
        {"--link=kelvara2://news/\xC3\xA9", true},
        {"--link=kelvara2://news/\xE9", false},
        {"--shortcut=com.corvane.kelvara2.Sun", true},
        {"--shortcut=com.corvane.kelvara2.Moon", false},
        {"--shortcut=com.example.Sun", false},
        {R"(--notification={"KLV2_CalendarEventID": "event"})", true},
        {"--notification=event", false},
        {"--notification=" + std::string(100'000, '['), false}};
    for (const auto& [argument, isTaken] : cases) {
        const Log::Capture log;
        const Launch launch = Options::Parse({argument}).launch;
        const std::string value = argument.substr(argument.find('=') + 1);
        EXPECT_EQ(launch.link + launch.shortcut + launch.notification, isTaken ? value : "");
        EXPECT_EQ(log.Texts(LogLevel::Warning).size(), isTaken ? 0u : 1u) << argument;
    }
}

}  // namespace Engine
