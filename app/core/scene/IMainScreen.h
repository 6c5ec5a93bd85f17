#pragma once

#include "engine/math/Vector2.h"

namespace Engine {
class Node;
}

namespace Corvane::Kelvara2 {

/// The main screen as the scene below it needs it. A component implements it.
class IMainScreen {
public:
    virtual ~IMainScreen() = default;

    /// The one in the scene, or null.
    static IMainScreen* Current();

    /// The parent of controls that lie under all panels.
    virtual Engine::Node* RootNode() = 0;
    /// True when a panel was open.
    virtual bool CloseAll() = 0;
    /// A tap on the sky; pixels from the lower left.
    virtual void OnClick(Engine::Vector2 position) = 0;
    virtual void SetOrreryMode(bool on, bool immediately) = 0;
};

}  // namespace Corvane::Kelvara2
