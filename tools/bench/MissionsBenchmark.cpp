/*
 * Measures building the flights of all spacecraft, placing them in a frame and loading models. Run
 * first starts a runtime and fills the solar objects, then builds the missions into Objects, timed
 * as a whole. SlowestFlights and Frames come after that, since one relies on shared data being
 * ready and the other goes through missionObjects. Models reads bundles from the packaged data and
 * doesn't use those objects.
 */
#include <fmt/format.h>

#include <algorithm>
#include <filesystem>

#include "engine/assets/AssetBundle.h"
#include "engine/assets/Template.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Runtime.h"
#include "sky/model/Objects.h"
#include "sky/model/missions/MissionDataProvider.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "tests/support/TemporaryFolder.h"
#include "tools/bench/Benchmark.h"

using namespace Corvane::Sky;
using Benchmark::Milliseconds;

namespace {

/// Each flight once more, by itself: what it shares with others is ready by then.
void SlowestFlights() {
    std::vector<std::pair<double, std::string>> times;
    for (MissionData& mission : MissionDataProvider::Instance().AllMissions())
        if (mission.OrbitData)
            times.emplace_back(
                Milliseconds([&] { MissionSolarObject::CreateFromMissionData(mission); }),
                mission.name);
    // Sorting through reverse iterators puts the largest first: 3, 9, 5 becomes 9, 5, 3. The time
    // is the pair's first value, so the name decides only between equal times.
    std::sort(times.rbegin(), times.rend());
    for (size_t i = 0; i < std::min<size_t>(10, times.size()); ++i)
        fmt::print("  {:<32}{:>10.2f} ms\n", times[i].second, times[i].first);
}

/// All spacecraft as a frame places them, in a year when many fly.
void Frames() {
    Objects& objects = Objects::Instance();
    double jd = 2453371.5;
    fmt::print("\n{:<34}{:>12}{:>14}\n", "one frame at 60 a second", "µs", "allocations");
    for (const double speed : {1.0 / 86400, 1.0, 30.0}) {
        const auto frame = [&] {
            // The date runs on through all calls and speeds, so no frame repeats an earlier one.
            // At 30 days a second a frame moves it by half a day, at real time by about 0.0000002
            // days, which a double of this size still resolves.
            jd += speed / 60;
            for (MissionSolarObject* mission : objects.missionObjects)
                mission->realPosition =
                    mission->baseObject->GetHeliocentricEclipticPosition(jd, false);
        };
        const double time = Benchmark::MicrosecondsPerCall([&](int) { frame(); });
        const size_t before = Benchmark::Allocations();
        frame();
        fmt::print("  {:<32}{:>12.1f}{:>14}\n", fmt::format("{:.6f} days a second", speed), time,
                   Benchmark::Allocations() - before);
    }
}

/// All models out of their bundles, as the first look at each takes it.
void Models() {
    int count = 0;
    const double all = Milliseconds([&] {
        for (const char* folder : {"Missions", "Satellites", "Lands"}) {
            const auto path = Engine::Application::PackagedDataPath() / folder / "Template";
            for (const auto& file : std::filesystem::directory_iterator(path)) {
                const auto bundle = Engine::Make<Engine::AssetBundle>(file.path());
                // The asset must bear the name of its file without the extension. One that isn't
                // found adds nothing to the count, though its time is included.
                count += bool(bundle->LoadAsset<Engine::Template>(file.path().stem().string()));
            }
        }
    });
    fmt::print("\n{} models are loaded in {:.0f} ms\n", count, all);
}

void Run() {
    const TemporaryFolder folder;
    const Engine::Runtime runtime;
    Engine::Application::SetFolders(
        {.content = {}, .data = folder / "data", .cache = {}, .config = {}});
    Objects& objects = Objects::Instance();
    objects.FillSolarObjects();
    const double all =
        Milliseconds([&] { objects.FillMissionsFromProvider(MissionDataProvider::Instance()); });
    fmt::print("{} flights are built in {:.0f} ms; the slowest:\n", objects.missionObjects.size(),
               all);
    SlowestFlights();
    Frames();
    Models();
}

const Benchmark::Group Missions("missions", "building and placing all spacecraft", Run);

}  // namespace
