/*
 * Searches the program's texts for gaps and contradictions and gathers what it finds as lines for
 * people to read. Check loads the tables, adds those that aren't built in, makes a Catalogue and
 * runs one check after the other on a common list. A finding doesn't keep later checks from
 * running, but an exception, as from a table with a wrong number of columns, ends the whole run.
 * CheckTexts and CheckTitles work on tables that the caller already has, and TellWork needs just
 * the long texts and the catalogue.
 */
#include "tools/texts/Check.h"

#include <fmt/format.h>

#include <algorithm>
#include <regex>
#include <set>
#include <sstream>

#include "engine/assets/Resources.h"
#include "engine/core/Json.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Runtime.h"
#include "engine/text/CodePoints.h"
#include "engine/text/Font.h"
#include "foundation/threads/Dispatcher.h"
#include "tools/tables/TextTable.h"
#include "tools/texts/Catalogue.h"
#include "tools/texts/Help.h"
#include "tools/texts/LongTexts.h"

namespace Corvane::Texts {

namespace {

namespace fs = std::filesystem;
using Findings = std::vector<std::string>;

/// "%OBJECTNAME%", "%%VALUE%%" and so on, sorted. A distance is "%value1%" in millions and
/// "%value2%" in hundreds of millions: each language takes what it counts in.
std::multiset<std::string> PlaceholdersOf(const std::string& text) {
    // Letters must follow the percent sign directly, so "50 % of" holds no placeholder. Replacing
    // %value2% first makes an English text with it equal to a translation with %value1%.
    static const std::regex placeholder("%%?[A-Za-z]+[0-9]*%%?"), inHundreds("%value2%");
    const std::string alike = std::regex_replace(text, inHundreds, "%value1%");
    // The iterators point into `alike`, which therefore needs a name and must live until the set
    // is built. A multiset ignores the order of words but not their number: a placeholder used
    // twice in English is expected twice.
    return {std::sregex_token_iterator(alike.begin(), alike.end(), placeholder),
            std::sregex_token_iterator()};
}

bool HasBlankAtEnd(const std::string& text) {
    return text.front() == ' ' || text.back() == ' ';
}

void CheckEntry(const Entry& entry, Findings& findings) {
    const std::string& english = entry.texts.front();
    // The texts stand in the order of Languages(), with English first, so the index also names the
    // language in a finding.
    for (size_t i = 0; i < entry.texts.size(); ++i) {
        const std::string& text = entry.texts[i];
        const auto report = [&](const char* what) {
            findings.push_back(
                fmt::format("{}: {}: {}: {}", entry.place, entry.key, Languages()[i], what));
        };
        // Stops here so that an empty text isn't also reported for the placeholders it lacks.
        if (text.empty()) {
            report("no text");
            continue;
        }
        if (PlaceholdersOf(text) != PlaceholdersOf(english))
            report("other words between percent signs than in English");
        if (HasBlankAtEnd(text) && !HasBlankAtEnd(english))
            report("a blank at an end, which English doesn't have");
    }
}

void CheckNames(const Catalogue& catalogue, const Tables& tables, Findings& findings) {
    for (const std::string& tag : catalogue.All())
        if (!Has(tables, "name", "name_" + tag))
            findings.push_back("the catalogue's object " + tag + " has no name");
    // In the sky satellites have their short names, or else those of the catalogue, in English.
    for (const Entry& name : tables.at("name")) {
        // The count serves as yes or no. Names of spacecraft that aren't in the satellites' list
        // don't need a short form.
        const bool isSatellite = std::ranges::count(
            catalogue.satellites, name.key,
            [](const Catalogue::Craft& satellite) { return "name_" + satellite.tag; });
        // Counts the texts equal to the English one, itself included. With three languages and one
        // different text that is 2 of 3, so the name is translated; 3 of 3 means it is the same
        // everywhere.
        const bool isTranslated =
            std::ranges::count(name.texts, name.texts.front()) < std::ssize(name.texts);
        // The short name's key puts "short" before the whole key: name_Hubble needs
        // shortname_Hubble.
        if (isSatellite && isTranslated && !Has(tables, "name", "short" + name.key))
            findings.push_back(name.place + ": " + name.key + ": no short name");
    }
}

/// The translators' list of words has each word in all languages.
void CheckTerms(const fs::path& file, Findings& findings) {
    const auto words = Catalog::TextTable::Read(file);
    // An empty cell is a finding, but a language without a column makes Text throw and ends the
    // run.
    for (size_t i = 0; i < words.Size(); ++i)
        for (const std::string& language : Languages())
            if (words[i].Text(language).empty())
                findings.push_back(words[i].Place() + ": " + words[i].Text("en") + ": " + language +
                                   ": no word");
}

/// Each event that was typed in has a name and a description, or neither: then it is a date alone.
void CheckEvents(const fs::path& file, const Tables& tables, Findings& findings) {
    const auto events = Catalog::TextTable::Read(file);
    for (size_t i = 0; i < events.Size(); ++i) {
        const std::string keys[] = {events[i].Text("name"), events[i].Text("text")};
        // Skips an event only when both keys are empty. If one is, it is looked up like the other.
        if (keys[0].empty() && keys[1].empty())
            continue;
        for (const std::string& key : keys)
            if (!Has(tables, "events", key))
                findings.push_back(
                    fmt::format("{}: no text {} in events.tsv", events[i].Place(), key));
    }
}

// Joins the checks of long texts, whose findings come back as lists, into the common one.
// CheckObjects also gets the tags of known objects, taken from the needed keys and from the table
// of names.
void CheckLongTexts(const std::vector<Group>& groups, const Catalogue& catalogue,
                    const Tables& tables, const fs::path& content, Findings& findings) {
    const auto add = [&](const Findings& more) {
        findings.insert(findings.end(), more.begin(), more.end());
    };
    for (const Group& group : groups)
        add(CheckGroup(group));
    const Needs needs = catalogue.Texts();
    std::vector<std::string> objects;
    // info_Mars and legend_Mars both give Mars, so a tag can stand in the list more than once.
    for (const auto& [group, keys] : needs)
        for (const std::string& key : keys)
            objects.push_back(key.substr(key.find('_') + 1));
    // Adds objects that have a name but need no long text.
    for (const Entry& entry : tables.at("name"))
        objects.push_back(entry.key.substr(entry.key.find('_') + 1));
    add(CheckObjects(groups, needs, objects));
    add(CheckLaunches(groups, catalogue.spacecraft));
    add(CheckInteriors(groups, catalogue.layers, tables.at("info"),
                       content / "data/Interiors/Mesh"));
}

/// Texts that templates and scenes name as %%KEY%% or %%KEY*table%%, and that the sources ask for.
void CheckUses(const fs::path& root, const Tables& tables, Findings& findings) {
    // The first group is the key and the second the table, which may be missing: %%Launch*info%%
    // is Launch in "info", %%Launch%% is Launch in "main".
    static const std::regex inFiles("%%([A-Za-z0-9_-]+)(?:\\*([a-z]+))?%%");
    // Sees calls with literal arguments, also when they are spread over lines. A key that is put
    // together at run time doesn't match and stays unchecked.
    static const std::regex inSources(
        "Localize\\(\\s*\"([A-Za-z0-9_]+)\"(?:,\\s*\"([a-z]*)\")?\\s*\\)");
    const auto search = [&](const fs::path& folder, const std::set<std::string>& extensions,
                            const std::regex& pattern) {
        // The iterator would throw for a folder that doesn't exist.
        if (!fs::exists(root / folder))
            return;
        for (const auto& file : fs::recursive_directory_iterator(root / folder)) {
            if (!extensions.contains(file.path().extension()))
                continue;
            // The matches point into this string, so it has to outlive the loop over them.
            const std::string text = Engine::Files::Read(file.path());
            for (std::sregex_iterator use(text.begin(), text.end(), pattern), end; use != end;
                 ++use) {
                const std::string key = (*use)[1];
                const std::string table = (*use)[2].length() ? (*use)[2].str() : "main";
                if (!Has(tables, table, key))
                    findings.push_back(fmt::format("{}: no text {} in the table \"{}\"",
                                                   fs::relative(file.path(), root).string(), key,
                                                   table));
            }
        }
    };
    search("content/resources/Templates", {".json"}, inFiles);
    search("content/scenes", {".json"}, inFiles);
    search("content/data/calendar", {".txt"}, inFiles);
    for (const char* folder : {"sky", "ui", "app", "services", "resources"})
        search(folder, {".cpp", ".h"}, inSources);
}

void CheckLetters(const Tables& tables, Findings& findings) {
    const auto font = Engine::Resources::Load<Engine::Font>("Fonts/Sans");
    // Without the font no letter can be looked up, so this one finding replaces the whole check.
    if (!font) {
        findings.push_back("the font Fonts/Sans can't be loaded");
        return;
    }
    constexpr int Size = 16;
    // Remembers the letters that were met. Each is looked up once, and a missing one is reported
    // at the first entry that has it instead of at every use.
    std::map<char32_t, bool> known;
    for (const auto& [name, entries] : tables)
        for (const Entry& entry : entries)
            for (const std::string& text : entry.texts)
                for (const char32_t letter : Engine::Text::ToCodePoints(text))
                    if (letter == '\n')
                        continue;
                    else if (const auto [seen, isNew] = known.try_emplace(letter, true); isNew)
                        if (!font->GetGlyph(letter, Size))
                            findings.push_back(
                                fmt::format("{}: {}: no font has the letter U+{:04X}", entry.place,
                                            entry.key, static_cast<uint32_t>(letter)));
}

// Compares whole contents, so both a table changed without a build and a built file edited by hand
// show up. Files in the folder that MakeFiles doesn't name go unnoticed.
void CheckFiles(const fs::path& folder, const Tables& tables, Findings& findings) {
    for (const auto& [name, text] : MakeFiles(tables))
        if (!fs::exists(folder / name) || Engine::Files::Read(folder / name) != text)
            findings.push_back((folder / name).string() +
                               " isn't what the tables give: run \"texts build\"");
}

}  // namespace

Findings CheckTexts(const Tables& tables) {
    Findings findings;
    for (const auto& [name, entries] : tables) {
        // A new set for each table: the same key may stand in two tables, but not twice in one.
        // The finding gives the place of the later entry.
        std::set<std::string> keys;
        for (const Entry& entry : entries) {
            // Encoded letters in an address would look like placeholders: "%C3%A9" contains
            // "%C3%", which fits the pattern. Such entries are still checked for double keys.
            if (!entry.key.starts_with("wiki_"))  // an address
                CheckEntry(entry, findings);
            if (!keys.insert(entry.key).second)
                findings.push_back(entry.place + ": " + entry.key + " stands there twice");
        }
    }
    return findings;
}

Findings CheckTitles(const fs::path& folder, const Tables& tables) {
    Findings findings;
    // The title's key is the name with an ending: Orbit needs Orbit_TAG_NAME.
    const auto check = [&](const fs::path& file, const std::string& key) {
        if (!Has(tables, "infotags", key + "_TAG_NAME"))
            findings.push_back(file.generic_string() + ": " + key +
                               " has no title in infotags.tsv");
    };
    for (const char* kind : {"Figures", "Infographics"}) {
        if (!fs::exists(folder / kind))
            continue;
        for (const auto& file : fs::directory_iterator(folder / kind)) {
            const std::string text = Engine::Files::Read(file.path());
            // A .json file is a list of objects, and one without "name" throws. In other files
            // each line is a name.
            if (file.path().extension() == ".json") {
                for (const Json& item : Engine::ParseJson(text))
                    check(file.path(), item.at("name").get<std::string>());
                continue;
            }
            std::istringstream lines(text);
            for (std::string line; std::getline(lines, line);)
                check(file.path(), line);
        }
    }
    return findings;
}

Findings Check(const fs::path& root) {
    // Made before the catalogue, which needs it, and therefore destroyed after it at the end of
    // the function.
    const Engine::Runtime runtime;
    Dispatcher::Instance()->Ensure();
    const fs::path content = root / "content";
    const Tables tables = ReadTables(content);
    // The additional tables go just to CheckTexts and CheckLetters. The other checks get the
    // built-in ones, so that a key found solely in the FAQ doesn't count as present in the
    // program.
    Tables all = tables;  // with those that aren't built in
    all["faq"] = ReadEntries(content / "texts/faq.tsv");
    all["articles"] = ReadEntries(content / "texts/articles.tsv");
    // News is written as a group, not as a table, so it passes both kinds of check: its entries in
    // CheckTexts and the whole in CheckGroup.
    const Group news = ReadGroup(content / "texts/news.txt");
    all["news"] = news.entries;
    Findings findings = CheckTexts(all);
    std::ranges::move(CheckGroup(news), std::back_inserter(findings));
    const Catalogue catalogue(content);
    CheckNames(catalogue, tables, findings);
    CheckLongTexts(ReadGroups(content), catalogue, tables, content, findings);
    std::ranges::move(CheckTitles(content / "data/Info", tables), std::back_inserter(findings));
    CheckTerms(content / "texts/terms.tsv", findings);
    std::ranges::move(CheckHelp(root, tables), std::back_inserter(findings));
    CheckEvents(content / "catalog/calendar-events.tsv", tables, findings);
    CheckUses(root, tables, findings);
    CheckLetters(all, findings);
    CheckFiles(content / "resources/Localization", tables, findings);
    return findings;
}

// Sets up as Check does, since the catalogue needs the runtime here as well, then hands groups and
// needed keys to the overload that takes them.
std::vector<std::string> TellWork(const fs::path& root) {
    const Engine::Runtime runtime;
    Dispatcher::Instance()->Ensure();
    const fs::path content = root / "content";
    return TellWork(ReadGroups(content), Catalogue(content).Texts());
}

}  // namespace Corvane::Texts
