#include "tools/missions/Conics.h"

#include <gtest/gtest.h>

#include <numbers>

using namespace Corvane::Missions;

namespace {

constexpr double Sun = 1.32712440018e11, Au = 149597870.7;

/// The smallest difference of a speed from those of some transfers.
double Nearest(const std::vector<Transfer>& transfers, const Vector3D& speed) {
    double nearest = 1e9;
    for (const Transfer& transfer : transfers)
        nearest = std::min(nearest, Vector3D::Distance(transfer.from, speed));
    return nearest;
}

}  // namespace

TEST(Conics, HalfAnEllipseTakesHalfItsPeriod) {
    // From the Earth's distance to that of Mars; the angle is a little less than half a turn.
    const double axis = (1 + 1.524) / 2 * Au, speed = std::sqrt(Sun * (2 / Au - 1 / axis));
    const State start{{Au, 0, 0}, {0, speed, 0}};
    const double half = PeriodOf(axis, Sun) / 2;
    const State end = Propagate(start, Sun, half);
    EXPECT_NEAR(end.r.x, -1.524 * Au, 1);
    EXPECT_NEAR(end.r.y, 0, 1);
    const State before = Propagate(start, Sun, half * 0.99);
    const auto transfers = Lambert(start.r, before.r, half * 0.99, Sun);
    EXPECT_LT(Vector3D::Distance(transfers.at(0).from, start.v), 1e-6);
    EXPECT_LT(Vector3D::Distance(transfers.at(0).to, before.v), 1e-6);
}

TEST(Conics, LambertFindsEveryWay) {
    // Speed at 1 AU (km/s) and days on the way: a circle, ellipses over less and more than half a
    // turn, a hyperbola, whole revolutions, and a long way out and back.
    const std::pair<Vector3D, double> cases[] = {
        {{0, 29.7847, 0}, 100}, {{3, 32, 4}, 60},   {{3, 32, -4}, 300},  {{10, 45, 2}, 500},
        {{-5, 30, 3}, 800},     {{2, 25, 1}, 1500}, {{20, 34, 1}, 5000}, {{41.8, 4, 1}, 110000}};
    for (const auto& [speed, days] : cases) {
        const State start{{Au, 0, 0}, speed};
        const double seconds = days * SecondsPerDay;
        const State end = Propagate(start, Sun, seconds);
        EXPECT_LT(Nearest(Lambert(start.r, end.r, seconds, Sun, 6), speed), 1e-5) << days;
    }
}

TEST(Conics, ElementsLeadBackToTheState) {
    const State state{{0.7 * Au, 0.5 * Au, -0.2 * Au}, {-15, 22, 8}};
    const Elements o = ElementsOf(state, Sun);
    // Kepler's equation by hand for the published relation between anomalies
    EXPECT_NEAR(o.Pericentre() + o.Apocentre(), 2 * o.semiMajorAxis, 1);
    const double untilPericentre =
        -o.meanAnomaly / (2 * std::numbers::pi) * PeriodOf(o.semiMajorAxis, Sun);
    const State nearest = Propagate(state, Sun, untilPericentre);
    EXPECT_NEAR(nearest.r.magnitude(), o.Pericentre(), 1);
    EXPECT_NEAR(Vector3D::Dot(nearest.r.normalized(), nearest.v), 0, 1e-7);
}
