#pragma once

/// How the mouse pointer looks over the window.
namespace Engine::Pointer {

enum class Shape { Arrow, Hand };

Shape Shown();
void Show(Shape shape);

}  // namespace Engine::Pointer
