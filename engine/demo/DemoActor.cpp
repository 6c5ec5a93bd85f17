/*
 * Traces the hooks of a component as lines of text that start with its name. OnCreate already
 * reads the friend, so that has to be set earlier; without one the line is shorter.
 */
#include "engine/demo/DemoActor.h"

#include "engine/demo/DemoTrace.h"

namespace Engine {

ENGINE_REGISTER(DemoActor, "Engine.DemoActor")
ENGINE_REGISTER(EarlyDemoActor, "Engine.EarlyDemoActor")

void DemoActor::Describe(ClassBuilder<DemoActor>& c) {
    c.Field("_frames", &DemoActor::frames_).Field("_friend", &DemoActor::friend_);
}

void EarlyDemoActor::Describe(ClassBuilder<EarlyDemoActor>& c) {
    c.SetupOrder(-10).FrameOrder(-10);
}

void DemoActor::OnCreate() {
    Say(friend_ ? "is created, friend of " + friend_->Name() : "is created");
}

// The count falls in silent frames too; starting from 2, it speaks in the first two.
void DemoActor::OnFrame() {
    if (frames_ > 0)
        Say("has a frame");
    --frames_;
}

void DemoActor::Say(const std::string& what) const {
    PrintTrace(Name() + " " + what);
}

}  // namespace Engine
