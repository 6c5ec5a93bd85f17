/*
 * Fills a list with one icon for each name in a fixed table; the section is ignored.
 */
#include "ui/demo/DemoStrip.h"

#include <iterator>

#include "engine/assets/Resources.h"
#include "engine/scene/Node.h"
#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/controls/UIUtils.h"
#include "ui/toolkit/drawing/SpriteBase.h"

namespace Corvane::Interface {

namespace {

// Each name is also part of a texture path: "Io" loads "Textures/Interface/Search/Planets/Io@2x".
// ItemCount takes the size of the table, so a new name needs only its texture.
constexpr const char* Bodies[] = {"Sun",     "Mercury", "Venus",   "Earth",    "Moon",     "Mars",
                                  "Jupiter", "Io",      "Europa",  "Ganymede", "Callisto", "Saturn",
                                  "Titan",   "Uranus",  "Neptune", "Triton"};

}  // namespace

ENGINE_REGISTER(Corvane::Interface::DemoStrip, "Corvane.Interface.DemoStrip")
void DemoStrip::Describe(Engine::ClassBuilder<DemoStrip>&) {}

int DemoStrip::ItemCount(int) {
    return std::size(Bodies);
}

Control* DemoStrip::CreateItem(int, int index) {
    auto* icon = UIUtils::MakeStyled<Control>("Templates/Interface/Search/Icon");
    ControlExtensions::NeedChild<SpriteBase>(*icon, "Sprite")
        .SetTexture(Engine::Resources::Load<Engine::Texture>(
            std::string("Textures/Interface/Search/Planets/") + Bodies[index] + "@2x"));
    return icon;
}

// With Dimension 0 this is room along the horizontal axis, not a height: the sixteen icons take
// 1024 together.
float DemoStrip::GetItemSpace(int, int) {
    return 64;
}

}  // namespace Corvane::Interface
