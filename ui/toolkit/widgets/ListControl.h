#pragma once

#include <functional>
#include <map>
#include <utility>
#include <vector>

#include "ui/toolkit/controls/Control.h"
#include "ui/toolkit/widgets/Glide.h"
#include "ui/toolkit/widgets/IListControl.h"

namespace Corvane::Interface {

class ClippingPanel;

/// A scrolling list of sections with sticky headers. Derive from it and override what
/// `IListControl` asks; only rows in view exist. Whoever changes the content resets the list. An
/// answer that fails is logged and counts as none or 0.
///
/// Lengths are points along the scroll axis. Position 0 shows the start of the content, at the top
/// or at the left. Rows are cut at the list's rectangle by its `ClippingPanel`.
class ListControl : public Control, public IListControl {
    ENGINE_CLASS(ListControl)

public:
    ListControl();

    using Key = std::pair<int, int>;  // Section, index

    /// 1: vertical, 0: horizontal.
    int Dimension = 1;
    /// Rows lie at whole pixels.
    bool useWholePixelDisplacement = false;
    /// Flings end with a row at the start edge.
    bool discreteMagnet = true;
    /// Kept free at the start and at the end.
    float minInset = 0;
    float maxInset = 0;
    /// A fling coasts its speed divided by this.
    float scrollFriction = 2;
    /// Made at the first layout when the template has none.
    Engine::Ref<ClippingPanel> clippingPanel;

    // --- Content. One section without rows, until it is overridden. ---

    int SectionCount() override { return 1; }
    int ItemCount(int /*section*/) override { return 0; }
    Control* CreateHeader(int /*section*/) override { return nullptr; }
    Control* CreateItem(int /*section*/, int /*index*/) override { return nullptr; }
    bool WillHeaderDestroy(Control* /*ctrl*/, int /*section*/) override { return true; }
    bool WillItemDestroy(Control* /*ctrl*/, int /*section*/, int /*index*/) override {
        return true;
    }
    float GetHeaderSpace(int /*section*/) override { return 0; }
    float GetItemSpace(int /*section*/, int /*index*/) override { return 0; }
    void OnItemClick(int /*section*/, int /*index*/) override {}
    void OnHeaderClick(int /*section*/) override {}
    void OnBesideClick() override {}

    /// Where a fling at the present speed ends.
    virtual float TargetPos(bool discrete);
    /// Everything from that row on is made anew in the next layout.
    virtual void ResetContent(int fromSection, int fromItem);
    virtual void ResetContent();
    /// Only sizes and counts have changed: rows in view stay.
    void SimpleResetContent() { totalSpace = 0; }

    // --- Scrolling ---

    void ScrollToPos(float newPos, bool animated, bool discrete);
    void ScrollBySpace(float space, bool discrete);
    /// The row comes to lie below its header.
    void ScrollToItem(int section, int index, bool animated);
    void StopScrolling();

    // --- Questions ---

    float ScrollPosition() const { return scrollPosition; }
    float TotalSpace() const { return totalSpace; }
    /// The length in which the content shows.
    float InsetedSize() const;
    bool CanScrollContent() const { return totalSpace > InsetedSize(); }
    /// An entry is empty where the source gave none.
    const std::map<Key, Engine::Ref<Control>>& VisibleItems() const { return visibleItems; }
    /// (0, 0) when there is none.
    Key FirstVisibleItem() const;
    /// Null when it isn't in view.
    Control* GetItem(int section, int index) const;
    void UpdateVisibleItems(const std::function<void(Control&, Key)>& action);
    bool IsLastItemInSection(int section, int index);

    void OnFrame() override;
    void OnClick(Engine::Vector2 pos) override;
    bool AnswersClick(Engine::Vector2 pos) const override;
    void OnMove(Engine::Vector2 pos, Engine::Vector2 deltaPos) override;
    void OnSlide(Engine::Vector2 pos, Engine::Vector2 deltaPos, float deltaTime) override;
    void OnWheel(float notches) override;
    bool TakesWheel() const override { return CanScrollContent(); }
    bool IsScrollable() const override { return true; }
    bool HasVerticalRespond() const override { return Dimension == 1; }
    bool HasHorizontalRespond() const override { return Dimension == 0; }
    bool ScrollMousePriority() const override;
    void OnLayout() override;
    void OnDisableImplCorvane() override;

protected:
    void CalculateOffsets();
    /// From the start edge to the header, before the inset.
    float HeaderPos(int s) const;
    float ClampPos(float pos) const;
    /// Where a discrete fling may end.
    std::vector<float> listOffsets() const;
    /// Where the glide ends.
    float targetPosition() const { return static_cast<float>(glide_.Target()); }

    float scrollPosition = 0;
    float scrollSpeed = 0;  // Points a second, when the glide or the last drag began.
    float totalSpace = 0;   // 0: the offsets aren't known.

    std::map<int, Engine::Ref<Control>> visibleHeaders;
    std::map<Key, Engine::Ref<Control>> visibleItems;
    std::vector<float> headerSpaces;
    std::vector<float> headerOffsets;
    std::vector<std::vector<float>> itemSpaces;
    std::vector<std::vector<float>> itemOffsets;

private:
    bool IsAt(Engine::Vector2 pos, const Engine::Ref<Control>& part) const;
    float Along(Engine::Vector2 v) const { return Dimension == 0 ? v.x : v.y; }
    bool HasItem(Key key) const;
    float ScrollRange() const { return std::max(0.0f, totalSpace - InsetedSize()); }
    /// How far a finger drags the content, in points; less beyond the ends.
    float DragWay(float way) const;

    void MakeClippingPanel();
    /// Finds the first row in view again, whatever came or went before it.
    void RenewOffsets();
    void RemoveHidden(float length);
    void Remove(const std::vector<int>& headers, const std::vector<Key>& items);
    void RemoveHeader(int s);
    void RemoveItem(Key key);
    void ShowHeaders(float length);
    void ShowItems(float length);
    int FirstItemInView(int s) const;
    void TakeIn(const Engine::Ref<Control>& control);
    void Place(Control& control, float offset, float space);
    /// From here and now.
    void GlideTo(float target);
    void StepGlide();
    /// Where the next row in that direction begins or ends.
    float NextRow(float pos, bool forwards) const;

    Glide glide_;
    Notches notches_;
    bool byWheel_ = false;  // Rows stay within reach of a click.
};

}  // namespace Corvane::Interface
