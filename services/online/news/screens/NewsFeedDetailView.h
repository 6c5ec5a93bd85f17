#pragma once

#include "services/online/news/screens/NewsFeedDetailInfo.h"
#include "services/online/news/screens/NewsFeedDetailPicture.h"

namespace Corvane::Interface::NewsFeed {

/// The page of an item: its picture, and the text that scrolls over it.
class NewsFeedDetailView : public Control {
    ENGINE_CLASS(NewsFeedDetailView)

public:
    using Item = Service::NewsFeed::NewsFeedItemPtr;

    void SetNewsBlock(const Item& item);
    /// Lets go of the picture.
    void FreeResources() { pictureControl_->DestroyTexture(); }

    void OnCreate() override;
    void OnLayout() override;

private:
    void OnTranslateButtonClick();
    /// Of the panel, title bar included.
    bool IsLandscape() const { return parent()->size.x > parent()->size.y; }
    void FitPicture();

    Engine::Ref<NewsFeedDetailPicture> pictureControl_;
    Engine::Ref<NewsFeedDetailInfo> infoControl_;
    Item item_;
    bool isTranslated_ = true;
    Engine::Vector2 prevSize_;
    std::vector<Engine::Subscription> subscriptions_;
};

}  // namespace Corvane::Interface::NewsFeed
