/*
 * Computes size, centre, opacity and scale of each control from its parent's, moves the nodes
 * there and answers rectangle tests for input. `Layout` works from the top down: it needs the
 * parent's finished values, sets its own, places the node, lets `OnLayout` arrange things and then
 * goes on to the children. `PixelScale` turns points into pixels throughout and depends on the
 * scale type, which must therefore be known before any length is computed. Enabling and disabling
 * a control enters it in the `MouseManager` and takes it out again.
 */
#include "ui/toolkit/controls/Control.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/core/Log.h"
#include "engine/runtime/Screen.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "foundation/device/Device.h"
#include "ui/toolkit/controls/MouseManager.h"

namespace Corvane::Interface {

using Engine::Node;
using Engine::Vector2;
using Engine::Vector3;

ENGINE_REGISTER(Control, "Corvane.Interface.Control")

void Control::Describe(Engine::ClassBuilder<Control>& c) {
    c.Field("Anchor", &Control::AnchorList, &Control::SetAnchorList)
        .Field("DesignSize", &Control::DesignSize)
        .Field("InitialSize", &Control::InitialSize)
        .Field("BorderMin", &Control::BorderMin)
        .Field("BorderMax", &Control::BorderMax)
        .Field("keepProportions", &Control::keepProportions)
        .Field("roundPixel", &Control::roundPixel)
        .Field("alpha", &Control::alpha)
        .Field("relativeScale", &Control::relativeScale)
        .Field("forcedScale", &Control::forcedScale)
        .Field("mouseControl", &Control::mouseControl_)
        .Field("_moveSensitivity", &Control::moveSensitivity_);
}

namespace {

// Equals no place that a layout computes, so the first `PlaceNode` writes to the node in any case.
constexpr float Unplaced = std::numeric_limits<float>::infinity();

Vector2 ScreenSize() {
    return {float(Engine::Screen::Width()), float(Engine::Screen::Height())};
}

bool IsZero(Vector2 v) {
    return v.x == 0 && v.y == 0;
}

}  // namespace

Control::Control() : localPosition_{Unplaced, Unplaced, Unplaced} {}

void Control::SetAnchorList(const std::vector<anchor>& anchors) {
    // The copy below writes into an array of two, so another count must be refused before it.
    if (anchors.size() != Anchor.size())
        throw Engine::FormatError("Anchor: expected one for x and one for y");
    std::copy(anchors.begin(), anchors.end(), Anchor.begin());
}

// --- Layout ---

void Control::Layout(Control* parent) {
    const float newAlpha = parent ? parent->finalAlpha * alpha : alpha;
    // Skips only when it was invisible before as well. The layout in which alpha falls to 0 still
    // runs once, so that the children get their 0 too.
    if (newAlpha == 0 && finalAlpha == 0)
        return;
    finalAlpha = newAlpha;

    const bool growsWithParent = Anchor[0] == anchor::RATIO || Anchor[1] == anchor::RATIO;
    const Vector2 parentSize = parent ? parent->size : ScreenSize();
    const Vector2 parentRatio = parent && growsWithParent ? parent->ratio() : Vector2{1, 1};
    // A small control (-1) in a big parent (1) gets 0, and one that follows its parent keeps the
    // parent's value. This comes before the size, because `PixelScale` reads it.
    finalScaleType = std::clamp((parent ? parent->ScaleType() : 1) + int32_t(relativeScale), 0, 1);

    // The size comes first, since `OffsetIn` reads it to find the centre.
    size = expected_size(parentSize, parentRatio, false);
    position = (parent ? parent->position : Vector2{}) + OffsetIn(parentSize, parentRatio);
    if (roundPixel) {
        // Rounding is done from the screen's corner, because the middle of an odd width lies on
        // half a pixel. With 1001 pixels, 10.2 becomes 510.7 from the corner, is rounded to 511
        // and ends as 10.5.
        const Vector2 corner = ScreenSize() / 2;
        position.x = std::floor(position.x + corner.x + 0.5f) - corner.x;
        position.y = std::floor(position.y + corner.y + 0.5f) - corner.y;
    }
    PlaceNode(parent != nullptr);
    OnLayout();
    LayoutChildren();
}

// The way from the parent's centre to this one's, in pixels. On the minimum side a length of 100
// in a parent of 400, with border 10 at scale 2, gives 50 - 200 + 20 = -130: the edge lies at
// -180, 20 pixels inside the parent's at -200.
Vector2 Control::OffsetIn(Vector2 parentSize, Vector2 parentRatio) const {
    const float scale = PixelScale();
    const auto onAxis = [&](anchor kind, float length, float parentLength, float ratio,
                            float design, float min, float max) {
        switch (kind) {
            case anchor::MIN_SIDE:
                return length / 2 - parentLength / 2 + min * scale;
            case anchor::MAX_SIDE:
                return parentLength / 2 - length / 2 - max * scale;
            case anchor::RATIO:
                return (design / 2 + min) * scale * ratio - parentLength / 2;
            default:
                // Serves `CENTER` and `BOTH_SIDE` alike: borders of 30 and 10 at scale 1 move the
                // centre by 10 towards the maximum side.
                return scale * (min / 2 - max / 2);
        }
    };
    return {onAxis(Anchor[0], size.x, parentSize.x, parentRatio.x, DesignSize.x, BorderMin.x,
                   BorderMax.x),
            onAxis(Anchor[1], size.y, parentSize.y, parentRatio.y, DesignSize.y, BorderMin.y,
                   BorderMax.y)};
}

// The layout counts from the middle of the screen, a node from its parent node, so the parent's
// place is subtracted. The node keeps its own z.
void Control::PlaceNode(bool hasParent) {
    Node* node = GetNode();
    Vector3 place = {position.x, position.y, node->LocalPosition().z};
    if (hasParent && node->Parent()) {
        Vector3 origin = node->Parent()->Position();
        // Below a panel that stretches its content, nodes lie elsewhere than the layout says.
        const Control* parent =
            node->Parent()->LossyScale() == Vector3::One ? nullptr : this->parent();
        if (parent)
            origin = {parent->position.x, parent->position.y, 0};
        place.x -= origin.x;
        place.y -= origin.y;
    }
    // Compares with what was last written here and not with the node's x and y, so an unchanged
    // layout doesn't touch the node.
    if (place == localPosition_)
        return;
    localPosition_ = place;
    node->SetLocalPosition(place);
}

void Control::LayoutChildren() {
    const Node* node = GetNode();
    const int count = node->ChildCount();
    // The list is a cache of the component lookups, one entry for each child node.
    if (int(children_.size()) != count)
        children_.resize(count);
    // A control's OnLayout may take nodes away or add some.
    for (int i = 0; i < count && i < node->ChildCount(); ++i) {
        Node* child = node->Child(i);
        if (!child->ActiveSelf())
            continue;
        Control* control = i < int(children_.size()) ? children_[i].Get() : nullptr;
        // After nodes were added, removed or reordered, an entry may belong to another node; then
        // the component is looked up again.
        if (!control || control->GetNode() != child) {
            control = GetComponent(child);
            if (!control)
                continue;
            if (i < int(children_.size()))
                children_[i] = control;
        }
        // A child whose layout throws is logged with its path, and its siblings are still laid
        // out.
        try {
            control->Layout(this);
        } catch (...) {
            Engine::Log::CurrentException(child->Path() + ": layout");
        }
    }
}

Vector2 Control::Size(bool inPoints) const {
    return inPoints ? size / PixelScale() : size;
}

int Control::ScaleType() const {
    return relativeScale == RelativeScale::as_parent ? finalScaleType
                                                     : std::clamp(int32_t(relativeScale) + 1, 0, 1);
}

float Control::PixelScale() const {
    return forcedScale != 0 ? forcedScale : Utils::PixelScale(ScaleType());
}

// The node is switched on before the layout, which uses the parent's values from its last layout.
// Without a parent control the screen takes its place.
void Control::SetActive(bool active) {
    if (GetNode()->ActiveSelf() == active)
        return;
    GetNode()->SetActive(active);
    if (active)
        Layout(parent());
}

Control* Control::parent() const {
    return GetComponent(GetNode()->Parent());
}

Control* Control::GetComponent(const Node* node) {
    return node ? node->Get<Control>() : nullptr;
}

Vector2 Control::expected_size(const Control& parent, bool inPoints) const {
    return expected_size(parent.size, parent.ratio(), inPoints);
}

// A stretched axis gets what the borders leave of the parent; the others start from the design
// size, which `RATIO` multiplies by the parent's growth.
Vector2 Control::expected_size(Vector2 parentSize, Vector2 parentRatio, bool inPoints) const {
    const float scale = PixelScale();
    const auto onAxis = [&](anchor kind, float parentLength, float ratio, float design,
                            float borders) {
        if (kind == anchor::BOTH_SIDE)
            return parentLength - borders * scale;
        return design * scale * (kind == anchor::RATIO ? ratio : 1);
    };
    Vector2 result = {
        onAxis(Anchor[0], parentSize.x, parentRatio.x, DesignSize.x, BorderMin.x + BorderMax.x),
        onAxis(Anchor[1], parentSize.y, parentRatio.y, DesignSize.y, BorderMin.y + BorderMax.y)};
    // The smaller factor wins, so that the shape fits into the box: 200 by 100 in a box of 300 by
    // 300 has factors 1.5 and 3 and becomes 300 by 150. An axis without an initial length takes
    // the other's factor.
    if (keepProportions && !IsZero(InitialSize)) {
        const float byHeight = InitialSize.y > 0 ? result.y / InitialSize.y : 0;
        const float factorX = InitialSize.x > 0 ? result.x / InitialSize.x : byHeight;
        const float factorY = InitialSize.y > 0 ? byHeight : factorX;
        result = InitialSize * std::min(factorX, factorY);
    }
    return inPoints ? result / scale : result;
}

// Goes down recursively and takes the largest child on each axis, not their sum. A child of 100
// points with borders of 5 and 5 needs 220 pixels at scale 2.
Vector2 Control::sufficient_size(bool selfInclude, bool inPoints) const {
    const float scale = PixelScale();
    Vector2 result = selfInclude ? DesignSize * scale : Vector2{};
    const Node* node = GetNode();
    for (int i = 0; i < node->ChildCount(); ++i) {
        const Control* child =
            node->Child(i)->ActiveSelf() ? GetComponent(node->Child(i)) : nullptr;
        if (!child)
            continue;
        const Vector2 needed =
            child->sufficient_size(true, false) + (child->BorderMin + child->BorderMax) * scale;
        result = {std::max(result.x, needed.x), std::max(result.y, needed.y)};
    }
    return inPoints ? result / scale : result;
}

// An axis whose initial length is 0 counts as unchanged, which also avoids the division by zero.
Vector2 Control::ratio() const {
    const Vector2 points = size / PixelScale();
    return {InitialSize.x == 0 ? 1 : points.x / InitialSize.x,
            InitialSize.y == 0 ? 1 : points.y / InitialSize.y};
}

// Reaches inactive children too, but stops at a node without a control. A scale of 0 returns them
// to the device's.
void Control::SetForcedScaleRecursive(float scale) {
    forcedScale = scale;
    for (int i = 0; i < GetNode()->ChildCount(); ++i) {
        if (Control* child = GetComponent(GetNode()->Child(i)))
            child->SetForcedScaleRecursive(scale);
    }
}

// At scale 1.5, 3 points are 4.5 pixels; rounded to 5 they come back as 3.33 points.
float Control::WholePixel(double x) const {
    const double pixels = double(PixelScale()) * x;
    if (float(pixels) == std::trunc(float(pixels)))
        return float(x);
    return float(std::floor(pixels + 0.5) / PixelScale());
}

// The added half point makes up for rounding down at scales of 1 or more: at scale 1, 5 gives 3
// and so 6.
float Control::EvenSize(double x) const {
    return 2 * WholePixel(x * 0.5 + 0.5);
}

Vector2 Control::WholeVector(double x, double y) const {
    return {WholePixel(x), WholePixel(y)};
}

// --- Input ---

void Control::SetMouseControl(bool mouseControl) {
    if (mouseControl_ == mouseControl)
        return;
    mouseControl_ = mouseControl;
    // A control that isn't shown only remembers the setting; `OnEnable` registers it later.
    if (!GetNode()->ActiveSelf() || !Enabled())
        return;
    if (mouseControl)
        Register();
    else
        Unregister();
}

void Control::Register() {
    MouseManager::Register(this);
}

void Control::Unregister() {
    MouseManager::Unregister(this);
}

// With 300 dpi a sensitivity of 20 allows 60 pixels. Where the device reports no dpi, the pixel
// scale stands in for it.
float Control::ClickLimit() const {
    const float dpi = Device::dpi();
    return moveSensitivity_ * (dpi != 0 ? dpi / 100 : Utils::PixelScale(Utils::BigScale));
}

bool Control::HitTest(Vector2 pos) const {
    return InRect(position, size, pos);
}

// The upper bounds are excluded, so two controls that share an edge aren't both hit on it.
bool Control::InRect(Vector2 position, Vector2 size, Vector2 screenPos) {
    const Vector2 point = screenPos - ScreenSize() / 2;
    return position.x - size.x / 2 <= point.x && point.x < position.x + size.x / 2 &&
           position.y - size.y / 2 <= point.y && point.y < position.y + size.y / 2;
}

// --- Hooks ---

void Control::OnEnable() {
    if (IsZero(InitialSize))
        InitialSize = DesignSize;
    if (mouseControl_)
        Register();
    OnEnableImplCorvane();
}

// Runs without asking `mouseControl_`, as the hit tester ignores a control that it doesn't hold.
void Control::OnDisable() {
    Unregister();
    OnDisableImplCorvane();
}

}  // namespace Corvane::Interface
