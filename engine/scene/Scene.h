#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

class Node;

/// Root nodes that came together and leave together. `Scenes` makes them from files.
class Scene {
public:
    const std::string& Name() const { return name_; }
    const std::vector<Node*>& Roots() const { return roots_; }

    /// Adds a scene behind the others and runs the hooks of the detached trees it is made of.
    static Scene& Open(std::string name, const std::vector<Node*>& roots = {});
    /// Ends all of its nodes inside the call.
    static void Close(Scene& scene);

    /// Those opened, in this order, and last the scene of the nodes that survive scene changes.
    static std::vector<Scene*> All();
    /// The first one of this name that is open; null when there is none.
    static Scene* Find(std::string_view name);
    /// Where new root nodes go: the scene that has been open longest. Without any open scene, one
    /// that survives scene changes.
    static Scene& Active();

private:
    friend class Life;
    friend class Node;

    explicit Scene(std::string name) : name_(std::move(name)) {}

    std::string name_;
    std::vector<Node*> roots_;
};

}  // namespace Engine
