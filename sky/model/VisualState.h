#pragma once

#include <functional>
#include <string>

#include "engine/core/Event.h"
#include "engine/math/Color.h"

namespace Corvane::Sky {

/// Colours and switches that the renderers ask for. The scene core fills the functions each time
/// the layer starts; its end empties them. Main thread.
struct VisualState {
    /// (colour key, key to fall back to or an empty text)
    std::function<Engine::Color(const std::string& key, const std::string& defaultKey)>
        GetColorByKey;
    Engine::Event<> OnStyleChanged;
    std::function<bool()> SupportStarTwinkle, SupportStarTrails, SupportSunEffect,
        SupportPreloadSelectedObject, SupportHiEarth;
    std::function<int()> StarCoronaResolution;
    /// Whether distances are told in miles. Without it they aren't.
    std::function<bool()> ShowMiles;

    static VisualState& Current();
    static void StyleChanged() { Current().OnStyleChanged.Raise(); }
};

}  // namespace Corvane::Sky
