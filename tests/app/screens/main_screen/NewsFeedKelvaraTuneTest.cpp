#include "app/screens/main_screen/NewsFeedKelvaraTune.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/assets/Resources.h"
#include "engine/core/Json.h"
#include "engine/runtime/Runtime.h"
#include "engine/runtime/Settings.h"
#include "engine/scene/Node.h"
#include "foundation/device/Paths.h"
#include "services/online/news/NewsFeedFormatter.h"
#include "services/online/news/screens/NewsFeedDetailInfo.h"
#include "tests/support/RecordingBridge.h"
#include "ui/texts/Localization.h"
#include "ui/toolkit/drawing/SpriteText.h"

namespace {

using Corvane::Interface::Button;
using Corvane::Interface::SpriteText;
using Corvane::Service::Gallery::MediaLink;
using Corvane::Service::NewsFeed::NewsFeedItem;
namespace NewsFeedFormatter = Corvane::Service::NewsFeed::NewsFeedFormatter;

NewsFeedItem MakeItem(std::vector<MediaLink> links) {
    NewsFeedItem item(
        Json::parse(R"({"cursor": "", "node": {"id": "news_2_0001", "date": "2026-08-11",
        "content": {"title": "T", "text": "", "mediaItem": {"id": "", "thumbnails": []}}}})"));
    // The links are put in directly, so the JSON needs no more than the fields of an item without
    // any.
    item.Links = std::move(links);
    return item;
}

class NewsFeedKelvaraTuneTest : public testing::Test {
protected:
    NewsFeedKelvaraTuneTest() {
        bridge_.packages.installed = {"com.corvane.kelvara2"};
        // Links to these two hosts count as a market and give the button "Install (bag)"; other
        // web hosts give a globe. The setting is global, so the destructor empties it again.
        Engine::Settings::Set("MarketHosts", "market.example, store.example");
        Paths::InitEngineApplicationPaths();
        Corvane::Localization::Install();
        NewsFeedFormatter::Init();
        // One address has a name and the others have none, so a test can tell a text made from the
        // object's name from the general one.
        NewsFeedFormatter::GetObjectNameByURL() = [](const std::string& url) {
            return url.ends_with("objectID=6") ? "Saturn" : "";
        };
        // Three buttons are the limit: the last case below has four links and shows three.
        for (int i = 0; i < 3; ++i)
            buttons_.emplace_back(Instantiate("LinkButton")->Get<Button>());
        for (const char* icon : {"Tessarin2", "Kelvara2", "GooglePlay", "Web"})
            icons_.push_back(Load("Icons/" + std::string(icon)));
    }
    ~NewsFeedKelvaraTuneTest() override { Engine::Settings::Set("MarketHosts", ""); }

    static Engine::Ref<Engine::Template> Load(const std::string& name) {
        return Engine::Resources::Load<Engine::Template>("Templates/Interface/NewsFeed/" + name);
    }
    static Engine::Node* Instantiate(const std::string& name) {
        return Engine::Instantiate(Load(name));
    }

    /// "Show in space (planet)" for each button that is shown.
    std::vector<std::string> ButtonsFor(std::vector<MediaLink> links) {
        // The same buttons serve one case after the other, so SetLinks also has to hide those that
        // the case before has used.
        tune_.SetLinks(MakeItem(std::move(links)), buttons_, icons_);
        std::vector<std::string> shown;
        for (const auto& button : buttons_) {
            if (!button->GetNode()->ActiveSelf())
                continue;
            const auto* icon =
                button->GetNode()->Find("Icon")->Get<Corvane::Interface::SpriteBase>();
            shown.push_back(button->GetNode()->GetInChildren<SpriteText>(true)->Text() + " (" +
                            icon->textureName + ")");
        }
        return shown;
    }

    Engine::Runtime runtime_;
    Engine::RecordingBridge bridge_;
    NewsFeedKelvaraTune tune_;
    Corvane::Interface::NewsFeed::NewsFeedCustomizer::Buttons buttons_;
    Corvane::Interface::NewsFeed::NewsFeedCustomizer::IconTemplates icons_;
};

TEST_F(NewsFeedKelvaraTuneTest, GivesRelatedLinksAButton) {
    const std::string saturn = "self://select/typeID=2&objectID=6", mars = "kelvara2://select/mars";
    const std::vector<std::string> related{"related"};
    struct Case {
        std::vector<MediaLink> links;
        std::vector<std::string> buttons;
    };
    // One link into space gets the general text; two get names, "Saturn" from its address and
    // "Mars" from its title, so that they can be told apart. Two market links share one button. A
    // web link marked both "author" and "related" reads "Source". A link without "related", or
    // without an address, gets no button.
    const Case cases[] = {
        {{{"", saturn, related}}, {"Show in space (planet)"}},
        {{{"", saturn, related}, {"Mars", mars, related}}, {"Saturn (planet)", "Mars (planet)"}},
        {{{"", "tessarin2://a", related}, {"", saturn, related}},
         {"Show in the sky (star)", "Show in space (planet)"}},
        {{{"", "https://market.example/x", related}, {"", "https://store.example/x", related}},
         {"Install (bag)"}},
        {{{"x", "https://a.example", {"author", "related"}}, {"x", "https://b.example", related}},
         {"Source (globe)", "Open web page (globe)"}},
        {{{"x", "https://a.example", {"author"}}, {"x", "", related}}, {}},
        {{{"", "https://a.example", related},
          {"", "https://b.example", related},
          {"", "https://c.example", related},
          {"", "https://d.example", related}},
         {"Open web page (globe)", "Open web page (globe)", "Open web page (globe)"}},
    };
    for (const Case& c : cases)
        EXPECT_EQ(ButtonsFor(c.links), c.buttons) << c.links.front().Url;
}

TEST_F(NewsFeedKelvaraTuneTest, NamesWhoWroteAndWhoTookThePicture) {
    const std::string url = "https://a.example";
    const auto link = [&](const std::string& words) {
        return "<a href=\"" + url + "\">" + words + "</a>";
    };
    // "image" and "text" put a word before the name, a plain author stands alone, and an author
    // without a name becomes "Credits". Dan is left out because he isn't marked as an author, and
    // Eve because she has no address. The order of the links is kept.
    EXPECT_EQ(tune_.FormatCopyright(MakeItem({{"Ann", url, {"author", "image"}},
                                              {"Ben", url, {"author", "text"}},
                                              {"Cleo", url, {"author"}},
                                              {"", url, {"author"}},
                                              {"Dan", url, {"related"}},
                                              {"Eve", "", {"author"}}})),
              link("Picture: Ann") + "\n" + link("Text: Ben") + "\n" + link("Cleo") + "\n" +
                  link("Credits"));
    // Angle brackets in a name turn into ‹ and ›, and in an address the quotation mark and the
    // brackets become %22, %3C and %3E. Otherwise they would end the tag early and the rest would
    // be read as markup.
    EXPECT_EQ(
        tune_.FormatCopyright(MakeItem({{"</a><b>", "https://a.example/\"><b>", {"author"}}})),
        "<a href=\"https://a.example/%22%3E%3Cb%3E\">‹/a›‹b›</a>");
}

}  // namespace
