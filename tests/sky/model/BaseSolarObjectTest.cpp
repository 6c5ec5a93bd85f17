#include "sky/model/BaseSolarObject.h"

#include <gtest/gtest.h>

#include "astronomy/motion/BaseBodyMath.h"
#include "engine/core/Log.h"
#include "sky/model/SolarObject.h"
#include "tests/sky/model/SkyInTest.h"

using namespace Corvane;
using namespace Corvane::Sky;
using MathLib::QuaternionD;
using MathLib::Vector3D;

namespace {

/// Runs along x, one Earth radius a day.
class StraightFlight : public Astronomy::BaseBodyMath {
public:
    Vector3D GetPosition(double jd) override { return {jd, 5, 0}; }
};

std::shared_ptr<SolarOrbit> Segment(BaseSolarObject* parent, double from, double to) {
    auto orbit = std::make_shared<SolarOrbit>("segment", parent, std::make_shared<StraightFlight>(),
                                              false, 0);
    orbit->startJD = from;
    orbit->finishJD = to;
    return orbit;
}

}  // namespace

TEST(BaseSolarObject, FindsTheSegmentOfADate) {
    BaseSolarObject body("Probe", {Segment(nullptr, 0, 10), Segment(nullptr, 20, 30)}, 1);
    EXPECT_EQ(body.OrbitIndexByJD(9.9), 0);
    EXPECT_EQ(body.OrbitIndexByJD(20), 1);
    EXPECT_EQ(body.OrbitIndexByJD(99), 1);
    Engine::Log::Capture log;
    EXPECT_EQ(body.OrbitIndexByJD(15), -1);
    EXPECT_TRUE(log.Contains(Engine::LogLevel::Error, "Probe"));
}

TEST(BaseSolarObject, WaitsAtTheEndOfASegment) {
    // Each date is the first one that a new body is asked for, then one asked after JD 5.
    const std::pair<double, double> cases[] = {{12, 10}, {18, 20}, {35, 30}};
    for (const auto& [jd, expected] : cases) {
        BaseSolarObject body("Probe", {Segment(nullptr, 0, 10), Segment(nullptr, 20, 30)}, 1);
        EXPECT_EQ(body.GetHeliocentricEclipticPosition(jd, false).x, expected) << jd;
    }
}

// A flight from the Earth to Mars: its frame must not jump where the parent changes.
TEST(BaseSolarObject, TurnsItsFrameSmoothly) {
    SkyInTest sky;
    BaseSolarObject* earth = sky.Body("Earth").baseObject.get();
    BaseSolarObject* sun = sky.Body("Sun").baseObject.get();
    BaseSolarObject body("Probe",
                         {Segment(earth, 2451545, 2451555), Segment(sun, 2451555, 2451600)}, 1);
    const double border = 2451555;
    QuaternionD last = body.GetLocalRotation(border - 2);
    for (double jd = border - 2; jd < border - 0.01; jd += 0.01) {
        const QuaternionD now = body.GetLocalRotation(jd);
        EXPECT_LT(QuaternionD::Angle(last, now), 0.1) << jd - border;
        last = now;
    }
}
