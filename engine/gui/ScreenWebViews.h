#pragma once

#include <vector>

#include "engine/bridge/WebViews.h"
#include "engine/input/InputEvent.h"
#include "engine/math/Vector2.h"

namespace Engine {

class ScreenWebView;

/// All web views on the screen: which pages they may open, and what of the input belongs to them.
class ScreenWebViews {
public:
    static ScreenWebViews& Current();

    void Add(ScreenWebView& view);
    void Remove(ScreenWebView& view);

    void SetPageFilter(Android::WebViews::PageFilter filter) { filter_ = std::move(filter); }
    bool MayLoad(const std::string& name, const std::string& address) const {
        return !filter_ || filter_(name, address);
    }

    /// True: the event belongs to a view.
    bool Take(const InputEvents::Any& event);
    void Draw();

private:
    static constexpr int Mouse = -1;

    ScreenWebView* At(Vector2 position) const;
    /// What points: a finger's number, or `Mouse`.
    bool Press(int pointer, Vector2 position);
    bool Drag(int pointer, Vector2 position);
    bool Release(int pointer);

    std::vector<ScreenWebView*> views_;  // Later ones lie above earlier ones.
    Android::WebViews::PageFilter filter_;
    ScreenWebView* held_ = nullptr;
    int pointer_ = Mouse;  // What holds it.
};

}  // namespace Engine
