/*
 * Checks the rotation models through the two turns they give: the orientation of the equator and
 * the spin about the pole. Angles between quaternions have no sign, so one test measures how far a
 * body turns and another finds out in which direction. Both turns lead from the outer frame to the
 * body's, so their conjugates bring a body's axis back out. Precession and refraction follow,
 * checked against published values and for smoothness.
 */
#include <gmock/gmock.h>

#include <cmath>

#include "astronomy/frames/PrecessionSeries.h"
#include "astronomy/frames/Refraction.h"
#include "astronomy/rotation/IAURotationModel.h"
#include "astronomy/rotation/MoonRotationModels.h"
#include "astronomy/rotation/RotationModels.h"

using namespace Corvane::Astronomy;
using namespace Corvane::Astronomy::Planets::Theories;
using namespace Corvane::Astronomy::Planets::Theories::Rotation;
using Corvane::MathLib::QuaternionD;
using Corvane::MathLib::Vector3D;

namespace {

constexpr double J2000 = 2451545, Degree = M_PI / 180;

double Difference(const QuaternionD& a, const QuaternionD& b) {
    return QuaternionD::Angle(a, b) / Degree;
}

}  // namespace

TEST(RotationModels, TurnOnceInTheirPeriod) {
    // Negative periods belong here too: adding one steps back in time, and a whole turn must still
    // close. The quarter turn rules out a model that does not move at all, which would pass the
    // first check.
    const std::pair<const char*, std::shared_ptr<RotationModel>> cases[] = {
        {"simple", std::make_shared<SimpleRotationModel>(10, 20, 0.7)},
        {"backwards", std::make_shared<SimpleRotationModel>(10, 20, -243)},
        {"uniform", std::make_shared<UniformRotationModel>(0.41, 33, J2000, 2, 3)},
        {"Earth", std::make_shared<EarthRotationModel>()},
        {"Mars", std::make_shared<IAUPrecessingRotationModel>(317.68143, -0.1061, 52.8865, -0.0609,
                                                              176.63, 350.89198226)},
        {"Titan", std::make_shared<SaturnMoonsRotation::IAUTitanRotationModel>()},
        {"Phoebe", std::make_shared<SaturnMoonsRotation::IAUPhoebeRotationModel>()},
        {"Oberon", std::make_shared<UranusMoonsRotation::IAUOberonRotationModel>()}};
    for (const auto& [name, model] : cases) {
        const double t = J2000 + 123.4;
        EXPECT_NEAR(Difference(model->ComputeSpin(t), model->ComputeSpin(t + model->Period())), 0,
                    0.01)
            << name;
        EXPECT_NEAR(
            Difference(model->ComputeSpin(t), model->ComputeSpin(t + 0.25 * model->Period())), 90,
            0.01)
            << name;
    }
}

TEST(RotationModels, BodiesTurnEastwards) {
    // In a frame with +y as the pole, east is from +x towards −z. What the body's spin undoes is
    // its own turn.
    const auto eastward = [](const RotationModel& model) {
        // The absolute value keeps time running forwards; with a negative step a backwards body
        // would seem to turn eastwards. One percent of a period is 3.6°, far below the half turn
        // at which the cross product changes its sign.
        const double t = J2000 + 10, dt = 0.01 * std::abs(model.Period());
        const Vector3D before = QuaternionD::Conjugate(model.ComputeSpin(t)) * Vector3D::right;
        const Vector3D after = QuaternionD::Conjugate(model.ComputeSpin(t + dt)) * Vector3D::right;
        // From +x to -z the cross product is (0, 1, 0), so a positive y means east.
        return Vector3D::Cross(before, after).y > 0;
    };
    EXPECT_TRUE(eastward(EarthRotationModel()));
    EXPECT_TRUE(eastward(SimpleRotationModel(0, 90, 25)));
    EXPECT_FALSE(eastward(SimpleRotationModel(0, 90, -243)));
    EXPECT_TRUE(eastward(IAULunarRotationModel()));
    // A rate of -100° a day takes 360 / 100 = 3.6 days. Unless told otherwise the model flips such
    // a body, so both its turn and its period come out positive; SetFlipped(false) gives back the
    // signs of the rate.
    IAUPrecessingRotationModel backwards(0, 0, 90, 0, 0, -100);
    EXPECT_TRUE(eastward(backwards));
    EXPECT_DOUBLE_EQ(backwards.Period(), 3.6);
    backwards.SetFlipped(false);
    EXPECT_FALSE(eastward(backwards));
    EXPECT_DOUBLE_EQ(backwards.Period(), -3.6);
}

