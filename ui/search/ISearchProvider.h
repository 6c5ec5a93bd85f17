#pragma once

#include <map>
#include <string>
#include <utility>

#include "ui/search/SearchResultsTab.h"
#include "ui/toolkit/widgets/ListItemDetails.h"

namespace Corvane::Interface {

class EditText;
class NavigationBar;
class SpriteText;

/// Colours of a row, as keys of the style table; an empty one leaves the template's own.
struct SearchColorTags {
    std::string TitleColorTag = {}, CommentColorTag = {}, InfoColorTag = {}, IconColorTag = {},
                BackgroundColorTag = {};

    static SearchColorTags Empty() { return {}; }
};

/// What the search screen shows, how its rows look, and what choosing one does. Where an operation
/// names a row by numbers, they are those of tab, section and row. Lengths are points.
class ISearchProvider {
public:
    virtual ~ISearchProvider() = default;

    // Content

    virtual int NumTabs() const = 0;
    virtual SearchTab& GetTab(int tabIndex) = 0;
    virtual SearchResultsTab& SearchResults() = 0;
    /// All rows.
    virtual SearchRows Items() = 0;
    virtual void AddToSearchableItems(const SearchRow& row) = 0;
    /// The rows for a text, best first.
    virtual void FilterItems(const std::string& text, SearchRows& result) = 0;

    // Taps; the answer: whether the row takes them

    virtual bool SelectItem(SearchItem& row) = 0;
    virtual bool DetailClick(SearchItem& row) = 0;
    /// A tap on the row itself opens its child tab.
    virtual bool ShouldOpenGroup(const SearchItem& row) = 0;
    virtual bool GetPlayClickOnItemAudio(int tabIndex, int section, int index) = 0;
    virtual bool GetPlayClickOnGroupAudio(int tabIndex, int section, int index) = 0;

    // Look; templates by their paths

    virtual std::string PanelShadowTemplatePath() = 0;
    virtual std::string SectionHeaderTemplatePath() = 0;
    virtual std::string GetItemTemplatePath(int tabIndex, int section, int index) = 0;
    /// Of the control at the row's right.
    virtual std::string GetItemGroupControlTemplatePath(int tabIndex, int section, int index) = 0;
    virtual std::string GetItemIconTemplatePath(int tabIndex, int section, int index) = 0;
    virtual SearchColorTags GetColorTags(const SearchItem& row, const SearchTab& tab) = 0;
    virtual ItemDetailsType GetItemDetailType(const SearchItem& row, const SearchTab& tab) = 0;
    /// A new control in place of the picture; null: none.
    virtual Control* GetCustomIcon(const SearchItem& row) = 0;
    virtual float GetSectionSpace(const SearchSection& section, const SearchTab& tab) = 0;
    virtual float GetItemSpace(const SearchItem& row, const SearchTab& tab) = 0;

    // Set-up of the screen; controls may be null

    virtual void InitTitle(SpriteText* title) = 0;
    virtual void SetActiveNavigationBar(NavigationBar* navigationBar, bool isSearchable) = 0;
    virtual void LocalizeTitle(SpriteText* title, const std::string& tag) = 0;
    virtual void SetPlaceHolder(EditText& editText) = 0;
    /// More on a row: once when it is made, and in each frame for those in view.
    virtual void SetSearchInfo(Control& control, const SearchItem& row, const std::string& colorTag,
                               bool isCreate) = 0;
    virtual void SetSearchInfo(const std::map<std::pair<int, int>, Engine::Ref<Control>>& rows,
                               const SearchTab& tab, bool isCreate) = 0;
};

}  // namespace Corvane::Interface
