#pragma once

#include <mutex>
#include <string>
#include <typeinfo>

#include "engine/core/Classes.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "foundation/threads/ISingleton.h"

/// Base of components of which exactly one exists. The first `Instance()` finds it in a scene or
/// makes it, on a node that survives scene changes. Once it is destroyed there is none any more
/// until the layer starts again: callers test for null.
///
///     class Dispatcher : public Singleton<Dispatcher> {
///         ENGINE_CLASS(Dispatcher)
///
/// A subclass that overrides `OnDestroy` calls this one. In `Describe` it says
/// `c.Instance(&Dispatcher::Instance)`, so that services can be started by name.
template <class T>
class Singleton : public Engine::Component, public Corvane::ISingleton {
public:
    /// Null after the destruction. The first call belongs to the main thread.
    static T* Instance();
    /// Never makes one. Any thread.
    static bool HasInstance();
    /// Any thread.
    static bool IsDestroyed();

    void OnDestroy() override;

private:
    struct State {
        // Recursive, since a component may ask for itself while it is being made.
        std::recursive_mutex lock;
        Engine::Ref<T> instance;
        bool exists = false;  // for other threads, which can't read the Ref
        bool applicationIsQuitting = false;
    };

    static State& Shared();
    static std::string TypeName();
    static void FindOrCreate(State& state);
};

template <class T>
T* Singleton<T>::Instance() {
    State& state = Shared();
    const std::lock_guard lock(state.lock);
    if (state.applicationIsQuitting) {
        Engine::Log::Info("[Singleton] Instance '" + TypeName() +
                          "' already destroyed on application quit. Won't create again - "
                          "returning null.");
        return nullptr;
    }
    if (!state.instance)
        FindOrCreate(state);
    return state.instance.Get();
}

template <class T>
bool Singleton<T>::HasInstance() {
    State& state = Shared();
    const std::lock_guard lock(state.lock);
    return state.exists && !state.applicationIsQuitting;
}

template <class T>
bool Singleton<T>::IsDestroyed() {
    State& state = Shared();
    const std::lock_guard lock(state.lock);
    return state.applicationIsQuitting;
}

template <class T>
void Singleton<T>::OnDestroy() {
    State& state = Shared();
    const std::lock_guard lock(state.lock);
    state.applicationIsQuitting = true;
}

template <class T>
void Singleton<T>::FindOrCreate(State& state) {
    const std::vector<T*> found = Engine::Node::FindAll<T>();
    if (found.empty()) {
        Engine::Node* node = Engine::Node::Create("(singleton) " + TypeName());
        node->KeepAcrossLoads();
        state.instance = node->Add<T>();
    } else {
        state.instance = found.front();
        if (found.size() > 1)
            Engine::Log::Error(
                "[Singleton] Something went really wrong  - there should never be more than 1 "
                "singleton! Reopening the scene might fix it.");
        else
            Engine::Log::Info("[Singleton] Using instance already created: " +
                              found.front()->GetNode()->Path().substr(1) + "/");
    }
    state.exists = true;
}

template <class T>
std::string Singleton<T>::TypeName() {
    const Engine::ClassInfo* info = Engine::Classes::Find(typeid(T));
    return info ? info->FullName() : typeid(T).name();
}

template <class T>
typename Singleton<T>::State& Singleton<T>::Shared() {
    static State state;
    static const bool cleared = [] {
        Engine::Application::OnReset([] {
            const std::lock_guard lock(state.lock);
            state.instance = nullptr;
            state.exists = state.applicationIsQuitting = false;
        });
        return true;
    }();
    static_cast<void>(cleared);
    return state;
}
