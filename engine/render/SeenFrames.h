#pragma once

/// In a run that a script drives with a fixed frame time and without a window, people see no more
/// than pictures ("shot") and costs ("measure"). The other frames run as without a display:
/// cameras and their hooks, but nothing is drawn. The option --every-frame draws them, too.
namespace Engine::SeenFrames {

/// From now on that holds for this run, too, which no script drives.
void SkipOthers();

/// Before the next frame: it is seen. What the last one leaves behind for it, such as the blurred
/// copy behind panels, is drawn now if it wasn't.
void Show();

/// The cameras of a frame begin; it has been shown.
void Begin();
void End();

/// Whether what is drawn now reaches the card. Outside of cameras' passes it always does.
bool Drawing();

}  // namespace Engine::SeenFrames
