/*
 * Drives the info panel inside the whole main screen by taps and drags, and checks the slider's
 * state, the shown content, the title and the places of its parts. Panel opens the view through
 * the info button as a user would and finds controls by their paths. The tests follow a walk from
 * section to section and on to another object, then turn the screen, and lastly load a template
 * that lacks its parts.
 */
#include "app/screens/info/InfoView.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/runtime/DeviceProfile.h"
#include "tests/app/screens/main_screen/MainScreenInTest.h"
#include "tests/support/ContentFolder.h"
#include "ui/toolkit/widgets/ListItem.h"

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace Corvane::Kelvara2 {
namespace {

constexpr const char* InfoButton = "TopBar/Row/InfoButton";
// Ends with a slash, so the name of a content view can be added directly.
constexpr const char* Content = "Panels/InfoView/PanelSlider/Content/MainView/";

struct Panel : MainScreenInTest {
    using MainScreenInTest::MainScreenInTest;

    // Waits for the camera before the tap, so the panel opens for an object that has been reached.
    explicit Panel(const char* object) : Panel() {
        Select(object);
        Arrive();
        MainScreenInTest::Tap(InfoButton);
    }
    // The cast to a reference throws if the panel is not an InfoView, so a wrong template fails
    // here and not later.
    InfoView& View() { return dynamic_cast<InfoView&>(At("Panels/InfoView")); }
    void TapSection(const std::string& identifier) {
        MainScreenInTest::Tap("Panels/InfoView/Menu/Rows/Menu" + identifier);
    }
    std::string Title() {
        return At("TopBar/Row/Title").GetNode()->Get<Interface::SpriteText>()->Text();
    }
    std::string State() { return std::string(EnumName(View().SliderState())); }
    /// The content views that are shown.
    std::vector<std::string> Shown() {
        std::vector<std::string> names;
        for (const char* name : {"TextList", "MythList", "InteriorList", "TableList",
                                 "InfographicsList", "MissionView"})
            if (IsShown(std::string(Content) + name))
                names.emplace_back(name);
        return names;
    }
    /// Scrolls until the row is in view.
    void TapMission(const std::string& title) {
        auto& list = dynamic_cast<Interface::ListControl&>(
            At(std::string(Content) + "MissionView/CommonList"));
        for (int i = 0; i < list.ItemCount(0); ++i) {
            // Jumps without an animation; two frames then let the list build the row. A row that
            // is still missing or has another text is passed over.
            list.ScrollToItem(0, i, false);
            Frames(2);
            auto* row = dynamic_cast<Interface::ListItem*>(list.GetItem(0, i));
            if (!row || row->Text() != title)
                continue;
            // Controls are placed from the middle of the screen and touches from its corner. On a
            // screen of 1280 by 720 a row at (0, 0) is touched at (640, 360). A drag over no
            // distance is a tap.
            const Vector2 middle(float(Screen::Width()) / 2, float(Screen::Height()) / 2);
            Drag(row->position + middle, {}, 1);
            return Frames(40);
        }
        // Makes a missing mission fail the test here, instead of going on with the wrong object
        // selected.
        throw std::runtime_error("nobody lists " + title);
    }
};

TEST(InfoView, LeadsFromPageToPageAndFromWorldToWorld) {
    Panel scene("Mars");
    EXPECT_THAT(scene.OpenPanels(), ElementsAre("InfoView"));
    EXPECT_EQ(scene.State(), "OPENED");
    EXPECT_EQ(scene.Shown().size(), 1u);
    EXPECT_THAT(scene.Title(), HasSubstr("Mars - "));

    scene.TapSection("Missions");
    EXPECT_EQ(scene.State(), "OPENED");
    EXPECT_THAT(scene.Shown(), ElementsAre("MissionView"));
    EXPECT_EQ(scene.Title(), "Mars - Missions");
    // A tap on the section that is already open closes the slider but keeps the panel, and the
    // speed control of the main screen comes back. The next tap opens it again.
    scene.TapSection("Missions");
    EXPECT_EQ(scene.State(), "CLOSED");
    EXPECT_TRUE(scene.IsShown("MainSafeZone/SpeedControl"));
    scene.TapSection("Missions");
    EXPECT_EQ(scene.State(), "OPENED");

    // Choosing a mission selects the spacecraft, closes the slider so that the sky is seen, and
    // moves the time. The tolerance is 60 days.
    scene.TapMission("Viking 1 orbiter");
    EXPECT_EQ(scene.Selection().SelectedObject()->tag(), "197507501");
    EXPECT_EQ(scene.State(), "CLOSED");
    EXPECT_THAT(scene.Title(), HasSubstr("Viking 1 orbiter"));
    EXPECT_NEAR(Sky::ShownJD(), 2442949, 60) << "June 1976, when it came to Mars";

    // Each flight must end before the next step, as the back button and the title are checked
    // against an object that has been reached.
    scene.Arrive();
    scene.MainScreenInTest::Tap("TopBar/Row/BackButton");
    scene.Arrive();
    EXPECT_THAT(scene.Title(), HasSubstr("Mars - ")) << "it tells of what is selected";
    // This leaves the panel itself, so the title loses its section part and is "Mars" alone.
    scene.screen->panelManager->OnBackButtonPressed();
    scene.Frames(40);
    EXPECT_THAT(scene.OpenPanels(), IsEmpty());
    EXPECT_EQ(scene.Title(), "Mars");
    EXPECT_TRUE(scene.IsShown("MainSafeZone/NowButton"));
}

/// What is in the way of a finger that wants to turn the sky is only what can be seen.
TEST(InfoView, LeavesTheSkyToFingers) {
    Panel scene("Mars");
    // The first tap opens the Missions and the second closes the slider, which leaves the panel
    // open but mostly out of view.
    scene.TapSection("Missions");
    scene.TapSection("Missions");
    // Measured from Mars, so its motion does not count. A drag that reached the sky moves the
    // camera by more than a tenth of its distance.
    const auto before = scene.Viewer().Position() - scene.Body("Mars").position;
    scene.Drag({500, 300}, {150, 0}, 5);
    const auto after = scene.Viewer().Position() - scene.Body("Mars").position;
    EXPECT_GT(MathLib::Vector3D::Distance(before, after), 0.1 * before.magnitude());
}

TEST(InfoView, KeepsItsButtonInReachWhenTheScreenTurns) {
    Panel scene("Mars");
    scene.TapSection("Missions");
    for (const auto& [width, height] : {std::pair(720, 1280), {1280, 720}}) {
        // Each round ends with a tap on the button, which turns OPENED into CLOSED and back, so
        // the next screen size starts with OPENED again.
        for (const char* state : {"OPENED", "CLOSED"}) {
            Screen::SetSize(width, height);
            scene.Frames(10);
            const Interface::Control& button =
                scene.At("Panels/InfoView/PanelSlider/SlideButtonView/SlideButton");
            // Positions count from the middle of the screen. With a width of 720 the button's
            // middle must stay within 340 of it, which leaves 20 points for a finger at the edge.
            EXPECT_LT(std::abs(button.position.x) + 20, float(width) / 2) << state;
            EXPECT_LT(std::abs(button.position.y) + 20, float(height) / 2) << state;
            EXPECT_EQ(scene.State(), state);
            scene.MainScreenInTest::Tap("Panels/InfoView/PanelSlider/SlideButtonView/SlideButton");
        }
    }
}

TEST(InfoView, OpensAsFarAsTheSectionsWhenAPhoneWithANotchTurns) {
    Panel scene("Mars");
    DeviceProfile::Current().unsafeBorder = {0, 50, 0, 30};
    const auto gap = [&](int width, int height) {
        Screen::SetSize(width, height);
        scene.Frames(10);
        const Interface::Control& menu = scene.At("Panels/InfoView/Menu");
        const Interface::Control& slider = scene.At("Panels/InfoView/PanelSlider");
        // The lower edge of the menu minus the upper edge of the slider, with y growing upwards.
        // Zero means that they touch, and a negative gap that they overlap.
        return menu.position.y - menu.size.y / 2 - slider.position.y - slider.size.y / 2;
    };
    const float upright = gap(720, 1280);
    EXPECT_NEAR(upright, 0, 3);
    // The border is changed before the size, so that the layout after the turn finds both new.
    DeviceProfile::Current().unsafeBorder = {50, 0, 30, 0};
    gap(1280, 720);
    DeviceProfile::Current().unsafeBorder = {0, 50, 0, 30};
    // Turning there and back must give exactly the same gap; a layout that builds on its earlier
    // result would drift.
    EXPECT_EQ(gap(720, 1280), upright);
}

TEST(InfoView, WithoutAPartItTellsWhich) {
    // Declared and written before the scene exists, so the panel is loaded from this template,
    // which has the component but none of its child nodes.
    const ContentFolder content{};
    content.Write(
        "resources/Templates/Interface/Info/InfoView.template.json",
        R"({ "name": "InfoView", "components": [ { "class": "Corvane.Kelvara2.InfoView" } ] })");
    Panel scene;
    Log::Capture log;
    // The failure must be told in one error that names the missing part. The second tap then tries
    // again and must leave the main screen usable.
    scene.MainScreenInTest::Tap(InfoButton);
    EXPECT_THAT(log.Texts(LogLevel::Error), ElementsAre(HasSubstr("menuPanel")));
    scene.MainScreenInTest::Tap(InfoButton);
    EXPECT_TRUE(scene.IsShown("MainSafeZone/NowButton")) << "the main screen goes on";
}

}  // namespace
}  // namespace Corvane::Kelvara2
