/*
 * Shows pages from files and from a local server in a view that fills the screen, and checks
 * pictures, links, scrolling and refusals. The fixture writes a small site into a temporary folder
 * and installs a page filter that records each question and answers with a flag the tests can
 * change. Most checks draw the screen and compare it with the drawing before; pages that can't be
 * shown are recognized by their warning in the log.
 */
#include "engine/gui/ScreenWebView.h"

#include <gmock/gmock.h>

#include "engine/bridge/Bridge.h"
#include "engine/core/Log.h"
#include "engine/input/Input.h"
#include "engine/input/InputState.h"
#include "engine/runtime/Files.h"
#include "tests/support/HttpTestServer.h"
#include "tests/support/PictureTest.h"
#include "tests/support/RecordingBridge.h"
#include "tests/support/Repeated.h"
#include "tests/support/StepUntil.h"
#include "tests/support/TemporaryFolder.h"

namespace Engine {
namespace {

using namespace InputEvents;
using testing::ElementsAre;

// Many list items, rows and cells are left without end tags, as HTML allows. The margin of 600
// pixels makes the page taller than the screen of 480, so there is something to scroll.
constexpr const char* Article = R"(<!DOCTYPE html>
<html><head><title>Io</title><link rel="stylesheet" href="io.css"></head><body>
<h1>Io</h1>
<img src="io.png" class="side" width="90" height="60">
<p>The innermost <b>large moon</b> of <a href="jupiter.html">Jupiter</a> has <i>volcanoes</i>
that never rest. 木星の衛星。</p>
<ul><li>radius 1,822 km<li>a day of 42 hours<ul><li>which is a month, too</ul></ul>
<table><tr><th>Moon<th>Distance<tr><td>Io<td>421,800 km<tr><td>Europa<td>671,100 km</table>
<ol><li>Galileo, 1610<li>Voyager 1, 1979</ol>
<p style="margin-top:600px" id="end">The end. <a href="#top">Up</a></p>
</body></html>)";

/// A view that fills the screen, and a folder with pages.
class ScreenWebViewTest : public PictureTest {
protected:
    ScreenWebViewTest() : PictureTest(360, 480) {
        // Fixes the scale, so that the places the tests tap don't depend on the display.
        Screen::SetPixelsPerPoint([] { return 1.0f; });
        AddCamera();
        const auto picture = Make<Texture2D>(90, 60, TextureFormat::RGB24, false);
        picture->SetPixels(std::vector<Color32>(90 * 60, Color32{220, 180, 60, 255}));
        Files::WriteAtomically(folder_ / "io.png", picture->EncodePng());
        Files::WriteAtomically(folder_ / "io.html", Article);
        // The heading takes #803000 from the variable and not the fallback red; the background
        // names a variable that doesn't exist and has no fallback.
        Files::WriteAtomically(folder_ / "io.css",
                               ":root { --ink: #803000 } .side { float: right; margin: 4px }"
                               "h1 { color: var(--ink, red); background: var(--none) }");
        Files::WriteAtomically(folder_ / "jupiter.html", "<body bgcolor=red><h1>Jupiter</h1>");
        Bridge::Current().WebViews().SetPageFilter(
            [this](const std::string& name, const std::string& address) {
                // Keeps the view's name and the last part of the address, as in "7 io.html", since
                // the folder differs from run to run.
                asked_.push_back(name + " " + address.substr(address.rfind('/') + 1));
                return allowed_;
            });
        view_ = Bridge::Current().WebViews().Make("7");
        view_->SetFailureText("Nothing here.");
    }

    std::string Local(const std::string& name) const {
        return "file://" + (folder_ / name).string();
    }
    // Press and release arrive together; the frames after them let the input pass and a linked
    // page open.
    void Tap(Vector2 place) {
        InputState::Current().Add(FingerPressed{0, place});
        InputState::Current().Add(FingerReleased{0, place});
        RunFrames(10);
    }
    /// Whether it looks different from how it did at the last question.
    bool Changed() {
        // The new drawing replaces the remembered one, which is then compared with it. The first
        // call compares with an empty list and is true, so tests call this once and drop the
        // result to set their baseline.
        const auto before = std::exchange(seen_, Draw()->GetPixels());
        return before != seen_;
    }

