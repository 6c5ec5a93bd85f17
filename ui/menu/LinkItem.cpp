#include "ui/menu/LinkItem.h"

#include "engine/runtime/Application.h"
#include "engine/runtime/Clock.h"
#include "foundation/device/Versions.h"
#include "foundation/texts/StringExtensions.h"
#include "ui/menu/IMenuController.h"
#include "ui/menu/MenuUtils.h"
#include "ui/texts/Localization.h"

namespace Corvane::Interface::Menu {

using StringExtensions::ReplaceAll;

namespace {

// The first of all credits also tells which build this is.
constexpr const char* WithVersion = "HELP_CREDITS_CORVANE_LABEL1";

std::string TextOf(const std::string& key) {
    return key.empty() ? "" : MenuUtils::Text(key);
}

std::string VersionLine() {
    std::string line = Localization::Localize("COMMON_VERSION", "common");
    ReplaceAll(line, "%VERSION%",
               Versions::Version().ToString() + " " + Versions::GitHash() + "\n");
    return line;
}

}  // namespace

LinkItem::LinkItem(std::string name, const std::string& beforeLink, const std::string& link,
                   const std::string& afterLink, std::string url, std::string linkColorTag)
    : TextRow(std::move(name)),
      beforeLink_((beforeLink == WithVersion ? VersionLine() : "") + TextOf(beforeLink)),
      link_(TextOf(link)),
      afterLink_(WithYear(TextOf(afterLink))),
      url_(std::move(url)),
      linkColorTag_(linkColorTag.empty() ? "MainInterface" : std::move(linkColorTag)) {
    ReplaceAll(afterLink_, "%APP_NAME%", Engine::Application::ProductName());
}

std::string LinkItem::WithYear(std::string text) {
    ReplaceAll(text, "%YEAR%", std::to_string(Engine::Clock::LocalNow().Year()));
    return text;
}

void LinkItem::Init(IMenuController& controller, IMenuBuilder& builder, Engine::Node* parent) {
    MakeRow(builder, parent).OnButtonClick.Set([&controller, url = url_](Button&) {
        controller.PerformAction("OpenUrl", url);
    });
}

std::string LinkItem::BuildText() const {
    std::string text = beforeLink_;
    const auto append = [&](const std::string& part) { text += (text.empty() ? "" : " ") + part; };
    if (!link_.empty())
        append(Colored(link_, ColorToHex(Color(), false)));
    if (!afterLink_.empty())
        append(afterLink_);
    return text;
}

}  // namespace Corvane::Interface::Menu
