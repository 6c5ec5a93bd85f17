/*
 * Runs the main scene against a local HTTP server that feeds it 500 news, and times frames while
 * pages arrive, while the list scrolls and while one long text is laid out. One ManyNews holds the
 * server, the runtime and the settings for all three measurements, and the news themselves gather
 * in the provider's single instance. The order of the measurements matters: the first fills the
 * provider, the second opens the panel, and the third looks for its page inside the view of that
 * panel.
 */
#include <fmt/format.h>

#include <algorithm>

#include "app/screens/main_screen/InterfaceScript.h"
#include "engine/assets/Scenes.h"
#include "engine/core/Json.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Runtime.h"
#include "engine/runtime/Settings.h"
#include "engine/scene/Node.h"
#include "services/online/news/NewsFeedProvider.h"
#include "services/online/news/screens/NewsFeedView.h"
#include "tests/support/HttpTestServer.h"
#include "tests/support/TemporaryFolder.h"
#include "tools/bench/Benchmark.h"
#include "ui/texts/Localization.h"
#include "ui/toolkit/controls/PanelManager.h"

using namespace Corvane;
using Service::NewsFeed::NewsFeedProvider;

namespace {

constexpr const char* Picture = "content/data/Online/Gallery/news_2_0007_320x180.webp";

// The number goes into the cursor, the id and the picture's address, so edge 7 has "cursor 7",
// "news_2_7" and "/pictures/7". Distinct addresses keep the pictures apart, though the server
// answers them all with one file.
Json MakeEdge(int number, const std::string& server, const std::string& text) {
    const Json picture{{"id", "p"},
                       {"sourceUrl", server + "/pictures/" + std::to_string(number)},
                       {"thumbnailContentType", "image/webp"},
                       {"thumbnails", {"320x180"}}};
    return {
        {"cursor", "cursor " + std::to_string(number)},
        {"node",
         {{"id", fmt::format("news_2_{}", number)},
          {"date", "2026-11-03"},
          {"content",
           {{"title", "A black dot crosses the Sun"}, {"text", text}, {"mediaItem", picture}}}}}};
}

/// A server with 500 news in pages of 100, and one picture for all.
struct ManyNews {
    static constexpr int Count = 500, Page = 100;

    // The members, and with them the server and the runtime, exist before this body runs. Folders,
    // address and texts are set before the scene is loaded, so that whatever the scene starts
    // already finds them.
    ManyNews() {
        // The answer depends on how much was sent so far and not on the cursor in the request. The
        // first request gets news 0 to 99, the fifth 400 to 499, and a sixth would get no edges
        // but the same total.
        server.Handle("", "/graphql", [this](const auto&) {
            Json edges = Json::array();
            // Taken before the loop, which moves the counter on to the start of the next page.
            const int offset = sent;
            for (; sent < std::min(offset + Page, Count); ++sent)
                edges.push_back(MakeEdge(sent, server.Url(), "Short."));
            const Json page{{"offset", offset}, {"totalCount", Count}, {"edges", edges}};
            return HttpTestServer::Response{.body = Json{{"data", {{"newsFeed", page}}}}.dump()};
        });
        server.Handle("GET", "/pictures/", [](const auto&) {
            return HttpTestServer::Response{.body = Engine::Files::Read(Picture),
                                            .type = "image/webp"};
        });
        Engine::Application::SetFolders(
            {.data = folder / "data", .cache = folder / "cache", .config = folder / "config"});
        Engine::Settings::Set("ServerURL", server.Url());
        Localization::Install();
        Engine::Scenes::Load("Main");
    }
    // The body of a destructor runs before the members are destroyed, so the address leaves the
    // settings while the server still exists.
    ~ManyNews() { Engine::Settings::Set("ServerURL", ""); }

    static Engine::Options SmallWindow() {
        Engine::Options options;
        options.frameTime = 0.02;
        options.size = {1280, 720};
        return options;
    }
    // Real time of one step in milliseconds, whatever frame time the options give to the scene.
    double Frame() {
        return Benchmark::Milliseconds([this] { runtime.Step(); });
    }
    void Frames(int count) {
        for (int i = 0; i < count; ++i)
            runtime.Step();
    }
    // Counts what has arrived at the server, so a picture that the client has only queued is not
    // in it.
    long PictureRequests() const {
        return std::ranges::count_if(
            server.Requests(), [](const auto& r) { return r.path.starts_with("/pictures/"); });
    }

