/*
 * Once the base class has set itself up, gives the line's own material its starting white and the
 * line width.
 */
#include "app/screens/interior/InteriorLine.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::InteriorLine, "InteriorLine")
void InteriorLine::Describe(Engine::ClassBuilder<InteriorLine>&) {}

void InteriorLine::OnCreate() {
    StaticLine::OnCreate();
    LineMaterial().SetMainColor(Engine::Color::White);
    LineMaterial().SetFloat("_LineWidth", lineWidth);
}

}  // namespace Corvane::Kelvara2
