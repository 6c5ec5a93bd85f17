#include "services/online/news/screens/NewsFeedView.h"

#include <gmock/gmock.h>

#include "engine/assets/Resources.h"
#include "engine/runtime/Screen.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "services/online/StatesProvider.h"
#include "services/online/news/NewsFeedProvider.h"
#include "tests/services/ServiceTest.h"
#include "ui/toolkit/alerts/AlertServices.h"
#include "ui/toolkit/controls/UIUtils.h"

using namespace Corvane::Service;
using namespace Corvane::Service::NewsFeed;
using namespace Corvane::Interface::NewsFeed;
using Corvane::Interface::Button;
using Corvane::Interface::Control;
using Corvane::Interface::SpriteText;

namespace {

/// The panel on a screen of its own, over the maker's server.
class NewsScreens : public ServiceTest {
protected:
    void Start(Engine::Vector2 points = {400, 720}, const std::string& locale = "en_US") {
        Restart(locale);
        NewsFeedProvider& news = *NewsFeedProvider::Instance();
        news.Init(std::make_shared<StatesProvider>());
        EXPECT_TRUE(StepUntil([&] { return !news.Items().empty(); }));
        screen_ = Engine::Node::Create("Screen")->Add<Control>();
        screen_->DesignSize = points / screen_->PixelScale();
        panel_ = Corvane::Interface::UIUtils::MakeStyled<NewsFeedView>(
            "Templates/Interface/NewsFeed/NewsFeedView");
        panel_->GetNode()->SetParent(screen_->GetNode(), false);
        panel_->Anchor = {Corvane::Interface::anchor::BOTH_SIDE,
                          Corvane::Interface::anchor::BOTH_SIDE};
        panel_->GetNode()->SetActive(false);
    }
    void Open() {
        panel_->Open();
        Frames([this] { return panel_->IsOpened(); });
    }
    /// Until something is so.
    void Frames(const std::function<bool()>& isSo) {
        EXPECT_TRUE(StepUntil([&] {
            screen_->Layout(nullptr);
            return isSo();
        }));
    }
    void OpenItem(const std::string& id) {
        panel_->SetItemIdToOpen(id);
        Frames([&] { return Title() != "" && !IsShown("List"); });
    }
    Control& At(const std::string& path) {
        Engine::Node* node = panel_->GetNode()->Find("SafeZone/" + path);
        return *Control::GetComponent(node);
    }
    bool IsShown(const std::string& path) {
        return panel_->GetNode()->Find("SafeZone/" + path) &&
               At(path).GetNode()->ActiveInHierarchy();
    }
    void Press(const std::string& path) {
        auto& button = dynamic_cast<Button&>(At(path));
        button.OnClick({});
    }
    std::string Title() {
        return dynamic_cast<SpriteText&>(At("Detail/Info/Header/Texts/Title")).Text();
    }
    NewsFeedDetailInfo& Info() { return dynamic_cast<NewsFeedDetailInfo&>(At("Detail/Info")); }

    Engine::Ref<Control> screen_;
    Engine::Ref<NewsFeedView> panel_;
};

}  // namespace

TEST_F(NewsScreens, ShowWhatIsReadAndAskForPicturesOnceThePanelStands) {
    Start();
    EXPECT_EQ(Requests("/corvane-gallery"), 0);
    panel_->Open();
    screen_->Layout(nullptr);
    EXPECT_FALSE(IsShown("Bar/MarkReadButton")) << "a first page is no news";
    Open();

    Press("List/LoadMoreItem");
    EXPECT_TRUE(IsShown("List/LoadMoreItem/Left/WaitWheel"));
    Frames([this] { return IsShown("List/0006"); });

    // An item that the list doesn't have is fetched, with those behind it.
    OpenItem("0002");
    EXPECT_EQ(Title(), "Seven thousand years at your fingertips");
    Press("DetailBar/BackButton");
    Frames([this] { return !IsShown("Detail"); });
    EXPECT_FALSE(IsShown("List/0002/Right"));
    EXPECT_FALSE(IsShown("List/0001/Right")) << "old ones are no news";
    Press("Bar/BackButton");
    Frames([this] { return panel_->IsClosed(); });
}

