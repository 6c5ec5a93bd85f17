#pragma once

#include <memory>
#include <string>
#include <string_view>

/// Scenes from files: "Main" is content/scenes/Main.json. Main thread.
namespace Engine::Scenes {

/// Ends all open scenes and opens this one inside the call. Nodes that are kept across loads stay.
/// False, with an error line, when there is no such file or it holds no scene.
bool Load(std::string_view name);

/// A scene that is being loaded beside the others. Copies stand for the same load.
class SceneLoad {
public:
    /// 0…0.9 until it may become active, then 1.
    float Progress() const;
    /// Without it a finished scene waits. Its nodes come to life at the start of the next frame.
    void AllowActivation();
    /// It has come to life, or failed.
    bool IsDone() const;
    /// Empty when nothing went wrong.
    const std::string& Error() const;

    struct State;
    explicit SceneLoad(std::shared_ptr<State> state) : state_(std::move(state)) {}

private:
    std::shared_ptr<State> state_;
};

/// The file is read on another thread, and the nodes are made in pieces over several frames.
SceneLoad LoadAdditive(std::string_view name);

/// Ends all nodes of an open scene inside the call.
void Unload(std::string_view name);

/// How much of each frame the making of nodes may take.
enum class Priority { BelowNormal, Normal, High };
Priority BackgroundPriority();
void SetBackgroundPriority(Priority priority);

}  // namespace Engine::Scenes
