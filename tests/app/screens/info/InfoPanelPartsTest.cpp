/*
 * Checks how the information panel works with its calendar, picture grid, viewer and web page, all
 * played by fakes that record what they are told. The fakes are registered under class names, and
 * WriteTemplates puts those names into the panel's template, so the panel creates and finds them
 * as it would the real parts. WholePanel joins this with a main screen and opens the panel for
 * Mars. The tests then press menu buttons or go back, and read the fields of the fakes. The last
 * test follows the question for a rating, whose answers WholePanel collects.
 */
#include "app/screens/info/InfoPanelParts.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fstream>

#include "app/screens/info/InfoView.h"
#include "engine/web/Network.h"
#include "foundation/device/LaterServices.h"
#include "services/online/PictureProvider.h"
#include "tests/app/screens/main_screen/FakeRateCenter.h"
#include "tests/app/screens/main_screen/MainScreenInTest.h"
#include "tests/support/ContentFolder.h"
#include "ui/toolkit/alerts/GalleryPicture.h"
#include "ui/toolkit/alerts/IPictureViewer.h"

// Stand-ins for parts of the information panel that other areas bring.
namespace Fake {

using Corvane::Interface::Control;
using Corvane::Interface::IPictureProvider;
using Corvane::Kelvara2::CalendarEvent;
using Engine::Vector2;

class InfoCalendar : public Control, public Corvane::Kelvara2::IInfoCalendar {
    ENGINE_CLASS(InfoCalendar)
public:
    void SetEvents(std::vector<std::shared_ptr<CalendarEvent>> list) override { events = list; }
    bool ShowObjectEvents() override {
        isPageOpen = false;
        return true;
    }
    void ResetContent() override {}
    // The panel asks this to decide whether a step back belongs to the calendar. While a page is
    // open it does, and OnBackButtonPressed closes the page.
    bool CantGoBack() const override { return !isPageOpen; }
    void OnBackButtonPressed() override { isPageOpen = false; }

    std::vector<std::shared_ptr<CalendarEvent>> events;
    bool isPageOpen = false;
};

class GalleryGrid : public Control, public Corvane::Kelvara2::IInfoGalleryGrid {
    ENGINE_CLASS(GalleryGrid)
public:
    void SetPictureProvider(std::shared_ptr<IPictureProvider>) override {}
    void SetMediaIds(std::vector<std::string> ids) override { mediaIds = ids; }
    int PicsInRow() const override { return 3; }
    // Puts the index into x, so a test can tell from a position which small picture was meant.
    Vector2 GetPicturePos(int index, const Control&) const override { return {float(index), 0}; }
    Vector2 PictureSize() const override { return {98, 98}; }

    std::vector<std::string> mediaIds;
};

class Viewer : public Control, public Corvane::Interface::IPictureViewer {
    ENGINE_CLASS(Viewer)
public:
    void SetPictureProvider(std::shared_ptr<IPictureProvider>) override {}
    void SetImageScaleMode(Corvane::Interface::ScaleMode) override {}
    void SetPictures(std::vector<std::string> ids) override { pictures = ids; }
    int index() const override { return shown; }
    // Keeps the index and the place it should grow from, without an animation.
    void ShowImage(int imageIndex, Vector2 origin, Vector2) override {
        shown = imageIndex;
        from = origin;
    }
    // Goes inactive at once, so the viewer counts as closed within the same call.
    void CloseImage(Vector2 origin, Vector2) override {
        to = origin;
        SetActive(false);
    }
    void SetCloseAction(std::function<void()>) override {}

    std::vector<std::string> pictures;
    // -1 until a picture has been shown. Tests also set it, as if the user had turned the page.
    int shown = -1;
    Vector2 from, to;
};

class WebView : public Control, public Corvane::Kelvara2::IInfoWebView {
    ENGINE_CLASS(WebView)
public:
    void Init() override {}
    // Keeps every address in order, so a second load of the same page would show.
    bool LoadURL(const std::string& url) override {
        loaded.push_back(url);
        return true;
    }
    void SetVisibility(bool visible) override { isVisible = visible; }

