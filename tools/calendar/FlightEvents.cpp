#include "tools/calendar/FlightEvents.h"

#include <algorithm>
#include <cmath>
#include <string_view>
#include <utility>

#include "astronomy/frames/AstroConstants.h"
#include "astronomy/motion/LandingBodyMath.h"
#include "sky/model/CometReturns.h"
#include "sky/model/Objects.h"
#include "sky/model/database/ObjectsDB.h"
#include "sky/model/missions/MissionDataProvider.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "tools/calendar/Search.h"
#include "tools/missions/Bodies.h"
#include "tools/missions/Catalogue.h"
#include "tools/missions/Flights.h"
#include "tools/missions/Plan.h"

namespace Corvane::Calendar {

using namespace Sky;
using Astronomy::AstroConstants::EarthRadiusKM;

namespace {

/// A craft is gone at the end of its life; a moment before, it can still be shown.
constexpr double Moment = 2e-5;  // days

/// Where the catalogue's end isn't the day on which the craft fell silent.
constexpr std::string_view EndsOtherwise[] = {"Chandrayaan-2", "Philae", "Hayabusa2", "Genesis"};
/// They hit the ground.
constexpr std::string_view Crashed[] = {"Schiaparelli"};
/// Its lander was lost, while the orbiter works on.
constexpr std::string_view HalfLost[] = {"Chandrayaan-2"};

/// For craft that the general text, about a way that leads away from the Earth, would be wrong for.
constexpr const char* LaunchIntoOrbit = "EVENT_LaunchIntoOrbit_TEXT";

/// Midnight means that only the day is known, and would be the day before in half of the world.
double AtNoonWithoutHour(double jd) {
    const double midnight = std::round(jd - 0.5) + 0.5;
    return std::abs(jd - midnight) < 2 * Moment ? midnight + 0.5 : jd;
}

bool IsIn(const auto& names, const std::string& name) {
    return std::ranges::find(names, name) != std::end(names);
}

Event Make(EventType kind, double jd, const std::string& selected,
           const std::vector<std::string>& objects, const std::string& name) {
    Event event;
    event.kind = kind;
    event.start = jd;
    event.selected = selected;
    event.objects = objects;
    for (const std::string& object : objects)
        event.mark += "_" + object.substr(object.find('-') + 1);
    event.name = "EVENT_" + name;
    return event;
}

const SolarObject* BodyOf(const BaseSolarObject* base) {
    const auto& bodies = Objects::Instance().solarObjects;
    const auto body = std::ranges::find_if(
        bodies, [&](const SolarObject* body) { return body->baseObject.get() == base; });
    return body == bodies.end() ? nullptr : *body;
}

/// The events of one spacecraft.
class FlightLog {
public:
    FlightLog(const MissionData& data, MissionSolarObject& craft,
              const std::vector<Missions::Plan>& plans)
        : data_(data), craft_(craft), pieces_(craft.baseObject->orbits()) {
        for (const Missions::Plan& plan : plans)
            if (plan.name == data.name)
                plans_.push_back(&plan);
    }

    Events Write() {
        AddLaunch();
        AddArrivals();
        AddFlybys();
        AddLandings();
        AddLastContact();
        return std::move(events_);
    }

private:
    void Add(EventType kind, double jd, const SolarObject& body, const std::string& name) {
        const double date = kind == EventType::SpacecraftLaunch ? jd : AtNoonWithoutHour(jd);
        events_.push_back(
            Make(kind, date, craft_.objString, {craft_.objString, body.objString}, name));
    }

    /// Not for craft that another one released.
    void AddLaunch() {
        const SolarOrbit& first = *pieces_.front();
        if (BodyOf(first.parent) == Objects::earth() &&
            std::abs(first.startJD - data_.launchJD) < 0.01) {
            Add(EventType::SpacecraftLaunch, craft_.LaunchJD(), *Objects::earth(),
                "SpacecraftLaunch");
            if (StaysAroundEarth())
                events_.back().text = LaunchIntoOrbit;
        }
    }

    bool StaysAroundEarth() const {
        const OrbitKind kind = data_.OrbitData->Kind;
        return kind == OrbitKind::Sputnik || kind == OrbitKind::Vostok;
    }

