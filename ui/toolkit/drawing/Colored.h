#pragma once

#include <string>

#include "engine/math/Color.h"
#include "ui/toolkit/controls/Control.h"

namespace Corvane::Interface {

/// Base of everything that has a colour.
class Colored : public Control {
    ENGINE_CLASS(Colored)

public:
    Engine::Color color = Engine::Color::White;
    /// The one that was last drawn, with the alpha of all parents.
    Engine::Color finalColor = Engine::Color::White;
    /// The style colour that `color` gets when styles are applied; empty: none.
    std::string colorTag;

    Engine::Color ColorWithFinalAlpha() const { return color.WithAlpha(color.a * finalAlpha); }
};

}  // namespace Corvane::Interface
