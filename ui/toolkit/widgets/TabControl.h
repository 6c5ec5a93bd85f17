#pragma once

#include <map>
#include <string>

#include "ui/toolkit/widgets/CheckBox.h"

namespace Corvane::Interface {

/// Check boxes of which one is on. They are known by the names of their nodes; those directly below
/// the control belong to it from the start.
class TabControl : public Control {
    ENGINE_CLASS(TabControl)

public:
    Engine::Event<TabControl&, CheckBox&> OnElementSelected;
    Engine::Event<TabControl&, CheckBox&> OnElementDown;

    /// Name of the selected element; empty: none.
    std::string Selected;

    /// Takes it over; the first one is selected. Null is ignored.
    void AddElement(CheckBox* element);
    void AddElement(CheckBox* element, bool addToHierarchy);
    /// Null when none is selected.
    CheckBox* GetSelected() const;
    bool IsElementExists(const std::string& name) const;

    void OnStart() override;
    virtual void SelectElement(CheckBox* element);
    virtual void SelectElement(const std::string& elementName);
    virtual void OnButtonDown(Button& sender);
    virtual void OnButtonClick(Button& sender);

    void OnCreate() override;

protected:
    std::map<std::string, Engine::Ref<CheckBox>> elements_;

private:
    void TakeOver(CheckBox& element);
    void SetOnly(const CheckBox* selected);
    CheckBox* Find(const std::string& name) const;
};

}  // namespace Corvane::Interface
