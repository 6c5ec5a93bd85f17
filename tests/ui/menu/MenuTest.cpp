/*
 * Drives a menu view from JSON text in a temporary file and compares what its rows tell a
 * recording host. Open has to come first, as it makes the runtime, the root and the view that the
 * other helpers reach through. After that no time passes by itself: a test acts through OpenPage
 * or Press, lets Frames move animation and layout on, and then looks at Page, List or In. The
 * reading of single JSON values is checked at the end without a menu.
 */
#include <gmock/gmock.h>

#include <fstream>

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Runtime.h"
#include "engine/runtime/Screen.h"
#include "engine/scene/Node.h"
#include "tests/support/ContentFolder.h"
#include "tests/support/FixedTime.h"
#include "tests/support/TemporaryFolder.h"
#include "tests/ui/menu/MenuHost.h"
#include "ui/menu/MenuBuilder.h"
#include "ui/menu/MenuLinks.h"
#include "ui/menu/MenuUtils.h"
#include "ui/menu/NewMenuList.h"
#include "ui/menu/NewMenuView.h"
#include "ui/menu/NewsFeedMenuItem.h"
#include "ui/texts/Localization.h"
#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/controls/UIUtils.h"
#include "ui/toolkit/widgets/RangeSlider.h"
#include "ui/toolkit/widgets/Slider.h"
#include "ui/toolkit/widgets/Switcher.h"
#include "ui/toolkit/widgets/TabControl.h"

namespace Corvane::Interface::Menu {
namespace {

using Engine::Node;
using testing::ElementsAre;
using testing::HasSubstr;

/// A menu of the test's own on a desktop's screen, one pixel a point.
class MenuTest : public testing::Test {
protected:
    void Open(const std::string& menu) {
        // The stream is a temporary, so the text is written out and the file closed at the end of
        // this statement, before Init is given the path.
        std::ofstream(file_) << menu;
        runtime_ = std::make_unique<Engine::Runtime>(FixedTime(1280, 720, 96.0f));
        Localization::Install();
        // One app exists, at index 0, and other indices get an empty answer. The function captures
        // nothing, so it holds no reference to this fixture when it stays in the shared links.
        MenuLinks::Current().OurApp = [](int index) -> std::optional<MenuLinks::App> {
            if (index == 0)
                return MenuLinks::App{"Other", "Mail", "other.app"};
            return std::nullopt;
        };
        root_ = Node::Create("Interface")->Add<Control>();
        root_->Anchor = {anchor::BOTH_SIDE, anchor::BOTH_SIDE};
        view_ = UIUtils::MakeStyled<NewMenuView>("Templates/Interface/Menu/MenuView");
        view_->GetNode()->SetParent(root_->GetNode(), false);
        view_->Init(host_, MenuBuilder::Instance(), file_);
        // The fixture has an Open of its own; this is the panel's, named with its class so that
        // the call isn't dispatched to an override.
        view_->Panel::Open();
        Frames(20);
    }

    // The layout is asked for by hand after each step, so that it works on what the step has just
    // changed. Sizes read without a frame in between may still be the old ones.
    void Frames(int count) {
        while (count-- > 0) {
            runtime_->Step();
            root_->Layout(nullptr);
        }
    }

    std::string Page() { return view_->CurrentTab() ? view_->CurrentTab()->Name() : "none"; }
    // Steps no frames, so a test can act again while the page is still coming in. Call Frames
    // before looking at the settled page.
    void OpenPage(const std::string& name) { view_->OpenItem(name, {}, false, true); }
    // Belongs to the present page and has to be fetched again after a page change. There must be a
    // page: unlike Page, this doesn't check for one.
    NewMenuList& List() {
        return *view_->CurrentTab()->GetNode()->GetInChildren<NewMenuList>(true);
    }

    /// In the row of that name on the present page.
    template <class T>
    T& In(const std::string& row) {
        // The name may also be a path below the list, such as SEARCH/Stars/star2. Both the node
        // and the control must exist, since neither result is checked.
        return *List().GetNode()->Find(row)->template GetInChildren<T>(true);
    }
    // Raises the button's event directly, so no pointer, hit area or frame is involved.
    void Press(Button& button) { button.OnButtonClick.Raise(button); }

