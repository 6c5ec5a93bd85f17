/*
 * Keeps the controls that take fingers and finds those under a point. `At` first filters them by
 * visibility, clipping and rectangle, then drops those that contain another hit control, then
 * sorts the rest by depth. Two maps work together: one holds the controls by a running number, the
 * other finds that number by object, and both must change together.
 */
#include "ui/toolkit/controls/HitTester.h"

#include <algorithm>
#include <array>
#include <optional>
#include <unordered_set>

#include "engine/scene/Layers.h"
#include "engine/scene/Node.h"
#include "ui/toolkit/widgets/ClippingPanel.h"

namespace Corvane::Interface {

using Engine::Node;
using Engine::Ref;
using Engine::Vector2;

namespace {

constexpr float LeastVisibleAlpha = 0.5f;  // Controls fainter than this aren't hit.

/// For each layer whether a point is inside one of its clipping panels; none: it has no panels.
using LayerVerdicts = std::array<std::optional<bool>, 32>;

// One panel around the point is enough for its layer. A layer whose panels all miss gets false,
// which differs from a layer without panels.
LayerVerdicts TestLayers(const std::vector<Ref<ClippingPanel>>& panels, Vector2 pos) {
    LayerVerdicts verdicts;
    for (const Ref<ClippingPanel>& panel : panels) {
        const int layer = panel ? Engine::Layers::Number(panel->layerName) : -1;
        if (layer < 0)
            continue;
        std::optional<bool>& verdict = verdicts[layer];
        verdict = verdict.value_or(false) ||
                  (panel->GetNode()->ActiveInHierarchy() && panel->HitTest(pos));
    }
    return verdicts;
}

void DropAncestors(std::vector<Control*>& controls) {
    std::unordered_set<const Node*> ancestors;
    for (const Control* control : controls) {
        const Node* node = control->GetNode()->Parent();
        // Stops at a node already in the set, because the nodes above it were entered with it.
        while (node && ancestors.insert(node).second)
            node = node->Parent();
    }
    std::erase_if(controls, [&](const Control* c) { return ancestors.contains(c->GetNode()); });
}

}  // namespace

// Adding a control again changes nothing, so it keeps its first place in the order.
void HitTester::Add(Control* control) {
    if (places_.try_emplace(control->InstanceId(), next_).second)
        controls_.emplace(next_++, control);
}

void HitTester::Remove(const Control* control) {
    const auto place = places_.find(control->InstanceId());
    if (place == places_.end())
        return;
    controls_.erase(place->second);
    places_.erase(place);
}

void HitTester::Clear() {
    controls_.clear();
    places_.clear();
}

void HitTester::AddPanel(ClippingPanel* panel) {
    if (std::find(panels_.begin(), panels_.end(), panel) == panels_.end())
        panels_.push_back(panel);
}

void HitTester::RemovePanel(const ClippingPanel* panel) {
    // Also clears out references that have become empty.
    std::erase_if(panels_, [&](const Ref<ClippingPanel>& p) { return !p || p == panel; });
}

std::vector<Control*> HitTester::FindHit(Vector2 pos) const {
    const LayerVerdicts layers = TestLayers(panels_, pos);
    std::vector<Control*> hit;
    for (const auto& [place, control] : controls_) {
        if (control && control->MouseControl() && control->finalAlpha >= LeastVisibleAlpha &&
            control->GetNode()->ActiveInHierarchy() &&
            layers[control->GetNode()->Layer()].value_or(true) && control->HitTest(pos))
            hit.push_back(control.Get());
    }
    return hit;
}

std::vector<Control*> HitTester::At(Vector2 pos) const {
    std::vector<Control*> controls = FindHit(pos);
    DropAncestors(controls);
    // A smaller z is nearer. The sort is stable, so equal depths keep the order of registration.
    std::ranges::stable_sort(
        controls, {}, [](const Control* control) { return control->GetNode()->Position().z; });
    return controls;
}

}  // namespace Corvane::Interface
