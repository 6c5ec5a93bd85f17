#pragma once

#include <memory>
#include <vector>

#include "engine/math/Rect.h"
#include "foundation/motion/AnimatedEntity.h"
#include "ui/search/SearchTabView.h"
#include "ui/toolkit/alerts/AlertManager.h"
#include "ui/toolkit/controls/Panel.h"
#include "ui/toolkit/widgets/ClippingPanel.h"
#include "ui/toolkit/widgets/SortView.h"
#include "ui/toolkit/widgets/TabControl.h"

namespace Corvane::Interface {

/// The search panel. Two pages take turns: the next one slides in when somebody goes into a group
/// or back. What is typed turns the present page into the results, and an empty field turns it back
/// into the tab where the search began.
///
/// Everything that it shows comes from its provider.
class SearchView : public Panel {
    ENGINE_CLASS(SearchView)

public:
    /// Brings the panel to life; once, before it opens.
    void SetSearchProvider(std::unique_ptr<ISearchProvider> provider);
    ISearchProvider* SearchProvider() const { return searchProvider_.get(); }

    SearchTab* CurrentTab() const { return currentTab_->Tab(); }
    SearchList& CurrentList() const { return currentTab_->List(); }
    /// What stands in the field.
    std::string SearchText() const { return currentTab_->SearchText(); }
    /// As if somebody had typed it, from whatever page is shown.
    void Search(const std::string& text);

    /// Slides a page in: from the right when it lies deeper (`moveLeft`).
    virtual void OpenTab(SearchTab& tab, bool moveLeft);
    bool IsSwitchingTabs() const { return shiftAnimation_.Processing(); }
    void ScrollToStart();
    void ResetContent();

    void OnFrame() override;
    void OnBackButtonPressed() override;

protected:
    virtual void CreateCheckBoxes();
    virtual void OnSearchTab(CheckBox& sender, bool logAnalytics);
    virtual void ShowTab(bool show);

    void WillOpen() override;
    void WillClose() override;

private:
    bool IsWhole();
    void AddShadow();
    void OnSearchTextChanged(const std::string& text);
    void ShowResults(const std::string& text);
    void LeaveResults(SearchTab& parent);
    void SetShift(float shift);
    void OnShiftFinish();
    void PlaceTabBar();
    void UpdateField();

    // Sorting, where the template has a bar for it
    void UpdateSortView(const SearchTab& tab);
    void ShowSortView(bool show);
    void SortViewItemSelected(int mode);

    // Scene data; those in the second group may be missing
    Engine::Ref<SearchTabView> currentTab_, nextTab_;
    Engine::Ref<TabControl> tabBar_;
    std::vector<Engine::Rect> checkBoxRects_;  // of the tabs' pictures
    float animationTime_ = 0.25f;              // seconds

    Engine::Ref<Control> tabBarSafeZoneControl_, inListSearch_;
    Engine::Ref<ClippingPanel> navClippingPanel_, clippingPanel_;
    Engine::Ref<SortView> sortView_;

    std::unique_ptr<ISearchProvider> searchProvider_;
    Engine::Ref<AlertManager> alerts_;
    std::map<const CheckBox*, SearchTab*> checkBoxToTab_;
    MathLib::AnimatedFloat shiftAnimation_;  // 0 to 1
    bool moveLeft_ = false;
    int lastSortTabIndex_ = -1;  // of the tab where the search began; -1: there is none
    Engine::Vector2 prevSize_;   // when it last closed
    std::vector<Engine::Subscription> subscriptions_;
};

}  // namespace Corvane::Interface
