#include "app/calendar/CalendarDocuments.h"

#include <fmt/format.h>

#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"

namespace Corvane::Kelvara2::CalendarDocuments {

namespace {

const Json& Member(const Json& object, const char* name) {
    static const Json none;
    const auto member = object.is_object() ? object.find(name) : object.end();
    return member == object.end() ? none : *member;
}

}  // namespace

Json Parse(const std::string& text) {
    Json file = Engine::ParseJson(text);
    if (!Member(file, "rows").is_array())
        throw Engine::FormatError("calendar: expected an object with a list \"rows\"");
    return file;
}

void ForEach(const Json& file, std::string_view fileName,
             const std::function<void(const Json&)>& read) {
    int number = 0;
    for (const Json& row : Member(file, "rows")) {
        ++number;
        const Json& document = Member(row, "doc");
        try {
            if (!Member(document, "data").is_object())
                throw Engine::FormatError("expected an object \"doc\" with an object \"data\"");
            read(document);
        } catch (const Engine::FormatError& error) {
            Engine::Log::Warning(fmt::format("{}: row {}: {}", fileName, number, error.what()));
        }
    }
}

std::string Text(const Json& object, std::string_view member) {
    const auto text = object.find(member);
    return text != object.end() && text->is_string() ? text->get<std::string>() : "";
}

}  // namespace Corvane::Kelvara2::CalendarDocuments
