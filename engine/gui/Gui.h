#pragma once

#include <string>

#include "engine/math/Color.h"
#include "engine/math/Rect.h"

namespace Engine {

struct GuiTextStyle {
    int FontSize = 16;  // Pixels
    Engine::Color Color = Engine::Color::White;
};

/// Simple things for `OnGui`, drawn over the picture by the call itself. Rectangles are pixels from
/// the screen's upper left corner, y downwards. For the frame-rate display and the like; screens
/// are made with the interface toolkit.
namespace Gui {

void Box(const Rect& rect, const std::string& text);
/// True in the frame in which a press that began on it ends on it.
bool Button(const Rect& rect, const std::string& text);
/// Shows `text` for editing and gives what it has become. A field that isn't asked for in a frame
/// is gone.
std::string TextField(const Rect& rect, const std::string& text, const GuiTextStyle& style = {});

}  // namespace Gui

}  // namespace Engine
