/*
 * Checks the help pages and the feedback device against the program's own content, with a local
 * server for newer questions. A test begins with Restart, which makes a fresh runtime over the
 * same data, cache and config folders, so whatever one run stored is met by the next. Newer
 * questions take the path Serve, Restart with the server's address, Refresh, and FirstQuestion
 * then shows which set is in use.
 */
#include <gmock/gmock.h>

#include "engine/assets/ZipArchive.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "foundation/device/Device.h"
#include "foundation/device/Paths.h"
#include "foundation/threads/Dispatcher.h"
#include "tests/support/HttpTestServer.h"
#include "tests/support/StepUntil.h"
#include "tests/support/TemporaryFolder.h"
#include "tests/ui/menu/MenuHost.h"
#include "ui/menu/MenuBuilder.h"
#include "ui/menu/help/CustomProvider.h"
#include "ui/menu/help/FAQProvider.h"
#include "ui/menu/help/FeedbackEngine.h"
#include "ui/texts/Localization.h"
#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/widgets/ListItem.h"

using namespace Corvane;
using Interface::Menu::MenuBuilder;
using Interface::Menu::SectionDescription;
using testing::ElementsAre;

namespace {

class Help : public testing::Test {
protected:
    /// Another run of the program in a language, with what earlier runs left.
    void Restart(const std::string& locale, const std::string& server = "") {
        // The old runtime has to go before the folders change. Without this line the assignment
        // below would build the new one while the old one still lived.
        runtime_.reset();
        Engine::Application::SetFolders({.content = content_,
                                         .data = folder_ / "data",
                                         .cache = folder_ / "cache",
                                         .config = folder_ / "config"});
        Engine::Options options;
        options.locale = locale;
        options.settings.emplace_back("ServerURL", server);
        runtime_ = std::make_unique<Engine::Runtime>(options);
        Dispatcher::Instance()->Ensure();
        Paths::InitEngineApplicationPaths();
    }

    // Builds the page anew under a fresh node, so each call shows the questions as they are at
    // that moment.
    std::vector<SectionDescription> OpenFAQ() {
        return FAQProvider::CreateFAQ(host_, MenuBuilder::Instance(), Engine::Node::Create("List"));
    }

    /// The first question as people read it, without its colour.
    std::string FirstQuestion() {
        const auto sections = OpenFAQ();
        if (sections.empty())
            return "no page";
        const std::string text = TextOf(sections[0], 0);
        // With the first > at 8 and the closing tag at 13, begin is 9 and four characters are
        // returned. Without any > the sum wraps from npos to 0, so text without colour comes back
        // whole.
        const size_t begin = text.find('>') + 1;
        return text.substr(begin, text.find("</color>") - begin);
    }

    static std::string TextOf(const SectionDescription& section, size_t row) {
        // A row that isn't a list item, or a number past the end, throws and fails the test
        // instead of giving an empty text.
        return dynamic_cast<Interface::ListItem&>(*section.Items.at(row)->Control()).Text();
    }

    /// The program's content without one file of questions.
    void HideQuestions(const std::string& file) {
        namespace fs = std::filesystem;
        // Rebuilds one level of the content from links, but makes the folder named own a real one,
        // so that things inside it can differ.
        const auto linkAllBut = [this](const std::string& folder, const std::string& own) {
            fs::create_directories(content_ / folder / own);
            for (const auto& entry : fs::directory_iterator("content/" + folder))
                if (const fs::path name = entry.path().filename(); name != own)
                    fs::create_symlink(fs::absolute(entry), content_ / folder / name);
        };
        // The lambda reads content_ when it is called, so the new path has to be set first. It
        // takes effect for the program at the next Restart.
        content_ = folder_ / "content";
        linkAllBut("", "data");
        linkAllBut("data", "faq");
        // Copied rather than linked: removing a file through a linked folder would delete it from
        // the program's real content.
        fs::copy("content/data/faq", content_ / "data/faq");
        fs::remove(content_ / "data/faq" / file);
    }

