/*
 * Registers the dock item with the engine and describes no fields for it.
 */
#include "app/screens/docks/DockItem.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::DockItem, "DockItem")
void DockItem::Describe(Engine::ClassBuilder<DockItem>&) {}

}  // namespace Corvane::Kelvara2
