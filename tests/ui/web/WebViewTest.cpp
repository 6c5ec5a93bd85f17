/*
 * Checks a web view by the calls it sends to the device, which RecordingBridge writes down in
 * place of a real browser. Each view is known there by its instance id, which comes first in each
 * expected call. Pages given as a string are written to temporary files, so several tests look at
 * the cache folder as well. TakeCalls returns the calls since the last time and clears them.
 */
#include "ui/web/WebView.h"

#include <gmock/gmock.h>

#include <filesystem>

#include "engine/core/Errors.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Runtime.h"
#include "engine/runtime/Screen.h"
#include "engine/scene/Node.h"
#include "tests/support/RecordingBridge.h"
#include "tests/support/TemporaryFolder.h"
#include "ui/web/LocalHtmlWebViewExtensions.h"

using namespace Corvane::Interface;
namespace Local = LocalHtmlWebViewExtensions;
using testing::ElementsAre;

namespace {

class WebViewTest : public testing::Test {
protected:
    // Runs once all members exist and before a test makes a view, so local pages end up in the
    // temporary folder.
    WebViewTest() { Engine::Application::SetFolders({.cache = cache_.Path()}); }

    static Engine::Options Options() {
        Engine::Options options;
        options.size = {400, 300};
        return options;
    }
    static WebView& MakeView() {
        auto& view = *Engine::Node::Create("Page")->Add<WebView>();
        view.Init();
        return view;
    }
    static std::string Id(const WebView& view) { return std::to_string(view.InstanceId()); }
    static std::string PathOf(const std::string& address) { return address.substr(7); }

    // The order matters: the bridge is there before the runtime starts and outlives it, and the
    // folder goes last.
    TemporaryFolder cache_;
    Engine::RecordingBridge bridge_;
    Engine::Runtime runtime_{Options()};
};

TEST_F(WebViewTest, KeepsTheDevicesPageInItsRectangle) {
    WebView& view = MakeView();
    const std::string id = Id(view);
    view.DesignSize = {0, 0};
    view.Layout(nullptr);
    view.SetRect(10, 20, 300, 200);
    view.SetRect(10, 20, 300, 200);
    view.SetVisibility(true);
    view.SetAlpha(0.5f);
    EXPECT_FALSE(view.LoadURL(""));
    EXPECT_TRUE(view.LoadURL("https://example.org/"));
    view.GetNode()->SetActive(false);
    // Margins are left, top, right and bottom on a screen of 400 × 300. An empty control in the
    // middle still keeps one pixel: 400 - 200 - 199 = 1. The rectangle at 10, 20 gives 400 - 10 -
    // 300 = 90 and 300 - 20 - 200 = 80. Setting it twice sends one call, and the empty address
    // sends none.
    EXPECT_THAT(
        bridge_.TakeCalls(),
        ElementsAre("WebViews.Make(" + id + ")", "WebView.SetVisibility(" + id + ", false)",
                    "WebView.SetMargins(" + id + ", 200, 150, 199, 149)",
                    "WebView.SetMargins(" + id + ", 10, 20, 90, 80)",
                    "WebView.SetVisibility(" + id + ", true)", "WebView.SetAlpha(" + id + ", 0.5)",
                    "WebView.LoadUrl(" + id + ", https://example.org/)",
                    "WebView.SetVisibility(" + id + ", false)"));
}

TEST_F(WebViewTest, EachIsAskedOnlyAboutItsOwnPages) {
    WebView& first = MakeView();
    WebView& second = MakeView();
    std::vector<std::string> asked;
    first.SetUrlLoading([&](const std::string& url) {
        asked.push_back(url);
        return false;
    });
    const auto& filter = bridge_.webViews.filter;
    // The filter answers whether a page may load. The first view's handler refuses, the second has
    // no handler and lets the page through, and an id that belongs to neither view is refused
    // without asking.
    EXPECT_FALSE(filter(Id(first), "a"));
    EXPECT_TRUE(filter(Id(second), "b"));
    EXPECT_FALSE(filter("0", "c"));
    EXPECT_THAT(asked, ElementsAre("a"));
}

TEST_F(WebViewTest, TemporaryPagesGoWithTheNextOne) {
    WebView& view = MakeView();
    view.LoadLocalURL("licences.html");
    const std::string licences = Local::LocalHtmlPath(view) + "/licences.html";
    EXPECT_TRUE(std::filesystem::exists(licences));

    const auto show = [&] {
        // Forgets earlier calls, so that the last one taken below comes from this load.
        bridge_.TakeCalls();
        EXPECT_TRUE(Local::LoadHtmlStringWithLocalHtmlResources(view, "<p>Io"));
        const std::string call = bridge_.TakeCalls().back();
        const size_t begin = call.find("file://") + 7;
        return call.substr(begin, call.size() - 1 - begin);
    };
    const std::string one = show();
    EXPECT_TRUE(std::filesystem::exists(licences));
    EXPECT_EQ(Engine::Files::Read(one), "<p>Io");
    // The new string gets a file of its own, and the one before is removed.
    const std::string two = show();
    EXPECT_FALSE(std::filesystem::exists(one));
    // The blank page doesn't count as the next one: the temporary file stays until a local page is
    // loaded.
    view.LoadURL("about:blank");
    EXPECT_TRUE(std::filesystem::exists(two));
    view.LoadLocalURL("licences.html");
    EXPECT_FALSE(std::filesystem::exists(two));
    view.LoadURL("https://example.org/");
    // A page that was loaded by its name is not temporary and stays when the view moves on.
    EXPECT_TRUE(std::filesystem::exists(licences));
}

TEST_F(WebViewTest, AListedPageThatIsMissingIsAnError) {
    const TemporaryFolder content;
    Engine::Application::SetFolders({.content = content.Path(), .cache = cache_.Path()});
    // The content folder is still empty, so there is no list to read.
    EXPECT_THROW(Local::PrepareLocalHtmlData(true), Engine::IoError);
    // Now the list can be read, but the page it names doesn't exist. This has to fail too, not be
    // passed over.
    Engine::Files::WriteAtomically(content / "data/html.txt", "none.html\n");
    EXPECT_THROW(Local::PrepareLocalHtmlData(true), Engine::IoError);
}

}  // namespace
