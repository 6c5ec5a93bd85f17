/*
 * Registers the group as an asset class and names its two lists as fields that an asset can fill.
 */
#include "app/core/startup/InitializerGroup.h"

namespace Corvane::Initializer {

ENGINE_REGISTER(Corvane::Initializer::InitializerGroup, "Corvane.Initializer.InitializerGroup")

void InitializerGroup::Describe(Engine::ClassBuilder<InitializerGroup>& c) {
    c.Field("classes", &InitializerGroup::classes).Field("templates", &InitializerGroup::templates);
}

}  // namespace Corvane::Initializer
