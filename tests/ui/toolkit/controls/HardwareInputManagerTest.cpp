/*
 * Drives the static HardwareInputManager with simulated key presses and with its External calls,
 * and checks which listeners are called and whether the Runtime goes on running. Both tests create
 * their Runtime first, since Press steps it and feeds keys into the current input state.
 */
#include "ui/toolkit/controls/HardwareInputManager.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/input/InputState.h"
#include "engine/runtime/Runtime.h"
#include "foundation/device/ApplicationExtensions.h"

namespace Corvane::Interface {
namespace {

using testing::ElementsAre;

// The key goes down in one frame and up in the next, with an Update after both, so a second Press
// of the same key starts from a released one.
void Press(Engine::Runtime& runtime, Engine::Key key) {
    Engine::InputState::Current().Add(Engine::InputEvents::KeyPressed{key, {}});
    runtime.Step();
    HardwareInputManager::Update();
    Engine::InputState::Current().Add(Engine::InputEvents::KeyReleased{key});
    runtime.Step();
    HardwareInputManager::Update();
}

TEST(HardwareInputManager, BackKeyQuitsOnlyWhenNobodyListens) {
    Engine::Runtime runtime;
    int pressed = 0;
    {
        const auto listening = HardwareInputManager::BackPressed().Add([&] { ++pressed; });
        Press(runtime, Engine::Key::Escape);
        EXPECT_EQ(pressed, 1);
        EXPECT_TRUE(runtime.Running());
    }
    // The subscription ended with the block above, so nobody listens to Back from here on.
    HardwareInputManager::ExternalClick(HardwareButton::Back);
    const int check = ApplicationExtensions::AddCanQuitCheck([] { return false; });
    Press(runtime, Engine::Key::Escape);
    runtime.Step();
    EXPECT_TRUE(runtime.Running());
    ApplicationExtensions::RemoveCanQuitCheck(check);
    Press(runtime, Engine::Key::Escape);
    runtime.Step();
    EXPECT_FALSE(runtime.Running());
}

TEST(HardwareInputManager, RemoteControlsRaiseTheSameEvents) {
    Engine::Runtime runtime;
    std::vector<std::string> trace;
    HardwareInputManager::MenuPressed().Set([&] { trace.push_back("menu"); });
    HardwareInputManager::ClickPressed().Set([&] { trace.push_back("click"); });
    HardwareInputManager::DPadPressed().Set(
        [&](DPad d) { trace.push_back(d == DPad::Left ? "left" : "?"); });
    Press(runtime, Engine::Key::Menu);
    HardwareInputManager::ExternalClick(HardwareButton::Menu);
    // Nothing else here accounts for the "click" in the trace: the value 7 must end in
    // ClickPressed.
    HardwareInputManager::ExternalClick(HardwareButton(7));
    HardwareInputManager::ExternalDPadPress(DPad::Left);
    EXPECT_THAT(trace, ElementsAre("menu", "menu", "click", "left"));
}

}  // namespace
}  // namespace Corvane::Interface
