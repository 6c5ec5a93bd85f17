#include "engine/scene/Life.h"

#include "engine/core/Log.h"
#include "engine/core/TypeName.h"
#include "engine/runtime/RoutineScheduler.h"

namespace Engine {

// --- Lists of hooks ---

void Life::HookList::Add(Component& component) {
    rows_[component.frameOrder_].push_back({component.place_, &component, false});
}

Life::HookList::Entry& Life::HookList::Find(Row& row, const Component& component) {
    return *std::lower_bound(
        row.begin(), row.end(), component.place_,
        [](const Entry& entry, std::int64_t place) { return entry.place < place; });
}

void Life::HookList::SetLive(const Component& component, bool live) {
    Find(rows_[component.frameOrder_], component).live = live;
}

void Life::HookList::Remove(const Component& component) {
    Entry& entry = Find(rows_[component.frameOrder_], component);
    entry.live = false;
    entry.component = nullptr;
    ++removed_;
}

template <class Call>
void Life::HookList::Each(Call&& call) {
    // Rows and entries that are added behind the current place are met on the way.
    for (auto& [order, row] : rows_) {
        for (std::size_t i = 0; i < row.size(); ++i) {
            if (row[i].live)
                call(*row[i].component);
        }
    }
}

void Life::HookList::DropRemoved() {
    if (removed_ == 0)
        return;
    for (auto& [order, row] : rows_)
        std::erase_if(row, [](const Entry& entry) { return !entry.component; });
    removed_ = 0;
}

// --- Steps of a frame ---

static Life* current = nullptr;

Life& Life::Current() {
    if (!current)
        current = new Life;
    return *current;
}

void Life::Reset() {
    if (current)
        current->Free();  // Trees that ended without ever living.
    delete std::exchange(current, nullptr);
}

void Life::RunStarts() {
    // A start may activate more components, with any setup number.
    while (!starts_.empty()) {
        Component& component = *std::get<Component*>(*starts_.begin());
        starts_.erase(starts_.begin());
        component.started_ = true;
        Guard(component, "OnStart", [&] { component.OnStart(); });
    }
}

void Life::RunFrames() {
    frames_.Each([this](Component& component) {
        if (!starts_.empty())
            RunStarts();
        if (component.live_)
            Guard(component, "OnFrame", [&] { component.OnFrame(); });
    });
    RunStarts();
}

void Life::RunLateFrames() {
    lateFrames_.Each([this](Component& component) {
        if (!starts_.empty())
            RunStarts();
        if (component.live_)
            Guard(component, "OnLateFrame", [&] { component.OnLateFrame(); });
    });
}

void Life::RunGui() {
    guis_.Each([](Component& component) { Guard(component, "OnGui", [&] { component.OnGui(); }); });
}

void Life::RemoveDestroyed() {
    while (!destroyed_.empty()) {
        for (Object* object : std::exchange(destroyed_, {})) {
            if (auto* node = dynamic_cast<Node*>(object))
                EndNodes({node});
            else
                EndComponent(static_cast<Component&>(*object));
        }
    }
    Free();
    frames_.DropRemoved();
    lateFrames_.DropRemoved();
    guis_.DropRemoved();
}

void Life::Free() {
    // Destructors of components may destroy more.
    while (!ended_.empty()) {
        for (Object* object : std::exchange(ended_, {}))
            delete object;
    }
}

void Life::Pause(bool paused) {
    std::vector<Component*> components;
    Node::VisitAll([&](Component& component) {
        components.push_back(&component);
        return false;
    });
    for (Component* component : components) {
        if (component->live_)
            Guard(*component, "OnPause", [&] { component->OnPause(paused); });
    }
}

void Life::End() {
    std::vector<Component*> components;
    for (Scene* scene : Scene::All()) {
        for (Node* root : scene->roots_) {
            Node::VisitComponents(*root, true, [&](Component& component) {
                components.push_back(&component);
                return false;
            });
        }
    }
    for (Component* component : components) {
        if (component->created_ && !component->dead_)
            Guard(*component, "OnQuit", [&] { component->OnQuit(); });
    }
    closed_ = true;
    for (Scene* scene : Scene::All())
        EndNodes(scene->roots_);
    // What the hooks have made meanwhile.
    for (Scene* scene : Scene::All())
        EndNodes(scene->roots_);
    RemoveDestroyed();
    scenes_.clear();
}

// --- Coming to life ---

std::string Life::Describe(const Component& component) {
    std::string text = ReadableName(typeid(component));
    if (component.node_)
        text += " on " + component.node_->Path();
    return text;
}

void Life::LogFailure(const Component& component, const char* hook) {
    Log::CurrentException(Describe(component) + ", " + hook);
}

template <class Action>
void Life::ForLists(const Component& component, Action&& action) {
    if (component.Overrides(Hook::Frame))
        action(frames_);
    if (component.Overrides(Hook::LateFrame))
        action(lateFrames_);
    if (component.Overrides(Hook::Gui))
        action(guis_);
}

void Life::Enlist(Component& component) {
    component.place_ = ++lastPlace_;
    ForLists(component, [&](HookList& list) { list.Add(component); });
}

void Life::AttachTrees(const std::vector<Node*>& roots) {
    for (Node* root : roots) {
        Node::VisitComponents(*root, true, [this](Component& component) {
            Enlist(component);
            return false;
        });
    }
    for (Node* root : roots)
        root->UpdateActiveFlags();
    Wake(roots);
}

void Life::Wake(const std::vector<Node*>& tops) {
    std::vector<Component*> waking;
    for (Node* top : tops) {
        Node::VisitComponents(*top, false, [&](Component& component) {
            if (component.place_ == 0)  // Its tree was hung in with SetParent.
                Enlist(component);
            if (!component.live_)
                waking.push_back(&component);
            return false;
        });
    }
    std::stable_sort(waking.begin(), waking.end(), [](const Component* a, const Component* b) {
        return a->setupOrder_ < b->setupOrder_;
    });
    for (Component* component : waking)
        Wake(*component, false);
}

void Life::Wake(Component& component, bool passErrors) {
    // An earlier hook may have switched it off or ended it.
    if (component.dead_ || !component.node_->active_)
        return;
    if (!component.created_) {
        component.created_ = true;
        component.creating_ = true;
        try {
            component.OnCreate();
        } catch (...) {
            if (passErrors) {
                component.created_ = component.creating_ = false;
                throw;
            }
            LogFailure(component, "OnCreate");
        }
        component.creating_ = false;
    }
    UpdateLive(component, passErrors);
}

void Life::UpdateLive(Component& component, bool passErrors) {
    const bool live = component.IsActiveAndEnabled();
    if (live == component.live_ || !component.created_ || component.creating_)
        return;
    component.live_ = live;
    ForLists(component, [&](HookList& list) { list.SetLive(component, live); });
    if (!component.started_ && component.Overrides(Hook::Start)) {
        const std::tuple start(component.setupOrder_, component.place_, &component);
        if (live)
            starts_.insert(start);
        else
            starts_.erase(start);
    }
    const auto call = [&] { live ? component.OnEnable() : component.OnDisable(); };
    if (passErrors)
        call();
    else
        Guard(component, live ? "OnEnable" : "OnDisable", call);
}

void Life::UpdateActive(Node& top) {
    const bool before = top.active_;
    top.UpdateActiveFlags();
    if (top.active_ == before)
        return;
    if (top.active_) {
        Wake({&top});
        return;
    }
    std::vector<Component*> sleeping;
    Node::VisitComponents(top, true, [&](Component& component) {
        if (component.live_ || component.routines_ > 0)
            sleeping.push_back(&component);
        return false;
    });
    for (Component* component : sleeping) {
        UpdateLive(*component);
        if (!component->node_->active_)
            component->StopRoutines();
    }
}

void Life::ChildrenChanged(Node* parent) {
    if (!parent || parent->dead_)
        return;
    const std::vector<Component*> components = parent->components_;
    for (Component* component : components) {
        if (component->created_ && !component->dead_)
            Guard(*component, "OnChildrenChanged", [&] { component->OnChildrenChanged(); });
    }
}

// --- The end ---

void Life::EndNodes(const std::vector<Node*>& tops) {
    std::vector<Node*> nodes;
    std::vector<Node*> ending;
    for (Node* top : tops) {
        if (top->dead_)
            continue;
        ending.push_back(top);
        top->CollectAlive(nodes);
    }
    std::vector<Component*> components;
    for (Node* node : nodes) {
        node->dead_ = true;
        for (Component* component : node->components_) {
            if (!std::exchange(component->dead_, true))
                components.push_back(component);
        }
    }
    for (Node* top : ending)
        top->UpdateActiveFlags();
    for (Component* component : components)
        Disable(*component);
    for (Component* component : components) {
        if (component->created_)
            Guard(*component, "OnDestroy", [&] { component->OnDestroy(); });
    }
    // Hooks may have hung more nodes below these.
    for (Node* node : nodes)
        EndNodes(std::vector<Node*>(node->children_));
    for (Node* node : nodes) {
        for (Component* component : std::exchange(node->components_, {}))
            Bury(*component);
    }
    for (Node* node : nodes) {
        Node* parent = node->parent_;
        node->Unlink();
        node->Invalidate();
        ended_.push_back(node);
        ChildrenChanged(parent);
    }
}

void Life::EndComponent(Component& component) {
    if (std::exchange(component.dead_, true))
        return;
    Disable(component);
    if (component.created_)
        Guard(component, "OnDestroy", [&] { component.OnDestroy(); });
    // Its hook may have ended the whole node.
    if (std::erase(component.node_->components_, &component) > 0)
        Bury(component);
}

void Life::Disable(Component& component) {
    UpdateLive(component);
    RoutineScheduler::Current().StopAll(component);
}

void Life::Bury(Component& component) {
    if (component.place_ != 0)
        ForLists(component, [&](HookList& list) { list.Remove(component); });
    component.Invalidate();
    ended_.push_back(&component);
}

}  // namespace Engine
