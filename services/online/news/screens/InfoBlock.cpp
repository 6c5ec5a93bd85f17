/*
 * Turns one Markdown block into a control whose height can be measured while it is hidden.
 * BlockProvider picks the template by the block's type and Init fills in the text.
 * UpdateTextMaterial then applies style and material, and UpdateSize, which comes after it, fixes
 * the width and reads the height.
 */
#include "services/online/news/screens/InfoBlock.h"

#include <fmt/format.h>

#include "engine/assets/Resources.h"
#include "engine/scene/Node.h"
#include "ui/toolkit/controls/Styles.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Interface::NewsFeed {

ENGINE_REGISTER(InfoBlock, "Corvane.Interface.NewsFeed.InfoBlock")
void InfoBlock::Describe(Engine::ClassBuilder<InfoBlock>& c) {
    c.Field("text", &InfoBlock::text);
}

ENGINE_REGISTER(OrderedListBlock, "Corvane.Interface.NewsFeed.OrderedListBlock")
void OrderedListBlock::Describe(Engine::ClassBuilder<OrderedListBlock>& c) {
    c.Field("number", &OrderedListBlock::number_);
}

void InfoBlock::Init(const Markdown::IBlock& block) {
    text->SetText(HightlightHrefs(block.Text()));
}

void OrderedListBlock::Init(const Markdown::IBlock& block) {
    InfoBlock::Init(block);
    // The cast to a reference throws for another kind of block, so this control belongs only in
    // the template that TemplateName gives to ordered lists.
    const auto& row = dynamic_cast<const Markdown::OrderedListBlock&>(block);
    number_->SetText(fmt::format("{}.", row.Index()));
}

void InfoBlock::UpdateSize(float width) {
    // The width comes first because the height depends on how the lines break. A width of 320 with
    // borders of 16 on both sides leaves 288 for the text.
    text->SetExpectedWidth(width - text->BorderMin.x - text->BorderMax.x);
    DesignSize = {width, TextHeight()};
}

float InfoBlock::TextHeight() const {
    return EvenSize(text->DesignSize.y + text->BorderMin.y + text->BorderMax.y);
}

void InfoBlock::UpdateTextMaterial() {
    if (!isMaterialSet_) {
        isMaterialSet_ = true;
        // Made once for each block as a copy, so the font's glyph texture is set on its own
        // material and not on the loaded one.
        const auto material = Engine::Make<Engine::Material>(
            *Engine::Resources::Load<Engine::Material>("Materials/TaggedTextWithAlpha"));
        material->SetMainTexture(text->Font()->font->GlyphTexture());
        text->SetTextMaterial(material);
    }
    UIUtils::ApplyStyles(GetNode());
    text->LayoutText();
    // Stands after LayoutText, so that the layout cannot overwrite the 0.
    if (text->Text().empty())
        text->DesignSize.y = 0;
}

// A new kind of block needs a branch here and a template of that name in the Blocks folder;
// otherwise CreateNewsBlocks logs an error and leaves the block out.
std::string BlockProvider::TemplateName(const Markdown::IBlock& block) {
    if (dynamic_cast<const Markdown::TextBlock*>(&block))
        return "TextBlock";
    if (const auto* header = dynamic_cast<const Markdown::HeaderBlock*>(&block))
        return fmt::format("HeaderBlock{}", header->Level());
    if (dynamic_cast<const Markdown::OrderedListBlock*>(&block))
        return "OrderedListBlock";
    if (dynamic_cast<const Markdown::UnorderedListBlock*>(&block))
        return "UnorderedListBlock";
    return "";
}

Engine::Ref<Engine::Template> BlockProvider::Template(const Markdown::IBlock& block) {
    return Engine::Resources::Load<Engine::Template>("Templates/Interface/NewsFeed/Blocks/" +
                                                     TemplateName(block));
}

std::string HightlightHrefs(const std::string& text) {
    return UIUtils::ColorizeHrefs(
        text, [](const std::string&) { return Styles::Instance().ColorByKey("linkColor"); });
}

}  // namespace Corvane::Interface::NewsFeed
