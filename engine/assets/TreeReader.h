#pragma once

#include <deque>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

#include "engine/assets/FileFields.h"
#include "engine/assets/Template.h"
#include "engine/core/Json.h"

namespace Engine {

/// Builds the nodes of a scene or template file, a little at a time. Nothing of them lives yet.
/// Faults become error lines, and the rest is built.
class TreeReader : public FileFields {
public:
    enum class Kind {
        Scene,    ///< an object with a list "nodes"
        Template  ///< one node
    };

    TreeReader(AssetLibrary& library, std::string file, Json json, Kind kind);
    ~TreeReader() override;

    /// Makes one more node or fills one more component; false when all are done.
    bool Step();
    /// 0…1
    float Progress() const;

    /// The result, once; without these calls the nodes end with the reader.
    std::vector<Node*> TakeRoots();
    Ref<Template> TakeTemplate();

    /// Also "/A/B" from the top of the file, "./A" from the node itself and "." for itself.
    Ref<Object> Find(const std::string& text, const WantedType& wanted) override;

private:
    struct NodePlan {
        const Json* json;
        Node* parent;
        Node* merged;  // Came with a template; null for a new node.
    };
    struct ComponentPlan {
        const Json* json;
        Component* component;
        const ClassInfo* info;
    };

    void BuildNode(const NodePlan& plan);
    Node* MakeNode(const Json& json, Node* parent);
    Node* CopyTemplate(const std::string& path, const std::optional<std::string>& name,
                       Node* parent);
    void ReadValue(Node& node, const std::string& key, const Json& value, bool merged);
    void PlanChildren(Node& node, const Json& list);
    void PlanComponents(Node& node, const Json& list);
    void ReplaceBase(std::vector<Component*>& open, Component& component, const ClassInfo& info);
    void InheritLayers(Node& node);
    void FillComponent(const ComponentPlan& plan);
    Node* FindNode(std::string_view path) const;

    const Json json_;
    const Kind kind_;
    std::vector<Ref<Node>> roots_;
    std::unordered_set<const Node*> ownLayers_;
    std::deque<NodePlan> nodes_;
    std::vector<ComponentPlan> components_;
    size_t built_ = 0;
    size_t filled_ = 0;
    Node* current_ = nullptr;  // Whose component is being filled.
};

}  // namespace Engine
