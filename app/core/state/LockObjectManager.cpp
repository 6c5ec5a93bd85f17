#include "app/core/state/LockObjectManager.h"

#include "app/core/viewer/SkyObjectExtensions.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Screen.h"
#include "sky/model/SolarObject.h"
#include "sky/model/TimeManager.h"

namespace Corvane::Kelvara2::LockObjectManager {

namespace {

struct State {
    Sky::SkyObject* object = nullptr;
    std::string organization;
    Engine::Event<> changed;
};

State& Current() {
    static auto& state = Engine::Application::PerRun<State>();
    return state;
}

}  // namespace

bool IsLocked() {
    return LockObject() != nullptr;
}

Sky::SkyObject* LockObject() {
    return Current().object;
}

void SetLockObject(Sky::SkyObject* object) {
    if (object == Current().object)
        return;
    Current().object = object;
    Current().changed.Raise();
}

Engine::Event<>& LockChanged() {
    return Current().changed;
}

const std::string& LockOrganization() {
    return Current().organization;
}

void SetLockOrganization(const std::string& name) {
    Current().organization = name;
    if (IsBrennickVersion())
        Engine::Screen::SetSleepTimeout(Engine::Screen::NeverSleep);
}

bool IsBrennickVersion() {
    return Current().organization == "Brennick";
}

bool IsObjectAvailable(Sky::SkyObject* object) {
    if (!IsLocked() || object == LockObject())
        return true;
    return SkyObjectExtensions::GetParent(object, Sky::ShownJD()) == LockObject();
}

}  // namespace Corvane::Kelvara2::LockObjectManager
