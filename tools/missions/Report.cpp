/*
 * Prints what became of the flights: a table with one line for each, or the pieces, gaps and
 * encounters of a single one. Both reports first build a `Flights`, which fills the objects they
 * then read through `Objects::Instance()`, so it must stay alive until the printing is done. The
 * table takes its passes from the links in the catalogue, whereas the report on a single flight
 * searches for approaches itself.
 */
#include "tools/missions/Report.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <iterator>
#include <map>
#include <ranges>
#include <vector>

#include "astronomy/frames/AstroConstants.h"
#include "astronomy/time/DateText.h"
#include "sky/model/Objects.h"
#include "sky/model/missions/MissionDataProvider.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "tools/missions/Flights.h"

namespace Corvane::Missions {

using namespace Sky;

namespace {

// A date that is infinite or not a number is shown as "-".
std::string DateText(double jd) {
    return std::isfinite(jd) ? Astronomy::DateText(jd) : "-";
}

/// "Jupiter 722000 km, …": what it flew past, by the catalogue.
std::string Passes(const MissionSolarObject& flight) {
    std::map<double, std::string> passes;  // by date
    for (const MissionData& mission : MissionDataProvider::Instance().AllMissions()) {
        if (mission.id != flight.id)
            continue;
        for (const ObjectLink& link : mission.tagLinks)
            for (SolarObject* body : Objects::Instance().solarObjects) {
                // Longer links are stays. Those that `AddPass` in Links.cpp writes last 0.04 days.
                if (body->objString != link.objID || link.endJD - link.startJD > 0.05)
                    continue;
                // `AddPass` puts the same time before and after the approach, so the middle gives
                // its date back: 199.98 to 200.02 is a pass at 200.
                const double jd = (link.startJD + link.endJD) / 2;
                // Both places are in Earth radii from the Sun, hence the factor. The distance is
                // from the centre of the body, not from its surface.
                const double km =
                    MathLib::Vector3D::Distance(
                        flight.baseObject->GetHeliocentricEclipticPosition(jd, false),
                        body->baseObject->GetHeliocentricEclipticPosition(jd, false)) *
                    Astronomy::AstroConstants::EarthRadiusKM;
                passes[jd] = fmt::format("{} {:.0f} km", body->name, km);
            }
    }
    return fmt::format("{}", fmt::join(std::views::values(passes), ", "));
}

/// In the order of time. Of a moon that swings to and fro during a visit only the closest one, and
/// from an orbit around its planet only those that are a visit of their own.
std::vector<Approach> Encounters(const MissionSolarObject& flight) {
    constexpr double ReachKm = 1e7, ReachInOrbitKm = 50000, VisitDays = 15;
    constexpr size_t MostApproaches = 5000;  // of one body
    std::vector<Approach> encounters;
    for (SolarObject* body : Objects::Instance().solarObjects) {
        if (body == Objects::sun())
            continue;
        // All approaches to this body are needed at once, since each is compared with the others
        // below.
        const auto all = ApproachesOf(flight, *body, ReachKm, MostApproaches);
        std::ranges::copy_if(all, std::back_inserter(encounters), [&](const Approach& one) {
            BaseSolarObject* centre = flight.baseObject->Parent(one.jd);
            // The craft goes around the same planet as this moon. The Sun is ruled out because
            // otherwise a craft on its way between planets would count as in orbit with each
            // planet.
            const bool isInOrbit =
                centre != Objects::sun()->baseObject.get() && centre == body->baseObject->Parent(0);
            // In orbit around a planet, a moon passed at 40,000 km on day 0 and at 45,000 km on
            // day 10 gives only the first. The second would count on day 20, and one at 60,000 km
            // not at all. The comparison also covers approaches that are dropped themselves.
            return (!isInOrbit || one.km < ReachInOrbitKm) &&
                   std::ranges::none_of(all, [&](const Approach& other) {
                       return other.km < one.km && std::abs(other.jd - one.jd) < VisitDays;
                   });
        });
    }
    // They were gathered body by body.
    std::ranges::sort(encounters, {}, &Approach::jd);
    return encounters;
}

}  // namespace

int Report() {
    const Flights flights;
    for (const std::string& failure : flights.failures)
        fmt::print("FAILED {}\n", failure);
    fmt::print("{:<28} {:>6}  {:<16}  {:<16}  {:>10}  {}\n", "flight", "pieces", "from", "to",
               "worst join", "passes");
    for (MissionSolarObject* mission : Objects::Instance().missionObjects) {
        // A flight without joins keeps these zeros and shows a gap of 0 km.
        Join worst{0, 0, 0};
        for (const Join& join : JoinsOf(*mission))
            if (!(join.gapKm <= worst.gapKm))
                worst = join;
        fmt::print("{:<28} {:>6}  {:<16}  {:<16}  {:>7.0f} km  {}\n", mission->name,
                   mission->baseObject->orbits().size(), DateText(mission->LaunchJD()),
                   DateText(mission->StopJD()), worst.gapKm, Passes(*mission));
    }
    // One flight that couldn't be built is enough for the exit code 1, though the table is still
    // printed for the others.
    return flights.failures.empty() ? 0 : 1;
}

int Report(const std::string& name) {
    const Flights flights;
    MissionSolarObject& mission = Flights::Find(name);
    const auto& pieces = mission.baseObject->orbits();
    const auto joins = JoinsOf(mission);
    for (size_t i = 0; i < pieces.size(); ++i) {
        const SolarOrbit& piece = *pieces[i];
        fmt::print("{:<16}  {:<16}  {:<34} {}\n", DateText(piece.startJD), DateText(piece.finishJD),
                   piece.name, piece.LogString());
        // A join stands between a piece and the next, so the last piece has none.
        if (i < joins.size())
            fmt::print("      gap {:.1f} km, {:.2f} km/s\n", joins[i].gapKm, joins[i].speed);
    }
    fmt::print("\n");
    for (const Approach& approach : Encounters(mission))
        fmt::print("{:<16}  {:<24} {:>12.0f} km  {:>7.2f} km/s\n", DateText(approach.jd),
                   approach.body->name, approach.km, approach.speed);
    return 0;
}

}  // namespace Corvane::Missions
