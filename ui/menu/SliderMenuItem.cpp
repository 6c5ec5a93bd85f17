/*
 * Ties a slider, or a range slider, to a value that the controller keeps under the row's name.
 * Init loads the row and sends each movement to the controller; Update goes the other way and puts
 * the controller's value into the slider. Both classes share MakeSlider and differ in the type of
 * the value and the names of the actions.
 */
#include "ui/menu/SliderMenuItem.h"

#include "engine/core/Errors.h"
#include "engine/scene/Node.h"
#include "ui/menu/IMenuBuilder.h"

namespace Corvane::Interface::Menu {

namespace {

/// The row, inactive, and the first S in it.
template <class S>
S& MakeSlider(IMenuBuilder& builder, Engine::Node* parent, const std::string& name,
              Engine::Ref<Control>& row) {
    // The name "Volume" would lead to "Templates/Interface/Settings/VolumeItem", so each name
    // needs a template of its own.
    const std::string path = "Templates/Interface/Settings/" + name + "Item";
    row = builder.CreateWithFullPath<Control>(path, parent, true);
    S* slider = row->GetNode()->template GetInChildren<S>(true);
    if (!slider)
        throw Engine::ArgumentError(path + " has no slider");
    row->GetNode()->SetActive(false);
    return *slider;
}

}  // namespace

void SliderMenuItem::Init(IMenuController& controller, IMenuBuilder& builder,
                          Engine::Node* parent) {
    controller_ = &controller;
    slider_ = &MakeSlider<Slider>(builder, parent, Name(), control_);
    // The value is stored at every change, the action follows only when the slider is no longer
    // moving: changes to 0.2 and 0.3 in motion and a last one at rest make three SetFloat calls
    // and one "SliderStopped".
    slider_->OnChanged.Set([&controller, name = Name()](Slider&, double progress, bool moving) {
        controller.SetFloat(name, static_cast<float>(progress));
        if (!moving)
            controller.PerformAction("SliderStopped", name);
    });
    slider_->OnSlideEnd.Set(
        [&controller, name = Name()](Slider&) { controller.PerformAction("SliderEnded", name); });
}

void SliderMenuItem::Update(IMenuController& controller, Engine::Node* /*parent*/) {
    slider_->Progress = controller.GetFloat(Name());
}

void RangeSliderMenuItem::Init(IMenuController& controller, IMenuBuilder& builder,
                               Engine::Node* parent) {
    controller_ = &controller;
    slider_ = &MakeSlider<RangeSlider>(builder, parent, Name(), control_);
    // Taken from the fresh row, for Height() to use.
    templateHeight_ = control_->DesignSize.y;
    slider_->OnChanged.Set(
        [&controller, name = Name()](RangeSlider&, const FloatRange& range, bool moving) {
            controller.SetFloatRange(name, range);
            if (!moving)
                controller.PerformAction("RangeSliderStopped", name);
        });
    slider_->OnSlideEnd.Set([&controller, name = Name()](RangeSlider&) {
        controller.PerformAction("RangeSliderEnded", name);
    });
}

void RangeSliderMenuItem::Update(IMenuController& controller, Engine::Node* /*parent*/) {
    slider_->Progress = controller.GetFloatRange(Name());
}

}  // namespace Corvane::Interface::Menu
