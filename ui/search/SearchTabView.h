#pragma once

#include <string>

#include "ui/search/SearchList.h"
#include "ui/toolkit/controls/NavigationBar.h"
#include "ui/toolkit/widgets/EditText.h"

namespace Corvane::Interface {

/// One page of the search: a list below the search field, or below a title when one can't search
/// there.
class SearchTabView : public Control {
    ENGINE_CLASS(SearchTabView)

public:
    /// The back button, unless it emptied the field.
    Engine::Event<> OnBackButton;
    Engine::Event<SearchTabView&, const std::string&> OnSearchTextChanged;

    /// False: the template lacks a part. Once, before anything else.
    bool Init(ISearchProvider& provider, Control* tabBar);

    SearchList& List() const { return *list_; }
    SearchTab* Tab() const { return list_->Tab; }
    void SetTab(SearchTab& tab);
    /// The list's rows are made anew.
    void ResetContent();

    /// Empty without a field.
    std::string SearchText() const { return editText_ ? editText_->GetText() : ""; }
    void SetSearchText(const std::string& text);
    /// The device's field lies above everything, so it is shown only while nothing moves. It gets
    /// the keyboard when it appears.
    void SetIsEditable(bool editable);

    /// Moves the page sideways, in points.
    void SetShift(float shift);
    /// Keeps the end of the list clear of the tab bar or the edge of the screen.
    void UpdateListInset(bool hasTabBar);

    void OnFrame() override;

private:
    void HandleBackButton();
    void OpenBestResult();

    ISearchProvider* provider_ = nullptr;
    Engine::Ref<Control> editBar_, tabBar_, safeZoneControl_, wheel_;
    Engine::Ref<EditText> editText_;
    Engine::Ref<NavigationBar> navigationBar_;
    Engine::Ref<SpriteText> title_;
    Engine::Ref<SearchList> list_;
    bool isEditable_ = false;
    Engine::Subscription loaded_, orientation_;
};

}  // namespace Corvane::Interface
