#include "app/screens/info/AtlasView.h"

#include "engine/scene/Node.h"
#include "sky/render/atlas/AtlasProvider.h"
#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/widgets/ClippingPanel.h"

namespace Corvane::Kelvara2 {

using Interface::EditText;
using Interface::ControlExtensions::NeedChild;

ENGINE_REGISTER(Corvane::Kelvara2::AtlasView, "AtlasView")
void AtlasView::Describe(Engine::ClassBuilder<AtlasView>&) {}

namespace {

constexpr float Depth = -10000;

}  // namespace

void AtlasView::OnCreate() {
    Control::OnCreate();
    List().SetActive(false);
    textChanged_ =
        Field().OnTextChanged.Add([this](EditText&, const std::string& text) { OnSearch(text); });
    const Engine::Vector3 place = GetNode()->LocalPosition();
    GetNode()->SetLocalPosition({place.x, place.y, Depth});
}

AtlasList& AtlasView::List() {
    if (!commonList_)
        commonList_ = &NeedChild<AtlasList>(*this, "CommonList");
    return *commonList_;
}

EditText& AtlasView::Field() {
    if (!editText_)
        editText_ = &NeedChild<EditText>(*this, "EditBar/SearchBar/EditField");
    return *editText_;
}

void AtlasView::Prepare(const std::string& planetTag, float planetRadius) {
    atlasProvider_->LoadAtlasForPlanet(planetTag, planetRadius);
    List().ResetContent();
    Field().SetText("");
    atlasProvider_->UpdateSearchResults("");
}

void AtlasView::OnSearch(const std::string& text) {
    if (!atlasProvider_)
        return;
    atlasProvider_->UpdateSearchResults(text);
    ShowFromStart();
}

void AtlasView::ScrollToStart() {
    List().ScrollToItem(0, 0, false);
}

void AtlasView::OnReset() {
    List().SetActive(true);
    ShowFromStart();
}

void AtlasView::ShowFromStart() {
    AtlasList& list = List();
    list.BorderMin.y = 0;
    list.ResetContent();
    ScrollToStart();
    if (list.clippingPanel)
        list.clippingPanel->BorderMin.y = 0;
}

void AtlasView::CloseKeyboard() {
    Field().SetVisibility(false);
    Field().SetVisibility(true);
}

void AtlasView::ChangeState(bool visible) {
    Field().SetVisibility(visible);
}

void AtlasView::OnEnableImplCorvane() {
    Control::OnEnableImplCorvane();
    OnReset();
    ChangeState(true);
}

void AtlasView::OnDisableImplCorvane() {
    ChangeState(false);
    Control::OnDisableImplCorvane();
}

}  // namespace Corvane::Kelvara2
