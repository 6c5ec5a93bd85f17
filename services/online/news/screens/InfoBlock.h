#pragma once

#include <string>

#include "engine/assets/Template.h"
#include "ui/texts/markdown/Blocks.h"
#include "ui/toolkit/drawing/SpriteText.h"

namespace Corvane::Interface::NewsFeed {

/// A paragraph, a headline or a row of a list on an item's page. It knows its height before it is
/// shown.
class InfoBlock : public Control {
    ENGINE_CLASS(InfoBlock)

public:
    Engine::Ref<SpriteText> text;

    virtual void Init(const Markdown::IBlock& block);

    /// Both the width and the height that it needs then, in points.
    void UpdateSize(float width);
    float TextHeight() const;
    /// After a change of style or size.
    void UpdateTextMaterial();

private:
    bool isMaterialSet_ = false;
};

/// A row of a numbered list.
class OrderedListBlock : public InfoBlock {
    ENGINE_CLASS(OrderedListBlock)

public:
    void Init(const Markdown::IBlock& block) override;

private:
    Engine::Ref<SpriteText> number_;
};

/// Which template shows which block.
namespace BlockProvider {
/// "HeaderBlock2"; empty for a kind that nobody knows.
std::string TemplateName(const Markdown::IBlock& block);
/// Null when there is none.
Engine::Ref<Engine::Template> Template(const Markdown::IBlock& block);
}  // namespace BlockProvider

/// The words of links in the colour of links.
std::string HightlightHrefs(const std::string& text);

}  // namespace Corvane::Interface::NewsFeed
