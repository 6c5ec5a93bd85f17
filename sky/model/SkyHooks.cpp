/*
 * Hands out one shared object for each of three types, built on first use and replaced by a fresh
 * one on the application's reset.
 */
#include "sky/model/SkyHooks.h"

#include "engine/runtime/Application.h"
#include "sky/model/ITrajectoryObject.h"
#include "sky/model/PathManager.h"
#include "sky/model/VisualState.h"

namespace Corvane::Sky {

namespace {

/// One object for all, made anew when the layer ends.
template <class T>
T& Shared() {
    // The reset destroys the old object, so a reference from Current() must not be kept across it.
    static std::unique_ptr<T> shared = std::make_unique<T>();
    static const bool cleared =
        (Engine::Application::OnReset([] { shared = std::make_unique<T>(); }), true);
    (void)cleared;
    return *shared;
}

}  // namespace

SkyHooks& SkyHooks::Current() {
    return Shared<SkyHooks>();
}

VisualState& VisualState::Current() {
    return Shared<VisualState>();
}

PathManager& PathManager::Current() {
    return Shared<PathManager>();
}

}  // namespace Corvane::Sky
