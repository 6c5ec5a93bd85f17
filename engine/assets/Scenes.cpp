/*
 * Opens scenes from JSON files, either at once or spread over frames. Load does everything inside
 * the call and then replaces the open scenes. LoadAdditive reads the file on a pool thread and
 * puts a state into a list; Advance walks that list in the frame step for loads, where Build makes
 * the nodes and Scene::Open takes them once activation is allowed. SceneLoad handles share that
 * state, so they see progress and faults even after the load has left the list.
 */
#include "engine/assets/Scenes.h"

#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <vector>

#include "engine/assets/Resources.h"
#include "engine/assets/TreeReader.h"
#include "engine/core/Log.h"
#include "engine/core/ThreadPool.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/AsyncOperation.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Scene.h"

namespace Engine::Scenes {

using Clock = std::chrono::steady_clock;

// Shared by the list of loads and the handles. `file` brings the JSON, `reader` takes it over and
// lives until the scene opens, and `built` keeps a finished load from being stepped again while it
// waits for `allowed`.
struct SceneLoad::State {
    std::string name;
    AsyncOperation<std::shared_ptr<Json>> file;
    std::unique_ptr<TreeReader> reader;
    bool built = false;
    bool allowed = false;
    bool done = false;
    std::string error;
};

namespace {

constexpr float ReadShare = 0.1f;     // of the progress, when the file has been read
constexpr float WaitingShare = 0.9f;  // when only the activation is left

struct Loads {
    std::vector<std::shared_ptr<SceneLoad::State>> states;
    Priority priority = Priority::Normal;
};

Loads& Current() {
    static Loads loads;
    return loads;
}

std::string FileOf(std::string_view name) {
    return fmt::format("scenes/{}.json", name);
}

Json ReadFile(std::string_view name) {
    return ParseJson(Files::Read(Application::DataPath() / FileOf(name)));
}

std::unique_ptr<TreeReader> MakeReader(std::string_view name, Json json) {
    return std::make_unique<TreeReader>(Resources::Library(), FileOf(name), std::move(json),
                                        TreeReader::Kind::Scene);
}

// Leaves `built` false, so Advance drops the load without opening a scene.
void Fail(SceneLoad::State& load, std::string error) {
    load.error = std::move(error);
    load.done = true;
    Log::Error(fmt::format("{}: {}", FileOf(load.name), load.error));
}

/// Makes nodes until `end`; true when all are there.
bool Build(SceneLoad::State& load, Clock::time_point end) {
    if (!load.reader) {
        // The worker hasn't delivered yet, so the load tries again next frame.
        if (!load.file.IsDone())
            return false;
        if (!load.file.Error().empty()) {
            Fail(load, load.file.Error());
            return false;
        }
        try {
            // Moves the JSON out of the shared result, which works only once. Keeping the reader
            // in the state ensures that later frames skip this.
            load.reader = MakeReader(load.name, std::move(*load.file.Result()));
        } catch (const std::exception& fault) {
            Fail(load, fault.what());
            return false;
        }
    }
    // The clock is read after a step, so a load whose file has arrived makes some progress each
    // frame, even when earlier loads have used up the time.
    while (load.reader->Step()) {
        if (Clock::now() > end)
            return false;
    }
    return true;
}

Clock::time_point EndOfShare() {
    // With a fixed frame time two runs must give the same frames, however fast the machine is.
    if (Runtime::Current() && Runtime::Current()->GetOptions().frameTime)
        return Clock::time_point::max();
    using std::chrono::milliseconds;
    switch (BackgroundPriority()) {
        case Priority::BelowNormal:
            return Clock::now() + milliseconds(2);
        case Priority::Normal:
            return Clock::now() + milliseconds(6);
        case Priority::High:
            return Clock::now() + milliseconds(40);
    }
    return Clock::now();
}

/// Once a frame, in the order in which the loads began.
void Advance() {
    if (Current().states.empty())
        return;
    // One deadline for all loads together: at normal priority they share 6 ms, and the earliest
    // load uses it first.
    const Clock::time_point end = EndOfShare();
    const auto loads = Current().states;  // Hooks may begin more.
    for (const auto& load : loads) {
        // A load that finishes building here can open in the same frame if it is already allowed.
        load->built = load->built || Build(*load, end);
        if (load->built && load->allowed) {
            // TakeRoots empties the reader first; otherwise its destructor would destroy the nodes
            // that the scene has just received.
            Scene::Open(load->name, load->reader->TakeRoots());
            load->reader.reset();
            load->done = true;
        }
    }
    std::erase_if(Current().states, [](const auto& load) { return load->done; });
}

const bool joined = Runtime::AtStep(FrameStep::Loads, Advance);
// From a static object, since unfinished scenes must go before what nodes need to end.
const bool reset = (Application::OnReset([] { Current() = {}; }), true);

}  // namespace

bool Load(std::string_view name) {
    std::unique_ptr<TreeReader> reader;
    try {
        // Making the reader belongs in the try block too, since its constructor throws when the
        // file has no list of nodes.
        reader = MakeReader(name, ReadFile(name));
    } catch (const std::exception& fault) {
        Log::Error(fmt::format("{}: {}", FileOf(name), fault.what()));
        return false;
    }
    while (reader->Step()) {
    }
    // The old scenes close only after the new one is completely made, so a file that can't be read
    // leaves them open. Additive loads in progress go on.
    std::vector<Scene*> open = Scene::All();
    open.pop_back();  // The last one holds what is kept across loads.
    for (Scene* scene : open)
        Scene::Close(*scene);
    Scene::Open(std::string(name), reader->TakeRoots());
    return true;
}

SceneLoad LoadAdditive(std::string_view name) {
    const AsyncSource<std::shared_ptr<Json>> source;
    // The worker gets its own copy of the name, since the caller's text may be gone before it
    // runs.
    ThreadPool::Run([source, name = std::string(name)] {
        try {
            source.Finish(std::make_shared<Json>(ReadFile(name)));
        } catch (const std::exception& fault) {
            source.Fail(fault.what());
        }
    });
    auto state = std::make_shared<SceneLoad::State>();
    state->name = name;
    state->file = source.Operation();
    Current().states.push_back(state);
    return SceneLoad(state);
}

// Jumps from 0 to 0.1 when the reader appears; a half-finished reader gives 0.1 + 0.8 * 0.5 = 0.5.
// `done` is tested first because an opened scene has no reader any more. A failed load also
// reports 1.
float SceneLoad::Progress() const {
    if (state_->done)
        return 1;
    if (!state_->reader)
        return 0;
    return ReadShare + (WaitingShare - ReadShare) * state_->reader->Progress();
}

void SceneLoad::AllowActivation() {
    state_->allowed = true;
}

bool SceneLoad::IsDone() const {
    return state_->done;
}

const std::string& SceneLoad::Error() const {
    return state_->error;
}

void Unload(std::string_view name) {
    if (Scene* scene = Scene::Find(name))
        Scene::Close(*scene);
    else
        Log::Error(fmt::format("no scene \"{}\" is open", name));
}

Priority BackgroundPriority() {
    return Current().priority;
}

void SetBackgroundPriority(Priority priority) {
    Current().priority = priority;
}

}  // namespace Engine::Scenes
