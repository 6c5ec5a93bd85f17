#pragma once

#include <functional>

#include "engine/core/Classes.h"
#include "engine/scene/Component.h"

namespace Corvane::Sky {

class SkyObject;
class TransparentSorter;

/// Base of the nodes that show objects of the sky.
class SkySceneObject : public Engine::Component {
    ENGINE_CLASS(SkySceneObject)
public:
    using GetTransparentSorter = std::function<TransparentSorter*()>;

    /// The scene core installs it before any object is made; the layer's end empties it.
    static GetTransparentSorter& getSorter();
    static TransparentSorter* transparentSorter();

    virtual Sky::SkyObject* SkyObject() const = 0;
};

}  // namespace Corvane::Sky
