/*
 * Reads the gallery table and gives each row its name and sentence in every language.
 * ReadVocabulary gathers phrases from the gallery's own texts, the events and the news under one
 * kind of key; Fill looks up a row's phrase, puts the names of its objects in and cuts it at the
 * tab. ReadGallery checks each row before it keeps it, so that later code can use `take[0]` and
 * `take[1]` unasked. PicturesByObject then groups the finished rows without copying them.
 */
#include "tools/gallery/GalleryTable.h"

#include <algorithm>
#include <map>
#include <set>
#include <sstream>

#include "engine/core/Errors.h"
#include "foundation/texts/StringExtensions.h"
#include "tools/tables/TextTable.h"
#include "tools/texts/LongTexts.h"
#include "tools/texts/Texts.h"

namespace Corvane::GalleryTool {

namespace {

namespace fs = std::filesystem;
using Texts::Entry;

// Any run of white space separates, and blank text gives no words. A tag or an argument therefore
// can't contain a space.
std::vector<std::string> Split(const std::string& text) {
    std::istringstream stream(text);
    std::vector<std::string> words;
    for (std::string word; stream >> word;)
        words.push_back(word);
    return words;
}

// When a key comes twice, the first entry stays: `emplace` doesn't replace.
std::map<std::string, Entry> ByKey(const std::vector<Entry>& entries) {
    std::map<std::string, Entry> byKey;
    for (const Entry& entry : entries)
        byKey.emplace(entry.key, entry);
    return byKey;
}

/// What rows of the table name: phrases, and the objects in them.
struct Vocabulary {
    std::map<std::string, Entry> phrases;  // a name, a tab, a sentence
    std::map<std::string, Entry> names;
};

/// A kind of event is called and told as in the calendar: "event NewMoon".
void AddEventKinds(const std::map<std::string, Entry>& events,
                   std::map<std::string, Entry>& phrases) {
    const std::string ending = "_NAME";
    for (const auto& [key, name] : events) {
        // "NewMoon_NAME" is cut at its last underscore to "NewMoon", whose sentence is then sought
        // as "NewMoon_TEXT".
        const std::string kind = key.substr(0, key.rfind('_'));
        const auto text = events.find(kind + "_TEXT");
        // The "_TEXT" keys pass here too and find themselves; the test of the ending drops them.
        if (!key.ends_with(ending) || text == events.end())
            continue;
        // Replaces a phrase of gallery.txt with the same key. The copied entry keeps its own
        // `key`, so go by the key of the map.
        Entry& phrase = phrases["event " + kind] = name;
        for (size_t i = 0; i < phrase.texts.size(); ++i)
            phrase.texts[i] += "\t" + text->second.texts[i];
    }
}

/// The picture of a piece of news is called like it, and told with its first paragraph: "news
/// 0007".
void AddNews(const std::map<std::string, Entry>& news, std::map<std::string, Entry>& phrases) {
    const std::string beginning = "news_", ending = "_title";
    for (const auto& [key, title] : news) {
        if (!key.ends_with(ending))
            continue;
        const std::string item = key.substr(0, key.size() - ending.size());
        // Every title needs its text: `at` throws without it.
        const Entry& text = news.at(item + "_text");
        Entry& phrase = phrases["news " + item.substr(beginning.size())] = title;
        for (size_t i = 0; i < phrase.texts.size(); ++i)
            phrase.texts[i] += "\t" + text.texts[i].substr(0, text.texts[i].find('\n'));
    }
}

Vocabulary ReadVocabulary(const fs::path& content) {
    const Texts::Tables tables = Texts::ReadTables(content);
    Vocabulary vocabulary{ByKey(Texts::ReadGroup(content / "texts/gallery.txt").entries),
                          ByKey(tables.at("name"))};
    AddEventKinds(ByKey(tables.at("events")), vocabulary.phrases);
    AddNews(ByKey(Texts::ReadGroup(content / "texts/news.txt").entries), vocabulary.phrases);
    return vocabulary;
}

/// "%object%" and "%body%" are the first and the second of `objects`.
std::vector<Words> Fill(const Vocabulary& vocabulary, const Catalog::TextTable::Row& row) {
    // Fail has to throw, here and below: the lines after it use what was found.
    const auto phrase = vocabulary.phrases.find(row.Text("words"));
    if (phrase == vocabulary.phrases.end())
        row.Fail("gallery.txt has no words [" + row.Text("words") + "]");
    std::vector<const Entry*> objects;
    for (const std::string& object : Split(row.Text("objects"))) {
        const auto name = vocabulary.names.find("name_" + object);
        if (name == vocabulary.names.end())
            row.Fail("the table of names has no name_" + object);
        objects.push_back(&name->second);
    }
    std::vector<Words> words;
    for (size_t language = 0; language < Texts::Languages().size(); ++language) {
        std::string text = phrase->second.texts[language];
        const char* places[] = {"%object%", "%body%"};
        // Only the first two objects have a place in the text. Further ones are left out of it,
        // yet their names must exist.
        for (size_t i = 0; i < std::min(objects.size(), std::size(places)); ++i)
            StringExtensions::ReplaceAll(text, places[i], objects[i]->texts[language]);
        // Any percent sign that remains counts as an unfilled place, so phrases and names can't
        // contain one of their own.
        if (text.find('%') != std::string::npos)
            row.Fail("objects: too few for [" + phrase->first + "]");
        // With "Moon\tIt rises." the tab is at 4: the name is "Moon", the sentence starts at 5.
        // Without a tab all is name, and the second `min` keeps `substr` from starting beyond the
        // end, where it would throw.
        const size_t tab = std::min(text.find('\t'), text.size());
        words.push_back({text.substr(0, tab), text.substr(std::min(tab + 1, text.size()))});
    }
    return words;
}

}  // namespace

std::vector<PictureRow> ReadGallery(const fs::path& content) {
    const Vocabulary vocabulary = ReadVocabulary(content);
    const auto table = Catalog::TextTable::Read(content / "catalog/gallery.tsv");
    std::vector<PictureRow> pictures;
    std::set<std::string> ids;
    for (size_t i = 0; i < table.Size(); ++i) {
        const auto row = table[i];
        const PictureRow picture{row.Text("id"), Split(row.Text("tags")), Fill(vocabulary, row),
                                 Split(row.Text("take")), row.Place()};
        // Files are named after the id, so a second picture with it would overwrite the first.
        if (!ids.insert(picture.id).second)
            row.Fail("a second picture " + picture.id);
        const bool isTaken = picture.take.size() > 1 &&
                             (picture.take[0] == "skypicture" || picture.take[0] == "event");
        if (!isTaken)
            row.Fail("take: expected \"skypicture\" with its arguments or \"event\" with an id");
        pictures.push_back(picture);
    }
    return pictures;
}

// The pointers lead into `pictures`, which must outlive the result and not change meanwhile.
// Pictures without tags appear nowhere.
std::map<std::string, std::vector<const PictureRow*>> PicturesByObject(
    const std::vector<PictureRow>& pictures) {
    std::map<std::string, std::vector<const PictureRow*>> objects;
    // Two passes put the pictures with the tag in front first, each group in the order of the
    // table. If A has "Moon Mars" and B has "Mars", the list of Mars is B, A.
    for (const bool isFirst : {true, false})
        for (const PictureRow& picture : pictures)
            for (const std::string& tag : picture.tags)
                if ((tag == picture.tags.front()) == isFirst)
                    objects[tag].push_back(&picture);
    return objects;
}

}  // namespace Corvane::GalleryTool
