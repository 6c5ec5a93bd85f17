#include "ui/menu/MenuUtils.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <map>

#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/runtime/Application.h"
#include "ui/menu/AlternateIconsMenuItem.h"
#include "ui/menu/CopyrightMenuItem.h"
#include "ui/menu/LinkItem.h"
#include "ui/menu/MenuLinks.h"
#include "ui/menu/RateMenuItem.h"
#include "ui/menu/SimpleMenuItem.h"
#include "ui/menu/SliderMenuItem.h"
#include "ui/menu/StateMenuItem.h"
#include "ui/menu/SwitcherMenuItem.h"
#include "ui/menu/TabControlMenuItem.h"
#include "ui/menu/TextItem.h"
#include "ui/menu/WebItem.h"
#include "ui/texts/Localization.h"

namespace Corvane::Interface::Menu::MenuUtils {

namespace {

std::string Word(const Json& row, const char* key) {
    return GetString(row, key).value_or("");
}

/// "true" in any case, with white space around it.
bool IsTrue(std::string text) {
    std::erase_if(text, [](unsigned char c) { return std::isspace(c); });
    return std::ranges::equal(text, std::string_view("true"), [](unsigned char c, char wanted) {
        return std::tolower(c) == wanted;
    });
}

/// One of our other programs that this machine doesn't have, by its place in their list.
std::shared_ptr<IMenuItem> MakeAppItem(const Json& row) {
    const std::string text = Word(row, "index");
    int index = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), index);
    if (error != std::errc() || end != text.data() + text.size() || index < 1)
        return nullptr;
    const auto app = MenuLinks::Current().OurApp(index - 1);
    if (!app || !SimpleMenuItem::IsIconAvailable(app->IconName))
        return nullptr;
    return std::make_shared<SimpleMenuItem>(ActionRow{
        .text = app->Title, .icon = app->IconName, .action = "OpenMarket", .parameter = app->Name});
}

template <class T>
std::shared_ptr<IMenuItem> Make(const Json&) {
    return std::make_shared<T>();
}

template <class T>
std::shared_ptr<IMenuItem> MakeNamed(const Json& row) {
    return std::make_shared<T>(Word(row, "name"));
}

using Maker = std::shared_ptr<IMenuItem> (*)(const Json&);

const std::map<std::string, Maker, std::less<>> Makers{
    {"location", Make<LocationMenuItem>},
    {"language", Make<LanguageMenuItem>},
    {"reminder",
     [](const Json& row) -> std::shared_ptr<IMenuItem> {
         return std::make_shared<ReminderMenuItem>(Word(row, "icon"));
     }},
    {"link",
     [](const Json& row) -> std::shared_ptr<IMenuItem> {
         return std::make_shared<LinkItem>(Word(row, "name"), Word(row, "beforeLink"),
                                           Word(row, "link"), Word(row, "afterLink"),
                                           Word(row, "url"), Word(row, "linkColorTag"));
     }},
    {"web",
     [](const Json& row) -> std::shared_ptr<IMenuItem> {
         return std::make_shared<WebItem>(Word(row, "url"), Word(row, "name"),
                                          GetBool(row, "local"), GetBool(row, "request"));
     }},
    {"slider", MakeNamed<SliderMenuItem>},
    {"rangeSlider",
     [](const Json& row) -> std::shared_ptr<IMenuItem> {
         return std::make_shared<RangeSliderMenuItem>(Word(row, "name"),
                                                      GetBool(row, "useTemplateHeight"));
     }},
    {"tabControl", MakeNamed<TabControlMenuItem>},
    {"rateItem",
     [](const Json& row) -> std::shared_ptr<IMenuItem> {
         return std::make_shared<RateMenuItem>(Word(row, "text"), Word(row, "textColorTag"));
     }},
    {"appItem", MakeAppItem},
    {"item",
     [](const Json& row) -> std::shared_ptr<IMenuItem> {
         return std::make_shared<SimpleMenuItem>(ActionRow::Read(row));
     }},
    {"itemAlternateIcons",
     [](const Json& row) -> std::shared_ptr<IMenuItem> {
         return std::make_shared<AlternateIconsMenuItem>(ActionRow::Read(row),
                                                         Word(row, "comment"));
     }},
    {"switcher",
     [](const Json& row) -> std::shared_ptr<IMenuItem> {
         return std::make_shared<SwitcherMenuItem>(Word(row, "text"), Word(row, "name"),
                                                   Word(row, "comment"));
     }},
    {"text",
     [](const Json& row) -> std::shared_ptr<IMenuItem> {
         return std::make_shared<TextItem>(Word(row, "name"), Word(row, "text"));
     }},
    {"copyright", [](const Json& row) -> std::shared_ptr<IMenuItem> {
         return std::make_shared<CopyrightMenuItem>(Word(row, "text"));
     }}};

}  // namespace

Creator& CustomCreator() {
    static auto& creator = Engine::Application::PerRun<Creator>();
    return creator;
}

std::string Text(const std::string& key) {
    return Localization::Localize(key, LocalizationTag);
}

std::optional<std::string> GetString(const Json& row, const std::string& key) {
    const auto value = row.find(key);
    if (value == row.end() || !value->is_string())
        return std::nullopt;
    return value->get<std::string>();
}

bool GetBool(const Json& row, const std::string& key) {
    const auto value = row.find(key);
    if (value == row.end())
        return false;
    if (value->is_boolean())
        return value->get<bool>();
    if (value->is_number())
        return value->get<double>() != 0;
    return value->is_string() && IsTrue(value->get<std::string>());
}

std::shared_ptr<IMenuItem> CreateItem(const Json& row) {
    const std::string type = Word(row, "type");
    if (const Creator creator = CustomCreator())
        if (auto item = creator(type, row))
            return item;
    const auto maker = Makers.find(type);
    if (maker == Makers.end())
        throw Engine::ArgumentError("Unknown item type '" + type + "' in menu descriprion");
    return maker->second(row);
}

}  // namespace Corvane::Interface::Menu::MenuUtils
