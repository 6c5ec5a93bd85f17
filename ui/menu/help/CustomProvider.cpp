/*
 * Turns numbered entries of a string table into rows, for the glossary and the "HOWTO" pages.
 * CreateList counts the entries by their title keys, then makes and initialises one item for each
 * number from 1 up to that count. As the count stands in for the highest number, a gap in the
 * numbers would leave the last entry out.
 */
#include "ui/menu/help/CustomProvider.h"

#include <fmt/format.h>

#include <algorithm>

#include "ui/menu/HowToItem.h"
#include "ui/texts/Localization.h"

namespace Corvane::CustomProvider {

using Interface::Menu::HowToItem;
using Interface::Menu::IMenuItem;
using Interface::Menu::SectionDescription;

namespace {

constexpr const char* Glossary = "menuGlossary";

// A table that isn't there counts as 0, which leads to a section without rows. An empty `begin`
// fits every key.
int CountKeys(const std::string& table, const std::string& begin, const std::string& end) {
    const StringList* texts = Localization::GetTranslations(table);
    return !texts ? 0 : static_cast<int>(std::ranges::count_if(*texts, [&](const auto& text) {
        return text.first.starts_with(begin) && text.first.ends_with(end);
    }));
}

// For the list "HOWTO_A" and number 2 the keys are "HOWTO_A_2_TITLE" and "HOWTO_A_2_TEXT".
std::shared_ptr<IMenuItem> MakeHowTo(const std::string& listName, int number) {
    const auto text = [&](const char* end) {
        return Localization::Localize(fmt::format("{}_{}_{}", listName, number, end), "howto");
    };
    return std::make_shared<HowToItem>(fmt::format("HowTo{}", number), text("TITLE"), text("TEXT"));
}

// The number has at least two digits in the keys, so 3 gives "GLOSSARY_03_TERM", but not in the
// row's name, "Glossary3".
std::shared_ptr<IMenuItem> MakeTerm(int number) {
    const auto text = [&](const char* end) {
        return Localization::Localize(fmt::format("GLOSSARY_{:02}_{}", number, end), "glossary");
    };
    return std::make_shared<HowToItem>(fmt::format("Glossary{}", number), text("TERM"),
                                       text("DESC"));
}

}  // namespace

bool Supports(const std::string& listName) {
    return listName.starts_with("HOWTO") || listName == Glossary;
}

std::vector<SectionDescription> CreateList(const std::string& listName,
                                           Interface::Menu::IMenuController& controller,
                                           Interface::Menu::IMenuBuilder& builder,
                                           Engine::Node* parent) {
    if (!Supports(listName))
        return {};
    const bool isGlossary = listName == Glossary;
    const int count =
        isGlossary ? CountKeys("glossary", "", "TERM") : CountKeys("howto", listName, "_TITLE");
    SectionDescription section;
    for (int i = 1; i <= count; ++i) {
        section.Items.push_back(isGlossary ? MakeTerm(i) : MakeHowTo(listName, i));
        section.Items.back()->Init(controller, builder, parent);
    }
    return {section};
}

}  // namespace Corvane::CustomProvider
