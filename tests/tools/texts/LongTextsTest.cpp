/*
 * Follows long texts from their files to the checks on them. Read writes a text to a temporary
 * file and lets ReadGroup parse it; the groups then go to CheckGroup, CheckObjects, CheckLaunches
 * and CheckInteriors, which return lists of findings. First cuts the place off a finding so that
 * only its message is compared. Whether a group is marked "in work" decides if missing texts count
 * as findings. One test reads the real tables instead and looks at the links in them.
 */
#include "tools/texts/LongTexts.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/core/Errors.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Runtime.h"
#include "resources/net/UriHelper.h"
#include "tests/support/TemporaryFolder.h"
#include "tools/texts/Catalogue.h"
#include "tools/texts/Check.h"

using namespace Corvane::Texts;

namespace {

/// A group whose texts are only there in English and in German.
Group Read(const std::string& text) {
    // The folder lasts only for this call. The group is called "moons" after the file, which the
    // tests on needs and on work rely on.
    const TemporaryFolder folder;
    Engine::Files::WriteAtomically(folder.Path() / "moons.txt", text);
    return ReadGroup(folder.Path() / "moons.txt");
}

/// The end of the first finding; nothing when there is none.
std::string First(const std::vector<std::string>& findings) {
    // Cuts after the last colon with a blank, so "a: b: two blanks" becomes "two blanks". A
    // message that has such a colon itself would lose its beginning.
    return findings.empty() ? "" : findings.front().substr(findings.front().rfind(": ") + 2);
}

}  // namespace

TEST(LongTexts, AreReadInBlocks) {
    // A line that starts with a tab continues the text above it as a new paragraph, and a straight
    // apostrophe becomes a curved one. Index 0 is English and 1 is German.
    const Group group = Read(
        "# Moons\nin work\n\n[info_Io]\nen\tIt's hot.\n\tVery "
        "hot.\nde\tHeiß.\n\n[info_Titan]\nen\tFog.\n");
    EXPECT_TRUE(group.isInWork);
    ASSERT_EQ(group.entries.size(), 2u);
    EXPECT_EQ(group.entries[0].texts[0], "It’s hot.\n\nVery hot.");
    EXPECT_EQ(group.entries[0].texts[1], "Heiß.");
    EXPECT_EQ(group.entries[1].key, "info_Titan");
    // The place is the line of the key in brackets, here the ninth, and not that of the text below
    // it.
    EXPECT_TRUE(group.entries[1].place.ends_with("moons.txt:9")) << group.entries[1].place;

    // In this order: no key yet, a bracket left open, an unknown language, a paragraph with no
    // text to belong to, a line without a tab, and the same language twice.
    for (const char* broken : {"en\tA text without a key", "[info_Io\n", "[info_Io]\nxx\tText",
                               "[info_Io]\n\tA paragraph of nothing", "[info_Io]\nno tab",
                               "[info_Io]\nen\tOne\nen\tTwo"})
        EXPECT_THROW(Read(broken), Engine::FormatError) << broken;
}

TEST(LongTexts, CheckFindsWhatATranslatorOverlooked) {
    struct Case {
        const char* english;
        const char* german;
        const char* finding;
    };
    // Several cases lie just on the permitted side. A German text of 9 characters passes for 28
    // English ones, but 8 for 39 don't. Neither 109 nor "1990er" has its figure in the English
    // text, and still both pass, unlike 1789.
    const Case cases[] = {
        {"Found in 1789, 1,200 km wide.", "Gefunden 1789, 1.200 km breit.", ""},
        {"Found in 1789 by Herschel.", "Gefunden 1798 von Herschel.",
         "1789 stands only in this text or only in the English one"},
        {"Found by William Herschel.", "Gefunden 1789 von Herschel.",
         "1789 stands only in this text or only in the English one"},
        {"Cold since the nineties.", "Kalt seit den 1990er Jahren.", ""},
        {"A hundred and nine stars.", "Es sind 109 Sterne.", ""},
        {"It has 120 million stars.", "Er hat 120 Millionen Sterne.", ""},
        {"A moon of ice with a crater.", "Ein Mond.", ""},
        {"A moon of ice with one enormous crater.", "Ein Mond", "much shorter than usual"},
        {"A moon.", "Ein kleiner Mond aus Eis.", "much longer than usual"},
        {"A moon.", "=", "\"=\" in place of a long text"},
        {"A <b>small</b> moon.", "Ein <b>kleiner Mond.", "the tag \"b\" isn't closed"},
        {"A small moon.", "Ein  kleiner Mond.", "two blanks"},
        {"A “small” moon.", "Ein \"kleiner\" Mond.", "a straight quotation mark"},
    };
    // Only two languages are given, so the group has to be in work: otherwise the missing ones
    // would be findings too.
    for (const Case& c : cases)
        EXPECT_EQ(First(CheckGroup(Read("in work\n[info_Io]\nen\t" + std::string(c.english) +
                                        "\nde\t" + c.german + "\n"))),
                  c.finding)
            << c.german;
}