    /// An archive as the server has it, and the answer of the program to it.
    void Serve(const std::string& bytes) {
        // The address is the name given to PrepareFAQ, between /FAQ/ and faq.zip, which is why two
        // endings run together in it.
        server_.Serve("/FAQ/Kelvara2/v1/faq.jsonfaq.zip", bytes);
    }
    /// Until the log has these words.
    void Refresh(const std::string& lastWords) {
        // Must exist before the request is made, or words logged at once would be missed. Info and
        // Error are both watched because some tests wait for a failure.
        const Engine::Log::Capture log;
        FAQProvider::PrepareFAQ("Kelvara2/v1/faq.json");
        EXPECT_TRUE(StepUntil([&] {
            return log.Contains(Engine::LogLevel::Info, lastWords) ||
                   log.Contains(Engine::LogLevel::Error, lastWords);
        })) << lastWords;
    }

    std::filesystem::path content_ = "content";
    TemporaryFolder folder_;
    HttpTestServer server_;
    // Declared after the folder and the server, so it is destroyed before them and can still use
    // both while it ends.
    std::unique_ptr<Engine::Runtime> runtime_;
    MenuHost host_;
};

// The entries hold keys, and the words come from the strings file of a language. The second
// question is a number, which must not spoil the first.
const std::string Questions = R"({"FAQ": [ {"question": "Q1", "answer": "A1"}, {"question": 5} ]})";

}  // namespace

TEST_F(Help, QuestionsAreThereInEachLanguageWithoutANetwork) {
    const std::pair<const char*, const char*> cases[] = {
        {"en_US", "Why are the planets so small?"},
        {"de_DE", "Warum sind die Planeten so klein?"},
        {"zh_TW", "行星為什麼這麼小？"},
        {"zh_CN", "行星为什么这么小？"}};
    for (const auto& [locale, question] : cases) {
        Restart(locale);
        EXPECT_EQ(FirstQuestion(), question);
        EXPECT_EQ(FirstQuestion(), question) << "the second time";
        // Chinese keeps the whole locale, since zh_TW and zh_CN have different texts; elsewhere
        // two letters are enough, so de_DE becomes de.
        EXPECT_EQ(Localization::activeLanguage(),
                  std::string(locale).substr(0, *locale == 'z' ? 5 : 2));
        // The questions come from the program's content; showing them must not leave files where a
        // server's would be kept.
        EXPECT_TRUE(std::filesystem::is_empty(FAQProvider::LocalizationDir()));
    }
}

TEST_F(Help, EnglishStandsInForAMissingLanguageAndStaysOutOfTheWay) {
    HideQuestions("de_faq.strings");
    Restart("de_DE");
    EXPECT_EQ(FirstQuestion(), "Why are the planets so small?");
    EXPECT_EQ(Localization::Localize("SEARCH"), "Suchen") << "only the questions are English";
    content_ = "content";
    Restart("de_DE");
    EXPECT_EQ(FirstQuestion(), "Warum sind die Planeten so klein?");
}

TEST_F(Help, ATapLeadsFromAQuestionToItsAnswerAndBack) {
    Restart("en_US");
    const auto sections = OpenFAQ();
    ASSERT_EQ(sections.size(), 1u);
    const auto& rows = sections[0].Items;
    ASSERT_EQ(rows.size(), 20u);
    EXPECT_EQ(FAQProvider::FAQItemsCount(), 10);
    // Ten questions are followed by their ten answers, so the answer to row 2 is row 2 + 10 = 12.
    // An answer leads back to the top of the list, row 0, not to its question. Names count from 1,
    // hence q3 and a3.
    for (const size_t row : {2, 12}) {
        auto& control = dynamic_cast<Interface::ListItem&>(*rows[row]->Control());
        control.OnButtonClick.Raise(control);
    }
    EXPECT_THAT(host_.calls, ElementsAre("ScrollToRow 12", "ScrollToRow 0"));
    EXPECT_EQ(rows[2]->Name() + rows[12]->Name(), "q3a3");
    EXPECT_GT(rows[12]->Space(), 2 * rows[2]->Space()) << "a wrapped answer takes its room";
}

