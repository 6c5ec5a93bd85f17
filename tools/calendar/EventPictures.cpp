/*
 * Matches events with the gallery by picture names made from their kind, objects and name. The
 * gallery is read once into a set of ids and a map from tags to pictures; then each event takes
 * the first of its candidates that exists, or else its portrait. An event left without a picture
 * shows that of its kind.
 */
#include "tools/calendar/EventPictures.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <map>
#include <set>

#include "tools/calendar/EventKinds.h"
#include "tools/tables/TextTable.h"

namespace Corvane::Calendar {

namespace {

/// "2-5" → "5"
std::string NumberOf(const std::string& object) {
    // Without a dash, find gives npos, which plus one is 0: the whole text stays.
    return object.substr(object.find('-') + 1);
}

bool IsSpacecraft(const std::string& object) {
    return object.starts_with("10-") || object.starts_with("6-");
}

/// The best first.
std::vector<std::string> PicturesFor(const Event& event) {
    constexpr std::string_view Key = "EVENT_";
    std::vector<std::string> pictures, numbers;
    for (const std::string& object : event.objects)
        numbers.push_back(NumberOf(object));
    if (!numbers.empty())
        pictures.push_back(
            fmt::format("calendar_{}_{}", KindOf(event.kind).name, fmt::join(numbers, "_")));
    for (const std::string& object : event.objects)
        if (IsSpacecraft(object))
            pictures.push_back("craft_" + NumberOf(object));
    // A name that only repeats the kind adds nothing, as the kind's own picture is shown anyway.
    if (event.name.starts_with(Key) && event.name.substr(Key.size()) != KindOf(event.kind).name)
        pictures.push_back("calendar_" + event.name.substr(Key.size()));
    // The kind's own picture shows Jupiter and Saturn.
    if (event.kind == EventType::Conjunction && numbers != std::vector<std::string>{"5", "6"})
        pictures.push_back("calendar_PlanetsInLine");
    return pictures;
}

}  // namespace

void ChoosePictures(const std::filesystem::path& content, Events& events) {
    const auto gallery = Catalog::TextTable::Read(content / "catalog/gallery.tsv");
    constexpr std::string_view Prefix = "medium_2_";
    std::set<std::string> ids;
    std::map<std::string, std::string> portraits;  // the first picture of each object, by its tag
    for (size_t i = 0; i < gallery.Size(); ++i) {
        // Cut by length alone, so every id in the table must begin with the prefix; a shorter one
        // throws.
        const std::string id = gallery[i].Text("id").substr(Prefix.size());
        ids.insert(id);
        const std::string tags = gallery[i].Text("tags");
        // Only the first tag counts, and try_emplace keeps the earlier row when a tag comes again.
        portraits.try_emplace(tags.substr(0, tags.find(' ')), id);
    }
    for (Event& event : events) {
        // Once a picture is set the later candidates are passed over, as is everything for an
        // event that came with one.
        for (const std::string& picture : PicturesFor(event))
            if (event.picture.empty() && ids.contains(picture))
                event.picture = picture;
        if (event.picture.empty() && !event.portrait.empty())
            if (const auto portrait = portraits.find(event.portrait); portrait != portraits.end())
                event.picture = portrait->second;
    }
}

}  // namespace Corvane::Calendar
