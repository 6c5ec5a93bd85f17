/*
 * Fills a list with at most two rows: the text, and below it a line that opens a link. The setters
 * only store values and mark the texts as out of date; OnLayout sets the widths, writes the texts
 * if they are marked, and then lets the base class lay out. Each row is built at its first use and
 * kept, so later texts go into the same controls.
 */
#include "app/screens/info/TextList.h"

#include "app/screens/main_screen/MainScreenParts.h"
#include "engine/runtime/Application.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "foundation/device/LaterServices.h"
#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/controls/UIUtils.h"
#include "ui/toolkit/widgets/Button.h"

namespace Corvane::Interface {

ENGINE_REGISTER(TextList, "Corvane.Interface.TextList")
void TextList::Describe(Engine::ClassBuilder<TextList>&) {}

namespace {

constexpr float Border = 5;  // points, left and right of both rows

/// The program knows its own schemes; the system opens web addresses only.
void OpenLink(const std::string& address) {
    const auto& openOwn = Kelvara2::MainScreenParts::Current().OpenLink;
    // The system gets the address if no handler is set or if the handler returns false.
    if (!openOwn || !openOwn(address))
        Engine::Application::OpenUrl(address);
}

}  // namespace

void TextList::SetText(const std::string& text) {
    contentString_ = text;
    shouldUpdateTexts_ = true;
}

void TextList::SetCopyright(const std::string& link) {
    copyrightLink_ = link;
    HideCopyright();
}

void TextList::SetShowReadMore(bool show) {
    showReadMore_ = show;
    HideCopyright();
}

void TextList::HideCopyright() {
    if (copyrightText_)
        copyrightText_->SetActive(false);
    shouldUpdateTexts_ = true;
}

// --- Rows ---

SpriteText* TextList::MakeRow(const char* templateName, const char* name) {
    auto* text =
        UIUtils::MakeStyled<SpriteText>(std::string("Templates/Interface/Info/") + templateName);
    Engine::Node* node = text->GetNode();
    node->SetName(name);
    node->SetParent(GetNode(), false);
    // The row has to be on the layer of the list, since the clipping panel shows what is on its
    // own layer.
    Utils::SetLayerRecursively(node, GetNode()->Layer());
    text->BorderMin.x = text->BorderMax.x = Border;
    return text;
}

SpriteText& TextList::ContentText() {
    if (!contentText_) {
        contentText_ = MakeRow("TextItem", "ContentTextItem");
        openHref_ = contentText_->OpenHref.Add(
            [](SpriteText&, const OpenHrefEventsArg& link) { OpenLink(link.Href); });
    }
    return *contentText_;
}

SpriteText& TextList::CopyrightText() {
    if (!copyrightText_) {
        copyrightText_ = MakeRow("TextItemClickable", "CopyrightTextItem");
        // The link is read at the tap, so the handler made here also serves links that are set
        // later.
        ControlExtensions::NeedChild<Button>(*copyrightText_, "Button")
            .OnButtonClick.Set([this](Button&) { OpenLink(copyrightLink_); });
    }
    return *copyrightText_;
}

int TextList::ItemCount(int /*section*/) {
    return copyrightLink_.empty() ? 1 : 2;
}

Control* TextList::CreateItem(int /*section*/, int index) {
    discreteMagnet = false;
    if (index > 1)
        return nullptr;
    return index == 0 ? &ContentText() : &CopyrightText();
}

float TextList::GetItemSpace(int /*section*/, int index) {
    // An empty text takes no space, which lets the link line move up to the top.
    if (index == 0)
        return contentString_.empty() ? 0 : ContentText().DesignSize.y;
    return copyrightLink_.empty() ? 0 : CopyrightText().DesignSize.y;
}

void TextList::OnItemClick(int /*section*/, int /*index*/) {
    if (OnItemClickAction)
        OnItemClickAction();
}

// --- Layout ---

void TextList::OnLayout() {
    const Engine::Vector2 points = Size(true);
    // The widths are set before the heights are asked for, since the wrapping of a text depends on
    // them. A list 320 points wide leaves 310.
    ContentText().SetExpectedWidth(points.x - 2 * Border);
    if (!copyrightLink_.empty())
        CopyrightText().SetExpectedWidth(points.x - 2 * Border);
    if (shouldUpdateTexts_)
        WriteTexts();
    // A new size also scrolls back to the start; a new text alone only resets the content.
    if (!(points == prevSize_)) {
        prevSize_ = points;
        ResetContent();
        ScrollToItem(0, 0, false);
    }
    ListControl::OnLayout();
}

void TextList::WriteTexts() {
    shouldUpdateTexts_ = false;
    ContentText().SetText(contentString_);
    // The line break sets the link apart from a text above it and is left out when there is none.
    // The words shown do not affect which address a tap opens.
    if (!copyrightLink_.empty())
        CopyrightText().SetText(
            (contentString_.empty() ? "" : "\n") +
            (showReadMore_ ? LaterServices::Current().Localize("READ_MORE", "") : copyrightLink_));
    ResetContent();
}

}  // namespace Corvane::Interface
