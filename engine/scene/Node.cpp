/*
 * Keeps the tree of named nodes with their placement and components, and searches it by name or
 * component. Linking and unlinking raise a shared version number, which tells the tree numbering
 * that it is stale. Placement is stored as local values; the world matrix is worked out in double
 * precision on demand, through the parents, and cached until a change clears it for the whole
 * branch. Changes of the tree or of a flag set the links and values first and only then turn to
 * `Life`, so that hooks meet a finished tree.
 */
#include "engine/scene/Node.h"

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/scene/Life.h"
#include "engine/scene/Scene.h"

namespace Engine {

namespace {

DoubleVector operator+(const DoubleVector& a, const DoubleVector& b) {
    return {a.x + b.x, a.y + b.y, a.z + b.z};
}

DoubleVector operator-(const DoubleVector& a, const DoubleVector& b) {
    return {a.x - b.x, a.y - b.y, a.z - b.z};
}

DoubleVector operator*(const DoubleVector& v, double factor) {
    return {v.x * factor, v.y * factor, v.z * factor};
}

double Dot(const DoubleVector& a, const DoubleVector& b) {
    return a.x * b.x + a.y * b.y + a.z * b.z;
}

DoubleVector Cross(const DoubleVector& a, const DoubleVector& b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

DoubleVector Exact(const Vector3& v) {
    return {v.x, v.y, v.z};
}

// Precision is lost here, so differences of large positions are taken before the call, not after
// it.
Vector3 Rounded(const DoubleVector& v) {
    return {float(v.x), float(v.y), float(v.z)};
}

/// Where a rotation brings the three axes.
struct Axes {
    DoubleVector x{1, 0, 0};
    DoubleVector y{0, 1, 0};
    DoubleVector z{0, 0, 1};
};

// A quaternion of length zero, or one with NaN, gives the unrotated axes. For (0, 0, 1, 1)
// `square` is 2 and `s` is 1, so x goes to (0, 1, 0): a quarter turn about z, though the length
// isn't 1.
Axes AxesOf(const Quaternion& q) {
    const double x = q.x, y = q.y, z = q.z, w = q.w;
    const double square = x * x + y * y + z * z + w * w;
    if (!(square > 0))
        return {};
    // Rounded quaternions are never quite of unit length; this makes up for it.
    const double s = 2 / square;
    return {{1 - s * (y * y + z * z), s * (x * y + w * z), s * (x * z - w * y)},
            {s * (x * y - w * z), 1 - s * (x * x + z * z), s * (y * z + w * x)},
            {s * (x * z + w * y), s * (y * z - w * x), 1 - s * (x * x + y * y)}};
}

// Vectors compare as equal when they are near; a placement must follow every bit.
bool Same(const Vector3& a, const Vector3& b) {
    return a.x == b.x && a.y == b.y && a.z == b.z;
}

/// The first part of "A/B/C"; takes it off `path`.
std::string_view TakeName(std::string_view& path) {
    // Without a slash the whole rest is the name and `path` becomes empty, which `Descend` takes
    // as the end of the search.
    const std::size_t slash = path.find('/');
    const std::string_view name = path.substr(0, slash);
    path = slash == std::string_view::npos ? std::string_view() : path.substr(slash + 1);
    return name;
}

/// The node itself for an empty path.
Node* Descend(Node* node, std::string_view path, bool onlyActive) {
    if (path.empty())
        return node;
    const std::string_view name = TakeName(path);
    // Siblings may share a name, so a dead end goes on to the next one: "A/B" is found below the
    // second A when the first has no B.
    for (int i = 0; i < node->ChildCount(); ++i) {
        Node* child = node->Child(i);
        if (child->Name() != name || (onlyActive && !child->ActiveInHierarchy()))
            continue;
        if (Node* found = Descend(child, path, onlyActive))
            return found;
    }
    return nullptr;
}

/// The first node of this name from which `path` leads on.
Node* FindFrom(Node* node, std::string_view name, std::string_view path, bool alsoBelow,
               bool onlyActive) {
    // Nothing below an inactive node is active in the hierarchy, so the whole branch can be
    // skipped.
    if (onlyActive && !node->ActiveInHierarchy())
        return nullptr;
    if (node->Name() == name) {
        if (Node* found = Descend(node, path, onlyActive))
            return found;
    }
    for (int i = 0; alsoBelow && i < node->ChildCount(); ++i) {
        if (Node* found = FindFrom(node->Child(i), name, path, true, onlyActive))
            return found;
    }
    return nullptr;
}

}  // namespace

// --- Tree ---

Node::Node(std::string name) {
    SetName(std::move(name));
}

Node* Node::CreateDetached(std::string name) {
    return new Node(std::move(name));
}

Node* Node::Create(std::string name, Node* parent) {
    Node* node = CreateDetached(std::move(name));
    // A new node starts inactive; its flag can only be worked out once it hangs below a parent or
    // in a scene.
    node->LinkTo(parent, parent ? nullptr : &Scene::Active());
    node->UpdateActiveFlags();
    Life& life = Life::Current();
    if (parent && parent->dead_)
        Destroy(node);
    life.ChildrenChanged(parent);
    return node;
}

void Node::Attach(const std::vector<Node*>& roots, Scene& scene) {
    // All roots are linked before the first hook runs, so a hook in one tree can already find the
    // others.
    for (Node* root : roots)
        root->LinkTo(nullptr, &scene);
    Life::Current().AttachTrees(roots);
}

void Node::Attach(Node& root, Node& parent) {
    root.LinkTo(&parent, nullptr);
    // While detached, the tree may have cached matrices that leave out the new parent. Roots put
    // into a scene don't need this, as their world placement is their local one.
    root.PlacementChanged();
    if (parent.dead_)
        Destroy(&root);
    Life::Current().AttachTrees({&root});
    Life::Current().ChildrenChanged(&parent);
}

// The node must not stand in another list: this only appends, and an old entry would stay behind.
// At most one of the two arguments is set.
void Node::LinkTo(Node* parent, Scene* scene) {
    ++treeVersion_;
    parent_ = parent;
    scene_ = scene;
    if (parent)
        parent->children_.push_back(this);
    else if (scene)
        scene->roots_.push_back(this);
}

void Node::Unlink() {
    ++treeVersion_;
    if (parent_)
        std::erase(parent_->children_, this);
    else if (scene_)
        std::erase(scene_->roots_, this);
    parent_ = nullptr;
    scene_ = nullptr;
}

void Node::SetParent(Node* parent, bool keepWorld) {
    if (parent == parent_)
        return;
    // Checked before anything changes, so a refused move leaves the tree as it was. The walk
    // starts at `parent` itself, which also catches a node put below itself.
    for (const Node* node = parent; node; node = node->parent_) {
        if (node == this)
            throw ArgumentError(Path() + " can't move below itself");
    }
    // A copy, taken while the old parents still count. The scene too must be read before `Unlink`,
    // since only the topmost node knows it; a detached tree gets null and stays detached.
    const World world = ToWorld();
    Node* const old = parent_;
    Scene* const scene = parent ? nullptr : GetScene();
    Unlink();
    LinkTo(parent, scene);
    PlacementChanged();
    if (keepWorld)
        PlaceAt(world);
    Life& life = Life::Current();
    if (parent && parent->dead_)
        Destroy(this);
    life.UpdateActive(*this);
    life.ChildrenChanged(old);
    life.ChildrenChanged(parent);
}

Node* Node::Child(int index) const {
    if (index < 0 || index >= ChildCount())
        throw IndexError(
            fmt::format("{} has {} children, none at {}", Path(), ChildCount(), index));
    return children_[index];
}

int Node::SiblingIndex() const {
    if (!parent_ && !scene_)
        return 0;
    const std::vector<Node*>& siblings = parent_ ? parent_->children_ : scene_->roots_;
    return int(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

// Only roots hold a scene, so moving a branch never has to touch its descendants.
Scene* Node::GetScene() const {
    const Node* top = this;
    while (top->parent_)
        top = top->parent_;
    return top->scene_;
}

void Node::KeepAcrossLoads() {
    if (parent_) {
        Log::Warning(Path() + " can't survive scene changes: it is no root node");
        return;
    }
    if (!scene_ || dead_)
        return;
    // The active flags need no update: for a root it only matters that it has some scene, not
    // which one.
    Unlink();
    LinkTo(nullptr, &Life::Current().surviving_);
}

// Numbers all scenes anew only when the tree has changed since the last call, so many comparisons
// in a row cost one walk. A root with children A and B, where A has a child C, gives root 0, A 1,
// C 2, B 3. Detached trees aren't visited.
int Node::TreeOrder() const {
    static int numberedVersion = -1;
    if (numberedVersion != treeVersion_) {
        numberedVersion = treeVersion_;
        int next = 0;
        for (const Scene* scene : Scene::All()) {
            for (Node* root : scene->Roots())
                root->NumberTree(next);
        }
    }
    return treeOrder_;
}

void Node::NumberTree(int& next) {
    treeOrder_ = next++;
    for (Node* child : children_)
        child->NumberTree(next);
}

std::string Node::Path() const {
    return (parent_ ? parent_->Path() : "") + "/" + Name();
}

void Node::SetActive(bool active) {
    if (active == activeSelf_)
        return;
    activeSelf_ = active;
    Life::Current().UpdateActive(*this);
}

// Sets flags only and runs no hooks. A node is active when its own flag is set, it isn't dead, and
// its parent is active or, for a root, it has a scene and `Life` isn't closed. Children depend on
// this node through `active_` alone, so the walk ends where that stays the same.
void Node::UpdateActiveFlags() {
    const bool above = parent_ ? parent_->active_ : scene_ && !Life::Current().closed_;
    const bool active = activeSelf_ && above && !dead_;
    if (active == active_)
        return;
    active_ = active;
    for (Node* child : children_)
        child->UpdateActiveFlags();
}

// Parents come before their children. A dead child is left out with everything below it; the node
// itself isn't checked.
void Node::CollectAlive(std::vector<Node*>& nodes) {
    nodes.push_back(this);
    for (Node* child : children_) {
        if (!child->dead_)
            child->CollectAlive(nodes);
    }
}

void Node::SetLayer(int layer) {
    if (layer < 0 || layer > 31)
        throw ArgumentError(
            fmt::format("{}: expected a layer from 0 to 31, got {}", Path(), layer));
    layer_ = layer;
}

void Node::Kill(bool now) {
    if (dead_)
        return;
    // Ending at once also works for a node that already waits for the end of the frame. The
    // exchange keeps a node from being queued twice.
    if (now) {
        Life::Current().EndNodes({this});
    } else if (!std::exchange(dying_, true)) {
        Life::Current().DestroyLater(*this);
    }
}

// --- Placement ---

DoubleVector Node::World::Turn(const DoubleVector& v) const {
    // Leaves out `position`: points need it added by the caller, axes don't.
    return x * v.x + y * v.y + z * v.z;
}

// Solves for the factors of the three axes by cross products, divided by the determinant. With
// axes of length 2, 4 and 5 along x, y and z the volume is 40, and (2, 4, 5) gives (40, 40, 40) /
// 40 = (1, 1, 1). A scale of zero on one axis makes the volume zero.
std::optional<DoubleVector> Node::World::TurnBack(const DoubleVector& v) const {
    const DoubleVector normal = Cross(y, z);
    const double volume = Dot(x, normal);
    if (volume == 0)
        return std::nullopt;
    return DoubleVector{Dot(normal, v), Dot(Cross(z, x), v), Dot(Cross(x, y), v)} * (1 / volume);
}

Node::World Node::ParentWorld() const {
    return parent_ ? parent_->ToWorld() : World{};
}

// Computing a matrix asks the parent for its own first, so a known matrix means that those of all
// ancestors are known. `PlacementChanged` relies on this when it stops early.
const Node::World& Node::ToWorld() const {
    if (!worldKnown_) {
        world_ = ComputeWorld();
        worldKnown_ = true;
    }
    return world_;
}

Node::World Node::ComputeWorld() const {
    const Axes axes = AxesOf(localRotation_);
    const World local{axes.x * localScale_.x, axes.y * localScale_.y, axes.z * localScale_.z,
                      Exact(localPosition_), localRotation_};
    if (!parent_)
        return local;
    // The parent's matrix turns and scales the local axes and position: a parent at x = 10 with
    // scale 2 puts a child at local x = 3 to 10 + 2 * 3 = 16. The rotation is carried along
    // separately, because uneven scales can skew the axes so that it can't be read from them.
    const World& above = parent_->ToWorld();
    return {above.Turn(local.x), above.Turn(local.y), above.Turn(local.z),
            above.position + above.Turn(local.position), above.rotation * local.rotation};
}

// Has to follow each write to a local value and each change of parent, or the branch goes on
// returning old matrices.
void Node::PlacementChanged() {
    // A node whose matrix isn't known has no descendant whose matrix is.
    if (!std::exchange(worldKnown_, false))
        return;
    for (Node* child : children_)
        child->PlacementChanged();
}

// Finds the local values that give this world placement below the current parent. If the parent's
// matrix has no inverse, position and scale stay as they are and only the rotation is set.
void Node::PlaceAt(const World& world) {
    const World above = ParentWorld();
    localRotation_ = above.rotation.Inverse() * world.rotation;
    if (const auto position = above.TurnBack(world.position - above.position))
        localPosition_ = Rounded(*position);
    // What is left of the old axes once the parent and the rotation are taken off.
    const Axes axes = AxesOf(localRotation_);
    const auto x = above.TurnBack(world.x), y = above.TurnBack(world.y),
               z = above.TurnBack(world.z);
    // The scale is the length along each rotated axis: a world x axis of (4, 0, 0) below an
    // unrotated parent of scale 2 turns back to (2, 0, 0), so the local scale is 2. Skew can't be
    // expressed and is dropped.
    if (x && y && z)
        localScale_ = Rounded({Dot(axes.x, *x), Dot(axes.y, *y), Dot(axes.z, *z)});
    PlacementChanged();
}

void Node::SetLocalPosition(const Vector3& position) {
    if (Same(position, localPosition_))
        return;
    localPosition_ = position;
    PlacementChanged();
}

void Node::SetLocalRotation(const Quaternion& rotation) {
    if (rotation == localRotation_)
        return;
    localRotation_ = rotation;
    PlacementChanged();
}

void Node::SetLocalScale(const Vector3& scale) {
    if (Same(scale, localScale_))
        return;
    localScale_ = scale;
    PlacementChanged();
}

Vector3 Node::Position() const {
    return Rounded(ToWorld().position);
}

Quaternion Node::Rotation() const {
    return ToWorld().rotation;
}

// Measures the world axes along the rotated ones, so a mirrored axis keeps its minus sign. With
// skewed axes the part that points sideways is left out.
Vector3 Node::LossyScale() const {
    const World& world = ToWorld();
    const Axes axes = AxesOf(world.rotation);
    return Rounded({Dot(axes.x, world.x), Dot(axes.y, world.y), Dot(axes.z, world.z)});
}

void Node::SetPosition(const Vector3& position) {
    const World above = ParentWorld();
    // Does nothing when the parent's matrix has no inverse, since no local position would then
    // lead to an arbitrary point.
    if (const auto local = above.TurnBack(Exact(position) - above.position))
        SetLocalPosition(Rounded(*local));
}

void Node::SetRotation(const Quaternion& rotation) {
    SetLocalRotation(parent_ ? parent_->Rotation().Inverse() * rotation : rotation);
}

void Node::LookAt(const Vector3& worldPoint) {
    const DoubleVector direction = Exact(worldPoint) - ToWorld().position;
    const double length = std::sqrt(Dot(direction, direction));
    // A point at the node's own position gives no direction, and the rotation stays.
    if (length > 0)
        SetRotation(Quaternion::LookRotation(Rounded(direction * (1 / length))));
}

DoubleVector Node::PrecisePosition() const {
    return ToWorld().position;
}

Matrix4x4 Node::LocalToWorld() const {
    return LocalToWorld({});
}

// At x = 1e12 neighbouring floats are 65536 apart. A node at 1e12 + 0.5 seen from an origin at
// 1e12 still gets 0.5, because the difference is taken in doubles.
Matrix4x4 Node::LocalToWorld(const DoubleVector& origin) const {
    const World& world = ToWorld();
    Matrix4x4 matrix;
    const auto set = [&](int column, const DoubleVector& v, float w) {
        matrix.SetColumn(column, {float(v.x), float(v.y), float(v.z), w});
    };
    set(0, world.x, 0);
    set(1, world.y, 0);
    set(2, world.z, 0);
    set(3, world.position - origin, 1);
    return matrix;
}

Matrix4x4 Node::WorldToLocal() const {
    const World& world = ToWorld();
    // The inverse of "turn, then add the position" is "turn back, then add the turned back
    // negative position", which becomes the last column. All four results share one determinant,
    // so testing `x` covers the others.
    const auto x = world.TurnBack({1, 0, 0}), y = world.TurnBack({0, 1, 0}),
               z = world.TurnBack({0, 0, 1}), origin = world.TurnBack(world.position * -1);
    if (!x)
        return {};
    Matrix4x4 matrix;
    const auto set = [&](int column, const DoubleVector& v, float w) {
        matrix.SetColumn(column, {float(v.x), float(v.y), float(v.z), w});
    };
    set(0, *x, 0);
    set(1, *y, 0);
    set(2, *z, 0);
    set(3, *origin, 1);
    return matrix;
}

Vector3 Node::TransformPoint(const Vector3& local) const {
    const World& world = ToWorld();
    return Rounded(world.position + world.Turn(Exact(local)));
}

Vector3 Node::InverseTransformPoint(const Vector3& point) const {
    const World& world = ToWorld();
    // Without an inverse the result is the local origin.
    return Rounded(world.TurnBack(Exact(point) - world.position).value_or(DoubleVector{}));
}

Vector3 Node::TransformDirection(const Vector3& local) const {
    return ToWorld().rotation * local;
}

Vector3 Node::InverseTransformDirection(const Vector3& direction) const {
    return ToWorld().rotation.Inverse() * direction;
}

// --- Search ---

Node* Node::Find(std::string_view path) const {
    // `Descend` would return this node itself for an empty path.
    return path.empty() ? nullptr : Descend(const_cast<Node*>(this), path, false);
}

Node* Node::FindDescendant(std::string_view name) const {
    for (Node* child : children_) {
        if (child->Name() == name)
            return child;
        if (Node* found = child->FindDescendant(name))
            return found;
    }
    return nullptr;
}

// "/A/B" tries only roots named A and then their child B; "A/B" tries each A at any depth. The
// first match in scene order, depth first, wins.
Node* Node::FindGlobal(std::string_view path, bool withInactive) {
    const bool rooted = path.starts_with('/');
    if (rooted)
        path.remove_prefix(1);
    const std::string_view name = TakeName(path);
    for (const Scene* scene : Scene::All()) {
        for (Node* root : scene->Roots()) {
            if (Node* found = FindFrom(root, name, path, !rooted, !withInactive))
                return found;
        }
    }
    return nullptr;
}

// True from the visitor ends the whole walk and is passed up. The visitor must not add or remove
// components or children on the way, as the loops run over the live lists.
bool Node::VisitComponents(const Node& node, bool withInactive,
                           const std::function<bool(Component&)>& visitor) {
    if (!withInactive && !node.active_)
        return false;
    for (Component* component : node.components_) {
        if (visitor(*component))
            return true;
    }
    for (const Node* child : node.children_) {
        if (VisitComponents(*child, withInactive, visitor))
            return true;
    }
    return false;
}

bool Node::VisitAll(const std::function<bool(Component&)>& visitor) {
    for (const Scene* scene : Scene::All()) {
        for (const Node* root : scene->roots_) {
            if (VisitComponents(*root, false, visitor))
                return true;
        }
    }
    return false;
}

// --- Components ---

Component* Node::Adopt(Component* component, const ClassInfo* info, bool passErrors) {
    component->node_ = this;
    // The order numbers must be set before `Enlist`, because the hook lists are sorted by them.
    // Without class info the component keeps those it has.
    if (info) {
        component->setupOrder_ = info->SetupOrder();
        component->frameOrder_ = info->FrameOrder();
    }
    components_.push_back(component);
    Life& life = Life::Current();
    if (GetScene())
        life.Enlist(*component);
    life.Wake(*component, passErrors);
    return component;
}

static Component* MakeComponent(const ClassInfo& info) {
    // Checked before the object is made, so the cast below holds and a refusal leaves nothing to
    // free.
    if (!info.IsComponent())
        throw ArgumentError(info.FullName() + " is no component");
    return static_cast<Component*>(info.Make());
}

Component* Node::Add(const ClassInfo& info) {
    return Adopt(MakeComponent(info), &info);
}

Component* Node::AddOrThrow(const ClassInfo& info) {
    Component* component = MakeComponent(info);
    try {
        return Adopt(component, &info, true);
    } catch (...) {
        // The component is already in the node's list when a hook throws, so it is taken out
        // before the same exception goes on to the caller.
        DestroyNow(component);
        throw;
    }
}

}  // namespace Engine
