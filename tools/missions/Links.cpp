/*
 * Works out, for each catalogue mission that has orbit data and a built flight, which bodies it
 * belongs to and from when to when, and appends that to its `tagLinks`. Stays come first, read
 * from the pieces of the flight, because the passes are checked against them. Passes then come
 * from the rows of a plan or, for a flight without one that gets a piece around the Sun, from a
 * search for close approaches. A mission that still has no link gets one for its end. The bodies
 * and flights are looked up in `Objects::Instance()`, so the flights must be built before.
 */
#include "tools/missions/Links.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "sky/model/Objects.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "tools/missions/Flights.h"

namespace Corvane::Missions {

using namespace Sky;

namespace {

constexpr double PassDays = 0.02;  // before and after the closest approach
// A stay that ends later than this is written as one without an end.
constexpr double DistantFuture = 2488069;

/// Some flights around the Earth belong to it; all others only begin there.
bool BelongsToEarth(OrbitKind kind) {
    return kind == OrbitKind::Sputnik || kind == OrbitKind::Vostok || kind == OrbitKind::Santa;
}

// Five decimals of a day are steps of 0.864 seconds.
double Rounded(double jd) {
    return std::round(jd * 1e5) / 1e5;
}

// Gathers the links of one mission. It writes straight into the mission it refers to, which must
// outlive it and must have `OrbitData`.
class Linker {
public:
    explicit Linker(MissionData& mission) : mission_(mission) {}

    /// From the first piece around a body to the end of the last one.
    void AddStays(MissionSolarObject& flight) {
        const OrbitData& orbit = *mission_.OrbitData;
        std::map<SolarObject*, ObjectLink> stays;
        // The map is sorted by address, which can differ from run to run; this list keeps the
        // bodies in the order in which the flight reaches them.
        std::vector<SolarObject*> order;
        for (const auto& piece : flight.baseObject->orbits()) {
            SolarObject* body = BodyOf(piece->parent);
            // Left out are pieces around something that isn't in the list of bodies, the way out
            // from the Earth, and the cruise around the Sun unless the Sun is the mission's own
            // parent.
            if (!body || (body == Objects::earth() && !BelongsToEarth(orbit.Kind)) ||
                (body == Objects::sun() && orbit.ParentID != 0))
                continue;
            const double end = std::min(piece->finishJD, flight.StopJD());
            // A later piece around the same body only moves the end. Pieces from day 100 to 110
            // and from 150 to 200 give one link from 100 to 200, which relies on the pieces being
            // in the order of time.
            const auto [stay, isNew] = stays.try_emplace(body);
            if (isNew) {
                order.push_back(body);
                stay->second = {body->objString,
                                Rounded(std::max(piece->startJD, flight.LaunchJD())), 0};
            }
            stay->second.endJD = end > DistantFuture ? ObjectLink::NoEnd : Rounded(end);
        }
        for (SolarObject* body : order)
            mission_.tagLinks.push_back(stays[body]);
    }

    /// But not for a pass that leads into a stay there.
    void AddPass(const SolarObject& body, double jd) {
        constexpr double Beside = 1;  // days
        // With a stay from day 100 on, a pass at 99.5 is dropped. Passes are links too, so a
        // second one at the same body within about a day of the first is dropped as well.
        if (std::any_of(mission_.tagLinks.begin(), mission_.tagLinks.end(),
                        [&](const ObjectLink& link) {
                            return link.objID == body.objString && link.startJD - Beside < jd &&
                                   jd < link.endJD + Beside;
                        }))
            return;
        mission_.tagLinks.push_back(
            {body.objString, Rounded(jd - PassDays), Rounded(jd + PassDays)});
    }

    /// For those that nothing else would lead to: a fall, or a way around the Sun.
    void AddEnd(const MissionSolarObject& flight) {
        // The id must belong to a known body. For a fall that ends on day 500 the link runs from
        // 499.96 to 500; around the Sun it covers the whole flight.
        const int32_t id = mission_.OrbitData->ParentID;
        const double end = Rounded(flight.StopJD());
        const double start = id == 0 ? Rounded(flight.LaunchJD()) : Rounded(end - 2 * PassDays);
        mission_.tagLinks.push_back(
            {Objects::Instance().FindSolarObjectById(id)->objString, start, end});
    }

    bool Has(const SolarObject& body) const {
        return std::any_of(mission_.tagLinks.begin(), mission_.tagLinks.end(),
                           [&](const ObjectLink& link) { return link.objID == body.objString; });
    }

private:
    static SolarObject* BodyOf(const BaseSolarObject* base) {
        for (SolarObject* body : Objects::Instance().solarObjects)
            if (body->baseObject.get() == base)
                return body;
        return nullptr;
    }

    MissionData& mission_;
};

/// Flights without a plan of their own: what they come near to.
void AddFoundPasses(Linker& linker, const MissionSolarObject& flight) {
    constexpr double PlanetReach = 100000, CometReach = 20000;  // km
    for (SolarObject* body : Objects::Instance().solarObjects) {
        const bool isComet = body->type() == SkyObjectType::Comet;
        const bool isPlanet = body->type() == SkyObjectType::Planet && !body->IsMoon;
        // Bodies with a stay are skipped, and so is the Earth, where the flight begins.
        if ((!isComet && !isPlanet) || body == Objects::sun() || body == Objects::earth() ||
            linker.Has(*body))
            continue;
        for (const Approach& approach :
             ApproachesOf(flight, *body, isComet ? CometReach : PlanetReach, 3))
            linker.AddPass(*body, approach.jd);
    }
}

}  // namespace

void AddLinks(Catalogue& catalogue, const std::vector<Plan>& plans) {
    for (MissionData& mission : catalogue.missions) {
        MissionSolarObject* flight =
            mission.OrbitData ? Objects::Instance().MissionByName(mission.name) : nullptr;
        if (!flight)
            continue;
        Linker linker(mission);
        linker.AddStays(*flight);
        // A plan turns the search off even if it has no row "pass" or "meet".
        bool hasPlan = false;
        for (const Plan& plan : plans) {
            if (plan.name != mission.name)
                continue;
            hasPlan = true;
            for (const BarRow* row : plan.FindAll("pass"))
                linker.AddPass(Body(row->Text(1)).Object(), row->Date(2));
            // Without a stay there it only flew past.
            for (const BarRow* row : plan.FindAll("meet"))
                if (const Body body(row->Text(1)); !linker.Has(body.Object()))
                    linker.AddPass(body.Object(), row->Date(2));
        }
        const auto& pieces = flight->baseObject->orbits();
        const bool leavesEarth = std::any_of(pieces.begin(), pieces.end(), [](const auto& piece) {
            return piece->parent == Objects::sun()->baseObject.get();
        });
        if (!hasPlan && leavesEarth)
            AddFoundPasses(linker, *flight);
        if (mission.tagLinks.empty())
            linker.AddEnd(*flight);
    }
}

}  // namespace Corvane::Missions
