#include "tools/calendar/EventPictures.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <set>

#include "tools/calendar/EventKinds.h"
#include "tools/tables/TextTable.h"

namespace Corvane::Calendar {

namespace {

/// "2-5" → "5"
std::string NumberOf(const std::string& object) {
    return object.substr(object.find('-') + 1);
}

bool IsSpacecraft(const std::string& object) {
    return object.starts_with("10-") || object.starts_with("6-");
}

/// The best first.
std::vector<std::string> PicturesFor(const Event& event) {
    constexpr std::string_view Key = "EVENT_";
    std::vector<std::string> pictures, numbers;
    for (const std::string& object : event.objects) {
        numbers.push_back(NumberOf(object));
        if (IsSpacecraft(object))
            pictures.push_back("craft_" + numbers.back());
    }
    if (!numbers.empty())
        pictures.push_back(
            fmt::format("calendar_{}_{}", KindOf(event.kind).name, fmt::join(numbers, "_")));
    if (event.name.starts_with(Key) && event.name.substr(Key.size()) != KindOf(event.kind).name)
        pictures.push_back("calendar_" + event.name.substr(Key.size()));
    return pictures;
}

}  // namespace

void ChoosePictures(const std::filesystem::path& content, Events& events) {
    const auto gallery = Catalog::TextTable::Read(content / "catalog/gallery.tsv");
    std::set<std::string> ids;
    for (size_t i = 0; i < gallery.Size(); ++i)
        ids.insert(gallery[i].Text("id"));
    for (Event& event : events)
        for (const std::string& picture : PicturesFor(event))
            if (event.picture.empty() && ids.contains("medium_2_" + picture))
                event.picture = picture;
}

}  // namespace Corvane::Calendar
