/*
 * Shows the sections of one tab as rows and passes taps on to the provider or the view. The
 * provider decides templates, colours and spacing, while the tab holds the content. Rows that
 * leave the view go into a cache shared by the lists, and `CreateItem` fills such a row anew
 * before it makes another. `Tab` and `searchProvider` must both be set before rows are made or
 * measured.
 */
#include "ui/search/SearchList.h"

#include <deque>

#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "engine/scene/Node.h"
#include "foundation/device/Audio.h"
#include "ui/search/SearchView.h"
#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/controls/UIUtils.h"
#include "ui/toolkit/drawing/Sprite.h"
#include "ui/toolkit/widgets/ListItemDetails.h"

namespace Corvane::Interface {

using ControlExtensions::GetChild;

ENGINE_REGISTER(SearchList, "Corvane.Interface.SearchList")
void SearchList::Describe(Engine::ClassBuilder<SearchList>& c) {
    c.Field("tabIndex", &SearchList::tabIndex_);
}

namespace {

using RowCache = std::deque<Engine::Ref<ListItem>>;

RowCache& CacheItems() {
    static auto& cache = Engine::Application::PerRun<RowCache>();
    return cache;
}

void SetTag(const std::string& tag, ListItem& row, void (ListItem::*set)(const std::string&)) {
    if (!tag.empty())
        (row.*set)(tag);
}

}  // namespace

void SearchList::OnCreate() {
    ListControl::OnCreate();
    searchView_ = Engine::Node::FindFirst<SearchView>();
    RowCache& cache = CacheItems();
    // One dead reference is enough to drop the whole cache, so that the list starts with new rows.
    if (std::ranges::any_of(cache, [](const Engine::Ref<ListItem>& row) { return !row; })) {
        cache.clear();
        Engine::Log::Info("Cache cleared!");
    }
}

void SearchList::OnFrame() {
    ListControl::OnFrame();
    if (searchProvider && Tab)
        searchProvider->SetSearchInfo(visibleItems, *Tab, false);
}

float SearchList::GetHeaderSpace(int section) {
    return searchProvider->GetSectionSpace((*Tab)[section], *Tab);
}

float SearchList::GetItemSpace(int section, int index) {
    return searchProvider->GetItemSpace(Item(section, index), *Tab);
}

// --- Rows ---

Control* SearchList::CreateHeader(int section) {
    if ((*Tab)[section].Title.empty())
        return nullptr;
    auto* header = UIUtils::MakeStyled<Control>(searchProvider->SectionHeaderTemplatePath());
    if (auto* title = GetChild<SpriteText>(*header, "title"))
        title->SetText((*Tab)[section].Title);
    header->GetNode()->SetLocalPosition({0, 0, -2});
    return header;
}

// The row may come from the cache and still show another item, so texts, handlers, icon and
// separator are set each time. The handlers carry section and index and look the item up when the
// tap comes.
Control* SearchList::CreateItem(int section, int index) {
    const SearchItem& item = Item(section, index);
    const SearchColorTags tags = searchProvider->GetColorTags(item, *Tab);
    ListItem& row = TakeRow(section, index);
    row.GetNode()->SetName(item.name());
    if (auto* details = dynamic_cast<ListItemDetails*>(row.Right())) {
        details->SetCurrentType(searchProvider->GetItemDetailType(item, *Tab));
        details->SetOnDetailClick(
            [this, section, index](Button&) { OnItemDetailButtonClick(section, index); });
    }
    row.OnButtonClick.Set([this, section, index](Button&) { OnItemClick(section, index); });
    row.SetText(item.displayName());
    row.SetComment(item.comment());
    searchProvider->SetSearchInfo(
        row, item, tags.CommentColorTag.empty() ? row.CommentColorTag() : tags.CommentColorTag,
        true);
    ShowIcon(row, section, index, tags.IconColorTag);
    row.UpdateBorders();
    SetTag(tags.TitleColorTag, row, &ListItem::SetTextColorTag);
    SetTag(tags.CommentColorTag, row, &ListItem::SetCommentColorTag);
    SetTag(tags.BackgroundColorTag, row, &ListItem::SetNormalColorTag);
    UIUtils::ApplyStyles(row.GetNode());
    row.SetMouseControl(item.isAccessible);
    row.SetHasSeparator(NeedsSeparator(section, index));
    return &row;
}

// Takes the first live row of the cache, whatever place it had before. The provider's templates
// are asked for only when none is left, and an empty path for the right-hand control leaves that
// side without one.
ListItem& SearchList::TakeRow(int section, int index) const {
    RowCache& cache = CacheItems();
    while (!cache.empty()) {
        const Engine::Ref<ListItem> row = cache.front();
        cache.pop_front();
        if (row)
            return *row;
    }
    auto* row = UIUtils::MakeStyled<ListItem>(
        searchProvider->GetItemTemplatePath(tabIndex_, section, index));
    const std::string details =
        searchProvider->GetItemGroupControlTemplatePath(tabIndex_, section, index);
    if (!details.empty()) {
        auto* control = UIUtils::MakeStyled<Control>(details);
        control->Anchor = {anchor::MAX_SIDE, anchor::CENTER};
        row->SetRight(control);
    }
    return *row;
}

void SearchList::ShowIcon(ListItem& row, int section, int index,
                          const std::string& colorTag) const {
    const SearchItem& item = Item(section, index);
    Control* custom = searchProvider->GetCustomIcon(item);
    // A custom icon wins, and the item's picture isn't even made then.
    const auto image = custom ? nullptr : item.itemImage();
    auto* picture = row.Left() ? GetChild<Sprite>(*row.Left(), "Sprite") : nullptr;
    // What a cached row has at its left stays only if there is a picture to show and a sprite to
    // show it in.
    if (row.Left() && (!image || !picture)) {
        row.Left()->SetActive(false);
        Engine::Destroy(row.Left()->GetNode());
        row.SetLeft(nullptr);
        picture = nullptr;
    }
    if (custom) {
        if (auto* icon = GetChild<Sprite>(*custom, "Icon"); icon && !colorTag.empty())
            icon->colorTag = colorTag;
        row.SetLeft(custom);
    }
    if (!image)
        return;
    if (!picture) {
        row.SetLeft(UIUtils::MakeStyled<Control>(
            searchProvider->GetItemIconTemplatePath(tabIndex_, section, index)));
        picture = &ControlExtensions::NeedChild<Sprite>(*row.Left(), "Sprite");
    }
    picture->SetTextureAsync(image);
}

bool SearchList::NeedsSeparator(int section, int index) {
    // Inside a section each row has a line below it. The last one has it only if another section
    // follows whose header takes no space, so that the two read as one list; the very last row has
    // none.
    if (!IsLastItemInSection(section, index))
        return true;
    return section + 1 < SectionCount() && GetHeaderSpace(section + 1) == 0;
}

// The row lives on in the cache, so the answer must keep the base from destroying it. A control
// that isn't a `ListItem` goes in as null, which `TakeRow` skips.
bool SearchList::WillItemDestroy(Control* row, int /*section*/, int /*index*/) {
    CacheItems().emplace_back(dynamic_cast<ListItem*>(row));
    return false;
}

// --- Taps ---

bool SearchList::TakesTaps() const {
    // While the view closes or changes tabs, taps are dropped. A list without a view takes them.
    return !searchView_ || (!searchView_->IsClosing() && !searchView_->IsSwitchingTabs());
}

void SearchList::OnItemClick(int section, int index) {
    if (!TakesTaps())
        return;
    // The copy keeps the row alive even if selecting it changes the tab.
    const SearchRow row = (*Tab)[section][index];
    if (searchProvider->ShouldOpenGroup(*row))
        return OnItemDetailButtonClick(section, index);
    if (searchProvider->GetPlayClickOnItemAudio(tabIndex_, section, index))
        Audio::PlayClick();
    searchProvider->SelectItem(*row);
}

void SearchList::OnItemDetailButtonClick(int section, int index) {
    if (!TakesTaps())
        return;
    if (searchProvider->GetPlayClickOnGroupAudio(tabIndex_, section, index))
        Audio::PlayClick();
    const SearchRow row = (*Tab)[section][index];
    // Without children, or without a view to open them in, the provider handles the tap.
    if (row->HasChildren() && searchView_)
        searchView_->OpenTab(*row->Children(), true);
    else
        searchProvider->DetailClick(*row);
}

}  // namespace Corvane::Interface