    /// Published dates first, then those of the drawn orbits.
    void AddArrivals() {
        constexpr double Shortest = 0.5, LongestDescent = 5;  // days
        std::vector<const SolarObject*> reached;
        const auto add = [&](const SolarObject& body, double jd) {
            if (&body == Objects::earth() || &body == Objects::sun() ||
                std::ranges::count(reached, &body) != 0)
                return;
            reached.push_back(&body);
            Add(EventType::OrbitInsertion, jd, body, "OrbitInsertion");
        };
        for (const Missions::Plan* plan : plans_)
            for (const Missions::BarRow* row : plan->FindAll("meet")) {
                const SolarObject& body = Missions::Body(row->Text(1)).Object();
                const double jd = plan->Date(*row, 2);
                // Some only flew past at that date, and came to stay later.
                const bool isStay = std::ranges::any_of(pieces_, [&](const auto& piece) {
                    return piece->parent == body.baseObject.get() && piece->startJD < jd + 30;
                });
                // A path may end on the day of an arrival to come.
                if (isStay || craft_.StopJD() < jd + 1)
                    add(body, std::min(jd, craft_.StopJD() - Moment));
            }
        // Beside the asteroid, for weeks before it circled.
        bool isDrifting = data_.name == "NEAR Shoemaker";
        for (const auto& piece : pieces_) {
            const double days = piece->finishJD - piece->startJD;
            const bool isOrbit = piece->orbitType == SolarOrbit::Orbiting &&
                                 days > (piece->regularOrbit ? Shortest : LongestDescent);
            if (isOrbit && std::exchange(isDrifting, false))
                continue;
            if (const SolarObject* body = BodyOf(piece->parent); body && isOrbit)
                add(*body, piece->startJD + Moment);
        }
    }

    void AddFlyby(SolarObject& body, double near) {
        const auto distance = [&](double jd) {
            return MathLib::Vector3D::Distance(
                       craft_.baseObject->GetHeliocentricEclipticPosition(jd, false),
                       body.baseObject->GetHeliocentricEclipticPosition(jd, false)) *
                   EarthRadiusKM;
        };
        double from = near - 0.1, to = near + 0.1;
        while (to - from > 1e-5) {
            const double third = (to - from) / 3;
            if (distance(from + third) < distance(to - third))
                to -= third;
            else
                from += third;
        }
        Event event = Make(EventType::SpacecraftFlyby, from, craft_.objString,
                           {body.objString, craft_.objString}, "SpacecraftFlyby");
        event.text = event.name + "_TEXT";
        const double km = distance(from), unit = std::pow(10, std::floor(std::log10(km)) - 1);
        event.values = {std::round(km / unit) * unit};
        events_.push_back(event);
    }

    void AddFlybys() {
        constexpr double Pass = 0.05;  // days; the catalogue's links for flybys are shorter
        for (const ObjectLink& link : data_.tagLinks) {
            const double middle = (link.startJD + link.endJD) / 2;
            if (link.endJD - link.startJD > Pass || middle + 1 > craft_.StopJD())
                continue;
            const auto& bodies = Objects::Instance().solarObjects;
            const auto body = std::ranges::find(bodies, link.objID, &SolarObject::objString);
            if (body != bodies.end())
                AddFlyby(**body, middle);
        }
        for (const Missions::Plan* plan : plans_)
            for (const Missions::BarRow* row : plan->FindAll("moon")) {
                AddFlyby(Missions::Body(row->Text(1)).Object(), plan->Date(*row, 2));
                // Drawn at the same height each time, which isn't to be told.
                events_.back().text.clear();
                events_.back().values.clear();
            }
    }

    bool ReturnsToEarth() const {
        const OrbitKind kind = data_.OrbitData->Kind;
        const SolarOrbit& last = *pieces_.back();
        if (kind == OrbitKind::Apollo || kind == OrbitKind::Vostok)
            return true;
        return BodyOf(last.parent) == Objects::earth() &&
               dynamic_cast<const Astronomy::LandingBodyMath*>(last.bodyMath.get());
    }