TEST(LongTexts, AGroupInWorkMayLackTextsButTellsSo) {
    const std::string texts = "[info_Io]\nen\tA moon.\nde\tEin Mond.\n[info_Sinope]\nen\tA moon.\n";
    // The needs and the texts overlap only in Io: Titan is needed but has no text, and Sinope has
    // a text that nobody asked for.
    const Needs needs{{"moons", {"info_Io", "info_Titan"}}};
    const std::vector<Group> open{Read("in work\n" + texts)}, finished{Read(texts)};

    EXPECT_EQ(First(CheckGroup(open[0])), "");
    // Two entries have room for two texts in each language, and three of them are there: both of
    // Io's and the English one of Sinope.
    EXPECT_EQ(CheckGroup(finished[0]).size(), 2 * Languages().size() - 3);
    EXPECT_EQ(CheckObjects(open, needs, {"Io", "Titan", "Sinope"}).size(), 0u);
    EXPECT_EQ(First(CheckObjects(open, needs, {"Io", "Titan"})), "there is no such object");
    EXPECT_EQ(First(CheckObjects(finished, needs, {"Io", "Titan", "Sinope"})),
              "no text info_Titan");
    // Without any group, both keys that are needed count as missing, one finding each.
    EXPECT_EQ(CheckObjects({}, needs, {}).size(), 2u) << "a whole group is missing";
    EXPECT_EQ(TellWork(open, needs),
              std::vector{fmt::format("in work: moons (texts to write: 1, translations: {})",
                                      2 * Languages().size() - 3)});
    EXPECT_TRUE(TellWork(finished, needs).empty());
}

TEST(LongTexts, AnObjectsLinkSearchesForItsArticleInThePersonsLanguage) {
    const Engine::Runtime runtime;
    const std::vector<Entry> info = ReadTables("content").at("info");
    struct Case {
        const char* tag;
        const char* language;
        const char* title;
    };
    const Case cases[] = {
        {"Moon", "de", "Mond"},
        {"Moon", "zh_TW", "月球"},
        {"25544", "en", "International Space Station"},
        // Names that mean something else, too.
        {"199407101", "en", "Wind (spacecraft)"},
        {"Mercury", "de", "Merkur (Planet)"},
        {"Mercury", "ja", "水星"},
        {"Io", "fr", "Io (lune)"},
        {"Eros", "en", "433 Eros"},
        {"Eros", "es", "(433) Eros"},
        {"Phe", "en", "Phoenix (constellation)"},
        {"200703401", "en", "Phoenix (spacecraft)"},
        {"M44", "it", "Messier 44"},
    };
    for (const Case& c : cases) {
        const auto link = std::ranges::find(info, std::string("wiki_") + c.tag, &Entry::key);
        // Has to stop the test here, because the next line reads from `link`.
        ASSERT_NE(link, info.end()) << c.tag;
        // The first two letters of the language make the host, so "zh_TW" leads to "zh". The title
        // is encoded, as it may hold blanks, brackets or Chinese characters.
        EXPECT_EQ(link->texts[std::ranges::find(Languages(), c.language) - Languages().begin()],
                  fmt::format("https://{}.wikipedia.org/w/index.php?title=Special:Search&search={}",
                              std::string(c.language, 2), Corvane::UriHelper::UrlEncoded(c.title)));
    }
}

TEST(LongTexts, OnASpacecraftNameTheYearOfItsLaunch) {
    const std::vector<Catalogue::Craft> craft{{"197705401", "1977"}};
    const auto check = [&](const std::string& text) {
        return First(CheckLaunches({Read("[info_197705401]\nen\t" + text)}, craft));
    };
    EXPECT_EQ(check("It left in 1977 and saw Jupiter in 1979."), "");
    EXPECT_EQ(check("It flew past Jupiter."), "");
    // Years alone are no mistake, nor is a text without any. The finding comes when years are
    // named and the launch isn't among them.
    EXPECT_EQ(check("It saw Jupiter in 1979."), "names years, but not that of the launch, 1977");
}

TEST(LongTexts, OnAnInteriorNeedLayersLabelsAndAModel) {
    const TemporaryFolder meshes;
    // A model comes in two halves, 0 and 1. Empty files are enough here, because the check passes
    // with them.
    for (const char* half : {"Io0.bundle", "Io1.bundle"})
        Engine::Files::WriteAtomically(meshes.Path() / half, "");
    const std::vector<Entry> labels{{"interior_Io_00", {}, ""}, {"interior_Io_01", {}, ""}};
    const auto check = [&](const std::string& tag, const std::map<std::string, int>& layers) {
        Group group = Read("[interior_" + tag + "]\nen\tIron.\n");
        // Read names each group "moons", so the name has to be set by hand before the check.
        group.name = "interiors";
        return CheckInteriors({group}, layers, labels, meshes.Path());
    };
    EXPECT_EQ(First(check("Io", {{"Io", 2}})), "");
    // Labels are numbered from 00, so three layers need 00, 01 and 02, and the last isn't there.
    EXPECT_EQ(First(check("Io", {{"Io", 3}})), "there is no label interior_Io_02");
    EXPECT_EQ(First(check("Io", {})), "there is no row in interiors.tsv");
    // With zero layers no label is needed, which leaves the two halves of the model as the only
    // findings.
    EXPECT_EQ(check("Titan", {{"Titan", 0}}).size(), 2u) << "both halves are missing";
}

TEST(TextCheck, FindsFiguresWithoutATitle) {
    const TemporaryFolder folder;
    Engine::Files::WriteAtomically(folder.Path() / "Figures/figures_star.txt", "RADIUS\nMASS");
    Engine::Files::WriteAtomically(folder.Path() / "Infographics/Mars.json",
                                   R"([{"name": "RADIUS", "type": "image"},
                                      {"name": "DAY", "type": "text"}])");
    // RADIUS is used in both files and has its title under the key with the ending _TAG_NAME. MASS
    // from the list and DAY from the infographic have none, which makes two findings.
    const Tables tables{{"infotags", {{"RADIUS_TAG_NAME", {}, ""}}}};
    EXPECT_EQ(CheckTitles(folder.Path(), tables).size(), 2u);
}
