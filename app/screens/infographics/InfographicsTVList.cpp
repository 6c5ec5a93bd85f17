/*
 * Chooses the template of a row by its item's type: the row with a single image for pictures, the
 * television's text row for every other type.
 */
#include "app/screens/infographics/InfographicsTVList.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::InfographicsTVList, "Corvane.Kelvara2.InfographicsTVList")
void InfographicsTVList::Describe(Engine::ClassBuilder<InfographicsTVList>&) {}

const char* InfographicsTVList::TemplateName(InfographicsItemType type) const {
    return type == InfographicsItemType::Image
               ? "Templates/Interface/Info/Infographics/InfographicsSingleImageRow"
               : "Templates/Interface/Info/Infographics/InfographicsTVTextRow";
}

}  // namespace Corvane::Kelvara2
