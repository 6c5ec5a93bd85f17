#pragma once

#include "engine/core/Classes.h"
#include "engine/scene/Component.h"

namespace Corvane::Sky {

/// Carries a radius for the templates of models. None in this program has one.
class PointManipulator : public Engine::Component {
    ENGINE_CLASS(PointManipulator)
public:
    float radius = 1800;
};

}  // namespace Corvane::Sky
