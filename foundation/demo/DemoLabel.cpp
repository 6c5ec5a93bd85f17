/*
 * Passes its text to the mesh of its node in each late frame, with font size and place converted
 * from points to pixels, so changes of text or window show without further calls.
 */
#include "foundation/demo/DemoLabel.h"

#include <algorithm>
#include <cmath>

#include "engine/assets/Resources.h"
#include "engine/scene/Node.h"
#include "engine/text/TextMesh.h"
#include "foundation/demo/DemoPage.h"

namespace Corvane {

ENGINE_REGISTER(DemoLabel, "Corvane.DemoLabel")

void DemoLabel::Describe(Engine::ClassBuilder<DemoLabel>& c) {
    c.Field("text", &DemoLabel::Text)
        .Field("fontSize", &DemoLabel::FontSize)
        .Field("offset", &DemoLabel::Offset);
}

void DemoLabel::OnLateFrame() {
    Engine::TextStyle style;
    style.Font = Engine::Resources::Load<Engine::Font>("Fonts/Sans");
    // The size is cut to whole pixels: 12 points at 2 pixels each give 24. A tiny window could
    // give 0, so 1 is the least.
    style.FontSize =
        std::max(1, static_cast<int>(static_cast<float>(FontSize) * DemoPage::PixelsPerPoint()));
    auto* mesh = GetNode()->Get<Engine::TextMesh>();
    mesh->SetFont(style.Font);
    mesh->SetFontSize(style.FontSize);
    mesh->SetAnchor(Engine::Alignment::MiddleLeft);
    mesh->SetText(Text);

    // The mesh hangs from the middle of its left side.
    Engine::Vector3 place = DemoPage::PlaceOf(Offset);
    // Offset names the upper edge, so the middle lies half the text's height lower. Rounding keeps
    // it on whole pixels.
    place.y -= std::round(Engine::TextLayout(Text, style).Height() / 2);
    GetNode()->SetLocalPosition(place);
}

}  // namespace Corvane
