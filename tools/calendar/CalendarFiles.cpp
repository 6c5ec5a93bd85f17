/*
 * Turns events, event kinds and objects into JSON text, one document a row. Each writer collects
 * its rows, wraps their string keys with Reference, and lets File put the common frame around
 * them. The JSON is built by hand, so braces that belong to it are doubled in the format strings.
 */
#include "tools/calendar/CalendarFiles.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <set>

#include "tools/calendar/EventKinds.h"

namespace Corvane::Calendar {

namespace {

// To fmt a percent sign means nothing special, so both pairs stay: the key EVENT_X becomes
// %%EVENT_X*events%%.
std::string Reference(std::string_view key) {
    return fmt::format("%%{}*events%%", key);
}

/// A second is exact enough for the sky; a craft isn't there before the very date of its launch.
std::string Date(const Event& event, double jd) {
    // Five decimals of a day are steps of 0.864 seconds. A plain {} writes the shortest digits
    // that read back as the same double, so a launch isn't rounded to an earlier moment.
    return event.kind == EventType::SpacecraftLaunch ? fmt::format("{}", jd)
                                                     : fmt::format("{:.5f}", jd);
}

std::string Row(const Event& event) {
    std::string data = fmt::format(R"("name":"{}")", Reference(event.name));
    if (!event.text.empty())
        data += fmt::format(R"(,"info":"{}")", Reference(event.text));
    if (!event.picture.empty())
        data += fmt::format(R"(,"media":"{}")", event.picture);
    data += fmt::format(R"(,"type":"{}")", KindOf(event.kind).guid);
    if (!event.selected.empty())
        data += fmt::format(R"(,"selectedObject":"{}")", event.selected);
    // The separator brings the inner quotes, the format the outer ones: 2-3 and 2-31 become
    // ["2-3","2-31"].
    if (!event.objects.empty())
        data += fmt::format(R"(,"objects":["{}"])", fmt::join(event.objects, R"(",")"));
    data += fmt::format(R"(,"startDate":{})", Date(event, event.start));
    // An end of 0 stands for none.
    if (event.end != 0)
        data += fmt::format(R"(,"endDate":{})", Date(event, event.end));
    if (!event.values.empty())
        data += fmt::format(R"(,"values":[{}])", fmt::join(event.values, ","));
    return fmt::format(R"({{"doc":{{"_id":"{}","data":{{{}}}}}}})", event.Id(), data);
}

std::string File(const std::vector<std::string>& rows) {
    return fmt::format("{{\"rows\":[\n{}\n]}}\n", fmt::join(rows, ",\n"));
}

}  // namespace

std::string EventsFile(Events events) {
    // The sort by start is stable and comes second, so events of the same moment stay in order of
    // id.
    std::ranges::sort(events, {}, [](const Event& event) { return event.Id(); });
    std::ranges::stable_sort(events, {}, &Event::start);
    // After the sorts, the first of several equal ids is the one that starts earliest, and that
    // one is kept.
    std::set<std::string> ids;
    std::vector<std::string> rows;
    for (const Event& event : events) {
        // The same bodies on the same day: one event, found from both sides.
        if (ids.insert(event.Id()).second)
            rows.push_back(Row(event));
    }
    return File(rows);
}

std::string EventTypesFile() {
    std::vector<std::string> rows;
    for (const EventKind& kind : EventKinds)
        rows.push_back(fmt::format(
            R"({{"doc":{{"_id":"eventType_2_{}","data":{{"name":"{}","description":"{}","media":"calendar_{}"}}}}}})",
            kind.guid, Reference(fmt::format("{}_NAME", kind.name)),
            Reference(fmt::format("{}_TEXT", kind.name)), kind.name));
    return File(rows);
}

std::string CategoriesFile() {
    std::vector<std::string> rows;
    // The picture's name takes what follows the hyphen: 2-31 gives craft_31. Without a hyphen,
    // npos + 1 is 0 and the whole name stays.
    for (const std::string_view object : ObjectsWithCategory)
        rows.push_back(fmt::format(
            R"({{"doc":{{"_id":"category_2_{0}","data":{{"name":"{1}","description":"{2}","media":"craft_{3}","object":"{0}"}}}}}})",
            object, Reference(fmt::format("CATEGORY_{}", object)),
            Reference(fmt::format("CATEGORY_{}_TEXT", object)),
            object.substr(object.find('-') + 1)));
    for (const EventKind& kind : EventKinds)
        rows.push_back(fmt::format(
            R"({{"doc":{{"_id":"category_2_{}","data":{{"name":"{}","eventType":"{}"}}}}}})",
            kind.name, Reference(fmt::format("CATEGORY_{}", kind.name)), kind.guid));
    return File(rows);
}

}  // namespace Corvane::Calendar
