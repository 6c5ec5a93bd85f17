/*
 * Builds all text tables of the program from the files below content/ and turns them into one
 * .strings file for each table and language. ReadTables reads the plain tables with ReadEntries
 * and then adds entries that are derived from other data: phrases for missions, addresses of
 * articles, names of layers and of places. An entry's texts stand in the order of Languages(),
 * with English first, and the code relies on that throughout. MakeFiles comes last and only writes
 * out what the tables hold. Derived entries that find no text or no object throw, so a gap in the
 * sources stops the build.
 */
#include "tools/texts/Texts.h"

#include <fmt/format.h>

#include <algorithm>
#include <sstream>

#include "engine/core/Errors.h"
#include "engine/culture/Culture.h"
#include "foundation/device/BuildConstants.h"
#include "foundation/texts/StringExtensions.h"
#include "foundation/texts/StringList.h"
#include "resources/net/UriHelper.h"
#include "sky/render/atlas/LocationConverter.h"
#include "tools/missions/BarTable.h"
#include "tools/tables/InteriorTable.h"
#include "tools/tables/TextTable.h"
#include "tools/texts/FigureTexts.h"
#include "tools/texts/Help.h"
#include "tools/texts/LongTexts.h"

namespace Corvane::Texts {

namespace {

using Catalog::TextTable;
namespace fs = std::filesystem;

constexpr const char* TypeKey = "MISSION_TYPE_TAG_VALUE_";

/// How mission-types.tsv names the body that a spacecraft belongs to.
std::string BodyOf(int parent) {
    constexpr int FirstComet = 1'000'000, FirstAsteroid = 2'000'000;
    // Asteroids are tested first, as their numbers also lie above FirstComet: 2000433 is an
    // "asteroid", 1000012 a "comet", and 499 stays "499".
    if (parent >= FirstAsteroid)
        return "asteroid";
    return parent >= FirstComet ? "comet" : std::to_string(parent);
}

/// A line "Mars rover" for each spacecraft and satellite.
std::vector<Entry> DescribeMissions(const fs::path& content) {
    std::map<std::string, Entry> types;
    for (const Entry& type : ReadEntries(content / "texts/mission-types.tsv"))
        types[type.key] = type;
    std::vector<Entry> result;
    // Copies the phrase with all its languages and gives the copy the key of this spacecraft. A
    // missing phrase is reported at the row that asks for it, where a new kind of mission was
    // entered.
    const auto add = [&](const Missions::BarRow& row, const std::string& tag,
                         const std::string& type) {
        const auto phrase = types.find(type);
        if (phrase == types.end())
            row.Fail("mission-types.tsv has no phrase \"" + type + "\"");
        result.push_back(phrase->second);
        result.back().key = TypeKey + tag;
    };
    // Positions of the columns in missions.txt. The number of columns is what tells a spacecraft
    // from an orbit.
    enum { Id = 0, Parent = 2, Sort = 8, Name = 10, Columns = 11 };
    for (const Missions::BarRow& row : Missions::ReadBarTable(content / "catalog/missions.txt")) {
        if (row.Size() != Columns)
            continue;  // an orbit
        // A rover whose parent is 499 looks for the phrase "499 rover".
        const std::string type = BodyOf(row.Integer(Parent)) + " " + row.Text(Sort);
        add(row, row.Text(Id), type);
        // The ID 0 says little about a spacecraft, so its name becomes a second key for the same
        // phrase.
        if (row.Text(Id) == "0")
            add(row, row.Text(Name), type);
    }
    for (const Missions::BarRow& row :
         Missions::ReadBarTable(content / "catalog/mission-satellites.txt"))
        add(row, row.Text(Id), "satellite");
    return result;
}

/// "International Space Station (ISS)"
std::string WithoutShortName(const std::string& name) {
    // Without " (" the search gives npos, and the whole name is kept.
    return name.substr(0, name.find(" ("));
}

/// What titles of articles have in place of "{1}": 433 for Eros, 44 for M44.
std::map<std::string, std::string> ReadNumbers(const fs::path& catalog) {
    constexpr int FirstAsteroid = 2'000'000;
    std::map<std::string, std::string> numbers;
    const TextTable bodies = TextTable::Read(catalog / "small-bodies.tsv");
    // 2000433 leaves 433. A number below FirstAsteroid is kept as it is.
    for (size_t i = 0; i < bodies.Size(); ++i)
        numbers[bodies[i].Text("name")] = std::to_string(bodies[i].Integer("id") % FirstAsteroid);
    const TextTable deepSky = TextTable::Read(catalog / "deep-sky.tsv");
    for (size_t i = 0; i < deepSky.Size(); ++i)
        numbers[deepSky[i].Text("name")] = deepSky[i].Text("name").substr(1);
    return numbers;
}

/// The rows of articles.tsv, by each object that they list.
std::map<std::string, Entry> ReadTitles(const fs::path& file) {
    std::map<std::string, Entry> titles;
    for (const Entry& title : ReadEntries(file)) {
        std::istringstream objects(title.key);
        // A key may list several objects, as in "Eros, Ida". std::ws skips the blank after a
        // comma, which would otherwise belong to the next name. If two rows list the same object,
        // the later one counts.
        for (std::string object; std::getline(objects >> std::ws, object, ',');)
            titles[object] = title;
    }
    return titles;
}

/// The free encyclopaedia answers with the article that has this title or with a list, and never
/// with a missing page.
std::string SearchAddress(const std::string& language, const std::string& title) {
    return fmt::format("https://{}.wikipedia.org/w/index.php?title=Special:Search&search={}",
                       language.substr(0, 2), UriHelper::UrlEncoded(title));
}

/// Addresses of the articles about all objects that have a name.
std::vector<Entry> LinkNames(const std::vector<Entry>& names, const fs::path& content) {
    constexpr std::string_view Name = "name_";
    auto titles = ReadTitles(content / "texts/articles.tsv");
    auto numbers = ReadNumbers(content / "catalog");
    std::vector<Entry> links;
    for (const Entry& name : names) {
        if (!name.key.starts_with(Name))
            continue;
        const std::string tag = name.key.substr(Name.size());
        // A row of articles.tsv may call an object by its English name or by its tag. Taking the
        // row out of the map marks it as used; what is left at the end belongs to no object, which
        // is how a misspelt name is found.
        auto title = titles.extract(name.texts.front());
        if (!title)
            title = titles.extract(tag);
        Entry& link = links.emplace_back(Entry{"wiki_" + tag, {}, name.place});
        for (size_t i = 0; i < name.texts.size(); ++i) {
            // In a title, "{0}" is the object's name in that language and "{1}" its number: "{1}
            // {0}" makes "433 Eros". Without a title the name alone is looked for. A pattern can't
            // mix "{}" with numbered places, or fmt throws.
            const std::string pattern = title ? title.mapped().texts[i] : "{}";
            link.texts.push_back(SearchAddress(
                Languages()[i],
                fmt::format(fmt::runtime(pattern), WithoutShortName(name.texts[i]), numbers[tag])));
        }
    }
    if (!titles.empty())
        throw Engine::FormatError(fmt::format("{}: no object is called \"{}\"",
                                              titles.begin()->second.place, titles.begin()->first));
    return links;
}

/// What the layers of opened planets are called: "interior_Earth_00" names a text of table "main".
std::vector<Entry> NameLayers(const fs::path& content) {
    std::vector<Entry> labels;
    for (const Catalog::Interior& interior : Catalog::ReadInteriors(content / "catalog"))
        for (size_t i = 0; i < interior.layers.size(); ++i)
            labels.push_back({fmt::format("interior_{}_0{}", interior.tag, i),
                              std::vector(Languages().size(), interior.layers[i].Key()),
                              "content/catalog/interiors.tsv"});
    return labels;
}

/// What kinds of named places each world has: "Atlas_Moon_Craters", out of the row "Craters".
std::vector<Entry> NamePlaces(const fs::path& content) {
    const std::vector<Entry> kinds = ReadEntries(content / "texts/atlas.tsv");
    std::vector<Entry> result;
    for (const char* world : {"Moon", "Mars"}) {
        const std::string table = Engine::Culture::Invariant().ToLower(world) + ".csv";
        const auto atlas = Sky::LocationConverter::LoadDataText(content / "catalog/atlas" / table);
        for (const Sky::Category& category : atlas.categories) {
            std::string kind = category.name;
            // Keys of atlas.tsv have no blanks: "Landing Sites" needs the rows "LandingSites" and
            // "LandingSites_exp".
            std::erase(kind, ' ');
            for (const std::string& key : {kind, kind + "_exp"}) {
                const auto found = std::ranges::find(kinds, key, &Entry::key);
                if (found == kinds.end())
                    throw Engine::FormatError(
                        fmt::format("{}: atlas.tsv has no text \"{}\"", table, key));
                result.push_back(*found);
                result.back().key = fmt::format("Atlas_{}_{}", world, key);
            }
        }
    }
    return result;
}

void Append(std::vector<Entry>& table, std::vector<Entry> entries) {
    std::ranges::move(entries, std::back_inserter(table));
}

}  // namespace

// The position of a language here is its position in Entry::texts. Callers compare iterators from
// separate calls, so this has to return a reference to one lasting list and not a copy.
const std::vector<std::string>& Languages() {
    return std::get<std::vector<std::string>>(
        *BuildConstants::Find("SupportedLanguages", "supportedLanguages"));
}

std::vector<Entry> ReadEntries(const fs::path& file) {
    std::vector<Entry> entries;
    const TextTable table = TextTable::Read(file);
    for (size_t i = 0; i < table.Size(); ++i) {
        const TextTable::Row row = table[i];
        Entry entry{row.Text("key"), {}, row.Place()};
        for (const std::string& language : Languages()) {
            const std::string& text = row.Text(language);
            // English is pushed first, so it is there when a later column says "=".
            entry.texts.push_back(text == "=" ? entry.texts.front() : WithApostrophes(text));
        }
        entries.push_back(std::move(entry));
    }
    return entries;
}

// Replaces every straight apostrophe, also one that serves as a quotation mark. Keys don't pass
// through here and keep theirs.
std::string WithApostrophes(std::string text) {
    StringExtensions::ReplaceAll(text, "'", "’");
    return text;
}

Tables ReadTables(const fs::path& content) {
    Tables tables;
    for (const char* name : {"main", "common", "name", "infotags", "howto", "events", "newsfeed",
                             "share", "store", "tutorial"})
        tables[name] = ReadEntries(content / "texts" / (std::string(name) + ".tsv"));
    tables["glossary"] = SortTerms(ReadEntries(content / "texts/glossary.tsv"));
    // Has to come before LinkNames below, or the objects from the packages would get no addresses
    // and their rows in articles.tsv would count as unused.
    Append(tables["name"], ReadEntries(content / "texts/from-packages.tsv"));
    // Both tables start with the missions' phrases. "comment" stays at that, while "info" gets all
    // that follows.
    tables["comment"] = tables["info"] = DescribeMissions(content);
    for (Group& group : ReadGroups(content)) {
        // A text that nobody translated yet is read in English.
        if (group.isInWork)
            for (Entry& entry : group.entries)
                std::ranges::replace(entry.texts, "", entry.texts.front());
        Append(tables["info"], std::move(group.entries));
    }
    Append(tables["info"], NameLayers(content));
    Append(tables["info"], NamePlaces(content));
    Append(tables["info"], LinkNames(tables["name"], content));
    Append(tables["info"], DescribeFigures(content));
    Append(tables["infotags"], TitlesOfUnits(tables["infotags"]));
    return tables;
}

// A table that doesn't exist has no keys, so an unknown name gives false and no error.
bool Has(const Tables& tables, const std::string& table, const std::string& key) {
    const auto found = tables.find(table);
    return found != tables.end() &&
           std::ranges::find(found->second, key, &Entry::key) != found->second.end();
}

std::map<std::string, std::string> MakeFiles(const Tables& tables) {
    std::map<std::string, std::string> files;
    for (const auto& [name, entries] : tables)
        for (size_t i = 0; i < Languages().size(); ++i) {
            StringList list;
            for (const Entry& entry : entries)
                list.Add(entry.key, entry.texts[i]);
            std::string text = "// Made by \"texts build\" of content/texts.\n";
            list.Write(text);
            const std::string& language = Languages()[i];
            // Traditional Chinese goes by the short name: "zh_TW" and "main" make
            // "zh_main.strings", while "zh_CN" keeps its full code.
            files[fmt::format("{}_{}.strings", language == "zh_TW" ? "zh" : language, name)] = text;
        }
    return files;
}

}  // namespace Corvane::Texts
