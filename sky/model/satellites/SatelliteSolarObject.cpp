/*
 * Turns a two-line element set into a satellite with a position, a brightness and texts. The
 * elements become one segment around the Earth in the base object, from which position, period and
 * ground coordinates are read. New elements replace that segment, and the trajectory, which looks
 * at it, is dropped first and made again last. Names, icon and standard magnitude come from the
 * localizer and the objects database, with defaults where these have nothing.
 */
#include "sky/model/satellites/SatelliteSolarObject.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "astronomy/frames/AstroConstants.h"
#include "astronomy/motion/SatelliteBodyMath.h"
#include "engine/core/Errors.h"
#include "engine/render/Texture2D.h"
#include "engine/runtime/Application.h"
#include "foundation/Utils.h"
#include "foundation/device/LaterServices.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/FormatUtils.h"
#include "sky/model/INavigator.h"
#include "sky/model/InfoState.h"
#include "sky/model/Objects.h"
#include "sky/model/SearchIcon.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/TimeManager.h"
#include "sky/model/database/ObjectsDB.h"
#include "sky/model/missions/MissionDataProvider.h"

namespace Corvane::Sky {

using namespace Astronomy;
using MathLib::Vector3D;
using MathLib::MathEx::Rad2Deg;

namespace {

constexpr double ValidDays = 7;  // before and after the present
constexpr double RevolutionsAFrame = 0.5;

std::shared_ptr<SolarOrbit> MakeOrbit(const std::string& name, const std::string& tle1,
                                      const std::string& tle2, double accuracy) {
    auto orbit = std::make_shared<SatelliteOrbit>(ElementSet::Parse(name, tle1, tle2));
    return std::make_shared<SolarOrbit>(name, Objects::earth()->baseObject.get(),
                                        std::make_shared<SatelliteBodyMath>(std::move(orbit)), true,
                                        accuracy);
}

// The first match wins and is copied. For a number that the catalogue doesn't have, the other
// fields keep the defaults of MissionData.
MissionData FindMission(int32_t noradID, const std::string& name) {
    for (const MissionData& mission : MissionDataProvider::Instance().AllMissions())
        if (mission.noradID == noradID)
            return mission;
    MissionData mission;
    mission.noradID = noradID;
    mission.name = name;
    return mission;
}

std::string TextOr(const std::string& key, const std::string& otherwise) {
    const std::string text = LaterServices::Current().Localize(key, "name");
    // A text equal to its key counts as missing.
    return text == key ? otherwise : text;
}

}  // namespace

bool& SatelliteSolarObject::UseOrbitTrajectory() {
    // MakeTrajectory reads the switch, so a change reaches a satellite only when its trajectory is
    // next made.
    static auto& use = Engine::Application::PerRun<bool>(true);
    return use;
}

// If the catalogue knows the number, its name wins over the one given here.
SatelliteSolarObject::SatelliteSolarObject(int32_t noradID, const std::string& name,
                                           const std::string& tle1, const std::string& tle2)
    : SatelliteSolarObject(FindMission(noradID, name), tle1, tle2) {}

SatelliteSolarObject::SatelliteSolarObject(const MissionData& mission, const std::string& tle1,
                                           const std::string& tle2)
    : MissionSolarObject(mission.noradID, mission.name,
                         std::make_shared<BaseSolarObject>(
                             mission.name, MakeOrbit(mission.name, tle1, tle2, 1), 10),
                         mission.launchSiteID, mission.launchJD),
      PixelSize(10 * Utils::NotRoundedPixelScale()),
      LaunchDate(ParseLaunchDate(tle1)) {
    // The order matters: typeString is made from the type and objString from typeString. Type
    // number 5 and id 25544 would give "5-25544".
    type_ = SkyObjectType::Satellite;
    typeString = std::to_string(static_cast<int>(type_));
    objString = typeString + "-" + idString;
    MakeTrajectory();
}

void SatelliteSolarObject::UpdateData(const std::string& newName, const std::string& tle1,
                                      const std::string& tle2) {
    // Parsing comes before any member changes, so a set that makes it throw leaves the satellite
    // as it was.
    auto orbit = MakeOrbit(newName, tle1, tle2, 0);
    name = baseObject->Name = newName;
    LaunchDate = ParseLaunchDate(tle1);
    TrajectoryObject.reset();  // It looks at the old segment.
    baseObject->SetOrbits({std::move(orbit)});
    BuildOrbits();
    // Comes last, because it looks up the segment that SetOrbits has just put in place.
    MakeTrajectory();
}

void SatelliteSolarObject::MakeTrajectory() {
    const SkyCoreBase& hooks = SkyCoreBase::Instance();
    // Both hooks are optional. Without the one that the switch selects, TrajectoryObject stays as
    // it is, which may be null, so its users must test it.
    if (UseOrbitTrajectory() && hooks.MakeOrbitTrajectoryObject) {
        const SolarOrbit& orbit = baseObject->OrbitByJD(ShownJD());
        TrajectoryObject = hooks.MakeOrbitTrajectoryObject(*orbit.orbit, SurfaceRadius);
    } else if (!UseOrbitTrajectory() && hooks.MakeTrajectoryObject) {
        TrajectoryObject = hooks.MakeTrajectoryObject(*this);
    }
}

float SatelliteSolarObject::StdMagnitude() {
    // The empty optional means not asked yet, so a placeholder from the database is kept as well
    // and not looked up again.
    if (!stdMagnitude_)
        stdMagnitude_ = ObjectsDB::GetSatelliteMagnitude(id);
    return *stdMagnitude_;
}

double SatelliteSolarObject::TopSpeed() {
    const double now = TimeManager::Instance().NowJD();
    // A step beyond half a revolution no longer shows which way the satellite goes. A period of
    // 0.0625 days, or 90 minutes, allows 0.03125 days a frame.
    return RevolutionsAFrame *
           (TrajectoryObject ? TrajectoryObject->TrajectoryPeriod(now) : baseObject->Period(now));
}

bool SatelliteSolarObject::IsValidTime() {
    const TimeManager& clock = TimeManager::Instance();
    // Seven days away still counts. The step is taken without its sign, so a clock running
    // backwards has the same limit: with a period of 0.0625 days, -0.03 passes and 0.04 doesn't.
    return std::abs(clock.JD() - clock.NowJD()) <= ValidDays &&
           std::abs(clock.JDstep()) <= TopSpeed();
}

int32_t SatelliteSolarObject::GetNoradID(const std::string& tle2) {
    // Skips the line's own number and the blanks after it: in "2 25544  51.6" reading starts at
    // 25544 and stops at the next blank. Without any blank the search starts at the end of the
    // text, finds nothing and leads to the exception.
    const size_t from = tle2.find_first_not_of(' ', std::min(tle2.find(' '), tle2.size()));
    int32_t number = 0;
    // A number that begins with a letter fails here too, since from_chars expects digits.
    if (from == std::string::npos ||
        std::from_chars(tle2.data() + from, tle2.data() + tle2.size(), number).ec != std::errc())
        throw Engine::FormatError("expected a satellite's number in \"" + tle2 + "\"");
    return number;
}

std::string SatelliteSolarObject::ParseLaunchDate(const std::string& tle1) {
    // The year takes the characters at 9 and 10, so the line needs at least 11.
    if (tle1.size() < 11)
        throw Engine::FormatError("expected a launch year in \"" + tle1 + "\"");
    const std::string year = tle1.substr(9, 2);
    // Two digits compare as text just as they do as numbers: "39" becomes 2039, "40" becomes 1940
    // and "98" becomes 1998.
    return (year < "40" ? "20" : "19") + year;
}

std::string SatelliteSolarObject::GetLocalizedName(const std::string& name,
                                                   const std::string& idString) {
    return TextOr("shortname_" + idString, name);
}

std::string SatelliteSolarObject::GetSearchName(const std::string& name,
                                                const std::string& idString) {
    // A separate key from the title's, so a satellite can show a short name and still be found by
    // a longer one.
    return TextOr("name_" + idString, name);
}

Vector3D SatelliteSolarObject::GetPosition(double JD, const Vector3D&) {
    return baseObject->GetEclipticPosition(JD);
}

double SatelliteSolarObject::TargetFov(const Vector3D& from, double) {
    // The field of view spans a nominal radius, widened by the gap, on both sides of the centre. A
    // gap of 3 at a distance of 0.06 gives a tangent of 0.005, about 0.57 degrees. With atan2, a
    // distance of zero gives 180 degrees and no division by zero.
    return 2 * Rad2Deg *
           std::atan2(InfoState::InfoScreenGap() * SurfaceRadius,
                      Vector3D::Distance(position, from));
}

float SatelliteSolarObject::GetMagnitude(SkyObject&, double JD, INavigator& navigator) {
    const float standard = StdMagnitude();
    // Otherwise the placeholder would go through the formula as if it were a brightness: 99.9
    // would come out as 99.15 at 1000 km.
    if (standard == DEFAULT_STD_MAGNITUDE)
        return DEFAULT_MAGNITUDE;
    const Vector3D observer = navigator.Position(JD) + navigator.Center(JD);
    // Positions are in Earth radii, the formula needs kilometres. JD moves only the observer here,
    // so realPosition must already belong to that date.
    const double km = Vector3D::Distance(realPosition, observer) * AstroConstants::EarthRadiusKM;
    // Ten times the distance adds 5 magnitudes. A standard of 4 gives 3.25 at 1000 km and 8.25 at
    // 10000 km.
    return static_cast<float>(standard - 15.75 + 5 * std::log10(km));
}

std::string SatelliteSolarObject::Title() {
    if (!title_)
        title_ = GetLocalizedName(name, idString);
    return *title_;
}

std::vector<std::string> SatelliteSolarObject::Search() {
    if (search_.empty()) {
        search_ = {name, *Comment()};
        // Title and search name fall back to the plain name, so without translations both are
        // duplicates and the list stays at two entries.
        for (const std::string& text : {Title(), GetSearchName(name, idString)})
            if (std::find(search_.begin(), search_.end(), text) == search_.end())
                search_.push_back(text);
    }
    return search_;
}

std::string SatelliteSolarObject::IconName() {
    return "Satellites/" + ObjectsDB::GetSatelliteIcon(id).value_or("");
}

Engine::Ref<Engine::Texture2D> SatelliteSolarObject::Icon() {
    const auto icon = LoadSearchIcon(IconName());
    // The result is still null if the default can't be loaded either.
    return icon ? icon : LoadSearchIcon(DefaultIconName());
}

std::optional<std::string> SatelliteSolarObject::GetValueForKey(const std::string& key, double JD,
                                                                SkyObject& sun,
                                                                INavigator& navigator) {
    using namespace FormatUtils;
    if (key == "RA" || key == "DEC" || key == "AZM" || key == "ALT")
        return SolarObject::GetValueForKey(key, JD, sun, navigator);
    if (key == "VISUAL_MAGNITUDE")
        return FormatValue(GetMagnitude(sun, JD, navigator));
    if (key == "NORAD_ID")
        return idString;
    if (key == "PERIOD")
        return FormatPeriod(baseObject->Period(JD));
    if (key == "LAUNCH_DATE")
        return LaunchDate;
    // The geographic values need the satellite model. With another one, LAT, LON and ELEV fall
    // through to the localized texts below.
    const auto* orbit = dynamic_cast<SatelliteBodyMath*>(baseObject->OrbitByJD(JD).bodyMath.get());
    if (orbit && (key == "LAT" || key == "LON" || key == "ELEV")) {
        const SatelliteOrbit::Geodetic place = orbit->GetCoordGeo(JD);
        // The model gives radians: 0.5 becomes 28.648 degrees.
        if (key == "LAT")
            return FormatLonLat(place.latitude * Rad2Deg, "N", "S", 3);
        if (key == "LON")
            return FormatLonLat(place.longitude * Rad2Deg, "E", "W", 3);
        return FormatKM(place.altitude);
    }
    // For a key "MASS" and the tag 25544 the text is sought under "MASS_TAG_VALUE_25544". Getting
    // the key back means that there is none.
    const std::string textKey = key + "_TAG_VALUE_" + tag();
    const std::string text = LaterServices::Current().Localize(textKey, "info");
    return text == textKey ? std::nullopt : std::optional(text);
}

}  // namespace Corvane::Sky
