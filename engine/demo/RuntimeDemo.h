#pragma once

#include "engine/assets/Template.h"
#include "engine/scene/Node.h"

namespace Engine {

/// Leads through what the engine does without drawing, and prints each step. The scene RuntimeDemo
/// holds it; without a script it ends the program.
class RuntimeDemo : public Component {
    ENGINE_CLASS(RuntimeDemo)
public:
    void OnStart() override;
    void OnPause(bool paused) override { resumed_ = !paused; }

private:
    Routine Lead();
    Routine ShowWaits();
    Routine ShowCopies();
    Routine ShowSceneLoad();
    Routine ShowBundle();
    Routine ShowPermission();
    Routine ShowPause();

    Ref<Template> visitor_;
    Ref<Node> pauseSign_;  // Active while the demonstration waits for a pause.
    Ref<Node> endSign_;    // Active once it has shown everything.
    std::string addition_;
    bool resumed_ = false;
};

}  // namespace Engine
