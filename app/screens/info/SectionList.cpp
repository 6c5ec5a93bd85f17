/*
 * Switches the shared clipping panel along with the list: on before the base class enables it, off
 * before the base class disables it. Without a panel only the base class acts.
 */
#include "app/screens/info/SectionList.h"

#include "ui/toolkit/widgets/ClippingPanel.h"

namespace Corvane::Interface {

ENGINE_REGISTER(SectionList, "Corvane.Interface.SectionList")
void SectionList::Describe(Engine::ClassBuilder<SectionList>&) {}

void SectionList::OnEnableImplCorvane() {
    if (clippingPanel)
        clippingPanel->SetActive(true);
    ListControl::OnEnableImplCorvane();
}

void SectionList::OnDisableImplCorvane() {
    if (clippingPanel)
        clippingPanel->SetActive(false);
    ListControl::OnDisableImplCorvane();
}

}  // namespace Corvane::Interface
