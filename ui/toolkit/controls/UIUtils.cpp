/*
 * Copies style values into the controls of a node tree and makes new trees from templates in that
 * style. The lookups come in as functions, so the recursive helpers work with any table;
 * ApplyStyles ties them to the shared Styles. A new tree is copied and styled first and only then
 * put below a parent. Values are written once: after a change of mode a tree keeps its old ones
 * until it is styled again.
 */
#include "ui/toolkit/controls/UIUtils.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/assets/Template.h"
#include "engine/core/Errors.h"
#include "foundation/Utils.h"
#include "ui/toolkit/controls/Styles.h"
#include "ui/toolkit/drawing/Colored.h"
#include "ui/toolkit/drawing/SpriteText.h"

namespace Corvane::Interface::UIUtils {

namespace {

// Cut off, not rounded: 0.999 is "fe".
std::string OpeningColorTag(const Engine::Color& color) {
    // Channels must lie from 0 to 1 to give two digits each: 1.5 would become 382, which is "17e".
    const auto channel = [](float value) { return static_cast<int>(value * 255); };
    return fmt::format("<color=#{:02x}{:02x}{:02x}{:02x}>", channel(color.r), channel(color.g),
                       channel(color.b), channel(color.a));
}

}  // namespace

void ColorizeRecursively(Engine::Node* node, const ColorByKeyFunction& colorByKey) {
    if (!node)
        return;
    for (Colored* colored : node->GetAllInChildren<Colored>(true)) {
        // Without a tag the control keeps the colour it has.
        if (!colored->colorTag.empty())
            colored->color = colorByKey(colored->colorTag);
    }
}

void ChangeFontRecursively(Engine::Node* node, const FontSizeByKeyFunction& fontSizeByKey) {
    if (!node)
        return;
    for (SpriteText* text : node->GetAllInChildren<SpriteText>(true)) {
        if (!text->characterSizeTag.empty())
            text->SetBaseCharacterSize(static_cast<float>(fontSizeByKey(text->characterSizeTag)));
    }
}

void ChangeStyleRecursively(Engine::Node* node, const ColorByKeyFunction& colorByKey,
                            const FontSizeByKeyFunction& fontSizeByKey) {
    ColorizeRecursively(node, colorByKey);
    ChangeFontRecursively(node, fontSizeByKey);
}

void ApplyStyles(Engine::Node* node) {
    const Styles& styles = Styles::Instance();
    // The lambdas pick the overloads that log a missing key. They hold `styles` by reference,
    // which is enough because they are used only during this call.
    ChangeStyleRecursively(
        node, [&](const std::string& key) { return styles.ColorByKey(key); },
        [&](const std::string& key) { return styles.FontSizeByKey(key); });
}

Engine::Node* MakeStyledNode(const std::string& templateName) {
    Engine::Node* node = Engine::Instantiate(Utils::LoadTemplate(templateName));
    if (!node)
        throw Engine::ArgumentError("there is no template " + templateName);
    ApplyStyles(node);
    return node;
}

Engine::Node* AddStyled(Engine::Node& parent, const std::string& templateName) {
    Engine::Node* node = MakeStyledNode(templateName);
    node->SetParent(&parent, false);
    // The whole copy changes layer, not just its root, so no node keeps the one from its template.
    Utils::SetLayerRecursively(node, parent.Layer());
    return node;
}

void ThrowWrongClass(const std::string& templateName, const std::type_info& wanted) {
    throw Engine::ArgumentError(
        fmt::format("{} has no {}", templateName, Engine::Classes::NameOf(wanted)));
}

std::string ColorizeHrefs(const std::string& text, const ColorByKeyFunction& colorByKey) {
    // Asked for once, even when the text has no link.
    const std::string opening = OpeningColorTag(colorByKey(HREF_COLOR_TAG));
    constexpr std::string_view LinkEnd = "</a>";
    std::string colored;
    size_t at = 0;
    while (at < text.size()) {
        // A mark that isn't found counts as lying at the end of the text. So the nearer one is
        // handled first, and equal positions mean that neither is left.
        const size_t begin = std::min(text.find("<a ", at), text.size());
        const size_t end = std::min(text.find(LinkEnd, at), text.size());
        if (begin < end) {
            const size_t close = text.find('>', begin);
            // A link start that is never closed ends the loop, and the rest is copied unchanged
            // below.
            if (close == text.npos)
                break;
            colored.append(text, at, close + 1 - at).append(opening);
            at = close + 1;
        } else if (end < begin) {
            colored.append(text, at, end - at).append("</color>").append(LinkEnd);
            at = end + LinkEnd.size();
        } else {
            break;
        }
    }
    return colored.append(text, at);
}

}  // namespace Corvane::Interface::UIUtils