    std::vector<std::string> loaded;
    bool isVisible = false;
};

// Makes the class available to templates under this name, which has to match the one in
// WriteTemplates. Describe stays empty because the fakes read no fields from a template.
ENGINE_REGISTER(Fake::InfoCalendar, "Fake.InfoCalendar")
void InfoCalendar::Describe(Engine::ClassBuilder<InfoCalendar>&) {}
ENGINE_REGISTER(Fake::GalleryGrid, "Fake.GalleryGrid")
void GalleryGrid::Describe(Engine::ClassBuilder<GalleryGrid>&) {}
ENGINE_REGISTER(Fake::Viewer, "Fake.Viewer")
void Viewer::Describe(Engine::ClassBuilder<Viewer>&) {}
ENGINE_REGISTER(Fake::WebView, "Fake.WebView")
void WebView::Describe(Engine::ClassBuilder<WebView>&) {}

class Pictures : public Corvane::Service::Gallery::PictureProvider {
public:
    Pictures() : PictureProvider(Corvane::Service::Gallery::GalleryProvider::Instance()) {}
    std::string imageAttachment(const Corvane::Service::Gallery::MediaItem&, bool) const override {
        return "";
    }
    void MediaListByObjectTag(const std::string&, std::function<void(const MediaIds&)>) override {}
    MediaIds MediaListByObjectTag(const std::string&) const override {
        return {"a", "b", "c", "d"};
    }
};

}  // namespace Fake

namespace Corvane::Kelvara2 {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// The panel's template with all parts that it may have.
void WriteTemplates(const ContentFolder& content) {
    const std::string folder = "resources/Templates/Interface/Info/";
    // Starts from the panel's real template, so changes to it reach these tests. The path is
    // relative to the directory in which the tests run.
    std::ifstream file("content/" + folder + "InfoView.template.json");
    std::string text(std::istreambuf_iterator<char>(file), {});
    const auto insertBefore = [&](const std::string& place, const std::string& what) {
        const size_t at = text.find(place);
        // ASSERT_NE needs a function without a result and leaves only this lambda: if the place is
        // absent, the text stays as it was and WriteTemplates goes on.
        ASSERT_NE(at, text.npos) << place;
        text.insert(at, what);
    };
    // The new nodes become siblings just before the clipping panel. The text ends with a comma
    // because that node follows it in the array.
    insertBefore("{ \"name\": \"InfoSliderClippingPanel\"", R"(
        { "name": "CalendarObjectView", "components": [ { "class": "Fake.InfoCalendar" } ] },
        { "name": "GalleryList", "components": [ { "class": "Fake.GalleryGrid" } ] },
        { "name": "WebWiki", "components": [ { "class": "Fake.WebView" } ] }, )");
    content.Write(folder + "InfoView.template.json", text);
    // The viewer has a template of its own and later appears as BigGallery directly under the
    // panel, not inside the slider.
    content.Write(folder + "BigGallery.template.json",
                  R"({ "name": "BigGallery", "components": [ { "class": "Fake.Viewer" } ] })");
}

struct WholePanel {
    WholePanel() {
        // Templates and the rate center must be ready before emplace builds the screen. The other
        // parts are replaced after it but before the panel opens.
        WriteTemplates(content);
        Fake::RateCenter::Install("infofact", answers);
        scene.emplace();
        Engine::Network::SetAnswers({Engine::NetworkReachability::LocalNetwork, {}});
        InfoPanelParts::Current().Gallery = std::make_shared<Fake::Pictures>();
        InfoPanelParts::Current().CalendarEvents = [](Sky::IInfoObject&) {
            // Two null pointers are enough, since only their number is checked and the fake
            // calendar doesn't look inside them.
            return std::vector<std::shared_ptr<CalendarEvent>>(2);
        };
        // Takes a copy of the present function first. The new one captures that copy by value and
        // hands other keys on to it; reading Current() inside would make it call itself without
        // end.
        const auto localize = LaterServices::Current().Localize;
        LaterServices::Current().Localize = [=](const std::string& key, const std::string& table) {
            return key.starts_with("wiki_") ? "https://example.org/" + key : localize(key, table);
        };
        scene->Select("Mars");
        scene->Arrive();
        scene->MainScreenInTest::Tap("TopBar/Row/InfoButton");
    }
    // The section is the button's name without its prefix: Wiki presses MenuWiki. The 60 frames
    // let the slider arrive.
    void Choose(const std::string& section) {
        View().OnButtonClick("Menu" + section);
        scene->Frames(60);
    }
    InfoView& View() { return dynamic_cast<InfoView&>(scene->At("Panels/InfoView")); }
    template <class T>
    T& Part(const std::string& path) {
        return dynamic_cast<T&>(scene->At("Panels/InfoView/" + path));
    }
    void GoBack() {
        scene->screen->panelManager->OnBackButtonPressed();
        scene->Frames(40);
    }

