/*
 * Registers the component and describes its radius to the engine under the name "radius".
 */
#include "sky/render/surfaces/PointManipulator.h"

ENGINE_REGISTER(Corvane::Sky::PointManipulator, "Corvane.Sky.PointManipulator")

namespace Corvane::Sky {

void PointManipulator::Describe(Engine::ClassBuilder<PointManipulator>& c) {
    c.Field("radius", &PointManipulator::radius);
}

}  // namespace Corvane::Sky
