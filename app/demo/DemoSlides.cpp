/*
 * Fills a slide view from a fixed table and keeps a page indicator in step with it. The table's
 * length gives the number of pages, and each slide is built from a template when its index is
 * asked for.
 */
#include "app/demo/DemoSlides.h"

#include <fmt/format.h>

#include <iterator>

#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/scene/Node.h"
#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/controls/UIUtils.h"
#include "ui/toolkit/drawing/SpriteBase.h"
#include "ui/toolkit/drawing/SpriteText.h"

namespace Corvane::Interface {

namespace {

struct Slide {
    const char* planet;
    const char* text;
};
// The planet's name is the title and also a part of the texture's path, so a new entry needs a
// picture of the same name.
constexpr Slide Slides[] = {
    {"Venus", "Hot enough to melt lead"},
    {"Mars", "Dust storms as large as the planet"},
    {"Jupiter", "A storm older than telescopes"},
    {"Saturn", "It would float on water"},
};

}  // namespace

ENGINE_REGISTER(Corvane::Interface::DemoSlides, "Corvane.Interface.DemoSlides")
void DemoSlides::Describe(Engine::ClassBuilder<DemoSlides>& c) {
    c.Field("indicator", &DemoSlides::indicator_);
}

void DemoSlides::OnCreate() {
    SlideView::OnCreate();
    if (!indicator_)
        return;
    indicator_->SetPageCount(ItemCount());
    // Set only when there is an indicator; without one, opening a slide is not logged either.
    OnSlideOpen = [this](int slide) {
        indicator_->SetCurPage(slide);
        Engine::Log::Info(fmt::format("Slides: {}", Slides[slide].planet));
    };
}

int DemoSlides::ItemCount() {
    return std::size(Slides);
}

// The index goes straight into the table, so it must be from 0 to ItemCount() - 1.
void DemoSlides::UpdateItem(int index) {
    Clean();
    item = UIUtils::MakeStyled<Control>("Templates/Interface/Demo/Slide");
    ControlExtensions::NeedChild<SpriteBase>(*item, "Picture")
        .SetTexture(Engine::Resources::Load<Engine::Texture>(
            fmt::format("Textures/Interface/Search/Planets/{}@2x", Slides[index].planet)));
    ControlExtensions::NeedChild<SpriteText>(*item, "Title").SetText(Slides[index].planet);
    ControlExtensions::NeedChild<SpriteText>(*item, "Text").SetText(Slides[index].text);
}

}  // namespace Corvane::Interface
