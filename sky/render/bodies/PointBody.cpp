/*
 * Sizes a node to the surface radius that its provider gives. A cache holds the last radius, and
 * the node's scale is written only when IsNew reports a change.
 */
#include "sky/render/bodies/PointBody.h"

#include "engine/scene/Node.h"

ENGINE_REGISTER(Corvane::Sky::PointBody, "Corvane.Sky.PointBody")

namespace Corvane::Sky {

void PointBody::Describe(Engine::ClassBuilder<PointBody>&) {}

PointBody::PointBody()
    : _scaleCached([](IBodyProvider* provider, int) { return provider->SurfaceRadius(); }) {}

void PointBody::UpdateScale() {
    if (_scaleCached.IsNew(bodyObject.get(), 0))
        GetNode()->SetLocalScale(Engine::Vector3::One * float(_scaleCached.CachedData({}, 0)));
}

}  // namespace Corvane::Sky
