#pragma once

#include <functional>
#include <vector>

#include "app/screens/docks/DockItem.h"
#include "ui/toolkit/widgets/Glide.h"

namespace Corvane::Kelvara2 {

/// A strip of square items along one axis. The selected one is magnified and lit, the others shrink
/// and dim with their distance from it; what lies beyond the ends fades. A drag moves the
/// selection, which then glides to a whole item. Folded, the strip is a stack that recedes.
///
/// Lengths are points, the selection is counted in items and is fractional while it moves. Whoever
/// changes `itemCount` calls `ClearItems` first.
class Dock : public Interface::Control {
    ENGINE_CLASS(Dock)

public:
    Dock();

    int itemCount = 10;
    /// 1: unfolded; 0: folded.
    float appearance = 1;
    /// 0: along x; 1: along y.
    int direction = 0;
    float itemSize = 50;
    /// Room before the first and behind the last item, and how far beyond it items fade.
    float minInset = 50, maxInset = 50;
    float minFade = 50, maxFade = 100;
    /// Magnification at the selection.
    float increase = 2;
    float selection = 0;
    float minSelection = 0;
    float minLight = 0.3f, maxLight = 1;
    /// From one item to the next while folded, in depth.
    float zStep = 0;
    Interface::anchor xItemAnchor = Interface::anchor::MIN_SIDE;
    /// Items that are shorter than the strip stand in its middle.
    bool centering = false;

    /// Called once for each index, when it is first laid out; may answer null.
    std::function<DockItem*(int index)> CreateItem;
    /// The selection has begun to move to this item.
    std::function<void(int index)> SelectionWillChange;

    float Increase(int index) const;
    int SelectedIndex() const;
    DockItem* SelectedItem() const { return GetItem(SelectedIndex()); }
    /// Null when it has not been made.
    DockItem* GetItem(int index) const;
    void ScrollToIndex(int index);
    /// Forgets the items; with `destroy` they also end.
    void ClearItems(bool destroy);

    void OnMove(Engine::Vector2 pos, Engine::Vector2 deltaPos) override;
    void OnSlide(Engine::Vector2 pos, Engine::Vector2 deltaPos, float deltaTime) override;
    void OnWheel(float notches) override;
    bool TakesWheel() const override { return true; }
    bool IsScrollable() const override { return true; }
    void OnLayout() override;
    void OnFrame() override;

private:
    /// Where an item stands before insets and shifts, and how it looks there.
    struct Place {
        float offset, size, light;
    };

    float ClampSelection(float value) const;
    void SetTargetSelection(float value);
    /// The whole item that a drag with this speed, in items a second, comes to rest at.
    float TargetSelection(float speed) const;
    void StartGlide();

    void FindPlaces();
    /// Of the first item from the start of the strip; `maxBorder` is widened to whole items.
    float FindStart(float& maxBorder) const;
    float FarEdgeOfSelection() const;
    DockItem* GetOrCreateItem(int index);
    void PlaceItem(int index, DockItem& item, float start, float maxBorder) const;
    void SpreadInDepth() const;

    std::vector<Engine::Ref<DockItem>> items_;
    std::vector<Place> places_;
    float magnifiedLength_ = 0;
    float targetSelection_ = -1;
    Interface::Glide glide_;
    Interface::Notches notches_;
};

}  // namespace Corvane::Kelvara2