    void AddLandings() {
        const auto ground = std::ranges::find_if(
            pieces_, [](const auto& piece) { return piece->orbitType == SolarOrbit::Stationary; });
        if (ground != pieces_.end() && !IsIn(HalfLost, data_.name)) {
            const bool crashed = IsIn(Crashed, data_.name);
            if (const SolarObject* body = BodyOf((*ground)->parent))
                Add(crashed ? EventType::SpacecraftFailure : EventType::SpacecraftLanding,
                    (*ground)->startJD + Moment, *body,
                    crashed ? "SpacecraftFailure" : "SpacecraftLanding");
            if (data_.model == "Apollo")
                events_.back().text = "EVENT_ApolloLanding_TEXT";
        }
        if (!ReturnsToEarth())
            return;
        Add(EventType::SpacecraftLanding, craft_.StopJD() - Moment, *Objects::earth(),
            "SpacecraftLanding");
        events_.back().text = "EVENT_LandingOnEarth_TEXT";
        if (craft_.IsStationaryMission())  // Landers are only drawn on the ground.
            events_.back().selected = Objects::earth()->objString;
    }

    /// Satellites of the Earth have the day on which they burnt up instead.
    void AddLastContact() {
        constexpr double FarFuture = 2488069;  // the end of those that still fly
        const OrbitKind kind = data_.OrbitData->Kind;
        const double end = std::min(craft_.StopJD(), data_.stopJD);
        if (data_.stopJD >= FarFuture || kind == OrbitKind::Sputnik || ReturnsToEarth() ||
            IsIn(EndsOtherwise, data_.name) || IsIn(Crashed, data_.name))
            return;
        const double jd = end - Moment;
        // Luna 2 was still on its way round the Earth when it hit the Moon.
        const SolarObject* body =
            kind == OrbitKind::MoonLander ? Objects::moon() : BodyOf(craft_.baseObject->Parent(jd));
        Add(EventType::SpacecraftLastContact, jd, body ? *body : *Objects::sun(),
            "SpacecraftLastContact");
    }

    const MissionData& data_;
    MissionSolarObject& craft_;
    const std::vector<BaseSolarObject::OrbitPtr>& pieces_;
    std::vector<const Missions::Plan*> plans_;
    Events events_;
};

/// Today's orbits of satellites don't reach back to their launch: the Earth is shown instead.
Event LaunchOfSatellite(const MissionData& data) {
    const std::string earth = Objects::earth()->objString;
    Event event = Make(EventType::SpacecraftLaunch, data.launchJD, earth,
                       {"6-" + std::to_string(data.noradID), earth}, "SpacecraftLaunch");
    event.text = LaunchIntoOrbit;
    return event;
}

/// At the returns whose elements are known, and the times that the drawn orbit gives. Planets throw
/// a comet off its way, so that none of its other returns would be right to a day.
void AddPerihelia(const EllipticalObject& row, Events& events) {
    SolarObject& comet = *Objects::Instance().FindSolarObjectById(row.id);
    const auto distance = [&](double jd) {
        return comet.baseObject->OrbitByJD(jd).bodyMath->GetPosition(jd).magnitude() *
               EarthRadiusKM;
    };
    std::vector<double> returns{row.timeOfPericenter};
    for (const CometReturn& earlier : EarlierReturns(row.id))
        returns.push_back(earlier.jd);
    for (const double jd : returns) {
        const double nearest = Lowest(distance, jd - 1, jd + 1);
        Event event =
            Make(EventType::Perihelion, nearest, comet.objString, {comet.objString}, "Perihelion");
        event.text = event.name + "_TEXT";
        event.values = FarDistance(distance(nearest));
        events.push_back(event);
    }
}

}  // namespace

Events FlightEvents(const std::filesystem::path& content) {
    const Missions::Flights flights(content);
    const std::vector<Missions::Plan> plans =
        Missions::ReadPlans(content / "catalog/flights.txt", Missions::Catalogue::Read(content));
    Events events;
    for (const MissionData& data : MissionDataProvider::Instance().AllMissions()) {
        if (data.type == "Satellite") {
            events.push_back(LaunchOfSatellite(data));
            continue;
        }
        MissionSolarObject* craft = Objects::Instance().MissionByName(data.name);
        const bool isReal = data.id != 0;  // The sleigh isn't.
        if (craft && isReal)
            std::ranges::move(FlightLog(data, *craft, plans).Write(), std::back_inserter(events));
    }
    for (const EllipticalObject& row : ObjectsDB::EllipticalObjects())
        if (row.type == SkyObjectType::Comet)
            AddPerihelia(row, events);
    return events;
}

}  // namespace Corvane::Calendar