    // The order of these members matters, since they are destroyed from the last to the first. The
    // runtime goes before the server it talks to, the server before the counter its handler uses,
    // and the folder last.
    const TemporaryFolder folder{};
    int sent = 0;
    HttpTestServer server;
    Engine::Runtime runtime{SmallWindow()};
};

// Compares the longest frame during the arrival of further pages with the mean of ordinary frames.
// It leaves the provider filled, which the scrolling needs.
void MeasurePages(ManyNews& news) {
    NewsFeedProvider& provider = *NewsFeedProvider::Instance();
    // The first page comes in while frames run, so the wait has to step the runtime.
    while (provider.Items().empty())
        news.Frame();
    // Lets the work that follows the first page die down, so that it does not count as ordinary.
    news.Frames(100);
    double ordinary = 0, longest = 0;
    for (int i = 0; i < 50; ++i)
        ordinary += news.Frame() / 50;
    while (provider.FindMoreNews()) {
        const size_t before = provider.Items().size();
        // Asks for the next page with the cursor of the last item but one, which is index 98 when
        // 100 are there. At least two items must be present.
        provider.RefreshItems(provider.Items()[before - 2]->Cursor);
        // Either a longer list or the end of the feed stops the wait. Without the second condition
        // a last answer that adds nothing would keep it going for ever.
        while (provider.Items().size() == before && provider.FindMoreNews())
            longest = std::max(longest, news.Frame());
    }
    fmt::print("the longest frame while 100 news arrive: {:.1f} ms, an ordinary one {:.1f} ms\n",
               longest, ordinary);
}

void MeasureScrolling(ManyNews& news) {
    // Read before the panel opens, to tell pictures fetched in advance from those the rows ask
    // for.
    fmt::print("pictures asked for before the panel opens: {}\n", news.PictureRequests());
    Engine::Node::FindFirst<Kelvara2::InterfaceScript>()->panelManager->Open("NewsFeedView");
    news.Frames(50);
    auto& list = *Engine::Node::FindFirst<Interface::NewsFeed::NewsFeedList>();
    // The position moves on by 20 with each call and starts again at 0 after 1,500 calls, since
    // 1,500 * 20 is 30,000. The time covers both the scrolling and the whole step after it.
    const double frame = Benchmark::MicrosecondsPerCall(
        [&](int i) {
            list.ScrollToPos(static_cast<float>(i * 20 % 30000), false, false);
            news.runtime.Step();
        },
        2);
    fmt::print("a frame while {} news scroll past: {:.0f} µs; {} pictures asked for, {} rows\n",
               ManyNews::Count, frame, news.PictureRequests(), list.VisibleItems().size());
}

// Builds a text with markup: of 2,000 pieces, 50 end a paragraph and begin a list item, 200 are
// bold and 1,750 are plain.
void MeasureLongPage(ManyNews& news) {
    std::string text;
    for (int i = 0; i < 2000; ++i)
        text += i % 40 == 39 ? "Saturn.\n\n- " : i % 10 == 0 ? "**rings** " : "around ";
    // The number 1000 lies beyond the 500 of the feed, so the id is not one of theirs.
    const auto item =
        std::make_shared<Service::NewsFeed::NewsFeedItem>(MakeEdge(1000, news.server.Url(), text));
    auto& page = *Engine::Node::FindFirst<Interface::NewsFeed::NewsFeedView>()
                      ->GetNode()
                      ->GetInChildren<Interface::NewsFeed::NewsFeedDetailView>(true);
    // Done before the clock starts, so that the time is that of the text and one step, without the
    // switching on.
    page.GetNode()->SetActive(true);
    fmt::print("a page of 2,000 words: {:.1f} ms\n", Benchmark::Milliseconds([&] {
                   page.SetNewsBlock(item);
                   news.runtime.Step();
               }));
}

// One object serves all three, so each measurement starts from the state the one before has left.
const Benchmark::Group Online("online", "news of a server: pages, scrolling, a long text", [] {
    ManyNews news;
    MeasurePages(news);
    MeasureScrolling(news);
    MeasureLongPage(news);
});

}  // namespace
