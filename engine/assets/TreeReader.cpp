/*
 * Builds the node tree of a scene or template file in small steps, so that a caller can spread the
 * work over frames. Step first takes nodes from a queue, and each node appends its children to it;
 * when the queue is empty, layers are handed down, and then the components are filled one per
 * step. Filling comes last because fields may refer to any node or component of the file. Faults
 * are reported through Within and cost only the value they occur in. When Step returns false,
 * TakeRoots or TakeTemplate hands the tree over.
 */
#include "engine/assets/TreeReader.h"

#include <fmt/format.h>

#include "engine/assets/Resources.h"
#include "engine/assets/TreeCopy.h"
#include "engine/core/ValueFields.h"
#include "engine/scene/Layers.h"

namespace Engine {

namespace {

const std::string& TextOf(const Json& value) {
    if (!value.is_string())
        ThrowUnexpected("a text", value);
    return value.get_ref<const std::string&>();
}

/// References stay as they are.
class SameObjects : public ObjectCopies {
public:
    Object* CopyOf(const Object*) const override { return nullptr; }
};

}  // namespace

TreeReader::TreeReader(AssetLibrary& library, std::string file, Json json, Kind kind)
    : FileFields(library, std::move(file)), json_(std::move(json)), kind_(kind) {
    if (kind == Kind::Template) {
        // Points into the member, not the parameter that was moved from. The plans keep such
        // pointers, so `json_` must stay unchanged until the last step.
        nodes_.push_back({&json_, nullptr, nullptr});
        return;
    }
    const auto nodes = json_.find("nodes");
    if (nodes == json_.end() || !nodes->is_array())
        throw FormatError("expected an object with a list \"nodes\"");
    for (const Json& node : *nodes)
        nodes_.push_back({&node, nullptr, nullptr});
}

// Ends what nobody took, such as a load that is dropped halfway.
TreeReader::~TreeReader() {
    for (const Ref<Node>& root : roots_)
        DestroyNow(root.Get());
}

bool TreeReader::Step() {
    if (!nodes_.empty()) {
        // Copied and removed before the call, since BuildNode appends children to the same queue.
        const NodePlan plan = nodes_.front();
        nodes_.pop_front();
        BuildNode(plan);
        ++built_;
        // Runs once, after the last node, when it is known which nodes have a layer of their own.
        if (nodes_.empty())
            for (const Ref<Node>& root : roots_)
                InheritLayers(*root);
        return true;
    }
    if (filled_ == components_.size())
        return false;
    FillComponent(components_[filled_]);
    ++filled_;
    return true;
}

// The total grows as nodes bring children, so the value can fall: one of two nodes built gives
// 0.5, and if the second brings three children, it is 2 / 5 = 0.4.
float TreeReader::Progress() const {
    const float total = built_ + nodes_.size() + components_.size();
    return total == 0 ? 1 : (built_ + filled_) / total;
}

// The list is emptied, so the destructor spares these nodes and the caller must end them.
std::vector<Node*> TreeReader::TakeRoots() {
    std::vector<Node*> roots;
    for (const Ref<Node>& root : roots_)
        roots.push_back(root.Get());
    roots_.clear();
    return roots;
}

// A template starts from a single plan without a parent, so there is one root, or none when the
// file holds no node.
Ref<Template> TreeReader::TakeTemplate() {
    const std::vector<Node*> roots = TakeRoots();
    return roots.empty() ? nullptr : Make<Template>(roots.front(), std::move(ownLayers_));
}

// --- Nodes ---

void TreeReader::BuildNode(const NodePlan& plan) {
    // Set when the node came with a template; then the file's values are laid over it and no node
    // is made.
    Node* node = plan.merged;
    if (!node) {
        SetWhere(plan.parent ? plan.parent->Path() : "");
        // On a fault `node` stays null, and the entry is skipped together with its children.
        Within("", [&] { node = MakeNode(*plan.json, plan.parent); });
        if (!node)
            return;
        if (!plan.parent)
            roots_.push_back(node);
    }
    // From here on messages name the node itself, no longer its parent.
    SetWhere(node->Path());
    // Each key has its own Within, so a bad value doesn't keep the others from being read.
    for (const auto& [key, value] : plan.json->items())
        Within(key, [&, &key = key, &value = value] { ReadValue(*node, key, value, plan.merged); });
}

Node* TreeReader::MakeNode(const Json& json, Node* parent) {
    if (!json.is_object())
        ThrowUnexpected("a node", json);
    std::optional<std::string> name;
    if (json.contains("name"))
        Within("name", [&] { name = TextOf(json["name"]); });
    Node* node = nullptr;
    // If the template can't be had, a plain node is made below, so the entry's other values and
    // children still have a place.
    if (json.contains("from"))
        Within("from", [&] { node = CopyTemplate(TextOf(json["from"]), name, parent); });
    if (node)
        return node;
    return parent ? Node::Create(name.value_or(""), parent)
                  : Node::CreateDetached(name.value_or(""));
}

// Without a name in the file the copy keeps the name of the template's root.
Node* TreeReader::CopyTemplate(const std::string& path, const std::optional<std::string>& name,
                               Node* parent) {
    const auto original = FileFields::Find(path, WantedType::Of<Template>()).As<Template>();
    const Node& root = original->Root();
    const TreeCopy copy(root, name.value_or(root.Name()), parent);
    // The template's set holds its own nodes, so it is translated to the copies. Otherwise
    // InheritLayers would overwrite their layers.
    for (const Node* node : original->OwnLayers())
        ownLayers_.insert(static_cast<Node*>(copy.CopyOf(node)));
    return &copy.Root();
}

void TreeReader::ReadValue(Node& node, const std::string& key, const Json& value, bool merged) {
    // Values are read into a local first, so a fault leaves the node's placement as it was.
    if (key == "position") {
        Vector3 position;
        Engine::ReadValue(position, value);
        node.SetLocalPosition(position);
    } else if (key == "rotation") {
        Quaternion rotation;
        Engine::ReadValue(rotation, value);
        node.SetLocalRotation(rotation);
    } else if (key == "scale") {
        Vector3 scale;
        Engine::ReadValue(scale, value);
        node.SetLocalScale(scale);
    } else if (key == "layer") {
        // Anything but a text becomes -1 and gets the same message as an unknown name; layer
        // numbers are not accepted.
        const int layer = value.is_string() ? Layers::Number(TextOf(value)) : -1;
        if (layer < 0)
            ThrowUnexpected("the name of a layer", value);
        node.SetLayer(layer);
        // Noted so that InheritLayers leaves this layer alone, even if it equals the parent's.
        ownLayers_.insert(&node);
    } else if (key == "active") {
        if (!value.is_boolean())
            ThrowUnexpected("true or false", value);
        node.SetActive(value.get<bool>());
    } else if (key == "components") {
        PlanComponents(node, value);
    } else if (key == "children") {
        PlanChildren(node, value);
    } else if (key == "from" && merged) {
        throw FormatError("the template has this node already");
    } else if (key != "name" && key != "from") {
        throw FormatError("unknown field");
    }
}

// Only plans the children; they are built in later steps. If a template brought a child "Wing",
// the first entry named "Wing" changes that child, and a second one makes a new node.
void TreeReader::PlanChildren(Node& node, const Json& list) {
    if (!list.is_array())
        ThrowUnexpected("a list of nodes", list);
    // All that are there now came with a template. Each takes the values of one node of the file.
    std::vector<Node*> open;
    for (int i = 0; i < node.ChildCount(); ++i)
        open.push_back(node.Child(i));
    for (const Json& json : list) {
        const Json name = json.is_object() ? json.value("name", Json()) : Json();
        // An entry without a name compares as null, which equals no text, so it always becomes a
        // new node.
        const auto same =
            std::ranges::find_if(open, [&](const Node* child) { return name == child->Name(); });
        Node* merged = nullptr;
        if (same != open.end()) {
            merged = *same;
            open.erase(same);
        }
        // Appended at the end, so a parent is built before its children and siblings keep the
        // order of the file.
        nodes_.push_back({&json, &node, merged});
    }
}

void TreeReader::PlanComponents(Node& node, const Json& list) {
    if (!list.is_array())
        ThrowUnexpected("a list of components", list);
    // A separate list of the components that no entry has claimed yet. Adding or destroying
    // components on the node doesn't disturb it.
    std::vector<Component*> open = node.Components();
    for (const Json& json : list) {
        const std::string name = json.is_object() ? FieldValues::ClassName(json) : "";
        Within(name, [&] {
            const ClassInfo* info = Classes::Find(name);
            if (!info || !info->IsComponent())
                throw FormatError(name.empty() ? "expected a component with its \"class\""
                                               : "unknown class");
            // Only the exact class counts here; a base class is handled by ReplaceBase.
            const auto same = std::ranges::find_if(open, [&](const Component* component) {
                return Classes::Find(typeid(*component)) == info;
            });
            Component* component = same != open.end() ? *same : node.Add(*info);
            if (same != open.end())
                open.erase(same);
            else
                ReplaceBase(open, *component, *info);
            // Only noted for now, since the fields may refer to nodes that are still in the queue.
            components_.push_back({&json, component, info});
        });
    }
}

/// A component of a derived class takes the place and the values of the template's one.
void TreeReader::ReplaceBase(std::vector<Component*>& open, Component& component,
                             const ClassInfo& info) {
    // Looks only among unclaimed components, so one that already has a plan is never destroyed.
    const auto base = std::ranges::find_if(open, [&](const Component* other) {
        const ClassInfo* otherInfo = Classes::Find(typeid(*other));
        return otherInfo && info.DerivesFrom(*otherInfo);
    });
    if (base == open.end())
        return;
    // The base class lists the fields, so just the shared part is copied. The file's values come
    // later and win. This must precede DestroyNow, which ends the source.
    for (const auto& field : Classes::Find(typeid(**base))->Fields())
        field->Copy(*base, &component, SameObjects());
    DestroyNow(*base);
    open.erase(base);
}

// Works from the top down, so a child's layer is settled before its own children take it. If only
// the root and a grandchild have layers of their own, the child between gets the root's, and nodes
// below the grandchild get the grandchild's.
void TreeReader::InheritLayers(Node& node) {
    for (int i = 0; i < node.ChildCount(); ++i) {
        Node& child = *node.Child(i);
        if (!ownLayers_.contains(&child))
            child.SetLayer(node.Layer());
        InheritLayers(child);
    }
}

// --- Fields ---

void TreeReader::FillComponent(const ComponentPlan& plan) {
    // Paths such as "." and "./Wing" start from this node while the fields are read.
    current_ = plan.component->GetNode();
    SetWhere(current_->Path());
    Within(plan.info->FullName(), [&] { ReadFields(plan.component, *plan.info, *plan.json); });
}

Ref<Object> TreeReader::Find(const std::string& text, const WantedType& wanted) {
    // "./Wing" is a file of the same library when an asset is wanted, and otherwise a node below
    // the current one.
    if (wanted.isAsset || !(text.starts_with('/') || text.starts_with('.')))
        return FileFields::Find(text, wanted);
    Node* node = FindNode(text);
    if (!node)
        throw FormatError(fmt::format("no node \"{}\"", text));
    if (wanted.fits(*node))
        return node;
    // The first component that fits is taken, in the node's order.
    for (Component* component : node->Components())
        if (wanted.fits(*component))
            return component;
    throw FormatError(fmt::format("no {} on the node \"{}\"", Classes::NameOf(wanted.type), text));
}

// "/Ship/Wing" looks for a root "Ship" and then for "Wing" below it. In a template whose root is
// "Ship", "/Wing" finds the same node, and "/" means the root itself.
Node* TreeReader::FindNode(std::string_view path) const {
    if (path == ".")
        return current_;
    if (path.starts_with("./"))
        return current_->Find(path.substr(2));
    path.remove_prefix(1);
    // Without a further slash find gives npos, and the whole rest is the name of a root.
    const size_t slash = std::min(path.find('/'), path.size());
    // Roots may share a name, so the search goes on when the first one has no such node below it.
    for (const Ref<Node>& root : roots_) {
        if (root->Name() != path.substr(0, slash))
            continue;
        Node* node = slash == path.size() ? root.Get() : root->Find(path.substr(slash + 1));
        if (node)
            return node;
    }
    // The top of a template is one node, which may be left out.
    if (kind_ == Kind::Template)
        return path.empty() ? roots_.front().Get() : roots_.front()->Find(path);
    return nullptr;
}

}  // namespace Engine
