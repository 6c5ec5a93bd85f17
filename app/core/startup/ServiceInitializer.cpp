#include "app/core/startup/ServiceInitializer.h"

#include <algorithm>
#include <string_view>

#include "engine/core/Log.h"
#include "engine/runtime/Application.h"

namespace Corvane::Initializer {

ENGINE_REGISTER(Corvane::Initializer::ServiceInitializer, "Corvane.Initializer.ServiceInitializer")

using Engine::ClassKind;

namespace {

struct Entry {
    const std::type_info* type;
    Engine::Ref<Engine::Object> object;     // Keeps assets, and sees when a component dies.
    std::shared_ptr<Engine::Object> plain;  // Other objects belong to the registry.
};

/// In the order of creation.
std::vector<Entry>& Entries(int registry) {
    static auto& all = Engine::Application::PerRun<std::array<std::vector<Entry>, 2>>();
    return all[registry];
}

bool Has(int registry, const std::type_index& type) {
    return std::ranges::any_of(Entries(registry),
                               [&](const Entry& entry) { return *entry.type == type; });
}

Engine::Object* AddComponent(const Engine::ClassInfo& info, const std::string& name,
                             Engine::Node* parent) {
    Engine::Node* node = Engine::Node::Create(name, parent);
    try {
        return node->AddOrThrow(info);
    } catch (...) {
        Engine::Destroy(node);
        throw;
    }
}

/// Without an object when the service is gone or the class can't be made.
Entry CreateInstance(const Engine::ClassInfo& info, const std::string& name, Engine::Node* parent) {
    Entry entry{};
    if (info.Kind() == ClassKind::Service)
        entry.object = info.Instance();
    else if (!info.CanMake())
        Engine::Log::Error("Class " + name + " has no default constructor");
    else if (info.IsComponent())
        entry.object = AddComponent(info, name, parent);
    else if (info.Kind() == ClassKind::DataAsset)
        entry.object = info.Make();
    else
        entry.object = (entry.plain = std::shared_ptr<Engine::Object>(info.Make())).get();
    if (const Engine::Object* object = entry.object.Get())
        entry.type = &typeid(*object);
    return entry;
}

bool BelongsToEngine(const Engine::Component& component) {
    return std::string_view(typeid(component).name()).starts_with("N6Engine");
}

}  // namespace

void ServiceInitializer::Describe(Engine::ClassBuilder<ServiceInitializer>& c) {
    c.SetupOrder(-1000).Field("groups", &ServiceInitializer::groups);
}

void ServiceInitializer::OnCreate() {
    GetNode()->KeepAcrossLoads();
    for (const Engine::Ref<InitializerGroup>& group : groups) {
        if (!group)
            continue;
        Initialize(group->classes, GetNode());
        Initialize(group->templates, GetNode());
    }
}

void ServiceInitializer::Initialize(const std::vector<std::string>& classes, Engine::Node* parent) {
    for (const std::string& name : classes) {
        if (name.empty())
            continue;
        const Engine::ClassInfo* info = Engine::Classes::Find(name);
        if (!info) {
            Engine::Log::Error("Class " + name + " not found");
            continue;
        }
        if (Has(CreatedClasses, info->Type()))
            continue;
        try {
            Entry entry = CreateInstance(*info, name, parent);
            if (entry.object)
                Entries(CreatedClasses).push_back(std::move(entry));
        } catch (const std::exception& error) {
            Engine::Log::Error("Class " + name + " can't be initialized: " + error.what());
        }
    }
}

void ServiceInitializer::Initialize(const std::vector<Engine::Ref<Engine::Template>>& templates,
                                    Engine::Node* parent) {
    for (const Engine::Ref<Engine::Template>& original : templates) {
        if (!original)
            continue;
        const Engine::Node* copy = Engine::Instantiate(original, parent);
        if (!copy) {
            Engine::Log::Error("ServiceInitializer: no copy of the template " + original->Name());
            continue;
        }
        for (Engine::Component* component : copy->Components()) {
            const std::type_info& type = typeid(*component);
            if (BelongsToEngine(*component))
                continue;
            if (Has(TemplateComponents, type))
                Engine::Log::Error("ServiceInitializer: there is a " +
                                   Engine::Classes::NameOf(type) + " before that of the template " +
                                   original->Name());
            else
                Entries(TemplateComponents).push_back({&type, component, nullptr});
        }
    }
}

bool ServiceInitializer::IsClassValid(const std::string& className) {
    const Engine::ClassInfo* info = className.empty() ? nullptr : Engine::Classes::Find(className);
    return info && (info->Kind() == ClassKind::Service || info->CanMake());
}

Engine::Object* ServiceInitializer::Find(Registry registry, const std::type_info& type,
                                         const Accepts& accepts) {
    Engine::Object* derived = nullptr;
    for (const Entry& entry : Entries(registry)) {
        Engine::Object* object = entry.object.Get();
        if (!object)
            continue;
        if (*entry.type == type)
            return object;
        if (!derived && accepts(*object))
            derived = object;
    }
    return derived;
}

}  // namespace Corvane::Initializer
