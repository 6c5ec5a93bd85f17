#pragma once

#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/core/Fields.h"

namespace Engine {

class Node;

/// Copies a node with everything below it, from the current values of all fields that the classes
/// name. References inside the tree end inside the copy. Nothing of the copy lives yet.
class TreeCopy : public ObjectCopies {
public:
    /// Without a parent the copy is detached.
    TreeCopy(const Node& original, std::string name, Node* parent = nullptr);

    Node& Root() const { return *root_; }
    Object* CopyOf(const Object* original) const override;

private:
    Node* CopyNode(const Node& original, std::string name, Node* parent);
    void CopyComponents(const Node& original, Node& copy);

    std::unordered_map<const Object*, Object*> copies_;
    std::vector<std::pair<const Object*, Object*>> components_;
    Node* root_;
};

}  // namespace Engine
