/*
 * Registers the component that obtains the archive and polls for it each frame.
 */
#include "app/core/startup/ObbInitializer.h"

namespace Corvane::Initializer {

ENGINE_REGISTER(Corvane::Initializer::ObbInitializer, "Corvane.Initializer.ObbInitializer")

void ObbInitializer::Describe(Engine::ClassBuilder<ObbInitializer>&) {}

}  // namespace Corvane::Initializer
