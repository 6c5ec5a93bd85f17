#pragma once

#include <functional>
#include <memory>
#include <stdexcept>

#include "engine/runtime/Options.h"

namespace Engine {

/// Places where other modules of the engine join each frame; the numbers are the steps of a frame
/// as README.md here lists them.
enum class FrameStep {
    Events = 0,  // the window's; also while paused
    Loads = 1,   // after finished operations have reported
    Input = 2,
    Cameras = 8,
    Gui = 9,  // after the OnGui hooks
    Present = 11,
};

/// The layer from its start to its end. One lives at a time, but a process may start and end it
/// many times. The program is `Runtime(ParseOptions(argc, argv)).Run()`; tests, tools and picture
/// programs call `Step` themselves.
class Runtime {
public:
    explicit Runtime(const Options& options = {});
    /// Ends everything: quit, disable and destroy hooks, preferences, worker threads.
    ~Runtime();
    Runtime(const Runtime&) = delete;
    Runtime& operator=(const Runtime&) = delete;

    /// One frame.
    void Step();
    /// False once the program was asked to end.
    bool Running() const;
    /// Loads the scene of the setting StartScene when the options name none, runs frames to the end
    /// and gives the exit code.
    int Run();

    /// The one that lives; null when there is none.
    static Runtime* Current();
    const Options& GetOptions() const;
    /// Ends the program after this frame.
    void Quit(int exitCode = 0);
    /// To the background and back. Only step 0 runs meanwhile.
    void SetPaused(bool paused);
    bool Paused() const;

    /// `action` runs in this step of each frame, in every later run too: call it from a static
    /// object. Steps without a module do nothing.
    static bool AtStep(FrameStep step, std::function<void()> action);
    /// `action` runs at each start of the layer, before the first scene.
    static bool AtStart(std::function<void(const Options&)> action);

private:
    void LoadScript();
    void RunScript();
    void Fail(const std::runtime_error& error);
    void WaitForNextFrame();

    struct State;
    std::unique_ptr<State> state_;
};

}  // namespace Engine
