/*
 * Registers the colour and its style tag as named fields; finalColor is left out.
 */
#include "ui/toolkit/drawing/Colored.h"

namespace Corvane::Interface {

ENGINE_REGISTER(Colored, "Corvane.Interface.Colored")

void Colored::Describe(Engine::ClassBuilder<Colored>& c) {
    c.Field("color", &Colored::color).Field("colorTag", &Colored::colorTag);
}

}  // namespace Corvane::Interface
