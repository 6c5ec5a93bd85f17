#pragma once

#include "ui/menu/TextRow.h"

namespace Corvane::Interface::Menu {

/// A text with a link in it. A tap anywhere on the row opens the link.
class LinkItem : public TextRow {
public:
    /// The three texts are keys and may be empty. No colour key: that of the interface.
    LinkItem(std::string name, const std::string& beforeLink, const std::string& link,
             const std::string& afterLink, std::string url, std::string linkColorTag);

    /// With the present year in place of "%YEAR%".
    static std::string WithYear(std::string text);

    void Init(IMenuController& controller, IMenuBuilder& builder, Engine::Node* parent) override;

protected:
    std::string BuildText() const override;
    std::string ColorKey() const override { return linkColorTag_; }

private:
    std::string beforeLink_, link_, afterLink_;  // As people read them
    std::string url_;
    std::string linkColorTag_;
};

}  // namespace Corvane::Interface::Menu
