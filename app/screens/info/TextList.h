#pragma once

#include <functional>
#include <string>

#include "app/screens/info/SectionList.h"
#include "ui/toolkit/drawing/SpriteText.h"

namespace Corvane::Interface {

/// A text of any length that scrolls, and perhaps a line below it that opens a link. Texts are
/// written at the next layout.
class TextList : public SectionList {
    ENGINE_CLASS(TextList)

public:
    /// A row was tapped.
    std::function<void()> OnItemClickAction;

    void SetText(const std::string& text);
    /// The link; empty: no line.
    void SetCopyright(const std::string& link);
    /// The line shows the words for "read more" instead of the link itself.
    void SetShowReadMore(bool show);

    SpriteText& ContentText();
    SpriteText& CopyrightText();

    int ItemCount(int section) override;
    Control* CreateItem(int section, int index) override;
    bool WillItemDestroy(Control*, int, int) override { return false; }
    float GetItemSpace(int section, int index) override;
    void OnItemClick(int section, int index) override;

    void OnLayout() override;

private:
    SpriteText* MakeRow(const char* templateName, const char* name);
    void WriteTexts();
    void HideCopyright();

    Engine::Ref<SpriteText> contentText_, copyrightText_;
    Engine::Subscription openHref_;
    std::string contentString_, copyrightLink_;
    bool showReadMore_ = true;
    bool shouldUpdateTexts_ = false;
    Engine::Vector2 prevSize_;
};

}  // namespace Corvane::Interface
