#include "ui/toolkit/controls/ControlExtensions.h"

#include <vector>

namespace Corvane::Interface::ControlExtensions {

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

}  // namespace Corvane::Interface::ControlExtensions
