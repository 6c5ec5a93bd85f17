/*
 * Couples two docks, one of sections and one of the items of the section in shownIndex_. Changing
 * the section is a chain: the vertical strip folds, its items are cleared, shownIndex_ changes,
 * and the strip unfolds with the new items. The steps hang on the finish of a single animation,
 * which OnFrame advances. SetSelection and a drag of the sections both lead into ShowSection,
 * while OnLayout balances size and light between the strips.
 */
#include "app/screens/docks/SelectionControl.h"

#include <algorithm>

#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"

namespace Corvane::Kelvara2 {

using Interface::anchor;
using Interface::DPad;

ENGINE_REGISTER(Corvane::Kelvara2::SelectionControl, "SelectionControl")
void SelectionControl::Describe(Engine::ClassBuilder<SelectionControl>& c) {
    c.Field("destroyItems", &SelectionControl::destroyItems)
        .Field("horizontal", &SelectionControl::horizontal)
        .Field("vertical", &SelectionControl::vertical);
}

// The owner's functions and both docks must be set before. SectionCount is asked and CreateSection
// copied only here, so later changes to them don't reach the horizontal strip.
void SelectionControl::Init() {
    horizontal->Anchor = {anchor::BOTH_SIDE, anchor::MIN_SIDE};
    vertical->Anchor = {anchor::MIN_SIDE, anchor::BOTH_SIDE};
    vertical->xItemAnchor = anchor::CENTER;
    horizontal->itemCount = SectionCount();
    horizontal->CreateItem = CreateSection;
    vertical->itemCount = 0;
    // Reads shownIndex_ when an item is made, so one function serves whichever section is shown.
    vertical->CreateItem = [this](int index) { return CreateItem(shownIndex_, index); };
    // Tested once: a handler that is assigned after Init is not connected if there was none
    // before.
    if (SelectionWillChange) {
        horizontal->SelectionWillChange = [this](int index) { SelectionWillChange(index, -1); };
        vertical->SelectionWillChange = [this](int index) {
            SelectionWillChange(shownIndex_, index);
        };
    }
    // Behind the magnified sections
    Engine::Node& strip = *vertical->GetNode();
    Engine::Vector3 place = strip.LocalPosition();
    // With a magnification of 2 and items of 50 the strip lies at least 150 behind the sections; a
    // place further back is kept.
    place.z = std::max(place.z, horizontal->GetNode()->LocalPosition().z +
                                    (horizontal->increase + 1) * horizontal->itemSize);
    strip.SetLocalPosition(place);
    OpenVertical();
}

// --- The strip of items ---

void SelectionControl::Fold(float appearance, float seconds, std::function<void()> onFinish) {
    appearanceAnimation_.StopAnimation();  // what was to follow the old one happens now
    // Only after the stop, or the new callback would run in place of the old one. The old one may
    // itself call Fold through OpenVertical; what that starts is then replaced here.
    appearanceAnimation_.OnFinish = std::move(onFinish);
    // Starts from the present appearance, so a fold that is interrupted halfway turns round
    // without a jump.
    appearanceAnimation_.StartAnimation(appearance, vertical->appearance, MathLib::Curve::Linear,
                                        seconds);
}

void SelectionControl::OpenVertical() {
    constexpr float Seconds = 0.3f;
    Fold(1, Seconds, {});
    // After Fold, which may finish an interrupted closing: that sets the count to 0 and may change
    // shownIndex_.
    vertical->itemCount = ItemCount(shownIndex_);
}

void SelectionControl::CloseVertical(std::function<void()> onClosed) {
    constexpr float Seconds = 0.2f;
    // Selects the section itself, so the sections grow again while the items fold.
    vertical->ScrollToIndex(-1);
    Fold(0, Seconds, [this, onClosed = std::move(onClosed)] {
        // While the count still matches the items, as Dock asks for. onClosed comes last, so it
        // finds an empty strip that it can fill again.
        vertical->ClearItems(destroyItems);
        vertical->itemCount = 0;  // or the next layout would make them again
        if (onClosed)
            onClosed();
    });
}

void SelectionControl::OnFrame() {
    constexpr float LongestStep = 0.1f;  // seconds
    // The cap keeps the motion visible after a long frame: a pause of one second moves a closing
    // of 0.2 seconds only halfway.
    if (appearanceAnimation_.Processing())
        vertical->appearance =
            appearanceAnimation_.Update(std::min(Engine::Time::Delta(), LongestStep));
    else
        FollowDraggedSection();
}

/// A person may drag the sections, too: the one that comes to rest unfolds.
void SelectionControl::FollowDraggedSection() {
    // A selection between two whole numbers is still moving and is left alone. The strip must also
    // be open or opening, so a section is not shown twice while it closes.
    const int section = horizontal->SelectedIndex();
    if (VerticalIsOpened() && section != shownIndex_ &&
        horizontal->selection == static_cast<float>(section))
        ShowSection(section, -1);
}

// --- Selection ---

void SelectionControl::SetSelection(int section, int item) {
    // With ten sections 12 becomes 9 and −1 becomes 0. The inner max keeps the bounds in order
    // when there are no sections.
    section = std::clamp(section, 0, std::max(0, SectionCount() - 1));
    // The same section needs no folding. Left on the first section also ends here, as −1 is
    // clamped to 0, and so only returns to the section itself.
    if (section == shownIndex_) {
        vertical->ScrollToIndex(item);
        return;
    }
    horizontal->ScrollToIndex(section);
    ShowSection(section, item);
}

void SelectionControl::ShowSection(int section, int item) {
    CloseVertical([this, section, item] {
        // Still the old section here, so the handler learns which one has closed.
        if (VerticalDidClose && ItemCount(shownIndex_) > 0)
            VerticalDidClose(shownIndex_);
        // Before OpenVertical, which asks for the count of this section.
        shownIndex_ = section;
        OpenVertical();
        if (VerticalWillOpen && ItemCount(section) > 0)
            VerticalWillOpen(section);
        // Only now does the strip have the new section's item count.
        vertical->ScrollToIndex(item);
    });
}

void SelectionControl::OnDPadPressed(DPad direction) {
    const int item = vertical->SelectedIndex();
    switch (direction) {
        case DPad::Up:
            // From −1, the section itself, up leads to item 0, and down leads from item 0 back to
            // −1.
            return SetSelection(shownIndex_, item + 1);
        case DPad::Down:
            return SetSelection(shownIndex_, item - 1);
        case DPad::Left:
            return SetSelection(shownIndex_ - 1, -1);
        case DPad::Right:
            return SetSelection(shownIndex_ + 1, -1);
    }
}

// --- Layout ---

/// The strips take turns: sections are large and bright while none of their items is selected.
void SelectionControl::OnLayout() {
    Control::OnLayout();
    horizontal->increase = vertical->Increase(-1);
    // Leaves room for the shown section at its present size, so it follows the update of increase
    // above.
    vertical->minInset = horizontal->Increase(shownIndex_) * horizontal->itemSize;
    // 0 for plain sections, 1 for fully magnified ones. The items' magnification must differ from
    // 1.
    const float magnified = (horizontal->increase - 1) / (vertical->increase - 1);
    // With a minLight of 0.3, a share of 1 gives 1, a share of 0.5 gives 0.65 and a share of 0
    // gives 0.3.
    horizontal->maxLight = (horizontal->minLight - 1) * (1 - magnified) + 1;
    if (const DockItem* section = horizontal->GetItem(shownIndex_))
        vertical->BorderMin.x =
            section->BorderMin.x + (section->DesignSize.x - vertical->DesignSize.x) / 2;
}

}  // namespace Corvane::Kelvara2
