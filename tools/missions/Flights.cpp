/*
 * Loads the missions into a registry with a temporary data folder of its own and measures their
 * paths. Flights makes its Registry first, since the solar objects have to be filled before the
 * missions, and keeps the errors that are logged meanwhile. JoinsOf then compares the pieces of a
 * flight where one hands over to the next, and ApproachesOf looks for the moments when a flight is
 * closest to a body. Places come in Earth radii, and results go out in km and km/s.
 */
#include "tools/missions/Flights.h"

#include <fmt/format.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>

#include "astronomy/frames/AstroConstants.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "sky/model/Objects.h"
#include "sky/model/missions/MissionDataProvider.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "tools/missions/Conics.h"

namespace Corvane::Missions {

using namespace Sky;
using Astronomy::AstroConstants::EarthRadiusKM;
using MathLib::Vector3D;

namespace {

Engine::Options AtChristmas() {
    Engine::Options options;
    options.now = Engine::DateTime(2026, 12, 20, 12, 0, 0, 0, Engine::DateTimeKind::Utc);
    return options;
}

}  // namespace

// The process id in the folder's name keeps runs at the same time apart.
Registry::Registry(const std::filesystem::path& content)
    : data_(std::filesystem::temp_directory_path() / fmt::format("missions-sky-{}", getpid())),
      runtime_(std::make_unique<Engine::Runtime>(AtChristmas())) {
    // Settings of its own, too: they remember for which version the program copied its database.
    Engine::Application::SetFolders({.content = std::filesystem::absolute(content),
                                     .data = data_,
                                     .cache = {},
                                     .config = data_ / "config"});
    Objects::Instance().FillSolarObjects();
}

Registry::~Registry() {
    // The runtime has to end before its data folder is removed.
    runtime_.reset();
    std::filesystem::remove_all(data_);
}

Flights::Flights(const std::filesystem::path& content) : registry_(content) {
    // Listens only from here to the end of the constructor, so failures holds the errors from
    // filling the missions.
    const Engine::Log::Capture log;
    Objects::Instance().FillMissionsFromProvider(MissionDataProvider::Instance());
    failures = log.Texts(Engine::LogLevel::Error);
}

MissionSolarObject& Flights::Find(const std::string& name) {
    MissionSolarObject* mission = Objects::Instance().MissionByName(name);
    if (!mission)
        throw Engine::ArgumentError("no flight has the name " + name);
    return *mission;
}

Vector3D PositionOn(const SolarOrbit& piece, double jd) {
    return piece.orbit->GetRealPositionFromCache(jd);
}

std::vector<Join> JoinsOf(const MissionSolarObject& mission) {
    constexpr double Step = 1e-5;  // days
    const auto& pieces = mission.baseObject->orbits();
    std::vector<Join> joins;
    // With fewer than two pieces there are no joins. Adding to i, and not subtracting from the
    // unsigned size, keeps an empty list from wrapping around.
    for (size_t i = 0; i + 1 < pieces.size(); ++i) {
        const SolarOrbit &before = *pieces[i], &after = *pieces[i + 1];
        // Where two are valid, the earlier one counts.
        const double jd = std::isfinite(before.finishJD) ? before.finishJD : after.startJD;
        const Vector3D end = before.bodyMath->GetPosition(jd);
        // Measured over the last 0.864 seconds before the join, backwards, as the piece ends
        // there.
        const double speed =
            Vector3D::Distance(end, before.bodyMath->GetPosition(jd - Step)) / Step;
        joins.push_back(
            {jd, Vector3D::Distance(PositionOn(before, jd), PositionOn(after, jd)) * EarthRadiusKM,
             speed * EarthRadiusKM / SecondsPerDay});
    }
    return joins;
}

std::vector<Approach> ApproachesOf(const MissionSolarObject& mission, SolarObject& body,
                                   double reachKm, size_t atMost) {
    constexpr double FastestKm = 80 * SecondsPerDay;  // a day, against each other
    const double startJD = mission.LaunchJD(), stopJD = mission.StopJD();
    const auto distance = [&](double jd) {
        return Vector3D::Distance(mission.baseObject->GetHeliocentricEclipticPosition(jd, false),
                                  body.baseObject->GetHeliocentricEclipticPosition(jd, false)) *
               EarthRadiusKM;
    };
    std::vector<Approach> approaches;
    double last = distance(startJD), lastStep = 0;
    bool falling = false;
    for (double jd = startJD, step = 0; jd < stopJD && approaches.size() < atMost; jd += step) {
        if (mission.baseObject->Parent(jd) == body.baseObject.get()) {
            // In its orbit there is no closest approach.
            const SolarOrbit& piece = mission.baseObject->OrbitByJD(jd);
            // Jumps to the end of the piece, but by at least a thousandth of a day, so that the
            // loop moves on.
            step = std::max(1e-3, piece.finishJD - jd);
            last = 0;
            continue;
        }
        const double now = distance(jd);
        if (falling && now > last && last < reachKm) {
            // Between the two samples around the lowest one
            double from = jd - step - lastStep, to = jd;
            // Drops a third of the span each time, on the side with the greater distance, until
            // 1e-6 days are left. This counts on a single lowest point between the samples.
            while (to - from > 1e-6) {
                const double third = (to - from) / 3;
                if (distance(from + third) < distance(to - third))
                    to -= third;
                else
                    from += third;
            }
            // The change of the place relative to the body within 8.64 seconds.
            const double speed =
                Vector3D::Distance(
                    mission.baseObject->GetHeliocentricEclipticPosition(from + 1e-4, false) -
                        body.baseObject->GetHeliocentricEclipticPosition(from + 1e-4, false),
                    mission.baseObject->GetHeliocentricEclipticPosition(from, false) -
                        body.baseObject->GetHeliocentricEclipticPosition(from, false)) *
                EarthRadiusKM / (1e-4 * SecondsPerDay);
            if (approaches.empty() || from - approaches.back().jd > 0.01)
                approaches.push_back({&body, from, distance(from), speed});
        }
        falling = now < last;
        last = now;
        lastStep = step;
        // At the fastest speed, 6912000 km a day, the first term can't carry the craft within half
        // of reachKm: with a reach of 1000000 km and a distance of 7412000 it is 1 day. Closer in,
        // the lower bound keeps the steps from shrinking to nothing.
        step = std::clamp((now - reachKm / 2) / FastestKm, now / FastestKm / 8 + 1e-4, 30.0);
    }
    return approaches;
}

}  // namespace Corvane::Missions