    // Declared before the view, so the pages are still there when the view is destroyed.
    TemporaryFolder folder_;
    std::vector<std::string> asked_;
    bool allowed_ = true;
    std::unique_ptr<Android::WebView> view_;
    std::vector<Color32> seen_;
};

TEST_F(ScreenWebViewTest, ShowsAnArticle) {
    view_->LoadUrl(Local("io.html"));
    RunFrames(20);
    ExpectPicture("web-page");
}

TEST_F(ScreenWebViewTest, ThePageItselfIsNoPartOfATable) {
    Files::WriteAtomically(folder_ / "cell.html", "<html style='display:table-cell'>Io");
    view_->LoadUrl(Local("cell.html"));
    RunFrames(5);
    EXPECT_TRUE(Changed());
}

TEST_F(ScreenWebViewTest, LinksAskFirst) {
    view_->LoadUrl(Local("io.html"));
    RunFrames(20);
    Changed();
    // The link is 98 pixels from the top; input counts from below.
    const Vector2 link = {45, 480 - 98};
    allowed_ = false;
    Tap(link);
    EXPECT_FALSE(Changed());
    allowed_ = true;
    Tap(link);
    EXPECT_TRUE(Changed());
    // The program's own LoadUrl is asked about too. The refused tap and the allowed one each ask
    // anew, so an answer isn't remembered.
    EXPECT_THAT(asked_, ElementsAre("7 io.html", "7 jupiter.html", "7 jupiter.html"));
}

TEST_F(ScreenWebViewTest, AnArrowLeadsBackToThePageBefore) {
    view_->LoadUrl(Local("io.html"));
    RunFrames(20);
    Changed();
    const auto article = seen_;
    Tap({45, 480 - 98});
    Changed();
    // Near the lower left corner. Back on the first page there is nothing to return to, so the
    // same tap must do nothing.
    const Vector2 arrow = {30, 30};
    Tap(arrow);
    EXPECT_TRUE(Changed());
    EXPECT_EQ(seen_, article);
    Tap(arrow);
    EXPECT_FALSE(Changed()) << "it is gone";
}

TEST_F(ScreenWebViewTest, WhatIsPressedInsideBelongsToThePage) {
    view_->LoadUrl(Local("io.html"));
    RunFrames(20);
    Changed();
    // Checked after each event, since the program must not see a touch at any stage of the drag.
    const auto frame = [&](const Any& event) {
        InputState::Current().Add(event);
        RunFrames();
        EXPECT_EQ(Input::TouchCount(), 0);
    };
    // The finger goes up by 200 pixels in two moves, which scrolls towards the end of the page.
    frame(FingerPressed{0, {100, 100}});
    frame(FingerMoved{0, {100, 160}});
    frame(FingerMoved{0, {100, 300}});
    EXPECT_TRUE(Changed());
    frame(FingerReleased{0, {100, 300}});
    // Lets any movement left over from the release come to rest, so that the next change is the
    // wheel's alone.
    RunFrames(200);
    Changed();
    frame(WheelTurned{{100, 100}, 30});
    EXPECT_TRUE(Changed());
    EXPECT_EQ(Input::Wheel(), 0);

    // A hidden view claims nothing: the same place now gives the program its touch.
    view_->SetVisibility(false);
    InputState::Current().Add(FingerPressed{0, {100, 100}});
    RunFrames(2);
    EXPECT_EQ(Input::TouchCount(), 1);
}

TEST_F(ScreenWebViewTest, AServersPageOpensNoFiles) {
    HttpTestServer server;
    server.Serve("/page", "<body style='margin:0'><a href='" + Local("io.html") +
                              "'>A link to a file of this machine</a><img src='" + Local("io.png") +
                              "'>");
    // Sent as HTML, so that the link and the picture are read as markup.
    server.BehaveInTurn("/page", {{.type = "text/html"}});
    view_->LoadUrl(server.Url("/page"));
    // Sets the baseline before the page is there; it arrives over HTTP some frames later, hence
    // the wait for a change.
    Changed();
    ASSERT_TRUE(StepUntil([&] { return Changed(); }));
    const Log::Capture log;
    // Ten pixels from the top, where the link is the first thing on a page without margins.
    Tap({30, 470});
    EXPECT_FALSE(Changed());
    EXPECT_TRUE(log.Contains(LogLevel::Warning, "may not open file:"));
}

TEST_F(ScreenWebViewTest, AServersPageSeesNoPicturesOfThisMachine) {
    HttpTestServer server;
    // The two pages differ only in naming a file that exists and one that doesn't. They must look
    // alike, so a page can't show or find out what is on this machine.
    for (const std::string name : {"io.png", "none.png"}) {
        server.Serve("/" + name,
                     "<body style='margin:0'><img width=90 height=60 src='" + Local(name) + "'>");
        server.BehaveInTurn("/" + name, {{.type = "text/html"}});
    }
    std::vector<std::vector<Color32>> seen;
    for (const char* page : {"/io.png", "/none.png"}) {
        view_->LoadUrl(server.Url(page));
        ASSERT_TRUE(StepUntil([&] { return Draw()->GetPixels()[0].r > 0; }));
        // Gives the picture time to appear, if it were let through.
        RunFrames(60);
        seen.push_back(Draw()->GetPixels());
    }
    EXPECT_TRUE(seen[0] == seen[1]);
}

TEST_F(ScreenWebViewTest, SaysWhenThereIsNothingToShow) {
    HttpTestServer server;
    // The length is given because the text begins with a zero byte, where a plain literal would
    // end.
    server.Serve("/binary", std::string("\0\1\2\3", 4));
    for (const std::string& address : {server.Url("/none"), server.Url("/binary"), Local("none")}) {
        // A new capture for each address, so that an earlier warning can't count for a later one.
        const Log::Capture log;
        view_->LoadUrl(address);
        EXPECT_TRUE(StepUntil([&] { return log.Contains(LogLevel::Warning, "no page at"); }))
            << address;
    }
    RunFrames(5);
    EXPECT_TRUE(Changed());
}

TEST_F(ScreenWebViewTest, GivesUpWhatWouldTakeAllTimeOrMemory) {
    std::string attributes = "<p";
    for (int i = 0; i < 100'000; ++i)
        attributes += " a" + std::to_string(i);
    // The ids differ because HTML keeps at most three equal formatting elements to open again.
    // With 390 different ones and 20,000 paragraphs, that makes 7.8 million elements.
    std::string bold;  // Each paragraph opens anew what the one before left open.
    for (int i = 0; i < 390; ++i)
        bold += "<b id=" + std::to_string(i) + ">";
    // Each page is costly in its own way: size, depth, repeated formatting, attributes, cells or
    // selectors. Some try to mislead a count of the depth: "</q>" closes nothing that is open, and
    // an end tag or "<style>" inside an attribute is mere text. In the last, "x" matches no
    // element, so a plain search would try the ways to pick 20 out of 100 nested elements before
    // it fails.
    const std::pair<const char*, std::string> pages[] = {
        {"/file", "<p>" + std::string(11 << 20, 'x')},
        {"/text", "<p>" + Repeated(500'000, "word ")},
        {"/text.txt", Repeated(500'000, "word ")},
        {"/depth", Repeated(100'000, "<div>")},
        {"/odd-ends", Repeated(8000, "<div></q>")},
        {"/ends-that-are-none", Repeated(30'000, "<div title='</div>'>")},
        {"/no-sheet", "<p title='<style>/*'><textarea>*/'></style>" + Repeated(100'000, "<div>")},
        {"/bold-again", "<p>" + bold + "</p>" + Repeated(20'000, "<p>x")},
        {"/attributes", attributes + ">"},
        {"/tables-by-style", Repeated(40, "<i style='display:table-row'>x")},
        {"/table", "<table>" + Repeated(10'000, "<tr>") + Repeated(10'000, "<td>")},
        {"/wide-cells", "<table>" + Repeated(100, "<tr><td colspan=9999999999 rowspan=1000>")},
        {"/searches", "<style>x " + Repeated(20, "b ") + "{}</style>" + Repeated(100, "<b>")},
    };
    HttpTestServer server;
    for (const auto& [path, html] : pages) {
        server.Serve(path, html);
        if (!std::string_view(path).ends_with(".txt"))
            server.BehaveInTurn(path, {{.type = "text/html"}});
        const Log::Capture log;
        view_->LoadUrl(server.Url(path));
        EXPECT_TRUE(StepUntil([&] { return log.Contains(LogLevel::Warning, "no page at"); }))
            << path;
    }
}

// Tags inside comments and scripts are not elements, and "</svg>" closes the two open groups
// before it. The thousand repeats therefore lie side by side and add no depth.
TEST(WebPage, TakesLongPagesWhoseScriptsAndDrawingsAreDeep) {
    std::string html = "<!-- <b> --><p>Io</p><script>write('<p>')</script>";
    for (int i = 0; i < 1000; ++i)
        html += "<svg><path d='M0 0'/><g><g></svg><script>write('<div>')</script>";
    WebContent content{"https://example.org/", "text/html; charset=utf-8", html, true};
    EXPECT_TRUE(WebPage::Open(content));
    // A comment without an end runs to the end of the page, so the script tag in it opens nothing.
    content.bytes += "<!-- without an end <script>";
    EXPECT_TRUE(WebPage::Open(content));
    // These do nest, as nothing closes them, and now the page has to be refused.
    for (int i = 0; i < 1000; ++i)
        content.bytes.insert(0, "<div>");
    EXPECT_FALSE(WebPage::Open(content));
}

}  // namespace
}  // namespace Engine
