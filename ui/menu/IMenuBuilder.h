#pragma once

#include <string>

#include "engine/scene/Node.h"
#include "ui/toolkit/controls/Control.h"

namespace Corvane::Interface::Menu {

/// Makes the menu's controls of templates. One that can't be made throws an ArgumentError, and the
/// page that needs it isn't built.
class IMenuBuilder {
public:
    virtual ~IMenuBuilder() = default;

    /// `path` is one below "Templates/Interface/"; the disabled look has "Disabled" behind it.
    template <class T>
    T* Create(const std::string& path, const Control* parent, bool isEnabled) {
        return CreateWithFullPath<T>("Templates/Interface/" + path + (isEnabled ? "" : "Disabled"),
                                     parent ? parent->GetNode() : nullptr, isEnabled);
    }

    /// The first T of a new copy. One that takes fingers takes them only when it is enabled.
    template <class T>
    T* CreateWithFullPath(const std::string& path, Engine::Node* parent, bool isEnabled) {
        Engine::Node* node = MakeNode(path, parent);
        T* made = node->GetInChildren<T>(true);
        if (!made)
            Refuse(node, path, typeid(T));
        if (auto* control = dynamic_cast<Control*>(made); control && control->MouseControl())
            control->SetMouseControl(isEnabled);
        return made;
    }

protected:
    virtual Engine::Node* MakeNode(const std::string& path, Engine::Node* parent) = 0;

private:
    [[noreturn]] static void Refuse(Engine::Node* node, const std::string& path,
                                    const std::type_info& wanted);
};

}  // namespace Corvane::Interface::Menu
