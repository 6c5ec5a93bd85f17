#include "ui/menu/MenuBuilder.h"

#include "engine/assets/Resources.h"
#include "engine/assets/Template.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "foundation/texts/ExceptionText.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Interface::Menu {

using Engine::Node;

void IMenuBuilder::Refuse(Node* node, const std::string& path, const std::type_info& wanted) {
    Engine::Destroy(node);
    UIUtils::ThrowWrongClass(path, wanted);
}

MenuBuilder& MenuBuilder::Instance() {
    return Engine::Application::Shared<MenuBuilder>();
}

MenuBuilder::MenuBuilder() : cache_(Node::Create("MenuBuilderCache")) {
    cache_->SetActive(false);
    cache_->KeepAcrossLoads();
    for (const char* name : {"ListItem", "Switcher", "SwitcherDisabled", "Menu/Icons/Icon"})
        Keep(std::string("Templates/Interface/") + name);
}

void MenuBuilder::Keep(const std::string& path) {
    if (!Engine::Resources::Library().Contains(path))
        return;
    try {
        Node* node =
            Engine::Instantiate(Engine::Resources::Load<Engine::Template>(path), cache_.Get());
        if (Control* control = Control::GetComponent(node))
            control->Layout(nullptr);
        kept_[path] = node;
    } catch (...) {
        Engine::Log::Warning("MenuBuilder: " + path + ": " + CurrentExceptionText("\n"));
    }
}

Node* MenuBuilder::MakeNode(const std::string& path, Node* parent) {
    const auto kept = kept_.find(path);
    Node* node = kept != kept_.end() && kept->second
                     ? Engine::Instantiate(kept->second.Get(), parent)
                     : Engine::Instantiate(Engine::Resources::Load<Engine::Template>(path), parent);
    if (!node)
        throw Engine::ArgumentError("there is no template " + path);
    return node;
}

}  // namespace Corvane::Interface::Menu