    // Must stand before file_, whose path is made from it: members are initialised in the order of
    // their declaration.
    TemporaryFolder folder_;
    const std::string file_ = folder_ / "menu.json";
    MenuHost host_;
    // Declared after the host and before the root and the view. Destruction runs the other way
    // round, so the view's reference goes first, then the root's, then the runtime, and the host
    // they talk to goes after them.
    std::unique_ptr<Engine::Runtime> runtime_;
    Engine::Ref<Control> root_;
    Engine::Ref<NewMenuView> view_;
};

// Seventeen rows, with four ways to write an app's index. Tests find a row by its name or, where
// it has none, by its text: "HELP" is the row with alternate icons, and "SEARCH" is the rating,
// because the text row with the same words is named Note.
constexpr const char* EachType = R"({ "MENU": [ { "name": "SETTINGS", "items": [
    { "type": "item", "text": "SETTINGS", "icon": "Settings", "button": "ChildButton",
      "action": "OpenItem", "parameter": "MORE" },
    { "type": "appItem", "index": "1" }, { "type": "appItem", "index": "2" },
    { "type": "appItem", "index": 1 }, { "type": "appItem", "index": "first" },
    { "type": "switcher", "name": "Sound", "text": "SETTINGS_SOUNDS", "comment": "HELP" },
    { "type": "tabControl", "name": "Imperial" },
    { "type": "slider", "name": "Volume" },
    { "type": "rangeSlider", "name": "Years", "useTemplateHeight": "TRUE" },
    { "type": "rateItem", "text": "SEARCH" },
    { "type": "reminder", "icon": "Mail" }, { "type": "language" }, { "type": "location" },
    { "type": "itemAlternateIcons", "text": "HELP", "comment": "HELP", "icon": "Mail",
      "action": "Choose", "parameter": "Blue" },
    { "type": "link", "name": "Site", "beforeLink": "SEARCH", "link": "SETTINGS",
      "url": "https://example.org/" },
    { "type": "text", "name": "Note", "text": "SEARCH" },
    { "type": "copyright", "text": "MENU_COPYRIGHT" } ] } ] })";

TEST_F(MenuTest, EachRowTellsTheHostWhatAPersonDoes) {
    const ContentFolder content{};
    // Gives the rows Volume and Years templates of their own, derived from Slider and RangeSlider.
    // They have to be written before Open builds the rows.
    for (const std::string name : {"Volume", "Years"})
        content.Write("resources/Templates/Interface/Settings/" + name + "Item.template.json",
                      R"({ "from": "Templates/Interface/)" +
                          std::string(name == "Volume" ? "Slider" : "RangeSlider") +
                          R"(", "name": "Any", "layer": "Interface" })");
    const Engine::Log::Capture log;
    Open(EachType);
    ASSERT_EQ(Page(), "MENU");

    // Each act runs on the same open menu, in this order, so a later case sees what earlier ones
    // left. The last argument of a slider's OnChanged tells whether the slide goes on: with true
    // only the value is told, with false SliderStopped follows. The link is the one pressed row
    // that plays no click.
    const std::pair<std::function<void()>, std::vector<std::string>> cases[] = {
        {[&] { Press(In<ListItem>("SETTINGS")); }, {"click", "OpenItem MORE"}},
        {[&] { Press(dynamic_cast<Button&>(*In<ListItem>("SETTINGS").Right())); },
         {"click", "OpenItem MORE"}},
        {[&] { Press(In<ListItem>("Other")); }, {"click", "OpenMarket other.app"}},
        {[&] { In<Switcher>("Sound").UserSetOn(true, false); }, {"click", "Sound on"}},
        {[&] { Press(*In<TabControl>("Imperial").GetNode()->Find("Imperial")->Get<CheckBox>()); },
         {"click", "Imperial is Imperial"}},
        {[&] { In<Slider>("Volume").OnChanged.Raise(In<Slider>("Volume"), 0.5, true); },
         {"Volume is 0.5"}},
        {[&] { In<Slider>("Volume").OnChanged.Raise(In<Slider>("Volume"), 1, false); },
         {"Volume is 1", "SliderStopped Volume"}},
        {[&] { In<RangeSlider>("Years").OnSlideEnd.Raise(In<RangeSlider>("Years")); },
         {"RangeSliderEnded Years"}},
        {[&] { Press(*In<Button>("SEARCH/ButtonSubmit").GetNode()->Get<Button>()); },
         {"click", "RateWithValue 5"}},
        {[&] {
             // Stars are counted from 0, so star2 stands for a rating of 3. The case before sent 5
             // without touching a star.
             In<CheckBox>("SEARCH/Stars/star2").OnClick({});
             Press(In<Button>("SEARCH/ButtonSubmit"));
         },
         {"click", "RateWithValue 3"}},
        {[&] { Press(In<ListItem>("Reminder")); }, {"click", "OpenReminder null"}},
        {[&] { Press(In<ListItem>("Language")); }, {"click", "OpenLanguage null"}},
        {[&] { Press(In<ListItem>("Location")); }, {"click", "OpenLocation null"}},
        {[&] { Press(In<ListItem>("HELP")); }, {"click", "Choose Blue"}},
        {[&] { Press(In<ListItem>("Site")); }, {"OpenUrl https://example.org/"}}};
    for (const auto& [act, calls] : cases) {
        // Also drops whatever was noted while the menu opened, so that the first case starts
        // empty.
        host_.calls.clear();
        act();
        EXPECT_EQ(host_.calls, calls);
    }
    // 17 rows are described and three of the four apps give none, which leaves 14.
    EXPECT_EQ(List().Sections().at(0).Items.size(), 14u) << "apps that aren't there are left out";
}

