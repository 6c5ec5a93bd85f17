/*
 * Raises SDL finger events by hand and checks what the input state makes of them in one frame. The
 * events go in through Window::SystemEvents before the filter is set, so they have to wait for
 * BeginFrame. The filter then notes each one as text, in the order of arrival.
 */
#include <SDL2/SDL.h>
#include <gmock/gmock.h>

#include "engine/input/InputState.h"
#include "engine/render/Window.h"
#include "engine/runtime/Runtime.h"

namespace Engine {
namespace {

using namespace InputEvents;
using testing::ElementsAre;

// Under X11 each touch has an id that never comes again.
TEST(SystemInput, NumbersTheFingersThatAreOnTheScreen) {
    const Runtime runtime{Options()};
    for (const auto& [type, id] : {std::pair(SDL_FINGERDOWN, 17),
                                   {SDL_FINGERDOWN, 18},
                                   {SDL_FINGERUP, 17},
                                   {SDL_FINGERMOTION, 18},
                                   {SDL_FINGERDOWN, 19},
                                   {SDL_FINGERUP, 18},
                                   {SDL_FINGERUP, 19}}) {
        SDL_Event event{};
        event.type = type;
        event.tfinger.fingerId = id;
        Window::SystemEvents().Raise(event);
    }
    std::vector<std::string> heard;
    InputState::Current().Filter = [&](const Any& event) {
        if (const auto* pressed = std::get_if<FingerPressed>(&event))
            heard.push_back("press " + std::to_string(pressed->finger));
        if (const auto* moved = std::get_if<FingerMoved>(&event))
            heard.push_back("move " + std::to_string(moved->finger));
        if (const auto* released = std::get_if<FingerReleased>(&event))
            heard.push_back("release " + std::to_string(released->finger));
        return true;
    };
    // Fingers 17 and 18 take the numbers 0 and 1. Lifting 17 frees 0, which 19 gets, while 18
    // keeps 1 until it is lifted.
    InputState::Current().BeginFrame(0.02f);
    EXPECT_THAT(heard, ElementsAre("press 0", "press 1", "release 0", "move 1", "press 0",
                                   "release 1", "release 0"));
}

}  // namespace
}  // namespace Engine
