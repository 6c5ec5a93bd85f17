/*
 * Drives the search panel of a running main screen through taps, keys and typed text, and reads
 * back the rows in view. SearchInTest opens the panel, sends input events and lets frames pass, so
 * that a check sees a settled list. Typing needs more than frames, because the text reaches the
 * results later: Type and TapBack therefore wait in Settle. The tests cover filtering, the Return
 * key, groups that slide in, the tabs and a turned screen.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/core/state/States.h"
#include "engine/runtime/Screen.h"
#include "tests/app/screens/main_screen/MainScreenInTest.h"
#include "tests/support/StepUntil.h"
#include "ui/search/SearchView.h"

using namespace Engine;
using namespace Engine::InputEvents;
using testing::ElementsAre;
using testing::IsEmpty;

namespace Corvane::Kelvara2 {
namespace {

using Interface::ListItem;
using Interface::SearchView;

/// The search panel, opened by its button.
struct SearchInTest : MainScreenInTest {
    explicit SearchInTest(const Engine::Options& options = SceneInTest::Options())
        : MainScreenInTest(options) {
        Open();
    }
    // Can be called again after the panel has closed; the view is looked up anew each time.
    void Open() {
        MainScreenInTest::Tap("MainSafeZone/SearchButton");
        view = Node::FindFirst<SearchView>();
    }
    // An event is just queued by Add. The frames after it let the screen take it up and react.
    void Send(const Any& event, int frames = 3) {
        InputState::Current().Add(event);
        Frames(frames);
    }
    // The text goes to the field as one event and is added to what stands there: "ju" followed by
    // "no" searches for "juno".
    void Type(const std::string& text) {
        Send(TextTyped{text});
        Settle();
    }
    /// The field reports its changes on a thread of its own.
    void Settle() {
        const auto& results = view->SearchProvider()->SearchResults();
        // With text in the field, the results must have taken over exactly that text. With an
        // empty field, it is enough that the results are no longer the current tab.
        const auto isShown = [&] {
            const std::string text = view->SearchText();
            return text.empty() ? view->CurrentTab() != &results : results.SearchText() == text;
        };
        EXPECT_TRUE(StepUntil(isShown));
        // The text has arrived by now; these frames bring the list up to date before anyone reads
        // its rows.
        Frames(3);
    }
    // The key stays down for three frames, and the twenty after its release leave time for a slide
    // or for closing.
    void Press(Key key) {
        Send(KeyPressed{key, {}});
        Send(KeyReleased{key}, 20);
    }
    // Lists what is in view and not the whole tab, so scrolling changes the answer.
    std::vector<std::string> Rows() const {
        std::vector<std::string> rows;
        for (const auto& [key, row] : view->CurrentList().VisibleItems())
            rows.push_back(row.As<ListItem>()->Text());
        return rows;
    }
    std::string FirstRow() const { return Rows().empty() ? "" : Rows().front(); }
    // Control positions count from the middle of the screen, input from its corner. On a screen of
    // 720 by 1280, a control at (-100, 50) is tapped at (260, 690). The tap itself is a drag of no
    // length.
    void TapAt(const Interface::Control& control, int frames = 20) {
        Drag(control.position + Vector2(float(Screen::Width()), float(Screen::Height())) / 2, {},
             1);
        Frames(frames);
    }
    ListItem& Row(const std::string& title) {
        for (const auto& [key, row] : view->CurrentList().VisibleItems())
            if (row.As<ListItem>()->Text() == title)
                return *row.As<ListItem>();
        throw std::runtime_error("no row " + title);
    }
    bool HasTabBar() { return IsShown("Panels/SearchView/SafeZone/TabBar"); }
    void TapBack() {
        // Searchable tabs have their back button in the bar with the text field, groups in a
        // navigation bar, so the path depends on the tab shown before the tap.
        const std::string page = view->CurrentTab()->IsSearchable ? "EditBar" : "NavigationBar";
        TapAt(At("Panels/SearchView/SafeZone/TabViewA/" + page + "/BackButton"));
        // The tap may have closed the panel or emptied the field. The wait makes sense just while
        // a tab with a field is still shown.
        if (view->IsOpened() && view->CurrentTab()->IsSearchable)
            Settle();
    }

    Ref<SearchView> view;
};

TEST(SearchScreen, ListAnswersEachLetter) {
    SearchInTest scene;
    EXPECT_EQ(scene.FirstRow(), "Sun");
    EXPECT_TRUE(scene.HasTabBar());
    scene.Type("ju");
    EXPECT_EQ(scene.FirstRow(), "Jupiter");
    EXPECT_FALSE(scene.HasTabBar());
    scene.Type("no");
    EXPECT_THAT(scene.Rows(), ElementsAre("Juno"));
    // The field now holds "junoxx", which matches nothing.
    scene.Type("xx");
    EXPECT_THAT(scene.Rows(), ElementsAre("Nothing found"));
    // The placeholder row is no choice: tapping it must leave the panel open.
    scene.TapAt(scene.Row("Nothing found"));
    EXPECT_TRUE(scene.view->IsOpened());
    // The back button empties the field first.
    scene.TapBack();
    EXPECT_EQ(scene.FirstRow(), "Sun");
    EXPECT_TRUE(scene.HasTabBar());
    scene.TapBack();
    EXPECT_THAT(scene.OpenPanels(), IsEmpty());
}

TEST(SearchScreen, ReturnOpensTheFirstResultOrTheOneOfThatName) {
    {
        SearchInTest scene;
        scene.Press(Key::Return);
        EXPECT_TRUE(scene.view->IsOpened()) << "nobody has searched for anything";
    }
    // Two probes called Vega stand above the star.
    for (const auto& [text, name] : {std::pair("europ", "Europa"), {"vega ", "Vega"}}) {
        SearchInTest scene;
        scene.Type(text);
        scene.Press(Key::Return);
        EXPECT_EQ(scene.Selection().SelectedObject()->Title(), name);
    }
}

TEST(SearchScreen, GroupsSlideInAndBack) {
    SearchInTest scene;
    // The control at the right of the row opens the group, where the row itself would choose the
    // planet. Four frames leave the slide unfinished, as the next check needs.
    scene.TapAt(*scene.Row("Jupiter").Right(), 4);
    EXPECT_TRUE(scene.view->IsSwitchingTabs());
    scene.TapAt(scene.Row("Mars"), 20);
    EXPECT_THAT(scene.OpenPanels(), ElementsAre("SearchView")) << "a tap during a slide counts not";
    EXPECT_EQ(scene.view->CurrentTab()->Title, "Jupiter");
    EXPECT_FALSE(scene.HasTabBar());
    EXPECT_EQ(scene.FirstRow(), "Callisto");
    scene.TapBack();
    EXPECT_EQ(scene.FirstRow(), "Sun");
    EXPECT_TRUE(scene.HasTabBar());

    scene.TapAt(scene.Row("Comets"));
    EXPECT_EQ(scene.view->CurrentTab()->Title, "Comets") << "a group has nothing to fly to";
    scene.Press(Key::Escape);
    EXPECT_EQ(scene.FirstRow(), "Sun");
    scene.Type("eur");
    EXPECT_EQ(scene.FirstRow(), "Europa") << "the keyboard is back in the field";
    scene.TapAt(scene.Row("Europa"), 30);
    EXPECT_EQ(scene.Selection().SelectedObject(), &scene.Body("Europa"));
    EXPECT_THAT(scene.OpenPanels(), IsEmpty());

    // The flight has to end before the panel is opened again. The field still holds "eur" then,
    // but the next typing replaces it instead of adding to it.
    scene.Arrive();
    scene.Frames(20);
    scene.Open();
    EXPECT_EQ(scene.FirstRow(), "Europa") << "as one left it";
    scene.Type("mars");
    EXPECT_EQ(scene.FirstRow(), "Mars") << "a new word takes the place of the old one";
}

TEST(SearchScreen, TabsAndTurnedScreen) {
    SearchInTest scene;
    scene.TapAt(scene.At("Panels/SearchView/SafeZone/TabBar/SafeZone/Check Box 1"));
    EXPECT_EQ(scene.FirstRow(), "Sirius");
    // Scrolls far enough that the first row leaves the view. The search below must then start at
    // its own top and not at this offset.
    scene.view->CurrentList().ScrollToPos(5000, false, false);
    scene.Frames(3);
    EXPECT_NE(scene.FirstRow(), "Sirius");
    scene.Type("sun");
    EXPECT_EQ(scene.FirstRow(), "Sun") << "the best ones are in view";
    scene.TapBack();
    EXPECT_EQ(scene.FirstRow(), "Sirius");
    EXPECT_GT(scene.view->CurrentList().maxInset, 0);
    // Turns the screen upright with the panel open. The list must keep its first row, and the tab
    // button is looked up again because its place has changed.
    Screen::SetSize(720, 1280);
    scene.Frames(10);
    EXPECT_EQ(scene.FirstRow(), "Sirius");
    scene.TapAt(scene.At("Panels/SearchView/SafeZone/TabBar/SafeZone/Check Box 0"));
    EXPECT_EQ(scene.FirstRow(), "Sun");
}

}  // namespace
}  // namespace Corvane::Kelvara2