// Besides two ordinary pages, these are the odd ones: a section whose name is a number, a row type
// that is wrong only in its capital letter, a section without items, and a page without sections.
constexpr const char* Pages = R"({
    "MENU": [ { "name": "HELP", "items": [
        { "type": "item", "text": "SETTINGS" }, { "type": "item", "text": "SEARCH" },
        { "type": "copyright", "text": "MENU_COPYRIGHT" } ] } ],
    "SETTINGS": [ { "name": 5, "items": [
        { "type": "switcher", "name": "Sound", "text": "SETTINGS_SOUNDS" },
        { "type": "switcher", "name": "Music", "text": "SETTINGS_MUSIC", "comment": "HELP_FAQ" } ] } ],
    "BAD": [ { "name": "", "items": [ { "type": "item", "text": "HELP" }, { "type": "Item" } ] } ],
    "WRONG": [ { "name": "" } ],
    "HOWTO_TIME": [] })";

TEST_F(MenuTest, PagesAreAStackThatTheBackButtonLeaves) {
    Open(Pages);
    const Control* first = &In<ListItem>("SETTINGS");
    // No frame runs between this call and the first press of the back button, so all three
    // requests fall into one page change. Together they must leave SETTINGS on top.
    OpenPage("SETTINGS");
    OpenPage("HOWTO_TIME");  // The second click of a double click
    view_->OnBackButtonPressed();
    EXPECT_TRUE(view_->IsListAnimating());
    Frames(20);
    EXPECT_EQ(Page(), "SETTINGS");
    view_->OnBackButtonPressed();
    Frames(20);
    EXPECT_EQ(Page(), "MENU");
    EXPECT_EQ(&In<ListItem>("SETTINGS"), first) << "rows are used again";
    EXPECT_TRUE(first->GetNode()->ActiveInHierarchy());
    // With MENU as the last page there is nothing to go back to, and the same button closes the
    // whole view.
    view_->OnBackButtonPressed();
    Frames(20);
    EXPECT_TRUE(view_->IsClosed());
}

TEST_F(MenuTest, APageThatCannotBeBuiltChangesNothing) {
    Open(Pages);
    // The reason counts sections and rows from 1: in BAD the first row is fine and the second,
    // "Item", is refused.
    const std::pair<const char*, const char*> cases[] = {
        {"BAD", "menu.json: BAD, section 1, row 2: Unknown item type 'Item' in menu descriprion"},
        {"WRONG", "menu.json: WRONG, section 1"},
        {"NOWHERE", "the menu has no page NOWHERE"}};
    for (const auto& [page, reason] : cases) {
        try {
            OpenPage(page);
            ADD_FAILURE() << page << " opened";
        } catch (const std::runtime_error& error) {
            EXPECT_THAT(error.what(), HasSubstr(reason));
        }
        EXPECT_EQ(Page(), "MENU");
    }
    // A refused page must not leave the view half changed, so an ordinary one still opens after
    // three failures.
    OpenPage("HOWTO_TIME");
    Frames(20);
    EXPECT_EQ(Page(), "HOWTO_TIME");
}

