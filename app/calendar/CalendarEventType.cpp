/*
 * Describes a kind of event and ties its id to an EventType and an icon. Two fixed tables do the
 * work: Types leads from GUID to kind, Icons from kind to a cell of the icon sheet. The
 * constructor resolves the kind once through TypeByID and keeps it for IconRect, while texts are
 * read through CalendarText at each call. CalendarEvent uses TypeByID directly, so a new GUID in
 * Types changes how events are classified as well as how their type is drawn.
 */
#include "app/calendar/CalendarEventType.h"

#include <algorithm>
#include <utility>

#include "app/calendar/CalendarText.h"
#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "foundation/texts/JsonMembers.h"

namespace Corvane::Kelvara2 {

namespace {

// By GUID, in the order of the kinds.
constexpr std::pair<std::string_view, EventType> Types[] = {
    {"DFD4CEEC-C5A2-6842-93B5-EAF1940D2178", EventType::NewMoon},
    {"0E0630E6-BCA3-ED56-BE88-517FC647A4A4", EventType::FullMoon},
    {"7A4EAC91-E739-CA38-A4A2-D61CE0C19C2F", EventType::MeteorShower},
    {"A4692B1A-9273-8F00-92E9-357521E73EDF", EventType::Equinox},
    {"0868946C-1D46-1634-8DBB-584B8F154EA3", EventType::Solstice},
    {"C2566D26-B426-013B-9CCD-BFDBA0D0DD88", EventType::LunarEclipse},
    {"D6F59F02-528F-D5EC-9106-928AA714A25E", EventType::Occultation},
    {"9B7EF054-1CB8-E3C1-83B5-DD73100EF880", EventType::Opposition},
    {"F64997E4-5B03-6CC2-AD10-72C7E091EDEF", EventType::ClosestApproach},
    {"7D8DD845-4A09-5796-9526-ED168649BA65", EventType::SolarEclipse},
    {"13BDE1BC-A95D-584F-8F6D-D9CC04A85D4F", EventType::AstronautBirthday},
    {"A9B3084B-40D8-6B57-BD6F-976D431E26CC", EventType::AstronomerBirthday},
    {"1EEABAED-9D26-FAE4-B921-4A13812D4C92", EventType::Anniversary},
    {"3B891697-E1BA-BA34-B195-717BC838DC2D", EventType::Perihelion},
    {"42A43680-72F3-C465-8032-FC1940762696", EventType::Conjunction},
    {"5728512B-FA1A-1C42-B67A-8FA95A7A46A4", EventType::Elongation},
    {"8BE393D0-5CAA-3E05-9E07-E1CFF903A12C", EventType::InternationalAstronomyHolidays},
    {"B935B9C8-7380-9A78-9101-3F8FDED50054", EventType::FirstQuarterMoon},
    {"D78600AF-01D5-98A0-857F-8DB946BB01F4", EventType::LastQuarterMoon},
    {"CCD198FB-6C58-7E42-933C-5EA2C2AB652F", EventType::MoonAtApogee},
    {"0202E0DE-D779-E9FF-B817-CF997F112144", EventType::MoonAtPerigee},
    {"1BAC0A50-B583-D79F-98CA-41B9584F4796", EventType::SpacecraftLaunch},
    {"128A5661-4903-00D8-8BFA-441CA427BF1C", EventType::OrbitInsertion},
    {"1E14F13F-AD3E-F6E5-9296-28362252414A", EventType::SpacecraftFlyby},
    {"FC54E327-74ED-55FD-82DA-102D53F00502", EventType::SpacecraftLanding},
    {"57CB9FF3-2584-32D4-BF9C-192D8582C3B6", EventType::SpacecraftLastContact},
    {"EAD81C9E-B348-078A-B77F-891BE953AD51", EventType::SpacecraftFailure},
    {"EBC86CD3-0A72-6F91-BFFD-0F87DF150110", EventType::NewInvestigationDone},
    {"7BC96B9F-7A7B-39CA-965A-2223DDAFE81D", EventType::Discovery},
    {"82661E99-4D8D-03F2-9C3C-0902F969F5A3", EventType::NewPhotoReleased},
};

// The upper left corner of a kind's cell, in points before scaling; width and height are IconSize
// for each.
struct Icon {
    EventType kind;
    float x, y;
};

// CalendarCategoryByObject writes the same 40 into its own cells on this sheet, so both must
// change together.
constexpr float IconSize = 40;

// Columns start at 0, 40, 80 and 120, so the third cell of the second row is 80, 40. Kinds may
// share a cell, as the lunar eclipses do. A kind that isn't listed, such as MeteorShower or the
// two birthdays, has no icon. Cells 0 to 120 at y 120 and the one at 0, 160 belong to
// CalendarCategoryByObject.
constexpr Icon Icons[] = {
    {EventType::NewMoon, 0, 0},
    {EventType::FullMoon, 40, 0},
    {EventType::LastQuarterMoon, 80, 0},
    {EventType::FirstQuarterMoon, 120, 0},
    {EventType::Equinox, 0, 40},
    {EventType::Solstice, 40, 40},
    {EventType::LunarEclipse, 80, 40},
    {EventType::PartialLunarEclipse, 80, 40},
    {EventType::PenumbralLunarEclipse, 80, 40},
    {EventType::SolarEclipse, 120, 40},
    {EventType::AnnularSolarEclipse, 120, 40},
    {EventType::HybridSolarEclipse, 120, 40},
    {EventType::Occultation, 0, 80},
    {EventType::Opposition, 40, 80},
    {EventType::ClosestApproach, 80, 80},
    {EventType::NewPhotoReleased, 120, 80},
    {EventType::NewInvestigationDone, 120, 80},
    {EventType::InternationalAstronomyHolidays, 120, 80},
    {EventType::SpacecraftLaunch, 40, 160},
    {EventType::SpacecraftFlyby, 80, 160},
    {EventType::OrbitInsertion, 120, 160},
    {EventType::SpacecraftLanding, 0, 200},
    {EventType::SpacecraftLastContact, 80, 200},
    {EventType::SpacecraftFailure, 120, 200},
    {EventType::Discovery, 0, 240},
    {EventType::Perihelion, 0, 240},
    {EventType::Conjunction, 40, 240},
    {EventType::Elongation, 80, 240},
    {EventType::Anniversary, 120, 240},
    {EventType::MoonAtPerigee, 0, 280},
    {EventType::MoonAtApogee, 40, 280},
};

}  // namespace

CalendarEventType::CalendarEventType(const Json& document) : typeID_(TextOrEmpty(document, "_id")) {
    // The id is the one member that a type can't do without; the texts and the picture may stay
    // empty.
    if (typeID_.empty())
        throw Engine::FormatError("an event type needs a text \"_id\"");
    const Json& data = document.at("data");
    name_ = TextOrEmpty(data, "name");
    description_ = TextOrEmpty(data, "description");
    mediaID_ = TextOrEmpty(data, "media");
    // An id that the table doesn't know is no error: the kind stays Custom, which has no icon, and
    // the texts still work.
    if (const EventType* kind = TypeByID(typeID_))
        enumedType_ = *kind;
}

const EventType* CalendarEventType::TypeByID(std::string_view id) {
    // A bare GUID is refused here, which is why CalendarEvent::Kind adds the prefix before it
    // asks.
    if (!id.starts_with(Prefix))
        return nullptr;
    // Only moves the start of the view, without copying: "eventType_2_" is 12 characters long, and
    // what follows must equal a GUID of the table exactly, including upper case.
    id.remove_prefix(Prefix.size());
    const auto* type = std::ranges::find(Types, id, &std::pair<std::string_view, EventType>::first);
    // The pointer leads into the constant table, so it stays valid for the whole run and nobody
    // may delete it.
    return type == std::end(Types) ? nullptr : &type->second;
}

std::string CalendarEventType::Name() const {
    return CalendarText::Read(name_);
}

std::string CalendarEventType::Description() const {
    return CalendarText::Read(description_);
}

Engine::Rect CalendarEventType::IconRect() const {
    const auto* icon = std::ranges::find(Icons, enumedType_, &Icon::kind);
    // The empty rectangle has no width or height, which is how callers recognize a kind without an
    // icon.
    return icon == std::end(Icons) ? Engine::Rect{}
                                   : Engine::Rect{icon->x, icon->y, IconSize, IconSize};
}

}  // namespace Corvane::Kelvara2
