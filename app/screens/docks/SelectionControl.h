#pragma once

#include <functional>

#include "app/screens/docks/Dock.h"
#include "foundation/motion/AnimatedEntity.h"
#include "ui/toolkit/controls/HardwareInputManager.h"

namespace Corvane::Kelvara2 {

/// Chooses in two steps: a strip of sections and, above the shown one, a strip of its items, which
/// unfolds when it opens. The owner says what there is, then calls `Init`. Item −1 is the section
/// itself.
class SelectionControl : public Interface::Control {
    ENGINE_CLASS(SelectionControl)

public:
    std::function<int()> SectionCount;
    std::function<DockItem*(int section)> CreateSection;
    std::function<int(int section)> ItemCount;
    std::function<DockItem*(int section, int item)> CreateItem;

    // May stay empty
    std::function<void(int section, int item)> SelectionWillChange;
    std::function<void(int section)> VerticalWillOpen, VerticalDidClose;

    /// A strip that closes ends its items; else it only hides them.
    bool destroyItems = true;
    Engine::Ref<Dock> horizontal, vertical;

    void Init();
    void SetSelection(int section, int item);
    void OnDPadPressed(Interface::DPad direction);
    int ShownIndex() const { return shownIndex_; }

    void OpenVertical();
    /// `onClosed` follows when the strip is folded, or when something else interrupts that.
    void CloseVertical(std::function<void()> onClosed = {});
    bool VerticalIsOpened() const { return appearanceAnimation_.target == 1; }

    void OnFrame() override;
    void OnLayout() override;

private:
    void Fold(float appearance, float seconds, std::function<void()> onFinish);
    void ShowSection(int section, int item);
    void FollowDraggedSection();

    MathLib::AnimatedFloat appearanceAnimation_;
    int shownIndex_ = 0;  // whose items the vertical strip holds
};

}  // namespace Corvane::Kelvara2
