#pragma once

#include <string>
#include <vector>

#include "engine/assets/Template.h"
#include "engine/core/Event.h"
#include "ui/toolkit/drawing/SpriteText.h"
#include "ui/toolkit/widgets/CheckBox.h"

namespace Corvane::Interface {

/// A row of equal segments, one of which is on. All captions have the size of the smallest one.
class SortView : public Control {
    ENGINE_CLASS(SortView)

public:
    // Each has a CheckBox, and captions anywhere inside.
    Engine::Ref<Engine::Template> sortButtonLeftTemplate;
    Engine::Ref<Engine::Template> sortButtonCenterTemplate;
    Engine::Ref<Engine::Template> sortButtonRightTemplate;
    /// Where the segments go; null: into this control.
    Engine::Ref<Control> safeZone;

    /// With the number of the chosen segment, also when it was on before.
    Engine::Event<int> OnItemSelected;

    /// One segment for each key of the string table "main". A negative number: none is on.
    void Apply(const std::vector<std::string>& items, int activeItem);
    void ButtonClick(Button& who);
    /// Exchanges the two looks of a button.
    static void Switch(Button& button);
    /// For those who fill it before it was first shown.
    void ForceInit();

    void OnCreate() override;
    void OnDestroy() override;
    void OnLayout() override;

private:
    struct Caption {
        Engine::Ref<SpriteText> text;
        float size;  // That it would have by itself
    };
    struct Segment {
        Engine::Ref<CheckBox> button;
        std::vector<Caption> captions;
        Engine::Subscription click;
    };

    /// False when the template has no check box.
    bool MakeSegment(const Engine::Ref<Engine::Template>& original);
    void ShareSmallestSize();

    Engine::Ref<Control> buttonHolder_;
    std::vector<Segment> buttons_;
    size_t shown_ = 0;  // How many of them
    Engine::Ref<CheckBox> selected_;
    bool initDone_ = false;
};

}  // namespace Corvane::Interface
