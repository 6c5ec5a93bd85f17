#include "app/screens/info/AtlasList.h"

#include "app/screens/info/AtlasView.h"
#include "engine/scene/Node.h"
#include "sky/render/atlas/AtlasProvider.h"
#include "ui/texts/Localization.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Kelvara2 {

using Interface::Control;
using Interface::ListItem;

ENGINE_REGISTER(Corvane::Kelvara2::AtlasList, "AtlasList")
void AtlasList::Describe(Engine::ClassBuilder<AtlasList>&) {}

AtlasView* AtlasList::View() const {
    return GetNode()->Parent()->Get<AtlasView>();
}

Sky::AtlasProvider* AtlasList::Provider() const {
    const AtlasView* view = View();
    return view ? view->Provider() : nullptr;
}

int AtlasList::SectionCount() {
    return Provider() ? Provider()->GetSectionsCount() : 0;
}

int AtlasList::ItemCount(int section) {
    return Provider()->GetItemsCount(section);
}

float AtlasList::GetHeaderSpace(int /*section*/) {
    return Provider()->SearchMode() ? 0 : RowHeight;
}

Control* AtlasList::CreateHeader(int section) {
    if (Provider()->SearchMode())
        return nullptr;
    std::string kind = Provider()->GetAtlasSection(section).Title;
    std::erase(kind, ' ');
    const std::string key = "Atlas_" + Provider()->PlanetName() + "_" + kind;
    auto* header =
        Interface::UIUtils::MakeStyled<ListItem>("Templates/Interface/HeaderWithComment");
    header->SetText(Localization::Localize(key, "info"));
    header->SetComment(Localization::Localize(key + "_exp", "info"));
    header->GetNode()->SetLocalPosition({0, 0, -2});
    return header;
}

Control* AtlasList::CreateItem(int section, int index) {
    ListItem& row = TakeRow();
    row.UpdateBorders();
    row.OnButtonClick.Set(
        [this, section, index](Interface::Button&) { OnItemClick(section, index); });
    row.SetText(Provider()->GetAtlasItem(section, index).Title);
    row.GetNode()->SetName(row.Text());
    Interface::UIUtils::ApplyStyles(row.GetNode());
    return &row;
}

void AtlasList::OnItemClick(int section, int index) {
    AtlasView& view = *View();
    view.CloseKeyboard();
    view.OnAtlasItemSelected.Raise(Provider()->GetFeatureData(section, index));
}

}  // namespace Corvane::Kelvara2
