#include "ui/toolkit/widgets/TabControl.h"

#include "engine/scene/Node.h"
#include "foundation/screen/SceneObjectExtensions.h"

namespace Corvane::Interface {

ENGINE_REGISTER(Corvane::Interface::TabControl, "Corvane.Interface.TabControl")
void TabControl::Describe(Engine::ClassBuilder<TabControl>& c) {
    c.Field("Selected", &TabControl::Selected);
}

void TabControl::OnCreate() {
    Control::OnCreate();
    for (int i = 0; i < GetNode()->ChildCount(); ++i) {
        if (auto* element = GetNode()->Child(i)->Get<CheckBox>())
            TakeOver(*element);
    }
}

void TabControl::OnStart() {
    Control::OnStart();
    if (Find(Selected))
        SelectElement(Selected);
}

void TabControl::TakeOver(CheckBox& element) {
    element.OnButtonDown.Set([tabs = Engine::Ref(this)](Button& sender) {
        if (tabs)
            tabs->OnButtonDown(sender);
    });
    element.OnButtonClick.Set([tabs = Engine::Ref(this)](Button& sender) {
        if (tabs)
            tabs->OnButtonClick(sender);
    });
    elements_[element.Name()] = &element;
}

void TabControl::AddElement(CheckBox* element) {
    if (!element)
        return;
    TakeOver(*element);
    if (!GetSelected())
        SelectElement(element);
}

void TabControl::AddElement(CheckBox* element, bool addToHierarchy) {
    if (element && addToHierarchy) {
        element->GetNode()->SetParent(GetNode(), false);
        SceneObjectExtensions::SetLayerRecursively(element->GetNode(), GetNode()->Layer());
    }
    AddElement(element);
}

CheckBox* TabControl::Find(const std::string& name) const {
    const auto found = elements_.find(name);
    return found != elements_.end() ? found->second.Get() : nullptr;
}

CheckBox* TabControl::GetSelected() const {
    return Find(Selected);
}

bool TabControl::IsElementExists(const std::string& name) const {
    return Find(name) != nullptr;
}

void TabControl::SelectElement(CheckBox* element) {
    if (!element)
        return;
    Selected = element->Name();
    if (Find(Selected) == element)
        SetOnly(element);
}

void TabControl::SelectElement(const std::string& elementName) {
    Selected = elementName;
    if (CheckBox* element = Find(elementName))
        SetOnly(element);
}

void TabControl::SetOnly(const CheckBox* selected) {
    for (const auto& [name, element] : elements_) {
        if (element)
            element->SetOn(element == selected);
    }
}

void TabControl::OnButtonDown(Button& sender) {
    if (auto* element = dynamic_cast<CheckBox*>(&sender))
        OnElementDown.Raise(*this, *element);
}

void TabControl::OnButtonClick(Button& sender) {
    auto* element = dynamic_cast<CheckBox*>(&sender);
    if (!element)
        return;
    SelectElement(element);
    OnElementSelected.Raise(*this, *element);
}

}  // namespace Corvane::Interface
