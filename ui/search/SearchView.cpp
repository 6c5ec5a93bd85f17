/*
 * Drives the search panel with two pages that swap roles. SetSearchProvider checks the template,
 * connects both pages and builds the tab bar; until that has succeeded, OnFrame does nothing of
 * its own. Opening a group or going back starts a slide in OpenTab, OnFrame moves it on, and
 * OnShiftFinish exchanges the pages. Typing stays on the current page: ShowResults puts the
 * results tab into it and LeaveResults brings back the tab where the search began. Since the pages
 * swap, callbacks must look up currentTab_ when they run and not remember a page.
 */
#include "ui/search/SearchView.h"

#include <cmath>

#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "foundation/device/Audio.h"
#include "foundation/device/LaterServices.h"
#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/controls/UIUtils.h"
#include "ui/toolkit/drawing/Sprite.h"

namespace Corvane::Interface {

ENGINE_REGISTER(SearchView, "Corvane.Interface.SearchView")
void SearchView::Describe(Engine::ClassBuilder<SearchView>& c) {
    c.Field("currentTab", &SearchView::currentTab_)
        .Field("nextTab", &SearchView::nextTab_)
        .Field("tabBar", &SearchView::tabBar_)
        .Field("checkBoxRects", &SearchView::checkBoxRects_)
        .Field("animationTime", &SearchView::animationTime_)
        .Field("tabBarSafeZoneControl", &SearchView::tabBarSafeZoneControl_)
        .Field("inListSearch", &SearchView::inListSearch_)
        .Field("navClippingPanel", &SearchView::navClippingPanel_)
        .Field("clippingPanel", &SearchView::clippingPanel_)
        .Field("sortView", &SearchView::sortView_);
}

namespace {

// Handed to the index in every frame, to spread the filing of rows over time.
constexpr int RowsFiledInAFrame = 100;

}  // namespace

// --- Set-up ---

void SearchView::SetSearchProvider(std::unique_ptr<ISearchProvider> provider) {
    // Stored before IsWhole, which passes it to the pages. It must not be null.
    searchProvider_ = std::move(provider);
    if (!IsWhole())
        return;
    alerts_ = Engine::Node::FindFirst<AlertManager>();
    for (const auto& page : {currentTab_, nextTab_}) {
        page->SetActive(page == currentTab_);
        subscriptions_.push_back(page->OnBackButton.Add([this] { OnBackButtonPressed(); }));
        subscriptions_.push_back(
            page->OnSearchTextChanged.Add([this](SearchTabView& sender, const std::string& text) {
                // currentTab_ is read when the event comes, so the check still holds after the
                // pages have swapped. A change in the waiting page's field is ignored.
                if (&sender == currentTab_.Get())
                    OnSearchTextChanged(text);
            }));
        // Both pages get a tab at once, because much of the code uses a page's tab without asking
        // whether there is one.
        page->SetTab(searchProvider_->GetTab(0));
    }
    if (sortView_)
        subscriptions_.push_back(
            sortView_->OnItemSelected.Add([this](int mode) { SortViewItemSelected(mode); }));
    shiftAnimation_.OnFinish = [this] { OnShiftFinish(); };
    CreateCheckBoxes();
    AddShadow();
    UpdateSortView(*CurrentTab());
}

bool SearchView::IsWhole() {
    const char* missing = ControlExtensions::FirstMissing({{"currentTab", currentTab_.Get()},
                                                           {"nextTab", nextTab_.Get()},
                                                           {"tabBar", tabBar_.Get()}});
    if (missing)
        ControlExtensions::ReportMissing(*this, missing);
    // The pages are initialised only when all three parts exist; a page without a list makes the
    // whole set-up fail.
    return !missing && currentTab_->Init(*searchProvider_, tabBar_.Get()) &&
           nextTab_->Init(*searchProvider_, tabBar_.Get());
}

void SearchView::AddShadow() {
    const std::string path = searchProvider_->PanelShadowTemplatePath();
    if (!path.empty())
        UIUtils::AddStyled(*GetNode(), path);
}

void SearchView::CreateCheckBoxes() {
    Control& holder = tabBarSafeZoneControl_ ? *tabBarSafeZoneControl_ : *tabBar_;
    const int tabs = searchProvider_->NumTabs();
    // The boxes share the width evenly: 320 for 4 tabs gives 80 each, and box 2 starts at 160.
    const float width = holder.InitialSize.x / static_cast<float>(tabs);
    for (int n = 0; n < tabs; ++n) {
        auto* box = UIUtils::MakeStyled<CheckBox>("Templates/Interface/CheckBox");
        box->GetNode()->SetName("Check Box " + std::to_string(n));
        box->GetNode()->SetParent(holder.GetNode(), false);
        Utils::SetLayerRecursively(box->GetNode(), tabBar_->GetNode()->Layer());
        box->Anchor[0] = anchor::RATIO;
        box->DesignSize.x = width;
        box->BorderMin.x = width * static_cast<float>(n);
        // Both states show the same part of the picture. A tab beyond the end of checkBoxRects_
        // keeps what the template has.
        for (const char* state : {"off", "on"})
            if (auto* mark = ControlExtensions::GetChild<Sprite>(*box, state);
                mark && n < static_cast<int>(checkBoxRects_.size())) {
                const Engine::Rect& area = checkBoxRects_[n];
                mark->uv_left = area.x;
                mark->uv_top = area.y;
                mark->uv_width = area.width;
                mark->uv_height = area.height;
            }
        // OnSearchTab looks the box up with at(), which throws for one that isn't entered here.
        // OnFrame also takes an empty map to mean that set-up did not finish.
        checkBoxToTab_[box] = &searchProvider_->GetTab(n);
        tabBar_->AddElement(box);
    }
    subscriptions_.push_back(tabBar_->OnElementSelected.Add(
        [this](TabControl&, CheckBox& sender) { OnSearchTab(sender, true); }));
}

// --- Tabs and groups ---

void SearchView::OnSearchTab(CheckBox& sender, bool logAnalytics) {
    SearchTab& tab = *checkBoxToTab_.at(&sender);
    // A click on the tab already shown makes no sound and leaves the page alone, but is still
    // logged.
    if (&tab != CurrentTab()) {
        Audio::PlayClick();
        UpdateSortView(tab);
    }
    currentTab_->SetTab(tab);
    if (logAnalytics)
        LaterServices::Current().LogEvent("Tab", "Click", tab.Title, false);
}

// Starts the slide; the tab lands in the waiting page, which becomes the current one only in
// OnShiftFinish.
void SearchView::OpenTab(SearchTab& tab, bool moveLeft) {
    moveLeft_ = moveLeft;
    // Comes first, so that IsSwitchingTabs() is already true when UpdateField below hides the
    // device's field.
    shiftAnimation_.StartAnimation(1, 0, animationCurve, animationTime_);
    nextTab_->SetActive(true);
    nextTab_->SetTab(tab);
    // SetTab returns early if the waiting page still holds this tab, so the tab bar and the insets
    // are set here in any case.
    ShowTab(tab.IsSearchable);
    nextTab_->UpdateListInset(tab.IsSearchable);
    UpdateSortView(tab);
    // Puts the new page just outside the panel before the first frame of the slide.
    SetShift(0);
    UpdateField();
}

// At 0 the current page fills the panel, at 1 the next one does. With a width of 400, a shift of
// 0.25 and moveLeft_ set, the current page stands at -100 and the next at 300; going back, at 100
// and -300.
void SearchView::SetShift(float shift) {
    const float width = (moveLeft_ ? 1 : -1) * Size(true).x;
    currentTab_->SetShift(-width * shift);
    nextTab_->SetShift(width * (1 - shift));
}

void SearchView::OnShiftFinish() {
    std::swap(currentTab_, nextTab_);
    // The names go with the roles, so each node is named for the part it now plays.
    const std::string name = currentTab_->GetNode()->Name();
    currentTab_->GetNode()->SetName(nextTab_->GetNode()->Name());
    nextTab_->GetNode()->SetName(name);
    nextTab_->SetActive(false);
    // Counted for the swapped pages: the one that came in lands exactly at 0, the other waits a
    // full width away.
    SetShift(0);
}

void SearchView::ShowTab(bool show) {
    tabBar_->SetActive(show);
    currentTab_->UpdateListInset(show);
}

void SearchView::OnBackButtonPressed() {
    // A second press during a slide would start another one before the pages have swapped.
    if (IsClosing() || IsSwitchingTabs())
        return;
    Audio::PlayClick();
    SearchTab* tab = currentTab_->Tab();
    // The results have a parent too, but they are left by emptying the field and not by a slide,
    // so here they close the panel.
    if (tab->Parent && tab != &searchProvider_->SearchResults())
        OpenTab(*tab->Parent, false);
    else
        Close();
}

void SearchView::ScrollToStart() {
    for (const auto& page : {currentTab_, nextTab_})
        page->List().ScrollToPos(0, false, false);
}

void SearchView::ResetContent() {
    for (const auto& page : {currentTab_, nextTab_})
        page->List().ResetContent();
}

// --- Typing ---

void SearchView::Search(const std::string& text) {
    // A group's page has its field hidden, so the first tab is put in place before the text is
    // set.
    if (!CurrentTab()->IsSearchable)
        currentTab_->SetTab(searchProvider_->GetTab(0));
    currentTab_->SetSearchText(text);
}

void SearchView::OnSearchTextChanged(const std::string& text) {
    // Text set while the panel is not open changes the field but not the page.
    if (!IsOpened())
        return;
    if (!text.empty())
        ShowResults(text);
    else if (SearchTab* parent = CurrentTab()->Parent)
        LeaveResults(*parent);
}

void SearchView::ShowResults(const std::string& text) {
    SearchResultsTab& results = searchProvider_->SearchResults();
    results.SetSearchText(text);
    // Only the first letter gets here. For later ones the parent must stay the tab where the
    // search began, or the results would become their own parent.
    if (CurrentTab() != &results) {
        results.Parent = CurrentTab();
        currentTab_->SetTab(results);
    }
    currentTab_->List().ScrollToPos(0, false, false);
    // After SetTab, which turns the tab bar on for any searchable tab, the results included.
    ShowTab(false);
    if (lastSortTabIndex_ == -1) {
        // What is found has an order of its own.
        SearchTab& parent = *results.Parent;
        // With mode 2, the tab is put back to 0 and reloaded, and 2 is kept for LeaveResults. With
        // mode 0 there is nothing to reload, but the stored 0 still marks a search as begun, so
        // the next letter skips this block.
        lastSortTabIndex_ = std::exchange(parent.currentSortingMode, 0);
        if (lastSortTabIndex_ != 0)
            parent.Reset();
        ShowSortView(false);
    }
}

void SearchView::LeaveResults(SearchTab& parent) {
    // Both -1 and 0 need no reload: the tab still has the order it had.
    if (lastSortTabIndex_ > 0) {
        parent.currentSortingMode = lastSortTabIndex_;
        parent.Reset();
    }
    // Lets the next search store its tab's mode anew.
    lastSortTabIndex_ = -1;
    currentTab_->SetTab(parent);
    // Needs the restored mode, which it hands to the sort bar.
    UpdateSortView(parent);
    ShowTab(true);
}

// --- Sorting ---

void SearchView::UpdateSortView(const SearchTab& tab) {
    const std::vector<std::string> types = tab.SortingTypes();
    if (sortView_ && !types.empty())
        sortView_->Apply(types, tab.currentSortingMode);
    ShowSortView(!types.empty());
}

void SearchView::ShowSortView(bool show) {
    if (sortView_)
        sortView_->SetActive(show);
    // The space above the rows: a sort bar of 40 and an in-list search of 50 give 90, or 50 while
    // the sort bar is hidden.
    float inset = sortView_ && show ? sortView_->DesignSize.y : 0;
    if (inListSearch_)
        inset += inListSearch_->DesignSize.y;
    // Both pages, since both are in view during a slide.
    for (const auto& page : {currentTab_, nextTab_})
        page->List().minInset = inset;
}

void SearchView::SortViewItemSelected(int mode) {
    // Set before Reset, so that loading can already use the new order.
    CurrentTab()->currentSortingMode = mode;
    CurrentTab()->Reset();
    CurrentList().ScrollToPos(0, false, false);
}

// --- Opening, closing, frames ---

void SearchView::WillOpen() {
    Panel::WillOpen();
    // The scroll position survives closing and opening unless the panel's size has changed in
    // between.
    if (searchProvider_ && prevSize_ != size)
        ScrollToStart();
}

void SearchView::WillClose() {
    Panel::WillClose();
    prevSize_ = size;
    // Brings the field up to date at once, without waiting for another frame.
    UpdateField();
}

void SearchView::OnFrame() {
    Panel::OnFrame();
    if (!searchProvider_ || checkBoxToTab_.empty())
        return;
    SearchIndex::Instance().UpdateIndex(RowsFiledInAFrame);
    if (shiftAnimation_.Processing()) {
        // Update can finish the slide and so swap the pages. The last value is then no longer
        // applied, as it would push the new current page out of view.
        const float shift = shiftAnimation_.Update(Engine::Time::Delta());
        if (shiftAnimation_.Processing())
            SetShift(shift);
    }
    PlaceTabBar();
    UpdateField();
}

// Runs in every frame, because the bar is shown and hidden in several places. A safe zone control
// 50 high with a lower border of 34 makes the bar 84 high, and the rows are clipped there, or at 0
// while the bar is hidden.
void SearchView::PlaceTabBar() {
    if (tabBarSafeZoneControl_)
        tabBar_->DesignSize.y =
            tabBarSafeZoneControl_->DesignSize.y + tabBarSafeZoneControl_->BorderMin.y;
    // Rows end above it.
    if (clippingPanel_)
        clippingPanel_->BorderMin.y = tabBar_->GetNode()->ActiveSelf() ? tabBar_->DesignSize.y : 0;
}

void SearchView::UpdateField() {
    // The device's field would cover a moving page or an alert. As this is worked out anew in each
    // frame, the field returns by itself once the slide or the alert is over.
    const bool isFree = IsOpened() && !IsSwitchingTabs() && !(alerts_ && alerts_->IsAlertOpened());
    currentTab_->SetIsEditable(isFree && CurrentTab()->IsSearchable);
    nextTab_->SetIsEditable(false);
}

}  // namespace Corvane::Interface
