/*
 * Supplies a curve of planet pictures: an index chooses the picture, and a progress along the
 * curve gives its place and size. Pictures and clicks both go through PlanetAt, so the logged name
 * fits the picture shown.
 */
#include "ui/demo/DemoRoll.h"

#include <cmath>
#include <iterator>
#include <numbers>
#include <string>

#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/scene/Node.h"
#include "ui/toolkit/controls/UIUtils.h"
#include "ui/toolkit/drawing/Sprite.h"

namespace Corvane::Interface {

namespace {

constexpr const char* Planets[] = {"Mercury", "Venus",  "Earth",  "Mars",
                                   "Jupiter", "Saturn", "Uranus", "Neptune"};

/// They come round again and again, in both directions.
const char* PlanetAt(int index) {
    constexpr int Count = std::size(Planets);
    // In C++ the remainder keeps the sign: -1 % 8 is -1. Adding 8 and taking the remainder again
    // gives 7, Neptune; index 9 gives 1, Venus.
    return Planets[(index % Count + Count) % Count];
}

/// 0 at the ends of the curve, 1 in its middle.
float Height(float progress) {
    return std::sin(std::numbers::pi_v<float> * progress);
}

}  // namespace

ENGINE_REGISTER(Corvane::Interface::DemoRoll, "Corvane.Interface.DemoRoll")
void DemoRoll::Describe(Engine::ClassBuilder<DemoRoll>&) {}

Control* DemoRoll::CreateItem(int index) {
    auto* item = UIUtils::MakeStyled<Sprite>("Templates/Interface/Parts/Picture");
    item->color = Engine::Color::White;  // It brings its own colours.
    item->SetTexture(Engine::Resources::Load<Engine::Texture>(
        std::string("Textures/Interface/Search/Planets/") + PlanetAt(index) + "@2x"));
    return item;
}

void DemoRoll::OnItemClick(int index) {
    Engine::Log::Info(std::string("CurveRoll: ") + PlanetAt(index));
    // Aims half the visible count before the tapped item: with 5 visible, a tap on item 7 asks for
    // item 5.
    ScrollToItem(index - VisibleCount / 2, true);
}

Engine::Vector2 DemoRoll::CurveOffset(float progress) const {
    const Engine::Vector2 room = Size(true);
    // The height share runs from 0.2 at the ends to 0.65 in the middle.
    return {room.x * progress, room.y * (0.2f + 0.45f * Height(progress))};
}

Engine::Vector2 DemoRoll::CurveSize(float progress) const {
    // From 20 at the ends to 48 in the middle. Outside 0 to 1 the sine turns negative, and without
    // the max a progress of -0.5 would give a side of -8.
    const float side = 20 + 28 * std::max(0.0f, Height(progress));
    return {side, side};
}

}  // namespace Corvane::Interface
