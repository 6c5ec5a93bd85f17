#pragma once

#include "ui/menu/SimpleMenuItem.h"

namespace Corvane::Interface::Menu {

/// The row that opens the news, with the number of those that nobody has read yet.
class NewsFeedMenuItem : public SimpleMenuItem {
public:
    using SimpleMenuItem::SimpleMenuItem;

    void Init(IMenuController& controller, IMenuBuilder& builder, Engine::Node* parent) override;
    /// Less than 1: none is shown.
    void OnUpdateNewsCount(int count);
    /// Gets the count from there from now on.
    void Follow(Engine::Event<int>& countChanged) {
        subscription_ = countChanged.Add([this](int count) { OnUpdateNewsCount(count); });
    }

private:
    int count_ = 0;
    Engine::Ref<SpriteText> counter_;
    Engine::Subscription subscription_;
};

}  // namespace Corvane::Interface::Menu
