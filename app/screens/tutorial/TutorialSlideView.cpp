/*
 * Shows the entries of slideData through a single slide control, which is made at the first update
 * and refilled for each later index. An update also sets the fade back to zero, and the layouts
 * that follow bring the slide in.
 */
#include "app/screens/tutorial/TutorialSlideView.h"

#include "app/screens/tutorial/TutorialSlide.h"
#include "engine/render/Texture2D.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/numbers/MathEx.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::TutorialSlideView, "Corvane.Kelvara2.TutorialSlideView")
void TutorialSlideView::Describe(Engine::ClassBuilder<TutorialSlideView>&) {}

namespace {

/// All of the picture; without one the sprite is hidden.
void Show(Interface::Sprite& sprite, const Engine::Ref<Engine::Texture2D>& picture) {
    sprite.SetActive(bool(picture));
    if (!picture)
        return;
    sprite.SetTexture(picture);
    sprite.uv_left = sprite.uv_top = 0;
    // The part shown is measured in the texture's own pixels, so full width and height mean the
    // whole picture.
    sprite.uv_width = float(picture->Width());
    sprite.uv_height = float(picture->Height());
    sprite.uv_size = {sprite.uv_width, sprite.uv_height};
}

}  // namespace

void TutorialSlideView::UpdateItem(int index) {
    if (!item) {
        item = Interface::UIUtils::MakeStyled<TutorialSlide>(
            "Templates/Interface/Tutorial/TutorialSlide");
        item->GetNode()->SetParent(GetNode(), false);
        item->GetNode()->SetLocalPosition({0, 0, -10});
    }
    // The cast is unchecked: item must be a TutorialSlide, as made above.
    auto& slide = static_cast<TutorialSlide&>(*item);
    const TutorialSlideInfo& info = slideData[index];
    slide.Text->SetText(info.MainText());
    slide.Title->SetText(info.Title());
    appearAnimation_ = 0;
    Show(*slide.Image, info.Image());
    Show(*slide.TitleIcon, info.TitleIcon());
}

void TutorialSlideView::OnLayout() {
    SlideView::OnLayout();
    // The fade advances once a layout by the frame's time: after 0.3 of 0.6 seconds alpha is 0.5.
    MathLib::MathEx::go_to(appearAnimation_, AppearTime, Engine::Time::Delta());
    if (item)
        item->alpha = appearAnimation_ / AppearTime;
}

}  // namespace Corvane::Kelvara2
