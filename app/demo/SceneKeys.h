#pragma once

#include <string>

#include "engine/core/Classes.h"
#include "engine/input/Key.h"
#include "engine/scene/Component.h"

namespace Corvane::Kelvara2 {

/// Flies by keyboard, for scripts. Works only with the setting SceneKeys = 1.
///
///     0 to 9            the Sun, the planets, Pluto
///     Backspace         to the object before
///     Home, End         a zoom stage outwards, inwards
///     O                 the compact orrery on or off
///     . and ,           time slider
///     Space, N          time stops or goes on; now
///     C                 the next event of the calendar
///     S, T              the panels for choosing a body and for televisions open or close
class SceneKeys : public Engine::Component {
    ENGINE_CLASS(SceneKeys)
public:
    void OnFrame() override;

    // What the keys do

    static void GoTo(const std::string& tag);
    static void GoBack();
    static void ToggleOrrery();
    static void ToggleTime();
    static void TogglePanel(const std::string& name);

    /// After the date that the clock shows.
    static void ShowNextEvent();
};

}  // namespace Corvane::Kelvara2
