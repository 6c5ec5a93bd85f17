/*
 * Brings the engine layer up, drives it frame by frame and takes it down again, one instance at a
 * time. Modules register actions through AtStep and AtStart. The constructor applies the options
 * and runs the start actions, and Step runs the frame actions between the script, the life hooks
 * and the routines. Run repeats Step and a wait until Quit clears the running flag. The destructor
 * shuts things down in a fixed order, while the registered actions stay for the next instance.
 */
#include "engine/runtime/Runtime.h"

#include <array>
#include <csignal>
#include <thread>

#include "engine/assets/Scenes.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/core/ThreadPool.h"
#include "engine/math/Random.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/AsyncOperation.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/FrameTimes.h"
#include "engine/runtime/Preferences.h"
#include "engine/runtime/RoutineScheduler.h"
#include "engine/runtime/Script.h"
#include "engine/runtime/Settings.h"
#include "engine/runtime/TimeState.h"
#include "engine/scene/Life.h"

namespace Engine {

namespace {

using Clock = std::chrono::steady_clock;

// Set early in the constructor and cleared as the last act of the destructor, so hooks that run
// during start and shutdown can still reach the runtime.
Runtime* current = nullptr;

struct Modules {
    std::array<std::vector<std::function<void()>>, 12> steps;
    std::vector<std::function<void(const Options&)>> starts;
};

Modules& Joined() {
    static Modules& modules = *new Modules;  // Static objects of other files use it.
    return modules;
}

// Logs whatever the action throws and goes on, so one failing module stops neither the other
// actions nor the frame.
template <class Action, class... A>
void Guarded(const char* where, const Action& action, const A&... arguments) {
    try {
        action(arguments...);
    } catch (...) {
        Log::CurrentException(where);
    }
}

// Actions run in the order in which they were registered. The step's number is the index, so the
// array of 12 has to grow if a step beyond 11 is added.
void RunModules(FrameStep step) {
    for (const auto& action : Joined().steps[int(step)])
        Guarded("Runtime", action);
}

// Later lines win over earlier ones: this machine's values come first, then the screen of a named
// profile, then the single options. A profile together with a size of 800 x 600 keeps the
// profile's other screen values but draws at 800 x 600.
void Apply(const Options& options) {
    for (const auto& [name, value] : options.settings)
        Settings::Set(name, value);
    DeviceProfile& device = DeviceProfile::Current();
    // Starting from the machine again drops what an earlier run in the same process had
    // overridden.
    device = DeviceProfile::ThisMachine();
    if (!options.profile.empty())
        device.UseScreenOf(options.profile);
    if (options.size)
        std::tie(device.width, device.height) = *options.size;
    device.dpi = options.dpi.value_or(device.dpi);
    device.unsafeBorder = options.safeArea.value_or(device.unsafeBorder);
    if (!options.model.empty())
        device.model = options.model;
    if (!options.locale.empty())
        device.SetLocale(options.locale);
    if (!options.timeZone.empty())
        device.timeZone = options.timeZone;
    if (options.clock24)
        device.clock24 = options.clock24;
    if (options.quality)
        device.quality = options.quality;
    // Runs with a fixed frame time are to be alike.
    if (options.seed || options.frameTime)
        Random::Seed(options.seed.value_or(0));
}

// Set by the signals that ask the program to end.
volatile std::sig_atomic_t interrupted = 0;

/// While it lives, Ctrl+C and a polite kill end the program like a closed window does.
class SignalHandlers {
public:
    SignalHandlers() {
        // A signal that arrived in an earlier run must not end this one.
        interrupted = 0;
        // The handler does no more than set a flag, since little else is allowed inside a signal
        // handler. Run looks at the flag once a frame.
        for (const int number : {SIGINT, SIGTERM})
            std::signal(number, [](int) { interrupted = 1; });
    }
    ~SignalHandlers() {
        for (const int number : {SIGINT, SIGTERM})
            std::signal(number, SIG_DFL);
    }
};

}  // namespace

struct Runtime::State {
    std::unique_ptr<Script> script;
    Options options;
    bool running = true;
    bool paused = false;
    int exitCode = 0;
    // When the last wait ended; the next wait is measured from here.
    Clock::time_point frameBegin = Clock::now();
};

Runtime::Runtime(const Options& options) : state_(std::make_unique<State>()) {
    if (current)
        throw std::logic_error("Runtime: one is running already");
    // Comes after the check, because a constructor that throws gets no destructor call and the
    // pointer belongs to the other instance.
    current = this;
    state_->options = options;
    MainThread::Claim();
    Apply(options);
    // Has to come before the script is loaded: Script notes the current time as its start in its
    // constructor.
    TimeState::Current().Begin(options.now, options.frameTime);
    LoadScript();
    for (const auto& action : Joined().starts)
        Guarded("Runtime", action, options);
    // Without its scene the program would run on with nothing to show.
    if (state_->running && !options.scene.empty() && !Scenes::Load(options.scene))
        Quit(1);
}

void Runtime::LoadScript() {
    if (state_->options.script.empty())
        return;
    try {
        state_->script = std::make_unique<Script>(state_->options.script);
    } catch (const std::runtime_error& error) {
        // The constructor still completes; the cleared running flag then keeps scenes from loading
        // and Run from stepping.
        Fail(error);
    }
}

void Runtime::RunScript() {
    if (!state_->script || !state_->running)
        return;
    try {
        state_->script->Step();
    } catch (const std::runtime_error& error) {
        Fail(error);
    }
}

void Runtime::Fail(const std::runtime_error& error) {
    std::fprintf(stderr, "%s\n", error.what());
    Quit(1);
}

Runtime::~Runtime() {
    // The order matters: the end hooks run before the preferences are saved, so values they set
    // are kept, and the workers are joined before the reset actions clear shared state.
    state_->running = false;
    state_->script.reset();
    Life::Current().End();
    Preferences::Save();
    ThreadPool::Join();
    Application::RunResetActions();
    Object::FreeReleased();
    Life::Reset();
    current = nullptr;
}

void Runtime::Step() {
    RunModules(FrameStep::Events);
    // Runs before the check for a pause, so a script can go on and reach its own "resume".
    RunScript();
    // The running flag is looked at only here within a frame. A quit from the window or the script
    // skips the rest, one from a later hook lets the frame finish.
    if (state_->paused || !state_->running)
        return;

    TimeState::Current().BeginFrame();
    Object::FreeReleased();
    Completions::Run(TimeState::Current().IsFixed());
    RunModules(FrameStep::Loads);

    RunModules(FrameStep::Input);

    Life& life = Life::Current();
    life.RunStarts();
    life.RunFrames();
    {
        const FrameTimes::Scope time(FrameTimes::Routines);
        RoutineScheduler::Current().RunFrame();
    }
    life.RunLateFrames();
    // Destroyed things go before the cameras draw, so they are not in this frame's picture.
    life.RemoveDestroyed();

    {
        const FrameTimes::Scope time(FrameTimes::Drawing);
        RunModules(FrameStep::Cameras);
    }
    life.RunGui();
    RunModules(FrameStep::Gui);
    RoutineScheduler::Current().RunEndOfFrame();

    const FrameTimes::Scope time(FrameTimes::Showing);
    RunModules(FrameStep::Present);
}

bool Runtime::Running() const {
    return state_->running;
}

// A missing setting only gives a warning and the program runs on, but a scene that is named and
// can't be loaded ends it with exit code 1.
static void LoadStartScene() {
    const std::string name = Settings::Text("StartScene");
    if (name.empty())
        Log::Warning(fmt::format("No scene to begin with: {} has no setting StartScene",
                                 (Application::DataPath() / "settings.json").string()));
    else if (!Scenes::Load(name))
        Runtime::Current()->Quit(1);
}

int Runtime::Run() {
    const SignalHandlers handlers;
    Log::WriteTo(Application::PersistentDataPath() / "log.txt");
    if (state_->running && state_->options.scene.empty())
        LoadStartScene();
    // Done on a worker so that the first frame needn't wait for the disk.
    ThreadPool::Run([] {
        for (const auto& folder : {Application::PersistentDataPath(), Application::ConfigPath(),
                                   Application::TemporaryCachePath()})
            Files::RemoveUnfinished(folder);
    });
    while (state_->running) {
        Step();
        WaitForNextFrame();
        if (interrupted)
            Quit();
    }
    return state_->exitCode;
}

// At a rate of 60 this sleeps until about 16.7 ms after the last wait ended. A frame that took 20
// ms isn't held up, and the lost time isn't caught up later. Runs with a fixed frame time don't
// sleep, and a rate of 0 or less means no limit, except that a pause uses 60.
void Runtime::WaitForNextFrame() {
    const FrameTimes::Scope time(FrameTimes::Waiting);
    const int rate = state_->paused ? 60 : TimeState::Current().targetFrameRate;
    if (rate > 0 && !TimeState::Current().IsFixed())
        std::this_thread::sleep_until(
            state_->frameBegin +
            std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(1.0 / rate)));
    state_->frameBegin = Clock::now();
}

Runtime* Runtime::Current() {
    return current;
}

const Options& Runtime::GetOptions() const {
    return state_->options;
}

// The first call decides the exit code: after Fail has set 1, a later Quit() leaves it at 1.
void Runtime::Quit(int exitCode) {
    if (std::exchange(state_->running, false))
        state_->exitCode = exitCode;
}

void Runtime::SetPaused(bool paused) {
    // Asking for the state it already has raises no event and saves nothing.
    if (std::exchange(state_->paused, paused) == paused)
        return;
    TimeState::Current().SkipPause();
    Life::Current().Pause(paused);
    Application::Paused().Raise(paused);
    // Saved after the event, so what its listeners store is written too.
    if (paused)
        Preferences::Save();
}

bool Runtime::Paused() const {
    return state_->paused;
}

// The result is there so that a static variable can be initialised with the call. Actions can't be
// taken back.
bool Runtime::AtStep(FrameStep step, std::function<void()> action) {
    Joined().steps[int(step)].push_back(std::move(action));
    return true;
}

bool Runtime::AtStart(std::function<void(const Options&)> action) {
    Joined().starts.push_back(std::move(action));
    return true;
}

}  // namespace Engine