TEST_F(NewsScreens, MarkAllAsReadAtOnce) {
    Start();
    Utils::WriteAllText(folder_ / "cache/NewsFeedReadItems", "news_2_0009\n");
    Start();
    Open();
    EXPECT_TRUE(IsShown("List/0010/Right"));
    EXPECT_FALSE(IsShown("List/0009/Right"));
    Press("Bar/MarkReadButton");
    EXPECT_FALSE(IsShown("List/0010/Right"));
    EXPECT_FALSE(IsShown("Bar/MarkReadButton"));
}

TEST_F(NewsScreens, OpenAnotherItemInPlaceOfTheOpenOne) {
    Start();
    panel_->SetItemIdToOpen("0010");
    Open();
    Frames([this] { return !IsShown("List"); });
    const std::string first = Title();
    panel_->SetItemIdToOpen("0010");
    Frames([this] { return !IsShown("List"); });
    panel_->SetItemIdToOpen("0009");
    Frames([&] { return Title() != first && !IsShown("List"); });

    const Engine::Log::Capture log;
    panel_->SetItemIdToOpen("0099");
    Frames([&] { return log.Contains(Engine::LogLevel::Error, "Item not found [0099]"); });
    EXPECT_FALSE(panel_->IsItemOpened());
}

TEST_F(NewsScreens, CanBeSharedWhereThatIsPossible) {
    std::string shared;
    for (const bool isPossible : {false, true}) {
        Start();
        auto& share = Corvane::Interface::AlertServices::Current().ShareActivity;
        share = nullptr;
        if (isPossible)
            share = [&](const auto&, const auto&, const auto& url, const auto&, const auto&) {
                shared = url;
            };
        for (const char* address : {"", "https://news.example/10"}) {
            NewsFeedProvider::Instance()->Items()[0]->ShareURL = address;
            panel_->SetItemIdToOpen("0010");
            Open();
            Frames([this] { return !IsShown("List"); });
            const std::string button = "DetailBar/DetailNavigationRight/ShareButton";
            EXPECT_EQ(IsShown(button), isPossible && *address);
            if (IsShown(button))
                Press(button);
            panel_->SetItemIdToOpen("");
            Frames([this] { return !IsShown("Detail"); });
        }
    }
    EXPECT_EQ(shared, "https://news.example/10");
}

TEST_F(NewsScreens, FitEachPanel) {
    struct Case {
        Engine::Vector2 panel;
        float endPoint;     // where the title begins
        float buttonWidth;  // of two with long captions
        float atTheEnd;     // the picture has gone when the text is scrolled
    };
    const Case cases[] = {{{400, 600}, 225, 200, 1},  // a picture of 400 x 225
                          {{360, 640}, 202.5f, 180, 1},
                          {{480, 300}, 300 - 52 - 72, 120, 1},  // buttons beside the title
                          {{480, 130}, 130 - 52 - 72, 120, 0},
                          {{480, 100}, 0, 120, 0}};
    for (const Case& c : cases) {
        Start(c.panel);
        panel_->SetItemIdToOpen("0002");
        Open();
        Frames([this] { return !IsShown("List"); });
        const std::string where = "panel of height " + std::to_string(c.panel.y);
        EXPECT_NEAR(Info().EndPoint(), c.endPoint, 0.01f) << where;
        EXPECT_NEAR(At("Detail/Info/Header/Buttons/Second").DesignSize.x, c.buttonWidth, 2)
            << where;
        EXPECT_EQ(Info().FakeOffset(), 0) << where;
        Info().ScrollToPos(10'000, false, false);
        EXPECT_NEAR(Info().FakeOffset(), c.atTheEnd, 0.001f) << where;
    }
}

TEST_F(NewsScreens, SwitchToTheOriginalOfAMachinesTranslation) {
    SetTrouble("/~auto");
    Start({400, 720}, "de_DE");
    panel_->SetItemIdToOpen("0010");
    Open();
    Frames([this] { return !IsShown("List"); });
    const auto translate = [this] {
        auto* link = Info().GetNode()->Find("TextBlock(Clone)")->GetInChildren<SpriteText>(true);
        link->OpenHref.Raise(*link, {link->Hrefs().at(0).Href});
        Frames([frames = 0]() mutable { return ++frames > 2; });
    };
    EXPECT_EQ(Title(), "Sechs Minuten Nacht über Luxor");
    const auto& item = *NewsFeedProvider::Instance()->Items().front();
    Frames([&] { return item.Names.contains("en"); });  // The original comes by itself.
    translate();
    EXPECT_EQ(Title(), "Six minutes of night over Luxor");
    translate();
    EXPECT_EQ(Title(), "Sechs Minuten Nacht über Luxor");
}
