#pragma once

#include <functional>
#include <string>
#include <typeinfo>
#include <vector>

#include "app/core/startup/InitializerGroup.h"
#include "engine/core/Classes.h"
#include "engine/scene/Component.h"
#include "engine/scene/Node.h"

namespace Corvane::Initializer {

/// Creates the services of the program, in the order in which its groups name them, and keeps them
/// for the whole run. What fails is logged and left out. Main thread.
class ServiceInitializer : public Engine::Component {
    ENGINE_CLASS(ServiceInitializer)
public:
    std::vector<Engine::Ref<InitializerGroup>> groups;

    void OnCreate() override;

    /// A class that exists already isn't made again. Components get nodes of their own below
    /// `parent`.
    static void Initialize(const std::vector<std::string>& classes, Engine::Node* parent);
    /// The first component of a class counts.
    static void Initialize(const std::vector<Engine::Ref<Engine::Template>>& templates,
                           Engine::Node* parent);
    static bool IsClassValid(const std::string& className);

    /// The service of this class or of one that derives from it; null when there is none.
    template <class T>
    static T* Instance() {
        T* found = Find<T>(CreatedClasses);
        return found ? found : ComponentInstance<T>();
    }
    /// The same among the components of templates.
    template <class T>
    static T* ComponentInstance() {
        return Find<T>(TemplateComponents);
    }

private:
    enum Registry { CreatedClasses, TemplateComponents };
    using Accepts = std::function<bool(Engine::Object&)>;

    /// One of exactly this type goes first.
    static Engine::Object* Find(Registry registry, const std::type_info& type,
                                const Accepts& accepts);

    template <class T>
    static T* Find(Registry registry) {
        const auto is = [](Engine::Object& object) { return dynamic_cast<T*>(&object) != nullptr; };
        return dynamic_cast<T*>(Find(registry, typeid(T), is));
    }
};

}  // namespace Corvane::Initializer
