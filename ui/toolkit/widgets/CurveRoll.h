#pragma once

#include <map>

#include "ui/toolkit/controls/Control.h"
#include "ui/toolkit/widgets/Glide.h"

namespace Corvane::Interface {

/// What a roll asks its source for. A progress is a place on the curve, from 0 at one end to 1 at
/// the other; items at the ends reach a little beyond. Lengths are points.
class ICurveRoll {
public:
    virtual ~ICurveRoll() = default;

    /// Null: there is no such item. It is asked for again when it comes back into sight.
    virtual Control* CreateItem(int index) = 0;
    /// True: the roll destroys it.
    virtual bool WillItemDestroy(Control* ctrl, int index) = 0;
    virtual void OnItemClick(int index) = 0;
    /// From the roll's lower left corner.
    virtual Engine::Vector2 CurveOffset(float progress) const = 0;
    /// Of an item there.
    virtual Engine::Vector2 CurveSize(float progress) const = 0;
};

/// An item that looks different from place to place.
class ICurveRollItem {
public:
    virtual ~ICurveRollItem() = default;
    virtual void VisualProgressDidChanged(float visualProgress) = 0;
};

/// A picker whose items slide along a curve and always come to rest on a whole item. A derived
/// class says what curve and which items; this one has none.
class CurveRoll : public Control, public ICurveRoll {
    ENGINE_CLASS(CurveRoll)

public:
    static constexpr float scrollFriction = 5;  // Per second

    /// How many items find room on the curve.
    int VisibleCount = 5;
    /// How far beside the curve a finger may be, in points.
    float ColliderMargin = 20;

    Control* CreateItem(int /*index*/) override { return nullptr; }
    bool WillItemDestroy(Control* /*ctrl*/, int /*index*/) override { return true; }
    void OnItemClick(int /*index*/) override {}
    Engine::Vector2 CurveOffset(float /*progress*/) const override { return {}; }
    Engine::Vector2 CurveSize(float /*progress*/) const override { return {}; }

    /// Null while the item isn't in sight.
    Control* GetItem(int index) const;
    float ScrollPosition() const { return scrollPosition_; }
    void ScrollToItem(int index, bool animated);
    /// On the nearest item.
    void StopScrolling();
    /// Asks for all items again.
    void ResetContent();

    /// The place on the curve nearest to a finger, and how many pixels the finger is away from an
    /// item there.
    float NearestProgress(Engine::Vector2 pos) const;
    float DistanceToCurve(Engine::Vector2 pos) const;

    void OnFrame() override;
    void OnDisableImplCorvane() override;
    void OnClick(Engine::Vector2 pos) override;
    void OnMove(Engine::Vector2 pos, Engine::Vector2 deltaPos) override;
    void OnSlide(Engine::Vector2 pos, Engine::Vector2 deltaPos, float deltaTime) override;
    void OnWheel(float notches) override;
    bool TakesWheel() const override { return true; }
    bool IsScrollable() const override { return true; }
    void OnLayout() override;
    bool HitTest(Engine::Vector2 pos) const override;

private:
    float ProgressOf(int index) const;
    bool IsShown(int index) const;
    /// A finger's position from the middle of the screen to the curve.
    float SqrDistance(Engine::Vector2 pos, float progress) const;
    float TargetPos() const;
    /// Where a speed leads, in items a second.
    void Coast(float speed);
    void PlaceItem(int index);
    void LetGo(Control* item, int index);

    std::map<int, Engine::Ref<Control>> visibleItems_;
    float scrollPosition_ = 0;  // Items
    float scrollSpeed_ = 0;     // Items per second
    Glide glide_{scrollFriction, 0.002};
    double clock_ = 0;  // Seconds, of which a slow frame has few: it doesn't end the glide.
    Notches notches_;
};

}  // namespace Corvane::Interface