TEST(RotationModels, PolesStopDriftingAfterFiftyCenturies) {
    const IAUPrecessingRotationModel mars(317.68143, -0.1061, 52.8865, -0.0609, 176.63,
                                          350.89198226);
    const auto pole = [&](double centuries) {
        return mars.ComputeEquatorOrientation(J2000 + centuries * 36525);
    };
    // The declination alone changes by 50 * 0.0609 = 3.05°. After that the drift has to stand
    // still, so the pole at 60 centuries is the one at 50.
    EXPECT_GT(Difference(pole(0), pole(50)), 3);
    EXPECT_NEAR(Difference(pole(50), pole(60)), 0, 1e-6);
}

TEST(RotationModels, EquatorsLeanAsGiven) {
    // With its pole in the ecliptic pole a body needs no turn.
    EXPECT_NEAR(Difference(SimpleRotationModel(0, 90, 1, true).ComputeEquatorOrientation(0), {}), 0,
                1e-6);
    const PrecessingRotationModel wobbling(5, 0, J2000, 61, 145, 7.0128);
    const auto at = [&](double t) { return wobbling.ComputeEquatorOrientation(t); };
    EXPECT_NEAR(Difference(at(J2000), at(J2000 + 7.0128)), 0, 1e-5);
    // Half a period later the pole leans 61° to the other side.
    EXPECT_GT(Difference(at(J2000), at(J2000 + 3.5)), 90);
    // No conjugate is needed here: a rotation and its inverse carry the pole equally far from +y.
    EXPECT_NEAR(Vector3D::Angle(at(J2000 + 2) * Vector3D::up, Vector3D::up) / Degree, 61, 1e-9);
}

TEST(RotationModels, TheEarthsPoleCirclesTheEcliptics) {
    const EarthRotationModel earth;
    const auto pole = [&](double year) {
        return QuaternionD::Conjugate(
                   earth.ComputeEquatorOrientation(J2000 + (year - 2000) * 365.25)) *
               Vector3D::up;
    };
    // The obliquity: 23.4393° in 2000, 23.70° in 0; in 13,000 years the pole stands opposite.
    EXPECT_NEAR(Vector3D::Angle(pole(2000), Vector3D::up) / Degree, 23.4393, 1e-3);
    // The pole moves by about 20.04 arc seconds a year, and 2004 / 3600 = 0.5567°.
    EXPECT_NEAR(Vector3D::Angle(pole(2000), pole(1900)) / Degree, 0.5567, 2e-3);
    EXPECT_NEAR(Vector3D::Angle(pole(2000), pole(15000)) / Degree, 47, 3);
}

TEST(Precession, SumsItsSeries) {
    // General precession 50.288″ a year and obliquity 84381.406″ at J2000 (P03).
    const auto now = PrecessionAngles::PrecObliquity_P03LP(0);
    EXPECT_NEAR(now.epsA, 84381.406, 0.1);
    // The argument is in centuries and the sums are in arc seconds. Subtracting the value at 0
    // keeps a constant remainder of the series out of the comparison.
    EXPECT_NEAR(PrecessionAngles::PrecObliquity_P03LP(1).pA - now.pA, 5028.8 + 1.1, 0.2);
}

TEST(Refraction, LiftsAStarAndLetsItDownAgain) {
    // The first one: J. Meeus, Astronomical Algorithms, chapter 16.
    const std::pair<double, double> cases[] = {{0.5541, 24.618}, {45, 1.0}, {80, 0.18}};
    for (const auto& [altitude, minutes] : cases) {
        const double refraction = Refraction::ForwardCorrection(altitude, 1010, 10);
        EXPECT_NEAR(refraction * 60, minutes, 0.06) << altitude;
        // The way back starts from the apparent altitude: 0.5541° plus 24.6 arc minutes is 0.964°,
        // which must lead to 0.5541° again.
        EXPECT_NEAR(Refraction::BackwardCorrection(altitude + refraction, 1010, 10), altitude, 0.01)
            << altitude;
    }
    // Without a jump it fades out below the horizon.
    double last = Refraction::BackwardCorrection(-10, 1010, 10);
    EXPECT_EQ(last, -10);
    for (double h = -9.99; h < 5; h += 0.01) {
        const double next = Refraction::BackwardCorrection(h, 1010, 10);
        // Neighbours are 0.01° apart in apparent altitude, and their results may differ by -0.01°
        // to 0.03°. A formula cut off at some altitude would exceed this.
        EXPECT_NEAR(next - last, 0.01, 0.02) << h;
        last = next;
    }
}
