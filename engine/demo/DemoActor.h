#pragma once

#include "engine/scene/Node.h"

namespace Engine {

/// Says which of its hooks run.
class DemoActor : public Component {
    ENGINE_CLASS(DemoActor)
public:
    void OnCreate() override;
    void OnEnable() override { Say("is enabled"); }
    void OnStart() override { Say("starts"); }
    void OnFrame() override;
    void OnDisable() override { Say("is disabled"); }
    void OnDestroy() override { Say("is destroyed"); }
    void OnPause(bool paused) override { Say(paused ? "pauses" : "resumes"); }
    void OnQuit() override { Say("hears that the program ends"); }

private:
    void Say(const std::string& what) const;

    int frames_ = 0;  // Of so many frames it speaks.
    Ref<Node> friend_;
};

/// Is set up and stepped before the others, wherever it stands.
class EarlyDemoActor : public DemoActor {
    ENGINE_CLASS(EarlyDemoActor)
};

}  // namespace Engine
