#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/core/Classes.h"
#include "engine/core/Object.h"
#include "engine/core/Ref.h"
#include "engine/math/Matrix4x4.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace Engine {

class Scene;

/// A place in the world before it is rounded: scenes reach 1e12 units.
struct DoubleVector {
    double x = 0;
    double y = 0;
    double z = 0;
};

/// A named place in the tree of a scene, with components. Its parent or scene owns it.
/// What is kept over a frame is a `Ref<Node>`. Main thread only.
class Node final : public Object {
public:
    /// Without a parent it becomes a root of the active scene.
    static Node* Create(std::string name, Node* parent = nullptr);
    /// Outside all scenes: nothing in such a tree runs hooks until `Attach`. Scenes and templates
    /// are built this way.
    static Node* CreateDetached(std::string name);
    /// Puts detached trees into a scene or below a parent, and then runs the hooks of all their
    /// components: by setup number, then depth first.
    static void Attach(const std::vector<Node*>& roots, Scene& scene);
    static void Attach(Node& root, Node& parent);

    // --- Tree ---

    Node* Parent() const { return parent_; }
    /// A new child is appended. Keeping the world placement changes the local one, and the other
    /// way round. Null makes it a root of its scene.
    void SetParent(Node* parent, bool keepWorld);
    int ChildCount() const { return int(children_.size()); }
    Node* Child(int index) const;
    int SiblingIndex() const;
    /// The scene of the topmost node; null while detached.
    Scene* GetScene() const;
    /// A root node that survives scene changes, with its children.
    void KeepAcrossLoads();
    /// Place in a depth-first walk through all scenes.
    int TreeOrder() const;
    /// Changes when a node comes, goes or gets another parent.
    static int TreeVersion() { return treeVersion_; }
    /// "/Root/Child/Name"
    std::string Path() const;

    bool ActiveSelf() const { return activeSelf_; }
    bool ActiveInHierarchy() const { return active_; }
    /// Runs the hooks that it causes.
    void SetActive(bool active);

    /// 0…31, see `Layers`.
    int Layer() const { return layer_; }
    void SetLayer(int layer);

    // --- Placement ---

    const Vector3& LocalPosition() const { return localPosition_; }
    const Quaternion& LocalRotation() const { return localRotation_; }
    const Vector3& LocalScale() const { return localScale_; }
    void SetLocalPosition(const Vector3& position);
    void SetLocalRotation(const Quaternion& rotation);
    void SetLocalScale(const Vector3& scale);

    Vector3 Position() const;
    Quaternion Rotation() const;
    Vector3 LossyScale() const;
    void SetPosition(const Vector3& position);
    void SetRotation(const Quaternion& rotation);
    /// Turns z towards the point and y as near to up as can be.
    void LookAt(const Vector3& worldPoint);

    /// Summed in double precision, not yet rounded.
    DoubleVector PrecisePosition() const;
    Matrix4x4 LocalToWorld() const;
    /// The same seen from `origin`, which is subtracted before the rounding: what is near a camera
    /// stays exact, however far away both are.
    Matrix4x4 LocalToWorld(const DoubleVector& origin) const;
    Matrix4x4 WorldToLocal() const;

    /// With scale.
    Vector3 TransformPoint(const Vector3& local) const;
    Vector3 InverseTransformPoint(const Vector3& world) const;
    /// Rotation only.
    Vector3 TransformDirection(const Vector3& local) const;
    Vector3 InverseTransformDirection(const Vector3& world) const;

    // --- Search by name; null when there is none ---

    /// Below this node, inactive ones too: "Name" is a direct child, "A/B" a child of a child.
    Node* Find(std::string_view path) const;
    /// Depth first, each child before its own descendants, inactive ones too.
    Node* FindDescendant(std::string_view name) const;
    /// In all scenes, nodes active in the hierarchy only. "/Name" is a root, "Name" stands at any
    /// depth; "A/B" is such a node and the path below it.
    static Node* FindGlobal(std::string_view path, bool withInactive = false);

    // --- Components; T is a class, a base class or an interface ---

    /// In the order in which they were added.
    const std::vector<Component*>& Components() const { return components_; }

