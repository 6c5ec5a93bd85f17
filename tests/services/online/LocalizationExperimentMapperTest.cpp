/*
 * Checks that wordings from a server replace texts according to the variant chosen for an
 * experiment, and that they still do so in a later run.
 */
#include "services/online/LocalizationExperimentMapper.h"

#include "foundation/device/PlayerPrefsEx.h"
#include "tests/services/ServiceTest.h"

using Corvane::Service::LocalizationExperimentMapper;
namespace Localization = Corvane::Localization;

TEST_F(ServiceTest, OtherWordingsReplaceTextsForGood) {
    const Engine::Log::Capture log;
    server_.Server().Serve("/wordings.json", R"([
        {"experiment": "a", "tags": {"MENU": [{"en": "First"}, {"en": "Second", "de": "Zweitens"}],
                                     "SEARCH": [{"de": "x"}, {"ja": "y"}]}},
        {"experiment": "sizes", "tags": {"SETTINGS": [{"en": "1"}], "MENU_NEWS": []}},
        7, {"experiment": "", "tags": {"SETTINGS": [{"en": "2"}]}}])");
    // Chooses index 1 of experiment "a" in advance, so no chance is involved: MENU becomes
    // "Second", while SEARCH gets a variant with Japanese only and keeps its text.
    Corvane::PlayerPrefsEx::SetInt("TextExperimenta", 1);
    const std::string search = Localization::Localize("SEARCH");
    const std::string settings = Localization::Localize("SETTINGS");
    const auto mapper =
        std::make_shared<LocalizationExperimentMapper>(server_.Url("/wordings.json"));
    Localization::SetLocalizationMapper(mapper);
    EXPECT_TRUE(StepUntil([] { return Localization::Localize("MENU") == "Second"; }));
    EXPECT_EQ(Localization::Localize("SEARCH"), search) << "neither in this language nor English";
    // All three entries for SETTINGS or around it are refused: "sizes" has one variant for one tag
    // and none for the other, 7 is no object, and the last has no name.
    EXPECT_EQ(Localization::Localize("SETTINGS"), settings);
    EXPECT_TRUE(log.Contains(Engine::LogLevel::Error, "sizes  must have same"));

    Restart("de_DE");
    Localization::SetLocalizationMapper(std::make_shared<LocalizationExperimentMapper>(""));
    EXPECT_EQ(Localization::Localize("MENU"), "Zweitens") << "without a server";
}
