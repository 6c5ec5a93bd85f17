/*
 * Declares the packs panel, its list and the rows, which share StoreEntry objects by pointer or
 * reference and don't own them. The panel passes the pointers down, the list makes a row for each,
 * and the row talks to its pack directly.
 */
#pragma once

#include <vector>

#include "app/screens/packs/StoreActionButton.h"
#include "resources/packs/StoreEntry.h"
#include "ui/toolkit/controls/Panel.h"
#include "ui/toolkit/drawing/SpriteText.h"
#include "ui/toolkit/widgets/ListControl.h"
#include "ui/toolkit/widgets/TextButton.h"

namespace Corvane::Kelvara2 {

/// A pack with what can be done with it.
class PackRow : public Interface::Control {
    ENGINE_CLASS(PackRow)
public:
    static constexpr float HEIGHT = 168;

    Engine::Ref<Interface::SpriteText> title, size, description;
    Engine::Ref<StoreActionButton> action;
    Engine::Ref<Interface::TextButton> removal;

    void Show(StoreEntry& pack);

private:
    void Update(StoreEntry& pack, bool immediately);
    void AskForRemoval(StoreEntry& pack);

    // Belong to handlers that capture this row, and so are kept with it.
    std::vector<Engine::Subscription> subscriptions_;
};

/// All packs, children below their bundle.
class PackList : public Interface::ListControl {
    ENGINE_CLASS(PackList)
public:
    void SetPacks(std::vector<StoreEntry*> packs);

    int ItemCount(int) override { return int(packs_.size()); }
    // The same space for all rows, so the row template has to fit into HEIGHT.
    float GetItemSpace(int, int) override { return PackRow::HEIGHT; }
    Interface::Control* CreateItem(int section, int index) override;

private:
    // In the order of the rows; none may be null, since CreateItem dereferences them unchecked.
    std::vector<StoreEntry*> packs_;
};

/// Worlds that can be installed. Opening one flies there.
class PacksView : public Interface::Panel {
    ENGINE_CLASS(PacksView)
public:
    Engine::Ref<PackList> list;

    void OnCreate() override;

protected:
    void WillOpen() override;

private:
    void FlyTo(const std::string& world);

    Engine::Subscription opened_;
};

}  // namespace Corvane::Kelvara2
