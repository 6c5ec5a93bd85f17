/*
 * Covers three parts of the help: the glossary's order, the page of licences and the menu.
 * SortTerms gets pairs of a term and its description and has to keep them together while it sorts
 * each language on its own. LicencesPage and CheckMenu get short texts written here, and what they
 * return is compared word for word.
 */
#include "tools/texts/Help.h"

#include <gtest/gtest.h>

#include "engine/core/Errors.h"

using namespace Corvane::Texts;

namespace {

Entry Make(const std::string& key, const std::string& english, const std::string& hungarian) {
    Entry entry{key, std::vector<std::string>(Languages().size(), english), "glossary.tsv:2"};
    entry.texts[std::ranges::find(Languages(), "hu") - Languages().begin()] = hungarian;
    return entry;
}

// One line for each finding, so that a single comparison covers their number, their order and
// their words.
std::string All(const std::vector<std::string>& findings) {
    std::string text;
    for (const std::string& finding : findings)
        text += finding + "\n";
    return text;
}

}  // namespace

TEST(Help, WordsStandInTheOrderOfEachLanguage) {
    // The Hungarian words are chosen so that the order is reversed: the satellite comes first
    // there and last in English.
    const std::vector<Entry> sorted =
        SortTerms({Make("ORBIT_TERM", "Orbit", "Pálya"), Make("ORBIT_DESC", "A path.", "Út."),
                   Make("COMET_TERM", "Comet", "Üstökös"), Make("COMET_DESC", "Ice.", "Jég."),
                   Make("SATELLITE_TERM", "Satellite", "Csóva"),
                   Make("SATELLITE_DESC", "A device.", "Eszköz.")});
    const size_t hungarian = std::ranges::find(Languages(), "hu") - Languages().begin();
    std::string english, own;
    for (const Entry& entry : sorted) {
        english += entry.texts.front() + " ";
        own += entry.texts[hungarian] + " ";
    }
    EXPECT_EQ(english, "Comet Ice. Orbit A path. Satellite A device. ");
    EXPECT_EQ(own, "Csóva Eszköz. Pálya Út. Üstökös Jég. ");
    // After sorting, one entry holds different terms in different languages, so its key can only
    // name a place in the list. Index 3 is the description of the second pair.
    EXPECT_EQ(sorted[3].key, "GLOSSARY_02_DESC");
    // A term without its description is refused.
    EXPECT_THROW(SortTerms({Make("ORBIT_TERM", "Orbit", "Pálya")}), Engine::FormatError);
}

TEST(Help, LicencesAreListedOnceAndLinked) {
    // The first two rows differ only in their file and have to become one entry. The third has
    // dashes for licence and credit and is left out. The second table has other columns and is
    // read as well.
    const std::string page = LicencesPage(
        "| File | Source | Licence | Credit |\n|---|---|---|---|\n"
        "| `a` | package `x` | MIT, published figures | A & B |\n"
        "| `b` | package `x` | MIT, published figures | A & B |\n"
        "| `c` | drawn here | – | – |\n\n| Library | Licence |\n|---|---|\n| curl | curl |\n");
    const std::string entry =
        "<p><b>package x</b><br>A &amp; B<br><a href=\"https://spdx.org/licenses/MIT.html\">MIT</a>"
        ", published figures</p>\n";
    const size_t place = page.find(entry);
    ASSERT_NE(place, std::string::npos) << page;
    EXPECT_EQ(page.find(entry, place + 1), std::string::npos) << "listed twice";
    EXPECT_EQ(page.find("drawn here"), std::string::npos);
    EXPECT_NE(page.find("<b>curl</b><br><a href"), std::string::npos);
}

TEST(Help, TheMenuNamesTextsAndPagesThatExist) {
    const Tables tables{{"main", {Make("MENU", "Menu", "Menü"), Make("NEWS", "News", "Hírek")}}};
    // The first item is in order, since its text and the page "MENU" both exist. The second fails
    // twice, once for its text and once for its page.
    const char* menu = R"({ "MENU": [ { "name": "", "items": [
        { "type": "item", "text": "NEWS", "action": "OpenItem", "parameter": "MENU" },
        { "type": "item", "text": "OLDS", "action": "OpenItem", "parameter": "SETTINGS" } ] } ] })";
    EXPECT_EQ(All(CheckMenu(menu, tables)),
              "menu.json: MENU: no text OLDS\nmenu.json: MENU: there is no page SETTINGS\n");
}
