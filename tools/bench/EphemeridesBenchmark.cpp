/*
 * Measures how fast positions in the sky are computed. CompareTheories times the long series for
 * planets and Moon and, when built with libnova, sets speed and results beside that library's.
 * MeasureOtherOrbits does the same timing for moons, ellipses and satellites, and MeasureFrames
 * runs a simulated clock over the caches of all bodies to see how often they still ask the models.
 * The first two share Date for their arguments and PrintSpeed for the start of a row.
 */
#include <fmt/format.h>

#include <chrono>
#include <cmath>
#include <memory>

#include "astronomy/bodies/AllBodies.h"
#include "astronomy/frames/AstroConstants.h"
#include "astronomy/motion/OrbitCache.h"
#include "astronomy/orbits/EllipticalOrbit.h"
#include "astronomy/sgp4/SatelliteOrbit.h"
#include "astronomy/theories/JupiterMoonsOrbit.h"
#include "astronomy/theories/LunarElp82Orbit.h"
#include "astronomy/theories/SaturnMoonsOrbit.h"
#include "astronomy/theories/UranMoonsOrbit.h"
#include "astronomy/theories/VSOP87Orbits.h"
#include "tools/bench/Benchmark.h"

#ifdef HAVE_LIBNOVA
#include <libnova/libnova.h>
#endif

using namespace Corvane::Astronomy;
using namespace Corvane::Astronomy::Planets::Theories;
using Corvane::MathLib::Vector3D;