TEST_F(MenuTest, ClosesAgainWithoutAUsableFile) {
    const Engine::Log::Capture log;
    // The text ends after the key, so it can't be parsed. Opening still returns normally; the view
    // notes the file in the log and closes itself.
    Open("{ \"MENU\": ");
    EXPECT_TRUE(log.Contains(Engine::LogLevel::Error, "menu.json"));
    Frames(20);
    EXPECT_TRUE(view_->IsClosed());
    // Opening the stream empties the file first. What it holds now is valid JSON, but an array
    // where a menu has to be an object, and that counts as no menu, just like a missing file.
    std::ofstream(file_) << "[]";
    EXPECT_EQ(JsonMenuDescription(file_).DJson(), nullptr);
    EXPECT_EQ(JsonMenuDescription(folder_ / "missing.json").DJson(), nullptr);
}

TEST_F(MenuTest, TheLastLineStandsAtTheLowerEdge) {
    Open(Pages);
    constexpr float TitleBar = 44, Header = 28, Row = 48;
    EXPECT_EQ(List().GetItemSpace(0, 2), 720 - TitleBar - Header - 2 * Row);
    Engine::Screen::SetSize(1280, 200);
    host_.orientationChanged.Raise();
    Frames(2);
    EXPECT_EQ(List().GetItemSpace(0, 2), 64) << "as in its template on a page that is too long";
}

TEST_F(MenuTest, SwitchesFollowTheirSetting) {
    Open(Pages);
    OpenPage("SETTINGS");
    Frames(20);
    EXPECT_EQ(List().GetHeaderSpace(0), 0) << "a name that isn't a text";
    const auto& switcher = In<Switcher>("Sound");
    EXPECT_FALSE(switcher.GetOn());
    // Changed behind the row's back. The row picks it up within one frame and must not report it
    // to the host again, which is why calls stays empty.
    host_.booleans["Sound"] = true;
    Frames(1);
    EXPECT_TRUE(switcher.GetOn());
    EXPECT_THAT(host_.calls, ElementsAre()) << "nobody pressed it";

    EXPECT_EQ(List().GetItemSpace(0, 0), 48);
    EXPECT_GT(List().GetItemSpace(0, 1), 48) << "a comment below";
    host_.disabled["Sound"] = true;
    // Building the content again exchanges the control of a disabled row. The old one is kept but
    // inactive, so the reference above can still be asked.
    List().ResetContent();
    Frames(1);
    EXPECT_FALSE(switcher.GetNode()->ActiveInHierarchy()) << "another look takes its place";
    // Needs no reset: the space is worked out from the host's present answer, and a hidden row
    // takes none.
    host_.hidden["Sound"] = true;
    EXPECT_EQ(List().GetItemSpace(0, 0), 0);
}

TEST_F(MenuTest, UnreadNewsAreCounted) {
    Open(Pages);
    NewsFeedMenuItem news(ActionRow{.text = "MENU_NEWS"});
    // This row is made by itself, outside the page; Open is needed for the runtime and for the
    // root it is placed under.
    news.Init(host_, MenuBuilder::Instance(), root_->GetNode());
    auto& row = dynamic_cast<ListItem&>(*news.Control());
    const std::pair<int, const char*> cases[] = {
        {-1, ""}, {0, ""}, {7, "7"}, {99, "99"}, {100, "99+"}};
    for (const auto& [count, text] : cases) {
        news.OnUpdateNewsCount(count);
        // A hidden badge counts as empty text, which is what -1 and 0 must give. The number is
        // written out up to 99, and from 100 on it stays "99+".
        const Node& badge = *row.Right()->GetNode();
        EXPECT_EQ(badge.ActiveSelf() ? badge.GetInChildren<SpriteText>(true)->Text() : "", text);
    }
}

TEST(MenuUtils, ReadsWhatRowsSay) {
    // Text is compared without regard to case or outer spaces, so " true " holds. Other words,
    // null and arrays are false rather than an error.
    const std::pair<const char*, bool> cases[] = {
        {"true", true},     {"false", false},   {"1", true},
        {"0", false},       {"\"TRUE\"", true}, {"\" true \"", true},
        {"\"yes\"", false}, {"null", false},    {"[true]", false}};
    for (const auto& [value, isTrue] : cases)
        EXPECT_EQ(MenuUtils::GetBool({{"key", Json::parse(value)}}, "key"), isTrue) << value;
    EXPECT_FALSE(MenuUtils::GetBool(Json::object(), "key"));
    EXPECT_EQ(MenuUtils::GetString({{"key", 5}}, "key"), std::nullopt);
    EXPECT_EQ(MenuUtils::GetString({{"key", "5"}}, "key"), "5");
}

}  // namespace
}  // namespace Corvane::Interface::Menu
