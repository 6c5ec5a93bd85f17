/*
 * Holds one event as its document tells it and works out what to show for it. The constructor
 * copies the raw strings, lists and dates and doesn't look up objects. Name and Description fill
 * objects and figures into the referenced texts when asked, since sky objects may appear later;
 * where that fails they turn to TypeOfEvent, which is null until someone sets it. Kind works from
 * the type id alone, so IsWholeDay and IsOfType don't need that pointer.
 */
#include "app/calendar/CalendarEvent.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "app/calendar/CalendarProvider.h"
#include "app/calendar/CalendarText.h"
#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "foundation/texts/JsonMembers.h"
#include "foundation/texts/StringExtensions.h"
#include "sky/model/SkyObject.h"
#include "ui/texts/Localization.h"

namespace Corvane::Kelvara2 {

namespace {

std::optional<double> Number(const Json& object, const char* member) {
    const Json* number = MemberOf(object, member);
    return number && number->is_number() ? std::optional(number->get<double>()) : std::nullopt;
}

/// The elements that have the type; the others are left out.
template <class T>
std::vector<T> List(const Json& object, const char* member, bool (Json::*isWanted)() const) {
    // Kept elements move up, so the places in a text number those that were kept, not those in the
    // file. Whole numbers pass is_number too and become doubles.
    std::vector<T> list;
    for (const Json& element : ListOf(object, member))
        if ((element.*isWanted)())
            list.push_back(element.get<T>());
    return list;
}

}  // namespace

// --- Reading ---

CalendarEvent::CalendarEvent(const Json& document) : eventID_(TextOrEmpty(document, "_id")) {
    const Json& data = document.at("data");
    name_ = TextOrEmpty(data, "name");
    description_ = TextOrEmpty(data, "info");
    url_ = TextOrEmpty(data, "url");
    mediaID_ = TextOrEmpty(data, "media");
    typeID_ = TextOrEmpty(data, "type");
    if (typeID_.empty()) {
        // "Custom" isn't a GUID of the table in CalendarEventType, so Kind finds nothing for it
        // and answers EventType::Custom.
        typeID_ = "Custom";
        Engine::Log::Info(
            fmt::format("<color=blue>Event {}({}) has custom type</color>", eventID_, name_));
    }
    selectedObjectID_ = TextOrEmpty(data, "selectedObject");
    objectIDs_ = List<std::string>(data, "objects", &Json::is_string);
    values_ = List<double>(data, "values", &Json::is_number);
    // Comes last because its messages name the event by eventID_ and name_.
    ReadDates(data);
}

void CalendarEvent::ReadDates(const Json& data) {
    constexpr double Year10000 = 5373484.5;  // Calendars can't name it.
    const auto start = Number(data, "startDate");
    if (!start)
        Engine::Log::Info(
            fmt::format("<color=red>Event {}({}) has no JD</color>", eventID_, name_));
    startJD_ = start.value_or(0);
    // A missing start has become 0 by now and passes, as the range includes 0 but not its upper
    // end.
    if (startJD_ < 0 || startJD_ >= Year10000)
        throw Engine::FormatError(
            fmt::format("event {}: expected a Julian date from 0 to the year 9999, got {}",
                        eventID_, startJD_));
    // An end of 0 means the same as none, so finishJD_ stays without a value.
    if (const auto end = Number(data, "endDate"); end && *end != 0)
        finishJD_ = end;
}

// --- Texts ---

std::optional<std::string> CalendarEvent::Fill(std::string text) const {
    bool isWhole = true;
    const auto putObject = [&](const std::string& place, const std::string& id) {
        // An object is looked up only if the text names it, so one that isn't mentioned can be
        // absent without spoiling the text.
        if (text.find(place) == std::string::npos)
            return;
        if (Sky::SkyObject* object = CalendarProvider::GetSkyObjectByObjectId(id))
            StringExtensions::ReplaceAll(text, place, object->Title());
        else
            isWhole = false;
    };
    putObject("%object%", selectedObjectID_);
    // Places count from 1 and the lists from 0. The closing percent sign is part of the place, so
    // "%object1%" doesn't match within "%object10%".
    for (size_t i = 0; i < objectIDs_.size(); ++i)
        putObject(fmt::format("%object{}%", i + 1), objectIDs_[i]);
    for (size_t i = 0; i < values_.size(); ++i) {
        std::string number = Localization::RegionCultureInfo().FormatGrouped(values_[i]);
        if (number.starts_with('-'))
            number.replace(0, 1, "−");  // A hyphen is too short before a figure.
        StringExtensions::ReplaceAll(text, fmt::format("%value{}%", i + 1), number);
    }
    // A damaged row has fewer objects or figures than its text names.
    for (const char* place : {"%object", "%value"})
        isWhole = isWhole && text.find(place) == std::string::npos;
    return isWhole ? std::optional(text) : std::nullopt;
}

std::string CalendarEvent::Name() const {
    if (!CalendarText::IsReference(name_))
        return name_;
    // Only a fully filled name is kept. An empty shownName_ means that no attempt has succeeded
    // yet, so each call tries again until the objects are there. This writes to a member in a
    // const method, so calls mustn't overlap on several threads.
    if (shownName_.empty())
        shownName_ = Fill(CalendarText::Read(name_)).value_or("");
    if (!shownName_.empty())
        return shownName_;
    // An object isn't there, or not yet: what kind of event it is can be said all the same.
    return TypeOfEvent ? TypeOfEvent->Name() : "";
}

std::string CalendarEvent::Description() const {
    // Plain text is taken as it stands, without filling. Unlike the name, the result isn't kept
    // but built at each call.
    std::optional<std::string> own = CalendarText::IsReference(description_)
                                         ? Fill(CalendarText::Read(description_))
                                         : description_;
    if (own && !own->empty())
        return *own;
    return TypeOfEvent ? TypeOfEvent->Description() : "";
}

const std::string& CalendarEvent::MediaID() const {
    // Returns a reference into this event or its type, so it lasts only as long as they do. Both
    // branches must stay references: a temporary string here would be gone on return.
    return mediaID_.empty() && TypeOfEvent ? TypeOfEvent->MediaID() : mediaID_;
}

// --- What it is about ---

Engine::Rect CalendarEvent::IconRect() const {
    return TypeOfEvent ? TypeOfEvent->IconRect() : Engine::Rect{};
}

bool CalendarEvent::HasObjectID(const std::string& id) const {
    // Searches the list of objects alone; the selected object counts only if it is listed there
    // too.
    return std::ranges::find(objectIDs_, id) != objectIDs_.end();
}

Sky::SkyObject* CalendarEvent::SelectedObject() {
    return CalendarProvider::GetSkyObjectByObjectId(selectedObjectID_);
}

EventType CalendarEvent::Kind() const {
    // Events carry the bare GUID, while TypeByID expects the whole id, so the prefix goes in front
    // first.
    const EventType* kind =
        CalendarEventType::TypeByID(std::string(CalendarEventType::Prefix) + typeID_);
    return kind ? *kind : EventType::Custom;
}

bool CalendarEvent::IsWholeDay() const {
    switch (Kind()) {
        case EventType::AstronautBirthday:
        case EventType::AstronomerBirthday:
        case EventType::Anniversary:
        case EventType::InternationalAstronomyHolidays:
        case EventType::Discovery:
        case EventType::Perihelion:
        case EventType::OrbitInsertion:
        case EventType::SpacecraftLanding:
        case EventType::SpacecraftLastContact:
        case EventType::SpacecraftFailure:
            // Julian dates turn over at noon UTC, so a whole number is exactly noon: 2451545.0 is
            // noon on 1 January 2000 and counts as a day, 2451545.25 is 18:00 and counts as a
            // moment. Kinds outside this list are moments even at exactly noon.
            return startJD_ == std::floor(startJD_);
        default:
            return false;
    }
}

bool CalendarEvent::IsOfType(EventType kind) {
    if (Kind() == EventType::Custom)
        Engine::Log::Error(fmt::format("Error for event {}, Type = {}", Name(), typeID_));
    // Custom matches nothing, not even a question for Custom itself.
    return Kind() != EventType::Custom && Kind() == kind;
}

}  // namespace Corvane::Kelvara2
