#pragma once

#include <map>
#include <string>

#include "ui/menu/IMenuBuilder.h"

namespace Corvane::Interface::Menu {

/// Copies the templates that nearly every row needs from nodes that it keeps ready: a copy of a
/// living node costs less, and what was set on that node comes along.
class MenuBuilder : public IMenuBuilder {
public:
    /// The shared one, made at the first question of each run.
    static MenuBuilder& Instance();

    MenuBuilder();

protected:
    Engine::Node* MakeNode(const std::string& path, Engine::Node* parent) override;

private:
    void Keep(const std::string& path);

    Engine::Ref<Engine::Node> cache_;  // inactive, over all scenes
    std::map<std::string, Engine::Ref<Engine::Node>> kept_;
};

}  // namespace Corvane::Interface::Menu