    // The folder and the answers are declared before the scene and so destroyed after it, as the
    // running screen uses both. The scene is optional because it must wait for the templates.
    const ContentFolder content{};
    std::vector<Interface::UserActionType> answers;  // about a rating
    std::optional<MainScreenInTest> scene;
};

constexpr const char* Main = "PanelSlider/Content/MainView/";

TEST(InfoPanelParts, TheWayBackLeadsThroughPagesAndPictures) {
    WholePanel panel;
    auto& calendar = panel.Part<Fake::InfoCalendar>(std::string(Main) + "CalendarObjectView");
    EXPECT_EQ(calendar.events.size(), 2u);
    panel.Choose("Calendar");
    // As if an event had been opened. The first step back must close only this page and leave the
    // panel open.
    calendar.isPageOpen = true;
    panel.GoBack();
    EXPECT_FALSE(calendar.isPageOpen);

    panel.Choose("Gallery");
    InfoPanelParts::Current().ShowBigGallery(3);
    auto& viewer = panel.Part<Fake::Viewer>("BigGallery");
    EXPECT_TRUE(viewer.GetNode()->ActiveInHierarchy());
    EXPECT_THAT(viewer.pictures, ElementsAre("a", "b", "c", "d"));
    EXPECT_EQ(viewer.from.x, 3);
    // As if the user had moved on from picture 3 to 1. The way back must then ask the grid for
    // place 1, and only the step after it closes the panel.
    viewer.shown = 1;
    panel.GoBack();
    EXPECT_EQ(viewer.to.x, 1) << "back to the small picture of the one that is shown";
    EXPECT_THAT(panel.scene->OpenPanels(), ElementsAre("InfoView"));
    panel.GoBack();
    EXPECT_THAT(panel.scene->OpenPanels(), IsEmpty());
}

TEST(InfoPanelParts, AWebPageNeverCoversSomethingElse) {
    WholePanel panel;
    auto& web = panel.Part<Fake::WebView>(std::string(Main) + "WebWiki");
    panel.Choose("Wiki");
    EXPECT_TRUE(web.isVisible);
    // The page is hidden as soon as the viewer covers it, and below also when the slider closes.
    InfoPanelParts::Current().ShowBigGallery(0);
    panel.scene->Frames(2);
    EXPECT_FALSE(web.isVisible);
    panel.Part<Fake::Viewer>("BigGallery").SetActive(false);
    InfoPanelParts::Current().CloseSlider(true);
    panel.scene->Frames(40);
    EXPECT_FALSE(web.isVisible);
    // Another page comes first, then the web page returns. It must be visible again with what it
    // had loaded, without asking for the same address a second time.
    panel.Choose("Myth");
    panel.Choose("Wiki");
    EXPECT_TRUE(web.isVisible);
    EXPECT_THAT(web.loaded, ElementsAre("https://example.org/wiki_Mars")) << "once";
}

TEST(InfoPanelParts, AsksForARatingOnlyBesideTheClosedSlider) {
    WholePanel panel;
    InfoView& view = panel.View();
    // The panel opens with its slider out, so the question has to wait. Once the slider is closed
    // it appears and the speed control makes way for it.
    EXPECT_FALSE(view.IsRateViewOpen());
    view.CloseSlider(true);
    panel.scene->Frames(40);
    EXPECT_TRUE(view.IsRateViewOpen());
    EXPECT_FALSE(panel.scene->screen->IsSpeedControlVisible());
    view.OnButtonClick("MenuMyth");
    panel.scene->Frames(20);
    view.OnButtonClick("MenuMissions");
    // Looks at every single frame, because a question that only flashes up between two pages would
    // be gone by the end.
    for (int i = 0; i < 40; ++i) {
        panel.scene->Frames(1);
        EXPECT_LT(view.rateView->BorderMin.y, -30) << "it stays away while the page changes";
    }
    panel.GoBack();
    EXPECT_THAT(panel.answers, IsEmpty()) << "nobody saw the question behind the slider";
    // Opens the panel again and uses the same reference as before, so this relies on the panel
    // being kept when it closes.
    panel.scene->MainScreenInTest::Tap("TopBar/Row/InfoButton");
    view.CloseSlider(true);
    panel.scene->Frames(40);
    // This time the question was in view, so leaving it without a choice counts as Ignore, whereas
    // the closing above gave no answer.
    panel.GoBack();
    EXPECT_THAT(panel.answers, ElementsAre(Interface::UserActionType::Ignore));
}

}  // namespace
}  // namespace Corvane::Kelvara2
