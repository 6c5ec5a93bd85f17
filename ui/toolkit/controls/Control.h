#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "engine/core/Classes.h"
#include "engine/math/Vector2.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace Corvane::Interface {

/// How a control sits inside its parent on one axis. The minimum side is left or bottom.
enum class anchor : int32_t {
    MIN_SIDE,   ///< fixed size, `BorderMin` away from the minimum side
    MAX_SIDE,   ///< fixed size, `BorderMax` away from the maximum side
    BOTH_SIDE,  ///< stretched between both sides
    CENTER,     ///< fixed size, centred, shifted by half the difference of the borders
    RATIO       ///< size and distance from the minimum side grow with the parent
};

enum class RelativeScale : int32_t { small = -1, as_parent = 0, big = 1 };

/// Two fingers' positions, ways or speeds.
using Fingers = std::array<Engine::Vector2, 2>;

/// Base of every element of the interface. Once a frame the root lays out the whole tree: each
/// control gets its size and centre from its parent's, and its node is moved there.
///
/// Design lengths are points; pixels are points times `PixelScale()`. A control's position is its
/// centre in pixels from the middle of the screen, a finger's is counted from the lower left
/// corner; y is up in both.
///
/// `Layout`, `OnLayout` and the input operations are there to be overridden; an override of
/// `OnCreate` calls that of its base class.
class Control : public Engine::Component {
    ENGINE_CLASS(Control)

public:
    Control();

    // --- What templates and code set; lengths in points ---

    std::array<anchor, 2> Anchor = {anchor::CENTER, anchor::CENTER};
    Engine::Vector2 DesignSize;
    /// What `ratio()` and `keepProportions` refer to. Zero becomes the design size when the control
    /// is first shown.
    Engine::Vector2 InitialSize;
    Engine::Vector2 BorderMin;
    Engine::Vector2 BorderMax;
    /// Keeps the shape of `InitialSize` inside the computed box.
    bool keepProportions = false;
    /// Snaps the centre to whole pixels.
    bool roundPixel = false;
    float alpha = 1;
    RelativeScale relativeScale = RelativeScale::as_parent;
    /// Pixels per point instead of the device's; 0: none.
    float forcedScale = 0;

    // --- What the last layout found; pixels ---

    Engine::Vector2 size;
    Engine::Vector2 position;
    /// With that of all parents.
    float finalAlpha = 1;
    int32_t finalScaleType = 1;

    // --- Layout ---

    /// Sets size and position, moves the node, arranges (`OnLayout`) and goes on to the active
    /// children. Nothing happens below what stays invisible. Null: the screen is the parent.
    virtual void Layout(Control* parent);
    /// The moment to arrange children, which are laid out right after it.
    virtual void OnLayout() {}
    virtual Engine::Vector2 Size(bool inPoints) const;

    float FinalAlpha() const { return finalAlpha; }
    /// 0 small, 1 big.
    int ScaleType() const;
    float PixelScale() const;

    /// Switches the node; what comes to be shown is laid out inside the call.
    void SetActive(bool active);

    /// The control on the parent node; null when there is none.
    Control* parent() const;
    /// The control on a node; null when there is none.
    static Control* GetComponent(const Engine::Node* node);

    /// The size that this control would get inside that parent.
    Engine::Vector2 expected_size(const Control& parent, bool inPoints) const;
    Engine::Vector2 expected_size(Engine::Vector2 parentSize, Engine::Vector2 parentRatio,
                                  bool inPoints) const;
    /// The smallest size that holds the active children with their borders.
    Engine::Vector2 sufficient_size(bool selfInclude, bool inPoints) const;
    /// Size by `InitialSize`.
    Engine::Vector2 ratio() const;
    /// On all controls below, too.
    void SetForcedScaleRecursive(float scale);

    /// Points that are whole pixels.
    float WholePixel(double x) const;
    /// Points whose half is whole pixels, at least x.
    float EvenSize(double x) const;
    Engine::Vector2 WholeVector(double x, double y) const;
    Engine::Vector2 WholeVector(Engine::Vector2 v) const { return WholeVector(v.x, v.y); }

