/*
 * Lists the store's packs with their state, and lets people install, remove or open them. Opening
 * the panel loads the store's preferences, flattens tabs and bundles into one list of pointers and
 * gives it to the list, which makes a row for each. A row then follows its pack through events and
 * sends clicks back to it. When the store reports an opened item, the panel closes and its object
 * is selected in the sky.
 */
#include "app/screens/packs/PacksView.h"

#include <algorithm>

#include "app/core/scene/SkyCore.h"
#include "app/core/selection/SelectionScript.h"
#include "engine/scene/Node.h"
#include "foundation/device/LaterServices.h"
#include "resources/packs/StoreProvider.h"
#include "sky/model/Objects.h"
#include "ui/texts/Localization.h"
#include "ui/toolkit/alerts/AlertManager.h"
#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/controls/NavigationBar.h"
#include "ui/toolkit/controls/UIUtils.h"

ENGINE_REGISTER(Corvane::Kelvara2::PackRow, "PackRow")
ENGINE_REGISTER(Corvane::Kelvara2::PackList, "PackList")
ENGINE_REGISTER(Corvane::Kelvara2::PacksView, "PacksView")

namespace Corvane::Kelvara2 {

using Interface::AlertManager;
using Interface::ControlExtensions::NeedChild;

namespace {

std::string Text(const std::string& key) {
    return LaterServices::Current().Localize(key, "store");
}

// Counts a megabyte as a million bytes and shows one decimal: 12,345,678 bytes become 12.3, with
// the region's separator. A text without {0} stays as it is.
std::string SizeOf(const StoreEntry& pack) {
    std::string text = Text("PACK_SIZE");
    const std::string number =
        Localization::RegionCultureInfo().FormatNumber(double(pack.DataSize()) / 1e6, "0.0");
    if (const size_t place = text.find("{0}"); place != text.npos)
        text.replace(place, 3, number);
    return text;
}

}  // namespace

// --- A row ---

void PackRow::Describe(Engine::ClassBuilder<PackRow>& c) {
    c.Field("title", &PackRow::title)
        .Field("size", &PackRow::size)
        .Field("description", &PackRow::description)
        .Field("action", &PackRow::action)
        .Field("removal", &PackRow::removal);
}

// Meant to be called once per row: each call adds subscriptions and drops none. The handlers keep
// a reference to the pack, so the pack must outlive them.
void PackRow::Show(StoreEntry& pack) {
    title->SetText(Text(pack.title_tag));
    size->SetText(SizeOf(pack));
    description->SetText(Text(pack.description_tag));
    action->SetText(StoreActionButtonState::Install,
                    LaterServices::Current().Localize("COMMON_INSTALL", "common"));
    removal->SetText(Text("PACK_REMOVE"));
    // Fills in the present state at once, since the events below report only later changes.
    Update(pack, true);
    subscriptions_.push_back(
        pack.StateChanged.Add([this](StoreEntry& changed) { Update(changed, false); }));
    subscriptions_.push_back(pack.ProgressChanged.Add([this](StoreEntry& changed, float progress) {
        action->prevInstalled = changed.PrevInstalled();
        action->SetProgress(progress);
    }));
    subscriptions_.push_back(
        action->Clicked.Add([&pack](const std::string& button) { pack.PerformAction(button); }));
    removal->OnButtonClick.Set([this, &pack](Interface::Button&) { AskForRemoval(pack); });
}

void PackRow::Update(StoreEntry& pack, bool immediately) {
    action->prevInstalled = pack.PrevInstalled();
    action->SetProgress(pack.Progress());
    action->SetState(pack.ButtonState(), immediately);
    // Removal is offered only when the pack is fully installed and the store allows it.
    removal->SetActive(pack.State() == StoreItemState::Installed &&
                       StoreProvider::Instance().RemoveEnabled());
}

void PackRow::AskForRemoval(StoreEntry& pack) {
    auto* alerts = Engine::Node::FindFirst<AlertManager>();
    alerts->ShowAlert("Packs", Text(pack.title_tag), Text("PACK_REMOVE_QUESTION"),
                      Text("PACK_REMOVE"),
                      LaterServices::Current().Localize("COMMON_CANCEL", "common"),
                      [&pack](const std::string& button) {
                          if (button == "ButtonOk")
                              pack.Uninstall(true);
                      });
}

// --- The list ---

void PackList::Describe(Engine::ClassBuilder<PackList>&) {}

// The new pointers must be in place before the content is reset, as the rows are made from them.
void PackList::SetPacks(std::vector<StoreEntry*> packs) {
    packs_ = std::move(packs);
    ResetContent();
}

// The index counts in packs_, so it must be below ItemCount.
Interface::Control* PackList::CreateItem(int, int index) {
    auto* row = Interface::UIUtils::MakeStyled<PackRow>("Templates/Interface/Packs/PackRow");
    StoreEntry& pack = *packs_[size_t(index)];
    row->GetNode()->SetName(pack.inappID);
    row->Show(pack);
    return row;
}

// --- The panel ---

void PacksView::Describe(Engine::ClassBuilder<PacksView>& c) {
    c.Field("list", &PacksView::list);
}

void PacksView::OnCreate() {
    Panel::OnCreate();
    auto& bar = NeedChild<Interface::NavigationBar>(*this, "SafeZone/TitleBar");
    bar.ForceInit();
    NeedChild<Interface::SpriteText>(bar, "Title")
        .SetText(LaterServices::Current().Localize("MENU_PACKS", "main"));
    NeedChild<Interface::Button>(bar, "BackButton").OnButtonClick.Set([this](Interface::Button&) {
        Close();
    });
    opened_ = StoreProvider::Instance().OnItemOpen.Add(
        [this](const std::string& world) { FlyTo(world); });
}

void PacksView::WillOpen() {
    Panel::WillOpen();
    StoreProvider& store = StoreProvider::Instance();
    // Loaded before the tabs are read, so that the list is built on the loaded preferences.
    store.LoadStorePrefs();
    std::vector<StoreEntry*> packs;
    for (const StoreProvider::Tab& tab : store.Tabs())
        for (StoreEntry* pack : tab.items) {
            packs.push_back(pack);
            // Goes one level deep: a bundle with two worlds gives three rows, the bundle first.
            packs.insert(packs.end(), pack->Children().begin(), pack->Children().end());
        }
    list->SetPacks(std::move(packs));
}

/// A bundle leads to the first of its worlds.
void PacksView::FlyTo(const std::string& world) {
    // A name the store doesn't know is looked up in the sky as it stands. If no object is found,
    // the panel stays open.
    const StoreEntry* pack = StoreProvider::Instance().GetStoreEntryByInAppID(world);
    const bool isBundle = pack && !pack->Children().empty();
    Sky::SkyObject* object = Sky::Objects::Instance().SkyObjectByAnyName(
        isBundle ? pack->Children().front()->inappID : world);
    if (!object)
        return;
    Close();
    SkyCore::selection->SelectObjectFromSearch(object, SelectTime::Nothing());
}

}  // namespace Corvane::Kelvara2
