/*
 * Declares two menu rows that show a controller's value, one as a single slider and one as a
 * range, and that find both their template and their value by the row's name.
 */
#pragma once

#include "ui/menu/MenuRow.h"
#include "ui/toolkit/widgets/RangeSlider.h"
#include "ui/toolkit/widgets/Slider.h"

namespace Corvane::Interface::Menu {

/// A setting from 0 to 1. The row is the template "Settings/NAMEItem".
class SliderMenuItem : public MenuRow {
public:
    using MenuRow::MenuRow;

    void Init(IMenuController& controller, IMenuBuilder& builder, Engine::Node* parent) override;
    void Update(IMenuController& controller, Engine::Node* parent) override;

private:
    Engine::Ref<Slider> slider_;
};

/// The same for a part of that range.
class RangeSliderMenuItem : public MenuRow {
public:
    RangeSliderMenuItem(std::string name, bool useTemplateHeight)
        : MenuRow(std::move(name)), useTemplateHeight_(useTemplateHeight) {}

    void Init(IMenuController& controller, IMenuBuilder& builder, Engine::Node* parent) override;
    void Update(IMenuController& controller, Engine::Node* parent) override;

protected:
    // With the template's height this gives 0 until Init has loaded the row, so it is of use only
    // after that.
    float Height() const override {
        return useTemplateHeight_ ? templateHeight_ : MenuRow::Height();
    }

private:
    bool useTemplateHeight_;
    float templateHeight_ = 0;
    // Set by Init; Update uses it without a test, so Init has to come first.
    Engine::Ref<RangeSlider> slider_;
};

}  // namespace Corvane::Interface::Menu
