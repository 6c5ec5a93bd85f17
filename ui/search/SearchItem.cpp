/*
 * Makes the texts and picture of a row at their first use and keeps them, and ties a row to the
 * tab below it.
 */
#include "ui/search/SearchItem.h"

#include "ui/search/SearchTab.h"

namespace Corvane::Interface {

SearchItem::SearchItem() = default;
// Defined here because destroying `children_` needs the complete `SearchTab`.
SearchItem::~SearchItem() = default;

const std::string& SearchItem::name() const {
    if (!name_)
        name_ = MakeName();
    return *name_;
}

const std::string& SearchItem::displayName() const {
    if (!displayName_)
        displayName_ = MakeDisplayName();
    return *displayName_;
}

const std::string& SearchItem::comment() const {
    if (!comment_)
        comment_ = MakeComment();
    return *comment_;
}

Engine::Ref<Engine::Texture2D> SearchItem::itemImage() const {
    // Unlike the texts, which are kept even if empty, a null picture is asked for again at each
    // call.
    if (!itemImage_ || !*itemImage_)
        itemImage_ = MakeItemImage();
    return *itemImage_;
}

SearchTab& SearchItem::AddChildren(std::unique_ptr<SearchTab> children, SearchTab* parent) {
    // Destroys an earlier child tab. The new one must not be null.
    children_ = std::move(children);
    children_->Parent = parent;
    return *children_;
}

void AppendThisAndChildren(const SearchRow& row, SearchRows& rows) {
    rows.push_back(row);
    if (!row->HasChildren())
        return;
    const SearchRows children = row->Children()->Items();
    rows.insert(rows.end(), children.begin(), children.end());
}

}  // namespace Corvane::Interface
