/*
 * Runs one page of the search: its list, field, title, back buttons and wait wheel. Init must
 * succeed before anything else, since the other methods use the list and the provider without a
 * check. SetTab then binds the page to a tab and follows its Loaded event, so that rows arriving
 * later rebuild the list. Typing and the back button are passed on as events, and the owner
 * decides which tab comes next. The tab bar belongs to the owner and may be shared with another
 * page.
 */
#include "ui/search/SearchTabView.h"

#include "engine/input/Input.h"
#include "engine/scene/Node.h"
#include "foundation/device/Orientation.h"
#include "foundation/device/SafeZones.h"
#include "ui/search/SearchIndex.h"
#include "ui/toolkit/controls/ControlExtensions.h"

namespace Corvane::Interface {

using ControlExtensions::GetChild;
using ControlExtensions::GetChildRecursively;

ENGINE_REGISTER(SearchTabView, "Corvane.Interface.SearchTabView")
void SearchTabView::Describe(Engine::ClassBuilder<SearchTabView>& c) {
    c.Field("safeZoneControl", &SearchTabView::safeZoneControl_);
}

// --- Set-up ---

bool SearchTabView::Init(ISearchProvider& provider, Control* tabBar) {
    provider_ = &provider;
    tabBar_ = tabBar;
    list_ = GetChild<SearchList>(*this, "List");
    if (!list_) {
        ControlExtensions::ReportMissing(*this, "List");
        return false;
    }
    list_->searchProvider = &provider;
    const auto onBack = [this](const Control& bar) {
        if (auto* back = GetChild<Button>(bar, "BackButton"))
            back->OnButtonClick.Set([this](Button&) { HandleBackButton(); });
    };
    if ((editBar_ = GetChild<Control>(*this, "EditBar"))) {
        editText_ = GetChildRecursively<EditText>(*editBar_, "EditField");
        onBack(*editBar_);
    }
    if (editText_) {
        editText_->SetReturnKey(ReturnKeyType::Search);
        // Agrees with isEditable_, which starts as false. SetIsEditable acts only on a change, so
        // a field left visible here would not be hidden by a call with false.
        editText_->SetVisibility(false);
        editText_->OnTextChanged.Set(
            [this](EditText&, const std::string& text) { OnSearchTextChanged.Raise(*this, text); });
        provider.SetPlaceHolder(*editText_);
    }
    if ((navigationBar_ = GetChild<NavigationBar>(*this, "NavigationBar"))) {
        navigationBar_->ForceInit();
        title_ = GetChild<SpriteText>(*navigationBar_, "Title");
        wheel_ = GetChild<Control>(*navigationBar_, "NavigationWaitWheel");
        if (wheel_)
            wheel_->SetActive(false);
        onBack(*navigationBar_);
    }
    // Null when the template has no navigation bar or no title in it.
    provider.InitTitle(title_.Get());
    orientation_ = Orientation::Instance()->OrientationChanged.Add([this] {
        // A searchable tab is not enough: SearchView hides the bar while results are shown, so the
        // bar itself is asked too.
        UpdateListInset(Tab() && Tab()->IsSearchable && tabBar_ &&
                        tabBar_->GetNode()->ActiveSelf());
    });
    return true;
}

// --- Content ---

void SearchTabView::SetTab(SearchTab& tab) {
    // Keeps the scroll position when the page still holds the tab, as when somebody goes back from
    // a group.
    if (list_->Tab == &tab)
        return;
    list_->Tab = &tab;
    // Listens before loading, so that no change is missed. A tab whose LoadImpl returns false
    // fills the list through this later on.
    loaded_ = tab.Loaded.Add([this] { list_->ResetContent(); });
    tab.Load();
    provider_->SetActiveNavigationBar(navigationBar_.Get(), tab.IsSearchable);
    if (tabBar_)
        tabBar_->SetActive(tab.IsSearchable);
    UpdateListInset(tab.IsSearchable && tabBar_);
    provider_->LocalizeTitle(title_.Get(), tab.Title);
    if (editBar_)
        editBar_->SetActive(tab.IsSearchable);
    ResetContent();
}

void SearchTabView::ResetContent() {
    list_->ResetContent();
    list_->ScrollToPos(0, false, false);
}

void SearchTabView::OnFrame() {
    if (wheel_)
        wheel_->SetActive(Tab() && !Tab()->IsSearchable && !Tab()->HasLoaded());
    using Engine::Input::KeyDown;
    // Only the page with the live field answers the key, so nothing opens during a slide, under an
    // alert or from the hidden page.
    if (isEditable_ && (KeyDown(Engine::Key::Return) || KeyDown(Engine::Key::KeypadEnter)))
        OpenBestResult();
}

/// Whoever types needs no mouse. "Vega" means the star, though two probes stand above it.
void SearchTabView::OpenBestResult() {
    if (SearchText().empty() || list_->SectionCount() == 0 || list_->ItemCount(0) == 0)
        return;
    const SearchSection& found = (*Tab())[0];
    // Both sides go through PrepareWord, so that they are compared in the same form.
    const std::u16string text = SearchIndex::PrepareWord(SearchText());
    int best = 0;
    while (best < found.NumItems() && SearchIndex::PrepareWord(found[best]->displayName()) != text)
        ++best;
    // No name equals the text, so the first row is taken. With "Vega 1", "Vega 2" and "Vega", the
    // text "Vega" stops at index 2, while "Veg" runs to 3 and falls back to 0.
    if (best == found.NumItems())
        best = 0;
    // An inaccessible best row opens nothing; the next one isn't tried.
    if (found[best]->isAccessible)
        list_->OnItemClick(0, best);
}

// --- Search field ---

void SearchTabView::SetSearchText(const std::string& text) {
    if (editText_)
        editText_->SetText(text);
}

void SearchTabView::SetIsEditable(bool editable) {
    // SearchView calls this in every frame, and without the comparison the field would take the
    // keyboard each time. Without a field the flag stays false.
    if (!editText_ || std::exchange(isEditable_, editable) == editable)
        return;
    editText_->SetVisibility(editable);
    if (editable)
        editText_->TakeKeyboard();
}

// With text in the field, the first press empties it and only the next one reaches the owner.
void SearchTabView::HandleBackButton() {
    // The page follows when the field reports its change.
    if (Tab() && Tab()->IsSearchable && !SearchText().empty())
        SetSearchText("");
    else
        OnBackButton.Raise();
}

// --- Layout ---

void SearchTabView::SetShift(float shift) {
    // Opposite borders move both edges the same way, so the page keeps its width.
    BorderMin.x = shift;
    BorderMax.x = -shift;
}

void SearchTabView::UpdateListInset(bool hasTabBar) {
    const Control* below = safeZoneControl_ ? safeZoneControl_.Get() : tabBar_.Get();
    // A bar 50 high with a lower border of 34 in the safe zone control gives 84; the tab bar alone
    // counts with its height only. Otherwise the screen's lower inset is converted to the list's
    // units: 68 at a pixel scale of 2 gives 34.
    if (hasTabBar && below && below->Anchor[1] == anchor::MIN_SIDE)
        list_->maxInset = below->DesignSize.y + (safeZoneControl_ ? below->BorderMin.y : 0);
    else
        list_->maxInset = SafeZones::GetInterfaceSafeZoneInsets().bottom / list_->PixelScale();
}

}  // namespace Corvane::Interface
