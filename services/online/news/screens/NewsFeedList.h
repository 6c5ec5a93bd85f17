#pragma once

#include <functional>
#include <string>

#include "engine/assets/Template.h"
#include "engine/core/Event.h"
#include "services/online/news/NewsFeedItem.h"
#include "ui/toolkit/widgets/ListControl.h"
#include "ui/toolkit/widgets/ListItem.h"

namespace Corvane::Interface::NewsFeed {

/// The news, each with a small picture, and a row that loads more.
class NewsFeedList : public ListControl {
    ENGINE_CLASS(NewsFeedList)

public:
    using Item = Service::NewsFeed::NewsFeedItemPtr;

    std::function<void(const Item& item)> OnSelectItem;
    /// With the cursor of the last piece of news.
    std::function<void(ListItem& row, const std::string& cursor)> OnLoadMoreNews;
    std::function<bool()> IsReadyToRequestImages;

    /// For the rows in view.
    void RequestThumbImages();

    int ItemCount(int section) override;
    float GetItemSpace(int /*section*/, int /*index*/) override { return itemHeight_; }
    Control* CreateItem(int section, int index) override;

    void OnCreate() override;

private:
    ListItem& MakeRow(const Engine::Ref<Engine::Template>& original);
    Control* MakeNewsRow(const Item& item);
    Control* MakeLoadMoreRow(int index);
    void UpdateDots();

    float itemHeight_ = 64;
    Engine::Ref<Engine::Template> itemTemplate_, pictureTemplate_, loadMoreTemplate_;
    std::vector<Engine::Subscription> subscriptions_;
};

}  // namespace Corvane::Interface::NewsFeed
