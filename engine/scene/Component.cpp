#include "engine/scene/Component.h"

#include "engine/core/Log.h"
#include "engine/runtime/RoutineScheduler.h"
#include "engine/scene/Life.h"
#include "engine/scene/Node.h"

ENGINE_REGISTER(Engine::Component, "Component")

namespace Engine {

void Component::Describe(ClassBuilder<Component>& c) {
    c.Field("enabled", &Component::Enabled, &Component::SetEnabled);
}

const std::string& Component::Name() const {
    return node_ ? node_->Name() : Object::Name();
}

void Component::SetName(std::string name) {
    if (node_)
        node_->SetName(std::move(name));
}

void Component::SetEnabled(bool enabled) {
    if (std::exchange(enabled_, enabled) != enabled && node_)
        Life::Current().UpdateLive(*this);
}

bool Component::IsActiveAndEnabled() const {
    return enabled_ && !dead_ && node_ && node_->ActiveInHierarchy();
}

RoutineHandle Component::StartRoutine(Routine routine) {
    if (dead_ || !node_ || !node_->ActiveInHierarchy()) {
        Log::Error(Life::Describe(*this) + ": can't start a routine, the node is inactive");
        return {};
    }
    return RoutineScheduler::Current().Start(*this, std::move(routine));
}

void Component::StopRoutines() {
    RoutineScheduler::Current().Stop(*this);
}

void Component::CallLater(float seconds, std::function<void()> action) {
    if (!dead_)
        RoutineScheduler::Current().CallLater(*this, seconds, std::move(action));
}

void Component::Kill(bool now) {
    if (dead_)
        return;
    if (!node_)
        delete this;
    else if (now)
        Life::Current().EndComponent(*this);
    else if (!std::exchange(dying_, true))
        Life::Current().DestroyLater(*this);
}

}  // namespace Engine
