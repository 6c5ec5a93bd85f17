/*
 * Points the light on its node along the line from the Sun to that node, late in each frame, and
 * switches it on and off by a count of its users.
 */
#include "sky/render/bodies/AutoLightDir.h"

#include "engine/runtime/Application.h"
#include "engine/scene/Node.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"

ENGINE_REGISTER(Corvane::Sky::AutoLightDir, "Corvane.Sky.AutoLightDir")

namespace Corvane::Sky {

namespace {

Engine::Ref<AutoLightDir>& Newest() {
    static auto& newest = Engine::Application::PerRun<Engine::Ref<AutoLightDir>>();
    return newest;
}

}  // namespace

void AutoLightDir::Describe(Engine::ClassBuilder<AutoLightDir>&) {}

AutoLightDir* AutoLightDir::instance() {
    return Newest().Get();
}

void AutoLightDir::OnCreate() {
    Newest() = this;
    light = GetNode()->Get<Engine::Light>();
}

void AutoLightDir::OnLateFrame() {
    const SolarObject* sun = Objects::sun();
    if (!sun)
        return;
    const Engine::Vector3 fromSun = GetNode()->Position() - Engine::Vector3(sun->position);
    GetNode()->SetRotation(Engine::Quaternion::LookRotation(fromSun.Normalized()));
}

// Each call needs one RemoveRef later. After two adds and one remove the count is 1 and the light
// stays on; the second remove brings it to 0 and the light goes off.
void AutoLightDir::AddRef() {
    if (++refValue > 0)
        light->SetEnabled(true);
}

void AutoLightDir::RemoveRef() {
    if (--refValue <= 0)
        light->SetEnabled(false);
}

}  // namespace Corvane::Sky
