#include "ui/toolkit/widgets/ListItemDetails.h"

#include "engine/scene/Node.h"

namespace Corvane::Interface {

ENGINE_REGISTER(ListItemDetails, "Corvane.Interface.ListItemDetails")

void ListItemDetails::Describe(Engine::ClassBuilder<ListItemDetails>& c) {
    c.Field("_currentType", &ListItemDetails::currentType_)
        .Field("detailsControls", &ListItemDetails::detailsControls);
}

Control* ListItemDetails::CurrentControl() const {
    const auto index = static_cast<size_t>(currentType_);
    return index < detailsControls.size() ? detailsControls[index].Get() : nullptr;
}

void ListItemDetails::SetCurrentType(ItemDetailsType type) {
    currentType_ = type;
    Control* current = CurrentControl();
    for (const Engine::Ref<Control>& control : detailsControls) {
        if (control)
            control->GetNode()->SetActive(control == current);
    }
    DesignSize = current ? current->DesignSize : Engine::Vector2();
    GetNode()->SetActive(type != ItemDetailsType::None);
}

void ListItemDetails::SetOnDetailClick(std::function<void(Button&)> handler) {
    Control* current = CurrentControl();
    if (auto* button = current ? current->GetNode()->Get<Button>() : nullptr)
        button->OnButtonClick.Set(std::move(handler));
}

}  // namespace Corvane::Interface
