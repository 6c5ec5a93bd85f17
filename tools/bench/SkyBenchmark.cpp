/*
 * Times the model of the sky without drawing anything. Run prepares a temporary data folder and a
 * runtime, then fills the one shared Objects instance with stars, bodies, satellites and missions.
 * Frames and RisesAndSets read that same instance, so the filling has to come before them. Opening
 * the database, loading and merging are timed once each, while positions and searches are averaged
 * over repeated calls.
 */
#include <fmt/format.h>

#include "engine/runtime/Application.h"
#include "engine/runtime/Runtime.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"
#include "sky/model/Star.h"
#include "sky/model/TimeManager.h"
#include "sky/model/database/ObjectsDB.h"
#include "sky/model/missions/MissionDataProvider.h"
#include "sky/model/satellites/SatellitesCollection.h"
#include "sky/studio/SkyStandIn.h"
#include "tests/support/TemporaryFolder.h"
#include "tools/bench/Benchmark.h"

using namespace Corvane::Sky;
using Benchmark::MicrosecondsPerCall;
using Benchmark::Milliseconds;

namespace {

// The date `jd` is shared by all calls and only moves forward, so no update is asked for a date
// that an earlier one has already had.
void Frames(SkyStandIn& observer) {
    Objects& objects = Objects::Instance();
    double jd = 2461000.5;
    fmt::print("{:<34}{:>12}{:>16}{:>14}\n", "one frame at 60 a second", "µs", "without craft",
               "allocations");
    // Days of the sky for each second of real time. At 60 frames a second the speed 8 moves the
    // date by 8 / 60 = 0.133 days a frame, and 1 / 86400 is the pace of a real clock.
    for (const double speed : {1.0 / 86400, 1.0, 8.0}) {
        const auto frame = [&](bool withArtificialObjects) {
            return MicrosecondsPerCall([&](int) {
                jd += speed / 60;
                objects.UpdateRealPositions(jd, withArtificialObjects);
                objects.UpdatePositions(observer.Center(jd), jd, withArtificialObjects);
            });
        };
        const double bare = frame(false), all = frame(true);
        const size_t before = Benchmark::Allocations();
        objects.UpdateRealPositions(jd += speed / 60, true);
        fmt::print("  {:<32}{:>12.1f}{:>16.1f}{:>14}\n", fmt::format("{:.6f} days a second", speed),
                   all, bare, Benchmark::Allocations() - before);
    }
}

void RisesAndSets(SkyStandIn& observer) {
    Objects& objects = Objects::Instance();
    const double jd = 2461000.5;
    observer.Show(jd);
    fmt::print("{:<34}{:>12}{:>16}\n", "search for a time of a day", "rise, µs", "set, µs");
    // The casts give the list one element type, as its pointers come from different classes.
    for (SkyObject* object :
         {static_cast<SkyObject*>(Objects::sun()), static_cast<SkyObject*>(Objects::moon()),
          static_cast<SkyObject*>(objects.SolarObjectByTag("Jupiter")),
          static_cast<SkyObject*>(objects.stars.at(0))}) {
        // The search for a set takes the rise as its argument. It is found here, outside the
        // timing, so that the second column holds the search for the set alone.
        const double rise = object->GetRiseTime(jd, observer);
        // The start moves through 30 dates: call 35 searches from jd + 5. The set is searched from
        // one date only.
        fmt::print("  {:<32}{:>12.0f}{:>16.0f}\n", object->tag(),
                   MicrosecondsPerCall([&](int i) { object->GetRiseTime(jd + i % 30, observer); }),
                   MicrosecondsPerCall([&](int) { object->GetSetTime(jd, observer, rise); }));
    }
}

void Run() {
    // Declared before the runtime, so it is destroyed after it and the folder outlasts whatever
    // the runtime still does there.
    const TemporaryFolder folder;
    const Engine::Runtime runtime;
    Engine::Application::SetFolders({.data = folder / "data"});
    Objects& objects = Objects::Instance();
    ObjectsDB::KeepCopy(true);
    fmt::print("database: first opening {:.1f} ms, ", Milliseconds(ObjectsDB::EnsureDatabase));
    // Closed in between, so that the second call has to open the database again.
    ObjectsDB::CloseDB();
    fmt::print("later ones {:.1f} ms\n", Milliseconds(ObjectsDB::EnsureDatabase));
    fmt::print("named stars: {:.1f} ms\n", Milliseconds([&] { objects.FillStars(); }));
    objects.FillSolarObjects();
    objects.FillNinth();
    objects.FillSatellitesEmpty();
    objects.FillMissionsFromProvider(MissionDataProvider::Instance());
    fmt::print("category of satellites: {:.1f} ms\n\n", Milliseconds([] {
                   SatellitesCollection::LoadCategoryForced("KLV2_v8", false, false);
               }));

    SkyStandIn observer(48.2, 16.4);
    Frames(observer);
    RisesAndSets(observer);

    // The ids run from 2500000 to 2502999 without a repeat, so no row of the batch replaces
    // another. The merge comes last, and nothing timed above runs with these rows in the database.
    ObjectsDB::EllipticalRows rows(3000);
    for (int32_t i = 0; i < 3000; ++i) {
        rows[i].id = 2500000 + i;
        rows[i].type = SkyObjectType::Asteroid;
        rows[i].fromServer = true;
    }
    fmt::print("\nmerge of {} rows: {:.1f} ms\n", rows.size(),
               Milliseconds([&] { ObjectsDB::UpdateEllipticalsFromServer(rows); }));
}

const Benchmark::Group Sky("sky", "positions of all bodies, rises and sets, database", Run);

}  // namespace
