/*
 * Checks how the active language is chosen, from which folders string tables are read and how a
 * mapper overrides single texts. The fixture writes tables into a temporary folder and starts a
 * new runtime over it, so tables must be written before the lookup that needs them. Lookups can
 * themselves change state: they may switch the active language or drop a stored choice.
 */
#include "ui/texts/Localization.h"

#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Runtime.h"
#include "foundation/device/LaterServices.h"
#include "foundation/device/Paths.h"
#include "foundation/device/PlayerPrefsEx.h"
#include "tests/support/TemporaryFolder.h"

using namespace Corvane;

namespace {

constexpr const char* Choice = "UserSelectedLanguage";

class LocalizationTest : public testing::Test {
protected:
    void Write(const std::string& file, const std::string& text) {
        Engine::Files::WriteAtomically(folder_ / file, text);
    }
    /// Another run of the program with the same files.
    void Restart(const std::string& locale) {
        // The old runtime has to go first: the assignment below would build the new one while the
        // old one was still alive.
        runtime_.reset();
        Engine::Application::SetFolders({.content = folder_ / "content",
                                         .data = folder_ / "data",
                                         .cache = folder_ / "cache",
                                         .config = folder_ / "config"});
        Engine::Options options;
        options.locale = locale;
        runtime_ = std::make_unique<Engine::Runtime>(options);
        Paths::InitEngineApplicationPaths();
    }

    TemporaryFolder folder_;
    std::unique_ptr<Engine::Runtime> runtime_;
};

TEST_F(LocalizationTest, TheLanguageFollowsThePersonAndThenTheDevice) {
    struct Case {
        const char *locale, *choice, *active, *path;
    };
    // A stored choice beats the device: "de_DE" with "pt-BR" gives "pt". An unknown choice such as
    // "xx" leads to English, not back to the device's German.
    const Case cases[] = {
        {"de_AT", "", "de", "de"},       {"zh_HK", "", "zh_TW", "zh"},
        {"zh_SG", "", "zh_CN", "zh_CN"}, {"pt_BR", "", "pt", "pt"},
        {"ar_EG", "", "en", "en"},       {"de_DE", "ja", "ja", "ja"},
        {"de_DE", "pt-BR", "pt", "pt"},  {"de_DE", "xx", "en", "en"},
    };
    for (const Case& c : cases) {
        Restart(c.locale);
        // Without this a case with an empty choice could inherit one from an earlier run.
        PlayerPrefsEx::DeleteKey(Choice);
        if (*c.choice)
            PlayerPrefsEx::SetString(Choice, c.choice);
        EXPECT_EQ(Localization::activeLanguage(), c.active) << c.locale;
        EXPECT_EQ(Localization::ActiveLanguagePath(), c.path);
        // Only the first two letters are compared, so "zh_TW" asks just for a culture that starts
        // with "zh".
        EXPECT_TRUE(Localization::RegionCultureInfo().Name().starts_with(
            std::string(c.active).substr(0, 2)));
    }
    // This relies on "xx" being the last case: reading the active language has removed the key.
    EXPECT_FALSE(PlayerPrefsEx::HasKey(Choice)) << "a choice that doesn't exist is forgotten";
}

TEST_F(LocalizationTest, TablesComeFromThreePlacesWithEnglishBehindThem) {
    Write("content/resources/Localization/de_main.strings", R"("SUN" = "Sonne";)");
    Write("content/resources/Localization/en_common.strings", R"("OK" = "OK!";)");
    Write("content/data/Localization/en_name.strings", R"("MARS" = "Mars!";)");
    Write("data/Localization/de_info.strings", R"("ICE" = "Eis";)");
    // The value is missing here, so "MOON" has to come from the table of the same name in
    // content/data.
    Write("content/resources/Localization/de_events.strings", R"("MOON" = )");
    Write("content/data/Localization/de_events.strings", R"("MOON" = "Mond";)");
    struct Case {
        const char *key, *table, *text, *languageAfterwards;
    };
    // An empty table name finds "SUN" in the main table, and a key without a text comes back as
    // itself. "OK" is found in English while German stays active, but the tables "name" and
    // "nowhere" switch the language to English.
    const Case cases[] = {
        {"SUN", "", "Sonne", "de"},       {"NONE", "main", "NONE", "de"},
        {"OK", "common", "OK!", "de"},    {"ICE", "info", "Eis", "de"},
        {"MOON", "events", "Mond", "de"},  // the built-in file is broken
        {"MARS", "name", "Mars!", "en"},   // a package without this language
        {"KEY", "nowhere", "KEY", "en"},
    };
    for (const Case& c : cases) {
        const Engine::Log::Capture log;
        // Each case needs a fresh start, because the lookup before it may have changed the active
        // language.
        Restart("de_DE");
        EXPECT_EQ(Localization::Localize(c.key, c.table), c.text);
        EXPECT_EQ(Localization::activeLanguage(), c.languageAfterwards) << c.table;
    }
}

class Experiment : public ILocalizationMapper {
public:
    bool MapTag(const std::string&, std::string&) override { return false; }
    std::vector<std::pair<std::string, std::string>> AllKeys() override { return keys; }
    Engine::Subscription OnMappingUpdated(std::function<void()> handler) override {
        return updated.Add(std::move(handler));
    }

    std::vector<std::pair<std::string, std::string>> keys;
    Engine::Event<> updated;
};

TEST_F(LocalizationTest, AMapperReplacesTexts) {
    Write("content/resources/Localization/en_main.strings", R"("A" = "a"; "B" = "b";)");
    Restart("en_US");
    Localization::Install();
    // Texts are asked for through LaterServices, so the test also depends on Install having
    // connected it to Localization.
    const auto text = [](const char* key) { return LaterServices::Current().Localize(key, ""); };
    EXPECT_EQ(text("A"), "a");
    const auto experiment = std::make_shared<Experiment>();
    experiment->keys = {{"A", "new"}, {"B", ""}, {"C", "c"}};
    Localization::SetLocalizationMapper(experiment);
    // Setting a mapper changes nothing yet; its keys are taken when it raises its event.
    EXPECT_EQ(text("A"), "a");
    experiment->updated.Raise();
    // An empty replacement counts, so "B" becomes "", and "C" is added though no table has it:
    // "new" + "" + "c".
    EXPECT_EQ(text("A") + text("B") + text("C"), "newbc");
    Localization::SetLocalizationMapper(nullptr);
    experiment->keys = {{"A", "later"}};
    experiment->updated.Raise();
    // Without a mapper the texts already replaced stay, but a later event of the old one is no
    // longer heard.
    EXPECT_EQ(text("A"), "new");
}

}  // namespace
