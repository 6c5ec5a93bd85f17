#include "app/screens/captions/Caption.h"

#include <algorithm>

#include "engine/runtime/Screen.h"
#include "engine/scene/Node.h"

namespace Corvane::Kelvara2 {

using Engine::Vector2;
using Interface::anchor;

ENGINE_REGISTER(Corvane::Kelvara2::Caption, "Caption")
void Caption::Describe(Engine::ClassBuilder<Caption>& c) {
    c.Field("captionMaterial", &Caption::captionMaterial);
}

void Caption::OnCreate() {
    SpriteText::OnCreate();
    Anchor = {anchor::MIN_SIDE, anchor::MIN_SIDE};
}

void Caption::Layout(Interface::Control*) {
    if (captionMaterial && !captionMaterialSet_) {
        captionMaterialSet_ = true;
        SetTextMaterial(captionMaterial);
    }
    if (alpha == 0 && finalAlpha == 0)
        return;
    finalAlpha = alpha;
    finalScaleType = std::clamp(static_cast<int>(relativeScale) + 1, 0, 1);
    size = DesignSize * PixelScale();
    const Vector2 screen(static_cast<float>(Engine::Screen::Width()),
                         static_cast<float>(Engine::Screen::Height()));
    position = size / 2 + BorderMin * PixelScale() - screen / 2;
    const Engine::Vector3 place(position.x, position.y, GetNode()->LocalPosition().z);
    if (GetNode()->LocalPosition() != place)
        GetNode()->SetLocalPosition(place);
    OnLayout();
}

}  // namespace Corvane::Kelvara2
