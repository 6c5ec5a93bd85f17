#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "ui/search/SearchItem.h"

namespace Corvane::Interface {

/// Rows below a title, which may be empty.
class SearchSection {
public:
    explicit SearchSection(std::string title = {}) : Title(std::move(title)) {}

    std::string Title;

    int NumItems() const { return static_cast<int>(items_.size()); }
    const SearchRow& operator[](int index) const { return items_[index]; }
    void AddItem(SearchRow row) { items_.push_back(std::move(row)); }
    void AddItems(const SearchRows& rows) { items_.insert(items_.end(), rows.begin(), rows.end()); }
    void Clear() { items_.clear(); }
    bool Contains(const SearchItem& row) const;
    /// With all below them.
    SearchRows Items() const;

private:
    SearchRows items_;
};

/// A page of rows: one that people choose from the tab bar, or the inside of a group.
class SearchTab {
public:
    /// A searchable one has the search field and the tab bar.
    explicit SearchTab(std::string title = {}, bool isSearchable = false)
        : Title(std::move(title)), IsSearchable(isSearchable) {}
    virtual ~SearchTab() = default;
    SearchTab(const SearchTab&) = delete;
    SearchTab& operator=(const SearchTab&) = delete;

    std::string Title;  // a key of the table "main", or a text
    bool IsSearchable;
    SearchTab* Parent = nullptr;  // where the back button leads; null for a tab of the bar
    int currentSortingMode = 0;
    /// The content has changed.
    Engine::Event<> Loaded;

    int NumSections() const { return static_cast<int>(sections_.size()); }
    SearchSection& operator[](int index) { return *sections_[index]; }
    SearchSection& AddSection(std::string title = {});
    /// All rows with all below them, depth first.
    SearchRows Items() const;
    bool IsRoot() const { return !Parent; }

    bool HasLoaded() const { return hasLoaded_; }
    void SetHasLoaded(bool loaded);
    void Load();
    /// From an empty page on.
    void Reset();
    void OnLoaded() { Loaded.Raise(); }

    virtual bool NeedReload() const { return needReload_; }
    virtual void SetNeedReload(bool needReload) { needReload_ = needReload; }
    virtual void Clear() { sections_.clear(); }
    /// False while content is still to come.
    virtual bool LoadImpl() { return true; }
    /// Keys of the table "main"; empty: it can't be sorted.
    virtual std::vector<std::string> SortingTypes() const { return {}; }

private:
    std::vector<std::unique_ptr<SearchSection>> sections_;
    bool needReload_ = false;
    bool hasLoaded_ = false;
};

}  // namespace Corvane::Interface
