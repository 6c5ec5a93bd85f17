#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "services/online/news/screens/DetailBackrounds.h"
#include "services/online/news/screens/InfoBlock.h"
#include "services/online/news/screens/NewsFeedCustomizer.h"
#include "ui/toolkit/widgets/ListControl.h"

namespace Corvane::Interface::NewsFeed {

/// What a page says: a gap through which the picture is seen, the title with date and buttons, the
/// text and the credits. All of it scrolls over the picture. Lengths are points.
class NewsFeedDetailInfo : public ListControl {
    ENGINE_CLASS(NewsFeedDetailInfo)

public:
    using Item = Service::NewsFeed::NewsFeedItem;

    /// Null: links are shown as they come.
    static std::unique_ptr<NewsFeedCustomizer>& customizer();

    /// The panel is wider than high: the title lies on the picture's lower edge, buttons beside it.
    bool isLandscape = false;

    /// Other words than those that are shown were asked for.
    Engine::Event<> OnTranslateClicked;

    /// From its beginning. The original is in English.
    void SetNews(const Item& news, bool translated);

    /// Where the title begins while nothing is scrolled.
    float EndPoint() const;
    /// How far the text has been scrolled over the picture, 0…1.
    float FakeOffset() const;

    /// The caption makes room for the icon, the first one whose template's name begins with the
    /// given one. None: no icon.
    static void ActionIconLayout(Button& button, const std::string& caption,
                                 const std::string& iconName,
                                 const NewsFeedCustomizer::IconTemplates& iconTemplates);
    /// With the sound of a click.
    static void OpenOnClick(Button& button, const std::string& url, const std::string& source,
                            const std::string& linkIdentifier);

    int ItemCount(int section) override;
    float GetItemSpace(int section, int index) override;
    Control* CreateItem(int section, int index) override;
    bool WillItemDestroy(Control*, int, int) override { return false; }

    void OnLayout() override;
    void OnDestroy() override;

private:
    float PictureHeight() const;
    float TextControlItemsHeight() const;

    void SetTexts(const Item& news, bool translated);
    void CreateNewsBlocks(const std::string& text);
    void CreateCopyright();
    void DestroyNewsBlocks();
    void Follow(SpriteText& text);
    void OnOpenHref(const std::string& address);
    void SetLinks(const Item& news);
    bool ParseActions(const Item& news);

    void LayoutTitle();
    void LayoutLinks();
    void FitButtons();
    void LayoutBlocks();
    void LayoutArrow(float offset);

    Engine::Ref<Button> fakeControlItem_;  // The gap
    Engine::Ref<Control> viewControlItem_, textContainer_, buttonsContainer_;
    Engine::Ref<SpriteText> titleControl_, dateControl_;
    Engine::Ref<Control> arrowControl_;  // There is more below, or above
    NewsFeedCustomizer::Buttons buttons_;
    NewsFeedCustomizer::IconTemplates iconTemplates_;
    Engine::Ref<Engine::Template> copyrightControlItemTemplate_;
    Engine::Ref<DetailBackrounds> backgrounds_;

    std::vector<Engine::Ref<InfoBlock>> infoBlockViews_;
    Engine::Ref<Control> copyrightControlItem_;
    Engine::Ref<SpriteText> copyrightSpriteText_;
    std::vector<Engine::Subscription> hrefs_;

    std::string newsID_;
    std::string copyright_;
    bool shouldUpdateTexts_ = false;
    Engine::Vector2 prevSize_;
};

}  // namespace Corvane::Interface::NewsFeed
