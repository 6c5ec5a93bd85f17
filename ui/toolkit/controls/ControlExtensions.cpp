/*
 * Searches the nodes below a control by name and words the errors for children that a template
 * lacks. The templates in the header build on it: a lookup gives null, and where a child is needed
 * `ThrowMissing` turns that into an exception. `ReportMissing` only logs, so its caller goes on.
 */
#include "ui/toolkit/controls/ControlExtensions.h"

#include <fmt/format.h>

#include <vector>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"

namespace Corvane::Interface::ControlExtensions {

// The start node itself is never compared. Children are collected in sibling order, so a shallow
// match wins over a deeper one that lies in an earlier branch.
Engine::Node* FindByLevel(const Engine::Node& node, std::string_view name) {
    std::vector<const Engine::Node*> level = {&node};
    while (!level.empty()) {
        std::vector<const Engine::Node*> next;
        for (const Engine::Node* parent : level) {
            for (int i = 0; i < parent->ChildCount(); ++i) {
                Engine::Node* child = parent->Child(i);
                if (child->Name() == name)
                    return child;
                next.push_back(child);
            }
        }
        level = std::move(next);
    }
    return nullptr;
}

// The order of the list decides which name is reported when several parts are null.
const char* FirstMissing(
    std::initializer_list<std::pair<const char*, const Engine::Object*>> parts) {
    for (const auto& [name, part] : parts)
        if (!part)
            return name;
    return nullptr;
}

void ReportMissing(const Control& control, std::string_view childName) {
    Engine::Log::Error(fmt::format("{}: {} has no child \"{}\"", control.GetNode()->Path(),
                                   Engine::Classes::NameOf(typeid(control)), childName));
}

void ThrowMissing(const Control& control, std::string_view childName,
                  const std::type_info& wanted) {
    throw Engine::ArgumentError(fmt::format("{}: expected a child \"{}\" with a {}",
                                            control.GetNode()->Path(), childName,
                                            Engine::Classes::NameOf(wanted)));
}

}  // namespace Corvane::Interface::ControlExtensions
