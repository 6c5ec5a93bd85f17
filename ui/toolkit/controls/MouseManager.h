#pragma once

#include "ui/toolkit/controls/Control.h"

namespace Corvane::Interface {

class ClippingPanel;

/// Turns fingers and mouse buttons into calls on controls.
///
/// A press goes to the nearest control below the finger. Drags go at once to the responder of their
/// direction or to the nearest scrollable control around it, which takes the gesture over when the
/// finger has moved as far as the pressed control's click limit. A release before that is a click.
/// Each release after two frames or more is also a fling, and every gesture ends with `OnEnd`.
///
/// The wheel turns the nearest control below the pointer, or around that, that takes it.
///
/// Positions are pixels from the lower left corner. Main thread.
namespace MouseManager {

/// Once a frame, by the root of the interface.
void Update();

/// Controls and clipping panels do this by themselves.
void Register(Control* control);
void Unregister(Control* control);
void UnregisterAll();
/// What is drawn on the layer of clipping panels is only hit inside one of them.
void RegisterPanel(ClippingPanel* panel);
void UnregisterPanel(ClippingPanel* panel);

/// The one that has the gesture; null between gestures.
Control* CurrentControl();
/// The one that gets drags which nobody else takes.
Control* ScrolledControl();
/// The one that last began a gesture or took one over; stays when the gesture has ended.
Control* FocusControl();
void SetFocus(Control* control);
/// Whether a click there would do something.
bool IsClickable(Engine::Vector2 pos);
/// Real seconds since the start at the last touch, button or key.
float LastActivityTime();

bool Active();
/// False ends the gesture, and updates do nothing.
void SetActive(bool active);
/// End the gesture when it belongs to that responder.
void ResetVerticalResponder();
void ResetHorizontalResponder();
/// From where the finger went down to where it is.
Engine::Vector2 Track();

// --- Steps of a gesture, taken by Update ---

void HitTest(Engine::Vector2 pos);
void OnBegin(Engine::Vector2 pos);
void OnMove(Engine::Vector2 pos, Engine::Vector2 deltaPos, float moveDistance);
void OnMoveRight(Engine::Vector2 pos, Engine::Vector2 deltaPos);
void OnMove2(const Fingers& pos, const Fingers& deltaPos);
void OnClick(Engine::Vector2 pos, float clickDistance);
void OnSlide(Engine::Vector2 pos, Engine::Vector2 deltaPos, float deltaTime);
void OnSlide2(const Fingers& pos, const Fingers& speed);
void On3dTouch(Engine::Vector2 pos, float pressure, float maxPressure);
void OnWheel(Engine::Vector2 pos, float notches);
void OnEnd();
void MouseEnd();

}  // namespace MouseManager

}  // namespace Corvane::Interface
