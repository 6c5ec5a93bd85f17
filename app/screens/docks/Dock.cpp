/*
 * Lays out a row or column of items that slides under a fractional selection, enlarges and lights
 * the item nearest to it, and can fold the row into a stack seen in depth. Dragging moves the
 * selection at once, while the wheel and ScrollToIndex set a target to which a glide carries it in
 * OnFrame. OnLayout turns the selection into places, sizes, fading and light, creating items
 * through a callback when they are first needed. Selection and target are both counted in items
 * and kept in range by ClampSelection.
 */
#include "app/screens/docks/Dock.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "ui/toolkit/controls/MouseManager.h"

namespace Corvane::Kelvara2 {

using Engine::Vector2;
using Interface::anchor;

ENGINE_REGISTER(Corvane::Kelvara2::Dock, "Dock")
void Dock::Describe(Engine::ClassBuilder<Dock>& c) {
    c.Field("itemCount", &Dock::itemCount)
        .Field("appearance", &Dock::appearance)
        .Field("direction", &Dock::direction)
        .Field("itemSize", &Dock::itemSize)
        .Field("minInset", &Dock::minInset)
        .Field("maxInset", &Dock::maxInset)
        .Field("minFade", &Dock::minFade)
        .Field("maxFade", &Dock::maxFade)
        .Field("increase", &Dock::increase)
        .Field("selection", &Dock::selection)
        .Field("minSelection", &Dock::minSelection)
        .Field("minLight", &Dock::minLight)
        .Field("maxLight", &Dock::maxLight)
        .Field("zStep", &Dock::zStep)
        .Field("xItemAnchor", &Dock::xItemAnchor)
        .Field("centering", &Dock::centering);
}

namespace {

constexpr float ScrollFriction = 10;  // a second: rate of a glide, and divisor of a drag's speed
constexpr float SteadyEnd = 0.001f;   // items
/// Items stand behind one another like things seen from this far, in items.
constexpr float ViewDistance = 10.0f / 3;

// Halves go up, below zero too: 2.5 becomes 3 and -0.5 becomes 0.
float Nearest(float value) {
    return std::floor(value + 0.5f);
}

/// 0 inside the margin, 1 where an item has faded. Without a way to fade on it is gone at once.
float ShareOfFade(float beyond, float fade) {
    constexpr float Rounding = 0.01f;  // points
    if (beyond < Rounding)
        return 0;
    return fade > 0 ? beyond / fade : 1;
}

}  // namespace

Dock::Dock() : glide_(ScrollFriction, SteadyEnd) {}

// --- Selection ---

float Dock::Increase(int index) const {
    const float distance = std::abs(static_cast<float>(index) - selection);
    // Falls evenly from `increase` at the selection to 1 one item away. With 1.5 and a selection
    // of 2.25, item 2 gets 1.375 and item 3 gets 1.125; their sum stays 2.5 while the selection
    // moves between them, so the row keeps its length.
    return std::max(1.0f, increase - (increase - 1) * distance);
}

int Dock::SelectedIndex() const {
    return static_cast<int>(Nearest(selection));
}

float Dock::ClampSelection(float value) const {
    // The lower bound is applied last and wins when the range is empty: without items the upper
    // bound is -1, for which std::clamp would be undefined.
    return std::max(minSelection, std::min(value, static_cast<float>(itemCount - 1)));
}

void Dock::SetTargetSelection(float value) {
    // Listeners hear of a new target once, before the selection gets there. As the target is
    // stored before the call, a handler that asks for the same index again causes no second call.
    if (value == targetSelection_)
        return;
    targetSelection_ = value;
    if (SelectionWillChange)
        SelectionWillChange(static_cast<int>(Nearest(value)));
}

float Dock::TargetSelection(float speed) const {
    constexpr float AlmostThere = 0.1f;  // items
    // A glide that slows at this rate covers speed / ScrollFriction. From selection 2, speed 0.8
    // ends at 2.08 and settles on 2; speed 6 ends at 2.6 and goes on to 3; speed -6 ends at 1.4
    // and goes to 1.
    const float end = selection + speed / ScrollFriction;
    if (speed == 0 || std::abs(end - Nearest(end)) <= AlmostThere)
        return Nearest(end);
    return speed < 0 ? std::floor(end) : std::ceil(end);
}

void Dock::ScrollToIndex(int index) {
    SetTargetSelection(ClampSelection(static_cast<float>(index)));
    // Started even when the target is unchanged, so that a selection that has been moved away
    // still returns to it.
    StartGlide();
}

void Dock::StartGlide() {
    glide_.Start(selection, targetSelection_, Engine::Time::Now());
}

void Dock::OnMove(Vector2 pos, Vector2 deltaPos) {
    OnSlide(pos, deltaPos, Engine::Time::Delta());
}

void Dock::OnSlide(Vector2 /*pos*/, Vector2 deltaPos, float deltaTime) {
    const float way = direction == 0 ? deltaPos.x : deltaPos.y;
    // From pixels to items: with an itemSize of 50 and a scale of 2, a way of 100 is one item.
    const float items = way / (itemSize * PixelScale());
    selection = ClampSelection(selection + items);
    // TargetSelection reads the selection moved just above. A slide without way or time keeps the
    // earlier target, as it tells no speed.
    if (deltaTime != 0 && items != 0)
        SetTargetSelection(ClampSelection(TargetSelection(items / deltaTime)));
    else if (targetSelection_ < minSelection)  // A tap before anything was ever selected
        SetTargetSelection(ClampSelection(Nearest(selection)));
    // Restarted with each slide from the current selection; OnFrame doesn't step it while this
    // control is being scrolled.
    StartGlide();
}

void Dock::OnWheel(float notches) {
    // Counting from the target of a running glide lets quick notches add up: at 3.4 on the way to
    // 5, one more notch back leads to 4, not to 2.
    const float from = glide_.Running() ? targetSelection_ : Nearest(selection);
    if (const int items = notches_.Take(notches))
        ScrollToIndex(static_cast<int>(from) - items);
}

void Dock::OnFrame() {
    if (glide_.Running() && Interface::MouseManager::ScrolledControl() != this)
        selection = static_cast<float>(glide_.Step(Engine::Time::Now()));
}

// --- Items ---

DockItem* Dock::GetItem(int index) const {
    return index >= 0 && index < static_cast<int>(items_.size()) ? items_[index].Get() : nullptr;
}

DockItem* Dock::GetOrCreateItem(int index) {
    if (index < static_cast<int>(items_.size()))
        return items_[index].Get();
    DockItem* item = CreateItem ? CreateItem(index) : nullptr;
    // New items are appended, so indices must be asked for in rising order, as OnLayout does. A
    // null is stored as well, which keeps its place and stops CreateItem from being asked again.
    items_.emplace_back(item);
    if (item) {
        item->GetNode()->SetParent(GetNode(), false);
        item->GetNode()->SetLocalPosition({});
    }
    return item;
}

void Dock::ClearItems(bool destroy) {
    for (; !items_.empty(); items_.pop_back())
        if (DockItem* item = items_.back().Get()) {
            // Without `destroy` the nodes remain, switched off. The next layout calls CreateItem
            // anew for each index.
            item->GetNode()->SetActive(false);
            if (destroy)
                Engine::Destroy(item->GetNode());
        }
}

// --- Layout ---

void Dock::OnLayout() {
    Control::OnLayout();
    // FindStart needs the places and the total length from here, and it adjusts maxBorder, by
    // which PlaceItem then fades the items.
    FindPlaces();
    float maxBorder = maxInset;
    const float start = FindStart(maxBorder);
    for (int i = 0; i < itemCount; ++i)
        if (DockItem* item = GetOrCreateItem(i))
            PlaceItem(i, *item, start, maxBorder);
    SpreadInDepth();
}

void Dock::FindPlaces() {
    // At appearance 1 the nearness is 1 and the items stand side by side. At 0 they share one
    // offset, -itemSize, and shrink with depth: the first to 0.77 of its size, the tenth to 0.25.
    const float angle = appearance * std::numbers::pi_v<float> / 2;
    const float folded = std::cos(angle), unfolded = std::sin(angle);
    places_.clear();
    magnifiedLength_ = 0;
    for (int i = 0; i < itemCount; ++i) {
        const float nearness = ViewDistance / (folded * static_cast<float>(i + 1) + ViewDistance);
        const float length = Increase(i) * itemSize;
        places_.push_back({itemSize * (unfolded - 1) + unfolded * magnifiedLength_ * nearness,
                           length * nearness, nearness});
        magnifiedLength_ += length;
    }
}

float Dock::FindStart(float& maxBorder) const {
    const float length = direction == 0 ? Size(true).x : Size(true).y;
    float free = length - minInset - maxInset - magnifiedLength_;
    if (!centering) {
        // Moves the far border by at most half an item, so that the room left over is a whole
        // number of items. With an itemSize of 50 and -120 free, the rest is -20: the border
        // shrinks by 20 and -100 stays free.
        float rest = std::fmod(free, itemSize);
        if (rest < 0)
            rest += itemSize;
        if (rest > itemSize / 2)
            rest -= itemSize;
        maxBorder += rest;
        free -= rest;
    }
    if (free >= 0)
        return centering ? minInset + free / 2 : minInset;
    // A row that is too long moves back until the selected item ends at the far border, but never
    // starts after minInset. With length 400, border 20 and far edge 500 it starts at -120.
    // FarEdgeOfSelection needs at least one place, hence the check.
    return places_.empty() ? minInset
                           : std::min(minInset, length - maxBorder - FarEdgeOfSelection());
}

float Dock::FarEdgeOfSelection() const {
    const int last = itemCount - 1;
    const float place = std::clamp(selection, 0.0f, static_cast<float>(last));
    const int index = static_cast<int>(place);
    const auto edge = [&](int i) { return places_[i].offset + places_[i].size; };
    // Blends the edges of the two items around the selection, so the row moves without jumps. The
    // last item has no successor to blend with.
    return index == last ? edge(last)
                         : std::lerp(edge(index), edge(index + 1), place - std::floor(place));
}

void Dock::PlaceItem(int index, DockItem& item, float start, float maxBorder) const {
    const Place& place = places_[index];
    const float length = direction == 0 ? Size(true).x : Size(true).y;
    const float begin = start + place.offset;
    item.Anchor = {xItemAnchor, anchor::MIN_SIDE};
    item.DesignSize = {place.size, place.size};
    item.BorderMin = direction == 0 ? Vector2(begin, 0) : Vector2(0, begin);

    const float faded = std::max(ShareOfFade(minInset - begin, minFade),
                                 ShareOfFade(maxBorder + begin + place.size - length, maxFade));
    // Fades fast at first: half of the way leaves a third of the opacity, the full way none.
    item.alpha = std::clamp((1 - faded) / (1 + faded), 0.0f, 1.0f);

    const float distance = std::min(std::abs(static_cast<float>(index) - selection), 1.0f);
    // Full light at the selection falls to minLight one item away, and depth dims it further. With
    // minLight 0.6, a distance of 0.25 and no dimming, light is 0.9 and `selected` below becomes
    // 0.75.
    const float light = std::min(maxLight, (minLight - 1) * distance + 1) * place.light;
    item.lightColorComponent = light;
    item.selected = (light - minLight) / (1 - minLight);
    item.GetNode()->SetActive(item.alpha > 0);
}

void Dock::SpreadInDepth() const {
    if (zStep <= 0 || items_.size() < 2)
        return;
    // The full step applies to the folded stack and shrinks to nothing as the row unfolds.
    const float step = std::cos(appearance * std::numbers::pi_v<float> / 2) * zStep;
    for (size_t i = 1; i < items_.size(); ++i) {
        if (!items_[i] || !items_[i - 1])
            continue;
        Engine::Node& node = *items_[i]->GetNode();
        Engine::Vector3 place = node.LocalPosition();
        // Each depth builds on the one before, so the loop must run upwards. The first item keeps
        // its own depth, and so does one that follows a gap.
        place.z = items_[i - 1]->GetNode()->LocalPosition().z + step;
        node.SetLocalPosition(place);
    }
}

}  // namespace Corvane::Kelvara2
