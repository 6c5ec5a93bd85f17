#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/render/Texture2D.h"
#include "ui/search/SearchIndex.h"

namespace Corvane::Interface {

class SearchTab;

/// One row of the search. What it shows is asked for when it is first shown or filed, so that
/// thousands of rows can be made at once: derived classes override the operations below.
class SearchItem {
public:
    SearchItem();
    virtual ~SearchItem();
    SearchItem(const SearchItem&) = delete;
    SearchItem& operator=(const SearchItem&) = delete;

    /// Added to what the index thinks of its matches.
    int Priority = 0;
    /// Reacts to touch.
    bool isAccessible = false;
    /// A tap selects something. Otherwise it opens the child tab.
    bool isSelectable = false;
    /// May be filed in the index.
    bool isSearchable = false;

    /// By which placeholders are known.
    const std::string& name() const;
    /// Its first line, and what it is found by.
    const std::string& displayName() const;
    /// Its second line.
    const std::string& comment() const;
    /// Null: none.
    Engine::Ref<Engine::Texture2D> itemImage() const;
    /// It is found by these, too.
    virtual std::vector<std::string> searchTexts() const { return {}; }

    void SetName(std::string name) { name_ = std::move(name); }
    void SetDisplayName(std::string displayName) { displayName_ = std::move(displayName); }
    void SetComment(std::string comment) { comment_ = std::move(comment); }
    void SetItemImage(Engine::Ref<Engine::Texture2D> image) { itemImage_ = std::move(image); }

    /// Null: none.
    SearchTab* Children() const { return children_.get(); }
    bool HasChildren() const { return children_ != nullptr; }
    SearchTab& AddChildren(std::unique_ptr<SearchTab> children, SearchTab* parent);

protected:
    virtual std::string MakeName() const { return {}; }
    virtual std::string MakeDisplayName() const { return {}; }
    virtual std::string MakeComment() const { return {}; }
    virtual Engine::Ref<Engine::Texture2D> MakeItemImage() const { return nullptr; }

private:
    mutable std::optional<std::string> name_, displayName_, comment_;
    mutable std::optional<Engine::Ref<Engine::Texture2D>> itemImage_;
    std::unique_ptr<SearchTab> children_;
};

/// The row and all below it, depth first.
void AppendThisAndChildren(const SearchRow& row, SearchRows& rows);

}  // namespace Corvane::Interface