TEST_F(Help, AServersQuestionsStayUntilNewerOnesCome) {
    const std::string german = R"("Q1" = "Neu?"; "A1" = "Ja.";)";
    Serve(Engine::ZipArchive::Pack({{"faq.json", Questions}, {"de_faq.strings", german}}));
    Restart("de_DE", server_.Url());
    Refresh("FAQExtracted Extracted");
    EXPECT_EQ(FirstQuestion(), "Neu?");

    Restart("de_DE");  // without the server
    EXPECT_EQ(FirstQuestion(), "Neu?");
    // The archive holds German strings only, so Japanese is taken from the program's content
    // although newer questions are stored.
    Restart("ja_JP");
    EXPECT_EQ(FirstQuestion(), "惑星はなぜこんなに小さいのですか？")
        << "a language that the server lacks";

    // What can't be used changes nothing, least of all the program's language.
    const std::string whole = Engine::ZipArchive::Pack({{"faq.json", Questions}});
    std::string damaged = whole;
    // The name has 8 bytes, so this flips one bit 4 bytes after its end. The length stays the
    // same, unlike in the archive that is cut in half.
    damaged[whole.find("faq.json") + 12] ^= 1;
    // The first two fail as archives. The other two are whole archives with unusable contents:
    // strings that break off after the equals sign, and a list without its FAQ entry.
    const std::pair<std::string, const char*> broken[] = {
        {damaged, "FAQExtracted ErrorBadArchive"},
        {whole.substr(0, whole.size() / 2), "FAQExtracted ErrorUndefined"},
        {Engine::ZipArchive::Pack({{"faq.json", Questions}, {"de_faq.strings", "\"Q1\" = "}}),
         "FAQ extract exception"},
        {Engine::ZipArchive::Pack({{"faq.json", "{}"}, {"de_faq.strings", "\"Q1\" = \"?\";"}}),
         "FAQ extract exception"}};
    for (const auto& [bytes, lastWords] : broken) {
        Serve(bytes);
        Restart("de_DE", server_.Url());
        Refresh(lastWords);
        EXPECT_EQ(FirstQuestion(), "Neu?");
        EXPECT_EQ(Localization::activeLanguage(), "de");
    }
}

TEST_F(Help, AnArchiveThatWasNeverUnpackedIsUnpackedAtTheNextStart) {
    Serve(Engine::ZipArchive::Pack(
        {{"faq.json", Questions}, {"en_faq.strings", R"("Q1" = "New?";)"}}));
    Restart("en_US", server_.Url());
    // Waits for the download only and doesn't step on to the unpacking. The restart keeps the
    // folders, so the next run finds the archive there.
    Refresh("FAQLoaded Complete");  // and the program ends
    Restart("en_US", server_.Url());
    Refresh("FAQExtracted Extracted");
    EXPECT_EQ(FirstQuestion(), "New?");
}

TEST_F(Help, PagesAreMadeOfWholeTables) {
    Restart("hu_HU");
    struct Case {
        const char* list;
        size_t rows;
        const char* first;
    };
    // The text in first must stand in row 0 and in no other row. HOWTO_NOTHING counts as supported
    // though it has no rows: it gives one empty section, while an unsupported name gives no
    // section at all.
    const Case cases[] = {{"HOWTO_VIEW", 6, "A kép forgatása és a közelítés"},
                          {"HOWTO_TIME", 3, "Gyorsabban, lassabban, visszafelé"},
                          {"HOWTO_NOTHING", 0, ""},
                          {"menuGlossary", 32, "Albedó"}};
    for (const Case& c : cases) {
        EXPECT_TRUE(CustomProvider::Supports(c.list));
        const auto sections = CustomProvider::CreateList(c.list, host_, MenuBuilder::Instance(),
                                                         Engine::Node::Create("List"));
        ASSERT_EQ(sections.size(), 1u);
        ASSERT_EQ(sections[0].Items.size(), c.rows) << c.list;
        for (size_t i = 0; i < c.rows; ++i)
            EXPECT_EQ(TextOf(sections[0], i).find(c.first) != std::string::npos, i == 0) << i;
    }
    EXPECT_FALSE(CustomProvider::Supports("HELP_FAQ"));
    EXPECT_TRUE(
        CustomProvider::CreateList("SETTINGS", host_, MenuBuilder::Instance(), nullptr).empty());
}

TEST_F(Help, OnlySomeDevicesTap) {
    Restart("en_US");
    // A reference to the shared profile, so a changed model is seen by the next question to the
    // engine. The three models show that being a phone isn't enough.
    Engine::DeviceProfile& device = Engine::DeviceProfile::Current();
    for (const auto& [model, taps] : std::initializer_list<std::pair<const char*, bool>>{
             {"iPhone10,3", true}, {"iPhone8,1", false}, {"Desktop", false}}) {
        device.model = model;
        EXPECT_EQ(FeedbackEngine::HapticAvailable(), taps) << model;
    }
}
