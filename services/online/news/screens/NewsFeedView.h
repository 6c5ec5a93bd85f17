#pragma once

#include <string>
#include <vector>

#include "foundation/motion/AnimatedEntity.h"
#include "services/online/news/INewsPanel.h"
#include "services/online/news/screens/NewsFeedDetailView.h"
#include "services/online/news/screens/NewsFeedList.h"
#include "ui/toolkit/controls/NavigationBar.h"
#include "ui/toolkit/controls/Panel.h"

namespace Corvane::Interface::NewsFeed {

/// The panel with the news: a list, over which the page of the chosen item slides from the right.
class NewsFeedView : public Panel, public Service::NewsFeed::INewsPanel {
    ENGINE_CLASS(NewsFeedView)

public:
    using Item = Service::NewsFeed::NewsFeedItemPtr;

    /// Another page that is open gives way first. An item that isn't in the list is asked for.
    void SetItemIdToOpen(const std::string& id) override;
    bool IsItemOpened() const { return shift_ != 0; }

    void OnCreate() override;
    void OnFrame() override;
    void OnLayout() override;
    void OnBackButtonPressed() override;

protected:
    void WillOpen() override;
    void DidOpen() override;
    void DidClose() override;

private:
    void InitBar(NavigationBar& navigationBar);
    /// The open item, else the panel.
    void CloseCurrent();
    void OnSelectItem(const Item& item);
    void CloseItem(bool immediately);
    void SlideTo(float shift, float seconds);
    void OnShiftAnimationFinished();
    void PlacePages();

    void OpenCustomItem();
    bool OpenItemInList();
    void OnSingleItemLoaded();
    void LoadMoreNews(ListItem& row, const std::string& cursor);
    void ShowMarkReadButton();
    /// Shown when the item has an address, and there are ways to share it.
    void SetShareButton(const Item& item);

    Engine::Ref<NavigationBar> bar_, detailBar_;
    Engine::Ref<Control> detailBarBackground_;
    Engine::Ref<NewsFeedList> list_;
    Engine::Ref<NewsFeedDetailView> detail_;

    MathLib::AnimatedFloat shiftAnimation_;
    float shift_ = 0;  // 0: the list is shown, 1: the page
    std::string itemIdToOpen_, lastOpenedId_;
    bool isReadyToRequestImages_ = false;  // A panel that moves has enough to do.
    std::vector<Engine::Subscription> subscriptions_;
};

}  // namespace Corvane::Interface::NewsFeed
