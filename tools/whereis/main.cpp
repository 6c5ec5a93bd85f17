// whereis DATE [--place LAT,LON] [--kind KIND] [--refresh] [TAG …]: the sky's catalogue at a date.

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <span>
#include <thread>

#include "astronomy/frames/AstroConstants.h"
#include "astronomy/time/DateText.h"
#include "astronomy/time/TimeUtils.h"
#include "engine/core/Errors.h"
#include "engine/runtime/Runtime.h"
#include "foundation/Utils.h"
#include "sky/model/FormatUtils.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"
#include "sky/model/missions/MissionDataProvider.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "sky/model/satellites/SatellitesCollection.h"
#include "sky/studio/SkyStandIn.h"
#include "ui/texts/Localization.h"

using namespace Corvane;
using namespace Corvane::Sky;
using MathLib::Vector3D;

namespace {

constexpr const char* Usage =
    "usage: whereis DATE [--place LAT,LON] [--kind KIND] [--refresh] [TAG ...]\n"
    "  DATE     now, a Julian date or a date in UTC (2024-04-08T18:20)\n"
    "  --place  degrees, north and east positive; adds where and when it is to be seen there\n"
    "  --kind   Star, Planet, Constellation, DeepSpace, MeteorShower, Satellite, Asteroid, Dwarf,\n"
    "           Comet or Mission, those on their way; without a kind and tags: the solar system\n"
    "  TAG      Moon, Jupiter, 1P_Halley, hr132349, M31, 25544 ...\n"
    "  --refresh  asks the server for newer satellites first\n";

// Both the loading at the start and the request for newer data use this name, so they concern the
// same category.
constexpr const char* Satellites = "KLV2_v8";

// Read in both directions, by ParseKind from name to type and by NameOf from type to name, so each
// name and each type stands here once. A kind that is missing can't be asked for and prints as
// blanks.
constexpr std::pair<std::string_view, SkyObjectType> Kinds[] = {
    {"Star", SkyObjectType::Star},
    {"Planet", SkyObjectType::Planet},
    {"Constellation", SkyObjectType::Constellation},
    {"DeepSpace", SkyObjectType::DeepSpace},
    {"MeteorShower", SkyObjectType::MeteorShower},
    {"Satellite", SkyObjectType::Satellite},
    {"Asteroid", SkyObjectType::Asteroid},
    {"Dwarf", SkyObjectType::Dwarf},
    {"Comet", SkyObjectType::Comet},
    {"Mission", SkyObjectType::Mission}};

/// What the user got wrong.
struct UsageError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

struct Place {
    double latitude, longitude;
};

// Kinds and tags add up: Run takes the tagged objects first, then those of each kind.
struct Arguments {
    double jd = 0;
    std::optional<Place> place;
    std::vector<SkyObjectType> kinds;
    std::vector<std::string> tags;
    bool refresh = false;
};

// Takes exactly two numbers with a comma between them: "48.2,16.4" passes, while a space after the
// comma or anything behind the second number fails, since from_chars skips nothing and must end at
// the text's end. The comparisons also turn away nan and inf, which from_chars can read.
Place ParsePlace(const std::string& text) {
    Place place{};
    const char* end = text.data() + text.size();
    const auto latitude = std::from_chars(text.data(), end, place.latitude);
    if (latitude.ec == std::errc() && latitude.ptr != end && *latitude.ptr == ',') {
        const auto longitude = std::from_chars(latitude.ptr + 1, end, place.longitude);
        if (longitude.ec == std::errc() && longitude.ptr == end && std::abs(place.latitude) <= 90 &&
            std::abs(place.longitude) <= 360)
            return place;
    }
    throw UsageError("no such place: " + text + " (expected degrees, as in 48.2,16.4)");
}

SkyObjectType ParseKind(const std::string& text) {
    for (const auto& [name, kind] : Kinds)
        if (name == text)
            return kind;
    throw UsageError("no such kind: " + text);
}

// The first word without two dashes in front is the date, later ones are tags, and options may
// stand anywhere between them. A repeated --kind adds a kind; a repeated --place replaces the
// last.
Arguments Parse(const std::vector<std::string>& words) {
    Arguments arguments;
    std::optional<std::string> date;
    for (size_t i = 0; i < words.size(); ++i) {
        const std::string& word = words[i];
        // Moves on to the next word whatever it looks like, so that --place -33.9,18.4 works. word
        // still refers to the option, which the message needs.
        const auto value = [&] {
            if (++i == words.size())
                throw UsageError(word + " needs a value");
            return words[i];
        };
        if (word == "--place")
            arguments.place = ParsePlace(value());
        else if (word == "--kind")
            arguments.kinds.push_back(ParseKind(value()));
        else if (word == "--refresh")
            arguments.refresh = true;
        else if (word.starts_with("--"))
            throw UsageError("unexpected argument: " + word);
        else if (!date)
            date = word;
        else
            arguments.tags.push_back(word);
    }
    if (!date)
        throw UsageError("no date given");
    // A date that can't be read counts as wrong usage, so the user sees the usage text and not
    // just the message.
    try {
        arguments.jd = *date == "now" ? TimeUtils::GetNowJD() : Astronomy::ParseDate(*date);
    } catch (const Engine::FormatError& error) {
        throw UsageError(error.what());
    }
    if (arguments.kinds.empty() && arguments.tags.empty())
        arguments.kinds = {SkyObjectType::Planet, SkyObjectType::Dwarf, SkyObjectType::Asteroid,
                           SkyObjectType::Comet};
    return arguments;
}

/// As the program does at its start.
void FillObjects() {
    // Find and the loop over kinds look their objects up here, so Run fills them first.
    Objects& objects = Objects::Instance();
    objects.FillStars();
    objects.FillSolarObjects();
    objects.FillNinth();
    objects.FillSatellitesEmpty();
    objects.FillMissionsFromProvider(MissionDataProvider::Instance());
    SatellitesCollection::LoadCategoryForced(Satellites, false, false);
    objects.FillConstellations();
    objects.FillDeepSpaceObjects();
    objects.FillMeteors();
}

/// The old satellites stay when nothing comes.
void Refresh(Engine::Runtime& runtime) {
    using namespace std::chrono;
    constexpr auto Patience = 20s;
    SatellitesCollection::SendCategoryRequest(Satellites);
    const auto end = steady_clock::now() + Patience;
    while (SatellitesCollection::IsRequestRunning(Satellites)) {
        if (steady_clock::now() > end) {
            std::fputs("whereis: the server of satellites doesn't answer\n", stderr);
            return;
        }
        // Nothing else steps the runtime while this loop waits for the request.
        runtime.Step();
        std::this_thread::sleep_for(5ms);
    }
}

std::string_view NameOf(SkyObjectType type) {
    for (const auto& [name, kind] : Kinds)
        if (kind == type)
            return name;
    return "";
}

std::string Distance(const Vector3D& from, const Vector3D& to) {
    return fmt::format("{:.5f}", Vector3D::Distance(from, to) / Astronomy::AstroConstants::AU);
}

/// False for spacecraft before their start and after their end.
bool IsThere(SkyObject& object, double jd) {
    // Null for whatever isn't a mission's craft, and such objects are there at any date. Both ends
    // of the flight count as part of it.
    const auto* craft = dynamic_cast<MissionSolarObject*>(&object);
    return !craft || (craft->LaunchJD() <= jd && jd <= craft->StopJD());
}

// Prints one line whose columns and widths must match PrintHead. What can't be told becomes a "-";
// longer texts push the columns on, as the widths only pad.
void Print(SkyObject& object, SkyStandIn& observer, const Arguments& arguments) {
    const double jd = arguments.jd;
    const bool isThere = IsThere(object, jd);
    // Throws std::bad_cast for an object without this interface; main then ends the program with
    // 1.
    auto& info = dynamic_cast<IInfoObject&>(object);
    const auto figure = [&](const char* key) -> std::string {
        if (!isThere || &object == Objects::earth())  // The observer stands on the Earth.
            return "-";
        return info.GetValueForKey(key, jd, *Objects::sun(), observer).value_or("-");
    };
    std::string parent = "-", fromSun = figure("DISTANCE_FROM_SUN"), distance = "-";
    // For bodies of the solar system both distances are measured between positions; others keep
    // the figure they give themselves and have no distance from the observer.
    if (auto* body = dynamic_cast<SolarObject*>(&object); body && isThere) {
        parent = body->baseObject->ParentName(jd);
        // realPosition takes no date, unlike the calls for the observer; Run has called Show with
        // the date before the first line is printed.
        fromSun = Distance(object.realPosition, Objects::sun()->realPosition);
        distance = Distance(object.realPosition, observer.Position(jd) + observer.Center(jd));
    }
    fmt::print("{:<13} {:<30} {:<28} {:<11} {:>12} {:>10}  {:<12} {:<15} {:>6}",
               NameOf(object.type()), object.tag(), object.Title(), parent.empty() ? "-" : parent,
               fromSun, distance, figure("RA"), figure("DEC"), figure("VISUAL_MAGNITUDE"));
    if (arguments.place) {
        const double day = TimeUtils::StartOfDay(jd);
        const double rise = object.GetRiseTime(jd, observer);
        const double transit =
            object.GetTransitTime(observer, arguments.place->longitude, day, day + 1);
        const auto time = [&](double t) {
            return isThere ? FormatUtils::FormatTime(t, true) : "-";
        };
        // About once a month the Moon doesn't cross the meridian between two midnights.
        const double fromMeridian = std::remainder(
            object.GetLongitude(transit, observer) - arguments.place->longitude, 360);
        // remainder brings the difference into -180 to 180, so 179 and -179 degrees are 2 apart
        // and not 358. A transit lies close to 0; from 90 on, the time found isn't taken for one.
        const bool isTransit = std::abs(fromMeridian) < 90;
        fmt::print("  {:<15} {:<15} {:>8} {:>8} {:>8}", figure("AZM"), figure("ALT"), time(rise),
                   isTransit ? time(transit) : "-", time(object.GetSetTime(jd, observer, rise)));
    }
    fmt::print("\n");
}

void PrintHead(bool hasPlace) {
    fmt::print("{:<13} {:<30} {:<28} {:<11} {:>12} {:>10}  {:<12} {:<15} {:>6}", "kind", "tag",
               "title", "orbits", "from Sun, AU", "away, AU", "ra (J2000)", "declination", "mag");
    if (hasPlace)
        fmt::print("  {:<15} {:<15} {:>8} {:>8} {:>8}", "azimuth", "altitude", "rise", "transit",
                   "set");
    fmt::print("\n");
}

// Throws rather than skip a tag: Run calls this for all tags before it prints the head, so a wrong
// one leaves no half-printed table.
SkyObject& Find(const std::string& tag) {
    const Objects& objects = Objects::Instance();
    SkyObject* found = objects.SkyObjectByTag(tag);
    if (!found)
        found = objects.SolarObjectByTag(tag);
    if (!found)
        throw UsageError("no object has the tag " + tag);
    return *found;
}

void Run(const Arguments& arguments) {
    Engine::Runtime runtime;
    Localization::Install();
    FillObjects();
    if (arguments.refresh)
        Refresh(runtime);

    // Chosen only after Refresh, which may change the satellites. Tagged spacecraft stay even when
    // they aren't in flight, and Print shows dashes for them; those chosen by kind must be under
    // way.
    std::vector<SkyObject*> chosen;
    for (const std::string& tag : arguments.tags)
        chosen.push_back(&Find(tag));
    for (const SkyObjectType kind : arguments.kinds)
        for (SkyObject* object : Objects::Instance().map[kind])
            if (IsThere(*object, arguments.jd))
                chosen.push_back(object);

    const std::optional<Place>& place = arguments.place;
    const auto observer = place ? std::make_unique<SkyStandIn>(place->latitude, place->longitude)
                                : std::make_unique<SkyStandIn>();
    observer->Show(arguments.jd);
    PrintHead(place.has_value());
    for (SkyObject* object : chosen)
        Print(*object, *observer, arguments);
}

}  // namespace

int main(int argc, char** argv) {
    // --help wins over all else on the line, even mistakes, and goes to stdout with 0.
    if (std::ranges::count(std::span(argv, argc), std::string_view("--help"))) {
        std::fputs(Usage, stdout);
        return 0;
    }
    try {
        Run(Parse({argv + 1, argv + argc}));
        return 0;
    } catch (const UsageError& error) {
        // UsageError is also a std::exception, so its handler has to stand first.
        std::fprintf(stderr, "whereis: %s\n%s", error.what(), Usage);
        return 2;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "whereis: %s\n", error.what());
        return 1;
    }
}
