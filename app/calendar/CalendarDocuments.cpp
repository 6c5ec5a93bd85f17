/*
 * Parses a calendar file and hands over its rows while the parser is still running. Read gives the
 * parser a callback that recognizes a finished row, has ReadRow check it and pass on its document,
 * and then discards it. The frame around the rows is checked last, so `read` may already have been
 * called for some rows when Read throws.
 */
#include "app/calendar/CalendarDocuments.h"

#include <fmt/format.h>

#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "foundation/texts/JsonMembers.h"

namespace Corvane::Kelvara2::CalendarDocuments {

namespace {

constexpr int RowDepth = 2, Deepest = 100;
constexpr size_t LongestText = 10'000;  // Bytes: four pages of a book.

void ReadRow(const Json& row, const std::function<void(const Json&)>& read) {
    const Json* document = MemberOf(row, "doc");
    const Json* data = document ? MemberOf(*document, "data") : nullptr;
    if (!data || !data->is_object())
        throw Engine::FormatError("expected an object \"doc\" with an object \"data\"");
    // Strings directly in data are measured, not those in nested lists; 10,000 bytes still pass,
    // 10,001 don't.
    for (const Json& member : *data)
        if (const auto* text = member.get_ptr<const std::string*>();
            text && text->size() > LongestText)
            throw Engine::FormatError("a text is too long to read");
    read(*document);
}

}  // namespace

void Read(const std::string& text, std::string_view fileName,
          const std::function<void(const Json&)>& read) {
    using Event = Json::parse_event_t;
    bool isInRows = false;
    int number = 0;
    // Each row goes as soon as it has been read: thousands of them would fill the memory.
    const auto take = [&](int depth, Event event, const Json& parsed) {
        if (depth > Deepest)
            throw Engine::FormatError("calendar: too many lists within one another");
        // Depth is 0 for the outermost object, so its keys have depth 1 and the elements of "rows"
        // depth 2. Each key at depth 1 sets the flag anew, so the rows end when another member
        // follows.
        if (depth == 1 && event == Event::key)
            isInRows = parsed == "rows";
        // A row is complete at the end of its object; a bare value such as null counts as a row
        // too.
        const bool isRowsEnd = event == Event::object_end || event == Event::value;
        if (!isInRows || depth != RowDepth || !isRowsEnd)
            return true;
        ++number;
        try {
            ReadRow(parsed, read);
        } catch (const Engine::FormatError& error) {
            // Only a FormatError costs no more than its row; other exceptions leave the parser and
            // end the reading.
            Engine::Log::Warning(fmt::format("{}: row {}: {}", fileName, number, error.what()));
        }
        // False makes the parser drop the row from the tree it is building.
        return false;
    };
    const Json file = Json::parse(text, take);
    const Json* rows = MemberOf(file, "rows");
    if (!rows || !rows->is_array())
        throw Engine::FormatError("calendar: expected an object with a list \"rows\"");
}

}  // namespace Corvane::Kelvara2::CalendarDocuments