    // --- Input; positions in pixels from the lower left corner of the screen ---

    /// Whether it takes fingers.
    bool MouseControl() const { return mouseControl_; }
    void SetMouseControl(bool mouseControl);
    void Register();
    void Unregister();

    virtual void OnBegin(Engine::Vector2 /*pos*/) {}
    /// The gesture ended or went over to another control.
    virtual void OnEnd() {}
    virtual void On3DTouch(Engine::Vector2 /*pos*/, float /*pressure*/, float /*maxPressure*/) {}
    virtual void OnClick(Engine::Vector2 /*pos*/) {}
    /// Whether a click there does something: the pointer becomes a hand.
    virtual bool AnswersClick(Engine::Vector2 /*pos*/) const { return false; }
    virtual void OnMove(Engine::Vector2 /*pos*/, Engine::Vector2 /*deltaPos*/) {}
    /// With the right button of a mouse.
    virtual void OnMoveRight(Engine::Vector2 /*pos*/, Engine::Vector2 /*deltaPos*/) {}
    virtual void OnMove2(const Fingers& /*pos*/, const Fingers& /*deltaPos*/) {}
    /// A drag was let go. Follows a click, too.
    virtual void OnSlide(Engine::Vector2 /*pos*/, Engine::Vector2 /*deltaPos*/,
                         float /*deltaTime*/) {}
    /// Two fingers were lifted; pixels per second.
    virtual void OnSlide2(const Fingers& /*pos*/, const Fingers& /*speed*/) {}
    /// Notches of the mouse's wheel over it or over a control inside, away from the person
    /// positive; touchpads give parts of them. Only for those who say that they take it.
    virtual void OnWheel(float /*notches*/) {}
    virtual bool TakesWheel() const { return false; }
    /// Arrow keys or a stick were pushed, while this or a control inside is in the middle of the
    /// screen. True: it did what they mean, and they drag nothing until they are let go.
    virtual bool OnPush(Engine::Vector2 /*axes*/) { return false; }
    virtual void OnLoseFocus() {}

    virtual bool IsScrollable() const { return false; }
    /// Takes vertical drags that begin on it or on a control inside.
    virtual bool HasVerticalRespond() const { return false; }
    virtual bool HasHorizontalRespond() const { return false; }
    /// A finger on a control inside goes straight to this one, if it is scrollable.
    virtual bool ScrollMousePriority() const { return false; }
    /// A finger that moved as many pixels makes no click.
    virtual float ClickLimit() const;
    virtual bool HitTest(Engine::Vector2 pos) const;

    /// Hundredths of an inch.
    float MoveSensitivity() const { return moveSensitivity_; }
    void SetMoveSensitivity(float sensitivity) { moveSensitivity_ = sensitivity; }

    /// A rectangle by centre and size, and a finger's position. Left and lower edge belong to it.
    static bool InRect(Engine::Vector2 position, Engine::Vector2 size, Engine::Vector2 screenPos);

    // --- Hooks ---

    void OnCreate() override {}
    /// These two do the control's own work; derived classes override the ones below.
    void OnEnable() override;
    void OnDisable() override;
    virtual void OnEnableImplCorvane() {}
    virtual void OnDisableImplCorvane() {}

private:
    std::vector<anchor> AnchorList() const { return {Anchor.begin(), Anchor.end()}; }
    void SetAnchorList(const std::vector<anchor>& anchors);
    Engine::Vector2 OffsetIn(Engine::Vector2 parentSize, Engine::Vector2 parentRatio) const;
    void PlaceNode(bool hasParent);
    void LayoutChildren();

    bool mouseControl_ = false;
    float moveSensitivity_ = 20;
    Engine::Vector3 localPosition_;  // The one last written to the node
    // By sibling index; an entry counts only while it is on that node.
    std::vector<Engine::Ref<Control>> children_;
};

}  // namespace Corvane::Interface
