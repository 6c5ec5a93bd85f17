/*
 * Copies a node tree in two passes. The first makes the nodes and components, parents before
 * children, and records which copy stands for which original. The second copies the component
 * fields and passes this object along, so that references can be looked up with CopyOf.
 */
#include "engine/assets/TreeCopy.h"

#include <fmt/format.h>

#include "engine/core/Classes.h"
#include "engine/core/Log.h"
#include "engine/scene/Node.h"

namespace Engine {

TreeCopy::TreeCopy(const Node& original, std::string name, Node* parent) {
    root_ = CopyNode(original, std::move(name), parent);
    // Has to wait until the whole tree exists, since a field of the first component may refer to
    // the last node. The class is always found here, because CopyComponents leaves out
    // unregistered ones.
    for (const auto& [from, to] : components_)
        for (const auto& field : Classes::Find(typeid(*from))->Fields())
            field->Copy(from, to, *this);
}

// Null means that the object lies outside the copied tree or that its component could not be
// copied.
Object* TreeCopy::CopyOf(const Object* original) const {
    const auto found = copies_.find(original);
    return found == copies_.end() ? nullptr : found->second;
}

Node* TreeCopy::CopyNode(const Node& original, std::string name, Node* parent) {
    Node* copy =
        parent ? Node::Create(std::move(name), parent) : Node::CreateDetached(std::move(name));
    copies_[&original] = copy;
    copy->SetLocalPosition(original.LocalPosition());
    copy->SetLocalRotation(original.LocalRotation());
    copy->SetLocalScale(original.LocalScale());
    copy->SetLayer(original.Layer());
    copy->SetFlags(original.Flags());
    copy->SetActive(original.ActiveSelf());
    CopyComponents(original, *copy);
    // Children go under the copy with their names unchanged; only the root gets the name passed to
    // the constructor.
    for (int i = 0; i < original.ChildCount(); ++i)
        CopyNode(*original.Child(i), original.Child(i)->Name(), copy);
    return copy;
}

void TreeCopy::CopyComponents(const Node& original, Node& copy) {
    for (Component* component : original.Components()) {
        const ClassInfo* info = Classes::Find(typeid(*component));
        if (!info) {
            Log::Error(fmt::format(
                "{}: a component of {} can't be copied, since its class is not registered",
                original.Path(), Classes::NameOf(typeid(*component))));
            continue;
        }
        // A component that can't be added is logged and enters neither table, so the rest of the
        // tree is still copied.
        try {
            Component* added = copy.Add(*info);
            copies_[component] = added;
            components_.emplace_back(component, added);
        } catch (const std::exception& fault) {
            Log::Exception(info->FullName(), fault);
        }
    }
}

}  // namespace Engine
