#pragma once

#include <string>
#include <unordered_set>

#include "engine/core/Object.h"
#include "engine/core/Ref.h"
#include "engine/scene/Node.h"

namespace Engine {

/// A ready-made node tree from a ".template.json" file.
class Template : public Asset {
public:
    /// Takes over a detached tree.
    Template(Node* root, std::unordered_set<const Node*> ownLayers);
    ~Template() override;

    /// The tree that copies are made of. It may be read; it never comes to life.
    Node& Root() const { return *root_; }
    /// Nodes whose layer doesn't follow from their parent's.
    const std::unordered_set<const Node*>& OwnLayers() const { return ownLayers_; }

private:
    Ref<Node> root_;
    std::unordered_set<const Node*> ownLayers_;
};

/// Makes a deep copy and brings it to life: its creation hooks have run when this returns.
/// "(Clone)" is put behind the name of its root. Below a parent the placement is relative to it;
/// without one the copy is a root node of the active scene. Null when there is nothing to copy.
Node* Instantiate(const Ref<Template>& original, Node* parent = nullptr);

/// The same of a living node: the copy gets the current values of all fields that the classes name,
/// nothing else, and starts its life anew. References inside the tree point into the copy.
Node* Instantiate(const Node* original, Node* parent = nullptr);

}  // namespace Engine
