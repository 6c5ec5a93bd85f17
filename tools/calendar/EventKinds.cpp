/*
 * Ties each event type to the name and GUID that stand for it outside the code, and looks a row up
 * by its type. The name goes into event ids and picture names and is what the list's filter
 * compares with, so the rest of the calendar reaches it through KindOf or searches the table
 * itself.
 */
#include "tools/calendar/EventKinds.h"

#include <algorithm>
#include <stdexcept>

namespace Corvane::Calendar {

using Kelvara2::EventType;

// The size is fixed here and in the header, so a new kind needs both raised. With fewer rows than
// the size, the rest would be filled with zeroed types and empty names. Renaming a row changes the
// ids of all events of that kind, and with them what notifications and links hold.
const std::array<EventKind, 28> EventKinds = {{
    {EventType::NewMoon, "NewMoon", "DFD4CEEC-C5A2-6842-93B5-EAF1940D2178"},
    {EventType::FullMoon, "FullMoon", "0E0630E6-BCA3-ED56-BE88-517FC647A4A4"},
    {EventType::Equinox, "Equinox", "A4692B1A-9273-8F00-92E9-357521E73EDF"},
    {EventType::Solstice, "Solstice", "0868946C-1D46-1634-8DBB-584B8F154EA3"},
    {EventType::LunarEclipse, "LunarEclipse", "C2566D26-B426-013B-9CCD-BFDBA0D0DD88"},
    {EventType::Opposition, "Opposition", "9B7EF054-1CB8-E3C1-83B5-DD73100EF880"},
    {EventType::ClosestApproach, "ClosestApproach", "F64997E4-5B03-6CC2-AD10-72C7E091EDEF"},
    {EventType::SolarEclipse, "SolarEclipse", "7D8DD845-4A09-5796-9526-ED168649BA65"},
    {EventType::AstronautBirthday, "AstronautBirthday", "13BDE1BC-A95D-584F-8F6D-D9CC04A85D4F"},
    {EventType::AstronomerBirthday, "AstronomerBirthday", "A9B3084B-40D8-6B57-BD6F-976D431E26CC"},
    {EventType::Anniversary, "Anniversary", "1EEABAED-9D26-FAE4-B921-4A13812D4C92"},
    {EventType::Perihelion, "Perihelion", "3B891697-E1BA-BA34-B195-717BC838DC2D"},
    {EventType::Conjunction, "Conjunction", "42A43680-72F3-C465-8032-FC1940762696"},
    {EventType::Elongation, "Elongation", "5728512B-FA1A-1C42-B67A-8FA95A7A46A4"},
    {EventType::InternationalAstronomyHolidays, "InternationalAstronomyHolidays",
     "8BE393D0-5CAA-3E05-9E07-E1CFF903A12C"},
    {EventType::FirstQuarterMoon, "FirstQuarterMoon", "B935B9C8-7380-9A78-9101-3F8FDED50054"},
    {EventType::LastQuarterMoon, "LastQuarterMoon", "D78600AF-01D5-98A0-857F-8DB946BB01F4"},
    {EventType::MoonAtApogee, "MoonAtApogee", "CCD198FB-6C58-7E42-933C-5EA2C2AB652F"},
    {EventType::MoonAtPerigee, "MoonAtPerigee", "0202E0DE-D779-E9FF-B817-CF997F112144"},
    {EventType::SpacecraftLaunch, "SpacecraftLaunch", "1BAC0A50-B583-D79F-98CA-41B9584F4796"},
    {EventType::OrbitInsertion, "OrbitInsertion", "128A5661-4903-00D8-8BFA-441CA427BF1C"},
    {EventType::SpacecraftFlyby, "SpacecraftFlyby", "1E14F13F-AD3E-F6E5-9296-28362252414A"},
    {EventType::SpacecraftLanding, "SpacecraftLanding", "FC54E327-74ED-55FD-82DA-102D53F00502"},
    {EventType::SpacecraftLastContact, "SpacecraftLastContact",
     "57CB9FF3-2584-32D4-BF9C-192D8582C3B6"},
    {EventType::SpacecraftFailure, "SpacecraftFailure", "EAD81C9E-B348-078A-B77F-891BE953AD51"},
    {EventType::NewInvestigationDone, "NewInvestigationDone",
     "EBC86CD3-0A72-6F91-BFFD-0F87DF150110"},
    {EventType::Discovery, "Discovery", "7BC96B9F-7A7B-39CA-965A-2223DDAFE81D"},
    {EventType::NewPhotoReleased, "NewPhotoReleased", "82661E99-4D8D-03F2-9C3C-0902F969F5A3"},
}};

// Compares the types row by row, so the order of the table doesn't matter, but of two rows with
// the same type only the first would be found.
const EventKind& KindOf(EventType type) {
    const auto* kind = std::ranges::find(EventKinds, type, &EventKind::type);
    // Callers use the result unchecked, so a type without a row has to stop here.
    if (kind == EventKinds.end())
        throw std::invalid_argument("the calendar has no events of this kind");
    // Refers into the constant table, so it may be kept.
    return *kind;
}

}  // namespace Corvane::Calendar
