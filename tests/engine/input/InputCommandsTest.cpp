/*
 * Writes script commands to a file, runs them in a real runtime and compares the gestures, wheel
 * turns and Escape keys that come out with those expected. This covers the way from the text of a
 * command to the input a program sees.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "tests/engine/input/GestureWatcher.h"
#include "tests/support/TemporaryFolder.h"

namespace Engine {
namespace {

/// Runs the commands on a screen of 400 × 200 with a node 50 pixels right of its middle, and gives
/// the gestures that came of them.
std::vector<std::string> GesturesOf(const std::string& commands) {
    const TemporaryFolder folder;
    // The added command ends the loop below, which runs until the runtime stops.
    Files::WriteAtomically(folder.Path() / "test.script", commands + "\nquit\n");
    Options options;
    // The file is named here and has to exist while the runtime runs, so the folder is declared
    // before it.
    options.script = folder.Path() / "test.script";
    options.frameTime = 0.02;
    options.size = {400, 200};
    options.dpi = 320;  // Two pixels a point
    Runtime runtime(options);
    auto* camera = Node::Create("Camera")->Add<Camera>();
    camera->SetOrthographic(true);
    // Half the height is 100 units and also 100 pixels, so a unit is a pixel and the node appears
    // at 200 + 50 = 250, 100.
    camera->SetOrthographicSize(100);
    Node::Create("Button")->SetLocalPosition({50, 0, 5});

    GestureWatcher watcher;
    // Steps before it asks, so the frame in which the script quits is not watched.
    for (runtime.Step(); runtime.Running(); runtime.Step()) {
        watcher.Watch(InputState::Current());
        if (const float notches = Input::Wheel())
            watcher.Trace.push_back(fmt::format("wheel {}", notches));
        if (Input::KeyUp(Key::Escape))
            watcher.Trace.push_back("Escape");
    }
    return watcher.Trace;
}

TEST(InputCommands, MakeGestures) {
    // Places are in pixels, but the offset from a node is in points: -20 becomes -40 here. A drag
    // comes to rest before it lets go; with "fling" it keeps its last step, 100,20 over 10 frames,
    // which is 10,2. The pinch from 50 to 100 gives a spread of 2.
    const std::pair<const char*, std::vector<std::string>> cases[] = {
        {"tap 10 20", {"begin 10,20", "end moved 0,0 fling 0,0"}},
        {"tap node \"Button\"", {"begin 250,100", "end moved 0,0 fling 0,0"}},
        {"drag 10 20 110 40 10", {"begin 10,20", "end moved 100,20 fling 0,0"}},
        {"drag 10 20 110 40 10 fling", {"begin 10,20", "end moved 100,20 fling 10,2"}},
        {"drag node \"Button\" 0 -20 4", {"begin 250,100", "end moved 0,-40 fling 0,0"}},
        {"pinch 200 100 50 100 5", {"begin 200,100", "end spread 2.00"}},
        {"wheel 200 100 -2", {"wheel -2"}},
        {"key Escape", {"Escape"}},
        {"tap 1 1\ntap 2 2",
         {"begin 1,1", "end moved 0,0 fling 0,0", "begin 2,2", "end moved 0,0 fling 0,0"}},
    };
    for (const auto& [commands, gestures] : cases)
        EXPECT_EQ(GesturesOf(commands), gestures) << commands;
}

}  // namespace
}  // namespace Engine
