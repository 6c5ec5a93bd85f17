#pragma once

#include <string>

#include "ui/menu/MenuRow.h"
#include "ui/toolkit/widgets/ListItem.h"

namespace Corvane::Interface::Menu {

/// A setting that is on or off. It follows changes that come from elsewhere, and has another look
/// while nobody can change it.
class SwitcherMenuItem : public MenuRow {
public:
    /// `text` and `comment` are text keys, `name` is the setting. No comment: empty.
    SwitcherMenuItem(std::string text, std::string name, std::string comment)
        : MenuRow(std::move(name)), text_(std::move(text)), comment_(std::move(comment)) {}

    void Init(IMenuController& controller, IMenuBuilder& builder, Engine::Node* parent) override;
    void Update(IMenuController& controller, Engine::Node* parent) override;
    Interface::Control* Control() const override { return CurrentItem(); }
    void SetIsEnabled(bool enabled) override { isEnabled_ = enabled; }

protected:
    float Height() const override;

private:
    ListItem* Create(IMenuBuilder& builder, Engine::Node* parent, bool isEnabled) const;
    ListItem* CurrentItem() const { return isEnabled_ ? enabledItem_.Get() : DisabledItem(); }
    /// Made when it is first needed.
    ListItem* DisabledItem() const;

    std::string text_;
    std::string comment_;
    bool isEnabled_ = true;
    Engine::Ref<ListItem> enabledItem_;
    mutable Engine::Ref<ListItem> disabledItem_;
};

}  // namespace Corvane::Interface::Menu
