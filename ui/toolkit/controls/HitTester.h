#pragma once

#include <map>
#include <unordered_map>
#include <vector>

#include "ui/toolkit/controls/Control.h"

namespace Corvane::Interface {

class ClippingPanel;

/// The controls that take fingers, and which of them lie below a place on the screen.
class HitTester {
public:
    void Add(Control* control);
    void Remove(const Control* control);
    void Clear();
    /// What is drawn on the layer of clipping panels is only hit inside one of them.
    void AddPanel(ClippingPanel* panel);
    void RemovePanel(const ClippingPanel* panel);

    /// The nearest first, and at the same distance the one that came first. Of controls inside one
    /// another only the innermost.
    std::vector<Control*> At(Engine::Vector2 pos) const;

private:
    std::vector<Control*> FindHit(Engine::Vector2 pos) const;

    std::map<int64_t, Engine::Ref<Control>> controls_;  // in the order of their coming
    std::unordered_map<int32_t, int64_t> places_;       // there, by the object's number
    int64_t next_ = 0;
    std::vector<Engine::Ref<ClippingPanel>> panels_;
};

}  // namespace Corvane::Interface