    /// On an active node, `OnCreate` and `OnEnable` have run when it returns.
    template <class T>
    T* Add();
    Component* Add(const ClassInfo& info);
    /// An error in `OnCreate` or `OnEnable` takes the component away again and is passed on.
    Component* AddOrThrow(const ClassInfo& info);

    template <class T>
    T* Get() const;
    template <class T>
    std::vector<T*> GetAll() const;
    /// The node itself first, then its descendants, parents before children.
    template <class T>
    T* GetInChildren(bool withInactive) const;
    template <class T>
    std::vector<T*> GetAllInChildren(bool withInactive) const;
    /// In all scenes, on nodes active in the hierarchy.
    template <class T>
    static T* FindFirst();
    template <class T>
    static std::vector<T*> FindAll();

private:
    friend class Component;
    friend class Life;
    friend class Scene;

    explicit Node(std::string name);
    ~Node() override = default;
    void Kill(bool now) override;

    Component* Adopt(Component* component, const ClassInfo* info, bool passErrors = false);
    static bool VisitComponents(const Node& node, bool withInactive,
                                const std::function<bool(Component&)>& visitor);
    static bool VisitAll(const std::function<bool(Component&)>& visitor);

    // Into the children of `parent`, or into the roots of `scene`; both null: detached.
    void LinkTo(Node* parent, Scene* scene);
    void Unlink();
    void NumberTree(int& next);
    void UpdateActiveFlags();
    void CollectAlive(std::vector<Node*>& nodes);

    // The local-to-world matrix: where the axes and the origin come to lie.
    struct World {
        DoubleVector x{1, 0, 0};
        DoubleVector y{0, 1, 0};
        DoubleVector z{0, 0, 1};
        DoubleVector position;
        Quaternion rotation;

        DoubleVector Turn(const DoubleVector& v) const;
        /// None when the matrix has no inverse.
        std::optional<DoubleVector> TurnBack(const DoubleVector& v) const;
    };
    World ComputeWorld() const;
    const World& ToWorld() const;
    World ParentWorld() const;
    void PlacementChanged();
    void PlaceAt(const World& world);

    Node* parent_ = nullptr;
    Scene* scene_ = nullptr;  // Of roots only.
    std::vector<Node*> children_;
    std::vector<Component*> components_;

    Vector3 localPosition_;
    Quaternion localRotation_;
    Vector3 localScale_ = Vector3::One;
    mutable World world_;
    mutable bool worldKnown_ = false;

    static inline int treeVersion_ = 0;
    int treeOrder_ = 0;  // Holds while the version is that of the last numbering.

    int layer_ = 0;
    bool activeSelf_ = true;
    bool active_ = false;
    bool dying_ = false;  // Destroyed at the end of the frame.
    bool dead_ = false;
};

template <class T>
T* Node::Add() {
    T* component = new T;
    Adopt(PrepareComponent(component), Classes::Nearest<T>());
    return component;
}

template <class T>
T* Node::Get() const {
    for (Component* component : components_) {
        if (T* found = dynamic_cast<T*>(component))
            return found;
    }
    return nullptr;
}

template <class T>
std::vector<T*> Node::GetAll() const {
    std::vector<T*> all;
    for (Component* component : components_) {
        if (T* found = dynamic_cast<T*>(component))
            all.push_back(found);
    }
    return all;
}

template <class T>
T* Node::GetInChildren(bool withInactive) const {
    T* found = nullptr;
    VisitComponents(*this, withInactive, [&](Component& component) {
        return (found = dynamic_cast<T*>(&component)) != nullptr;
    });
    return found;
}

template <class T>
std::vector<T*> Node::GetAllInChildren(bool withInactive) const {
    std::vector<T*> all;
    VisitComponents(*this, withInactive, [&](Component& component) {
        if (T* found = dynamic_cast<T*>(&component))
            all.push_back(found);
        return false;
    });
    return all;
}

template <class T>
T* Node::FindFirst() {
    T* found = nullptr;
    VisitAll(
        [&](Component& component) { return (found = dynamic_cast<T*>(&component)) != nullptr; });
    return found;
}

template <class T>
std::vector<T*> Node::FindAll() {
    std::vector<T*> all;
    VisitAll([&](Component& component) {
        if (T* found = dynamic_cast<T*>(&component))
            all.push_back(found);
        return false;
    });
    return all;
}

}  // namespace Engine
