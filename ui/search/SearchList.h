#pragma once

#include "ui/search/ISearchProvider.h"
#include "ui/toolkit/widgets/ListControl.h"
#include "ui/toolkit/widgets/ListItem.h"

namespace Corvane::Interface {

class SearchView;

/// The rows of one tab. All search lists share the rows that have left the view.
class SearchList : public ListControl {
    ENGINE_CLASS(SearchList)

public:
    // Both outlive the list; null until the panel has them.
    SearchTab* Tab = nullptr;
    ISearchProvider* searchProvider = nullptr;

    int SectionCount() override { return Tab ? Tab->NumSections() : 0; }
    int ItemCount(int section) override { return (*Tab)[section].NumItems(); }
    Control* CreateHeader(int section) override;
    Control* CreateItem(int section, int index) override;
    bool WillItemDestroy(Control* row, int section, int index) override;
    float GetHeaderSpace(int section) override;
    float GetItemSpace(int section, int index) override;
    void OnItemClick(int section, int index) override;
    void OnItemDetailButtonClick(int section, int index);

    void OnCreate() override;
    void OnFrame() override;

private:
    SearchItem& Item(int section, int index) const { return *(*Tab)[section][index]; }
    bool TakesTaps() const;
    ListItem& TakeRow(int section, int index) const;
    void ShowIcon(ListItem& row, int section, int index, const std::string& colorTag) const;
    bool NeedsSeparator(int section, int index);

    int tabIndex_ = 0;  // what the provider's questions about a row begin with
    Engine::Ref<SearchView> searchView_;
};

}  // namespace Corvane::Interface