namespace {

/// A new date for each call, so that no cache answers: steps of half a year through the centuries.
double Date(int i) {
    // The first part covers 999 * 182.7 days, about 500 years, and repeats after 1000 calls. The
    // last part keeps the rounds apart: i = 1000 gives the date of i = 0 plus 0.1 day.
    return 2305447.5 + i % 1000 * 182.7 + i * 1e-4;
}

int Terms(std::initializer_list<VSOPSeriesList> coordinates) {
    size_t terms = 0;
    // A series stores its terms as a flat list with three numbers each, so 30 numbers count as 10
    // terms.
    for (const VSOPSeriesList& series : coordinates)
        for (const VSOPSeries& one : series)
            terms += one.terms.size() / 3;
    return static_cast<int>(terms);
}

// Leaves the line open, so that the caller can add columns; whoever calls it must print the line's
// end. The last column is the rate: 4 µs give 250,000 a second.
void PrintSpeed(const std::string& name, const std::string& terms, double microseconds) {
    fmt::print("{:<18} {:>7} {:>10.2f} {:>12.0f}", name, terms, microseconds, 1e6 / microseconds);
}

// `other` is empty when the program is built without libnova, and must be tested before it is
// called.
struct Theory {
    const char* name;
    int terms;
    std::unique_ptr<Orbit> orbit;
    /// The other library's position in the orbits' axes, km.
    std::function<Vector3D(double jd)> other;
};

#ifdef HAVE_LIBNOVA
// Wraps a libnova function for a planet. The library gives degrees and astronomical units, which
// become radians and kilometres. The orbits have north along y, and z runs against the library's
// y: longitude 90° at latitude 0 and 1 au comes out as (0, 0, -1 au).
auto Nova(void (*coordinates)(double, ln_helio_posn*)) {
    return [coordinates](double jd) {
        ln_helio_posn p;
        coordinates(jd, &p);
        const double l = p.L * M_PI / 180, b = p.B * M_PI / 180, r = p.R * AstroConstants::KmPerAu;
        return Vector3D(r * std::cos(b) * std::cos(l), r * std::sin(b),
                        -r * std::cos(b) * std::sin(l));
    };
}
// libnova's rectangular position is in kilometres already, so only the axes change, in the same
// way as in Nova. The 0 asks for the full accuracy of the series.
Vector3D NovaMoon(double jd) {
    ln_rect_posn p;
    ln_get_lunar_geo_posn(jd, &p, 0);
    return {p.X, p.Z, -p.Y};
}
// These let one list of theories serve both builds; without the library a null pointer makes the
// std::function empty.
#define OTHER(function) Nova(function)
#define OTHER_MOON NovaMoon
#else
#define OTHER(function) nullptr
#define OTHER_MOON nullptr
#endif

std::vector<Theory> Theories() {
    std::vector<Theory> theories;
// Takes the name twice, since namespaces and labels are capitalized while series and functions are
// not. ADD(Mars, mars) counts the terms of mars_L, mars_B and mars_R in VSOP87OrbitsMars, creates
// "vsop87-mars" and pairs it with ln_get_mars_helio_coords.
#define ADD(Name, name)                                                                    \
    theories.push_back({#Name,                                                             \
                        Terms({VSOP87Orbits##Name::name##_L, VSOP87Orbits##Name::name##_B, \
                               VSOP87Orbits##Name::name##_R}),                             \
                        VSOP87Orbits::CreateVSOP87Orbit("vsop87-" #name),                  \
                        OTHER(ln_get_##name##_helio_coords)})
    ADD(Mercury, mercury);
    ADD(Venus, venus);
    ADD(Earth, earth);
    ADD(Mars, mars);
    ADD(Jupiter, jupiter);
    ADD(Saturn, saturn);
    ADD(Uranus, uranus);
    ADD(Neptune, neptune);
#undef ADD
    // The number of terms is written out here, not counted from the tables as for the planets, so
    // it doesn't follow a change of the series.
    theories.push_back({"Moon", 37511, std::make_unique<LunarElp82Orbit>(), OTHER_MOON});
    return theories;
}

void CompareTheories() {
    fmt::print("{:<18} {:>7} {:>10} {:>12}", "position of", "terms", "µs", "a second");
    // One entry is enough to ask, as either all theories have a counterpart or none has.
    const bool compare = Theories()[0].other != nullptr;
    if (compare)
        fmt::print(" {:>12} {:>7} {:>10} {:>8}", "libnova", "ratio", "largest ″", "km");
    fmt::print("\n");
    for (const Theory& theory : Theories()) {
        const double ours = Benchmark::MicrosecondsPerCall(
            [&](int i) { Benchmark::Keep(theory.orbit->positionAtTime(Date(i)).x); });
        PrintSpeed(theory.name, std::to_string(theory.terms), ours);
        if (compare) {
            const double others = Benchmark::MicrosecondsPerCall(
                [&](int i) { Benchmark::Keep(theory.other(Date(i)).x); });
            // The largest differences over 300 dates, 243.5 days apart. Angle returns radians,
            // which become arc seconds: 1e-5 is about 2.06″. The loop is apart from the timing, so
            // the comparison costs neither side anything.
            double angle = 0, distance = 0;
            for (int i = 0; i < 300; ++i) {
                // The years 1900 to 2100.
                const double jd = 2415020.5 + i * 243.5;
                const Vector3D a = theory.orbit->positionAtTime(jd), b = theory.other(jd);
                angle = std::max(angle, Vector3D::Angle(a, b) * 180 / M_PI * 3600);
                distance = std::max(distance, Vector3D::Distance(a, b));
            }
            // The ratio is their time divided by ours, so 40 µs against 10 µs prints 4.0, and more
            // than 1 means that ours is faster.
            fmt::print(" {:>12.0f} {:>7.1f} {:>10.2f} {:>8.1f}", 1e6 / others, others / ours, angle,
                       distance);
        }
        fmt::print("\n");
    }
    if (!compare)
        fmt::print("(to compare with another library: apt-get install libnova-dev, build again)\n");
}

void MeasureOtherOrbits() {
    // The two ellipses differ only in their eccentricity, so their rows show what a stretched
    // orbit costs beside a nearly round one.
    const std::pair<const char*, std::shared_ptr<Orbit>> orbits[] = {
        {"Io", std::make_shared<JupiterMoonsOrbit::IoOrbit>()},
        {"Callisto", std::make_shared<JupiterMoonsOrbit::CallistoOrbit>()},
        {"Mimas", std::make_shared<SaturnMoonsOrbit::MimasOrbit>()},
        {"Titan", std::make_shared<SaturnMoonsOrbit::TitanOrbit>()},
        {"Iapetus", std::make_shared<SaturnMoonsOrbit::IapetusOrbit>()},
        {"Miranda", UranMoonsOrbit::CreateUranianSatelliteOrbit(0)},
        {"ellipse, e = 0.1", std::make_shared<EllipticalOrbit>(1e8, 0.1, 1, 2, 3, 4, 365, 2451545)},
        {"ellipse, e = 0.95",
         std::make_shared<EllipticalOrbit>(1e8, 0.95, 1, 2, 3, 4, 365, 2451545)}};
    for (const auto& [name, orbit] : orbits) {
        PrintSpeed(name, "", Benchmark::MicrosecondsPerCall([&](int i) {
                       Benchmark::Keep(orbit->positionAtTime(Date(i)).x);
                   }));
        fmt::print("\n");
    }
    // Element sets in the two-line format, where columns have fixed places, so the spaces count.
    // The first satellite makes 15.54 turns a day, about 93 minutes each; the second 0.378, about
    // 63 hours. Periods from 225 minutes on belong to the deep-space model SDP4, so both models
    // are measured.
    const std::tuple<const char*, const char*, const char*> satellites[] = {
        {"SGP4", "1 25544U 98067A   18020.89808844  .00002078  00000-0  38550-4 0  9992",
         "2 25544  51.6424  32.9776 0003646  28.7227  39.5332 15.54190080 95614"},
        {"SDP4", "1 25867U 99040B   18021.19963855  .00000724  00000-0  00000-0 0  9991",
         "2 25867  72.5414 285.7847 6810782 246.1240   0.2694  0.37807761 16877"}};
    for (const auto& [name, line1, line2] : satellites) {
        const SatelliteOrbit orbit(ElementSet::Parse(name, line1, line2));
        // As in Date, the small part keeps arguments from repeating: i = 10000 gives 1.0, not 0
        // again. Parsing is done before and isn't timed.
        PrintSpeed(name, "", Benchmark::MicrosecondsPerCall([&](int i) {
                       Benchmark::Keep(orbit.At(i % 10000 + i * 1e-4).position[0]);
                   }));
        fmt::print("\n");
    }
}

/// All bodies read through their caches, as the live scene does.
void MeasureFrames() {
    fmt::print("\n{:<18} {:>12} {:>14} {:>12}\n", "clock, days/s", "µs a frame", "nodes a frame",
               "allocations");
    // Days of the simulated clock in a second, from real time, 1 / 86400, to eight days. At 60
    // frames a second the fastest moves by 0.133 days a frame.
    for (const double speed : {1.0 / 86400, 0.1, 1.0, 8.0}) {
        /// Counts what the caches ask of a model.
        struct Counting : IBodyMath {
            std::shared_ptr<IBodyMath> model;
            // Points to the sum that all bodies of one speed share; it must outlive the caches
            // that hold this object.
            size_t* count;
            Counting(std::shared_ptr<IBodyMath> model, size_t* count)
                : model(std::move(model)), count(count) {}
            bool HasRotation() const override { return model->HasRotation(); }
            Corvane::MathLib::QuaternionD GetSpin(double jd) override { return model->GetSpin(jd); }
            Corvane::MathLib::QuaternionD GetEquatorOrientation(double jd) override {
                return model->GetEquatorOrientation(jd);
            }
            // Only positions are counted. The other methods pass everything on, so that a cache
            // sees the same periods, sizes and limits as from the model itself.
            Vector3D GetPosition(double jd) override {
                ++*count;
                return model->GetPosition(jd);
            }
            double OrbitPeriod(double jd) override { return model->OrbitPeriod(jd); }
            double OrbitSize(double jd) override { return model->OrbitSize(jd); }
            double Curvature() const override { return model->Curvature(); }
            bool Validate(double jd) const override { return model->Validate(jd); }
            void SetCache(OrbitCache* cache) override { model->SetCache(cache); }
            OrbitCache* Cache() const override { return model->Cache(); }
            double RotationPeriod() const override { return model->RotationPeriod(); }
            double MaxValidDate() const override { return model->MaxValidDate(); }
            double MinValidDate() const override { return model->MinValidDate(); }
        };
        // Declared before the caches, so it is still there while they and their counting models
        // are destroyed.
        size_t nodes = 0;
        std::vector<std::unique_ptr<OrbitCache>> caches;
        for (const ListedBody& body : MakeAllBodies())
            caches.push_back(std::make_unique<OrbitCache>(
                std::string(body.name), std::make_shared<Counting>(body.model, &nodes), nullptr,
                true, 0.1));

        double jd = 2461400.5;
        const auto frame = [&] {
            // Moves the clock by one sixtieth of a second's worth, then asks each cache once, as
            // drawing a frame would.
            jd += speed / 60;
            for (const auto& cache : caches)
                Benchmark::Keep(cache->GetPositionFromCache(jd).x);
        };
        // One second of frames fills the caches first. Their questions are left out by setting
        // `nodes` back to 0 afterwards.
        for (int i = 0; i < 60; ++i)
            frame();
        constexpr int Frames = 600;
        nodes = 0;
        size_t steadyAllocations = 0;
        const auto start = std::chrono::steady_clock::now();
        for (int i = 0; i < Frames; ++i) {
            const size_t before = Benchmark::Allocations(), nodesBefore = nodes;
            frame();
            // A frame in which a model was asked may need memory for what is new, so only the
            // others add to the sum. It is the total of those frames, not a mean; a 0 says that
            // reading from filled caches takes nothing from the heap.
            if (nodes == nodesBefore)
                steadyAllocations += Benchmark::Allocations() - before;
        }
        const double seconds =
            std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
        // Time and nodes are means over the 600 frames: 0.06 s in all would be 100 µs a frame.
        fmt::print("{:<18.6f} {:>12.2f} {:>14.3f} {:>12}\n", speed, seconds / Frames * 1e6,
                   static_cast<double>(nodes) / Frames, steadyAllocations);
    }
    fmt::print("(allocations: in frames without a new node)\n");
}

const Benchmark::Group Ephemerides("ephemerides", "positions of planets, moons and satellites", [] {
    CompareTheories();
    MeasureOtherOrbits();
    MeasureFrames();
});

}  // namespace
