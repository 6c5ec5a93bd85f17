/*
 * Checks that OrbitCache gives the places of the model it wraps while asking that model as seldom
 * as it can, and that BodyMath and BodyMeanEquatorFrame turn orbits and axes the right way.
 * CountingBody counts its evaluations, which makes the cache's savings visible; real theories for
 * planets, moons and a comet measure its error. With accuracy 0 the cache asks the model for the
 * exact date, with a positive one it may answer from samples. The model keeps a bare pointer to
 * its cache, so the tests also follow what happens when caches die.
 */
#include "astronomy/motion/OrbitCache.h"

#include <gmock/gmock.h>

#include <cmath>

#include "astronomy/frames/BodyMeanEquatorFrame.h"
#include "astronomy/motion/BodyMath.h"
#include "astronomy/orbits/CometOrbit.h"
#include "astronomy/orbits/EllipticalOrbit.h"
#include "astronomy/rotation/RotationModels.h"
#include "astronomy/theories/JupiterMoonsOrbit.h"
#include "astronomy/theories/LunarElp82Orbit.h"
#include "astronomy/theories/VSOP87Orbits.h"
#include "engine/core/Log.h"

using namespace Corvane::Astronomy;
using namespace Corvane::Astronomy::Planets::Theories;
using Corvane::MathLib::QuaternionD;
using Corvane::MathLib::Vector3D;

namespace {

constexpr double Infinity = std::numeric_limits<double>::infinity();

/// A circle of radius 10 around its parent.
class CountingBody : public BaseBodyMath {
public:
    // The period is only what the body claims. Its path takes 8 days whatever is passed here, and
    // it moves even when stationary is set, so a test can see which date the cache really asked
    // for.
    explicit CountingBody(double period) { orbitPeriod_ = period; }
    Vector3D GetPosition(double jd) override {
        ++count;
        const double angle = 2 * M_PI * jd / 8;
        return {10 * std::cos(angle), 0, 10 * std::sin(angle)};
    }
    bool IsStationary() const override { return stationary; }
    int count = 0;
    bool stationary = false;
};

// Without a rotation model and in the ecliptic frame, so just the orbit decides the place.
std::shared_ptr<BodyMath> WithOrbit(std::shared_ptr<Orbit> orbit) {
    return std::make_shared<BodyMath>(std::move(orbit), nullptr, nullptr, BodyMath::EclipticFrame);
}

}  // namespace

TEST(OrbitCache, EvaluatesARepeatedDateOnce) {
    for (const double accuracy : {0.0, 0.1}) {
        auto body = std::make_shared<CountingBody>(8);
        OrbitCache cache("", body, nullptr, true, accuracy);
        // Even the date 0, with which a cleared memory might be confused.
        const Vector3D first = cache.GetPositionFromCache(0);
        EXPECT_LT(Vector3D::Distance(first, {10, 0, 0}), 1e-9);
        // The count is taken after the first answer, since a cache that samples may need more than
        // one evaluation for it.
        const int count = body->count;
        cache.GetPositionFromCache(0);
        EXPECT_EQ(body->count, count) << accuracy;
    }
    auto body = std::make_shared<CountingBody>(8);
    OrbitCache exact("", body, nullptr, false, 0);
    exact.GetPositionFromCache(3);
    exact.ResetCache();
    exact.GetPositionFromCache(3);
    // One evaluation before the reset and one after it; making the cache costs none.
    EXPECT_EQ(body->count, 2);
}

TEST(OrbitCache, SamplesARegularOrbit256TimesARevolution) {
    auto body = std::make_shared<CountingBody>(8);
    OrbitCache cache("", body, nullptr, true, 0.1);
    double worst = 0;
    for (int i = 0; i < 10000; ++i) {
        // The 10000 dates cover 10000 · 8e-4 = 8 days, one revolution, with about 39 dates to each
        // of the 256 intervals.
        const double jd = 2451544 + i * 8e-4, angle = M_PI / 4 * jd;
        worst =
            std::max(worst, Vector3D::Distance(cache.GetPositionFromCache(jd),
                                               {10 * std::cos(angle), 0, 10 * std::sin(angle)}));
    }
    // Straight lines between samples would be off by up to 10 · (2π / 256)² / 8 ≈ 7.5e-4, so the
    // limit demands a curved interpolation.
    EXPECT_LT(worst, 1e-5);
    EXPECT_NEAR(body->count, 256, 5);
}

TEST(OrbitCache, StaysNearTheTheoryOverARevolution) {
    struct Case {
        const char* name;
        // Two separate instances of the same theory, so that the cache's questions can't touch the
        // model that it is compared with.
        std::shared_ptr<IBodyMath> cached, exact;
        bool regular;
        double accuracy;
        double from, days;
        double error;  // Earth radii
    };
    const auto comet = [] {
        return WithOrbit(
            std::make_shared<CometOrbit>(0.586, 0.967, 162.3, 58.4, 111.3, 2446467, 360 / 27510.0));
    };
    const auto mercury = [] {
        return WithOrbit(VSOP87Orbits::CreateVSOP87Orbit("vsop87-mercury"));
    };
    const auto moon = [] { return WithOrbit(std::make_shared<LunarElp82Orbit>()); };
    const auto io = [] { return WithOrbit(std::make_shared<JupiterMoonsOrbit::IoOrbit>()); };
    // The limits grow with the size of the orbit. The comet isn't regular: it passes its
    // perihelion at 2446467, 167 days into the range, and its 5 Earth radii are about 0.0002
    // astronomical units.
    const Case cases[] = {{"Mercury", mercury(), mercury(), true, 0.1, 2451545, 88, 0.01},
                          {"Moon", moon(), moon(), true, 0.1, 2451545, 27.4, 0.001},
                          {"Io", io(), io(), true, 0.1, 2451545, 1.8, 0.0001},
                          // Over a year around the perihelion.
                          {"comet", comet(), comet(), false, 0.1, 2446300, 365, 5}};
    for (const Case& c : cases) {
        OrbitCache cache(c.name, c.cached, nullptr, c.regular, c.accuracy);
        double worst = 0;
        for (int i = 0; i < 3000; ++i) {
            // For a regular orbit 3000 dates a revolution put nearly twelve into each of 256
            // intervals, so the places between samples are tested as well.
            const double jd = c.from + c.days * i / 3000;
            worst = std::max(worst, Vector3D::Distance(cache.GetPositionFromCache(jd),
                                                       c.exact->GetPosition(jd)));
        }
        EXPECT_LT(worst, c.error) << c.name;
    }
}

TEST(OrbitCache, LooksAtTheMiddleOfTheValidRange) {
    // With one end open the other end is taken, and with both open the date 0, as the mean of two
    // infinities would be NaN or infinite. Only a closed range has a real middle: (10 + 20) / 2 =
    // 15.
    const double cases[][3] = {{-Infinity, Infinity, 0},
                               {2451545, Infinity, 2451545},
                               {-Infinity, 2451545, 2451545},
                               {10, 20, 15}};
    for (const auto& [min, max, middle] : cases) {
        auto body = std::make_shared<CountingBody>(8);
        body->SetMinValidDate(min);
        body->SetMaxValidDate(max);
        EXPECT_EQ(OrbitCache("", body, nullptr, false, 0).MidJD(), middle);
        // Both ends belong to the valid range, even when they are infinite.
        EXPECT_TRUE(body->Validate(min) && body->Validate(max));
    }
}

TEST(OrbitCache, AnswersForOrbitsWithoutEndOrMotion) {
    for (const double period : {0.0, Infinity, static_cast<double>(NAN)})
        for (const bool regular : {false, true})
            for (const double accuracy : {0.0, 0.1}) {
                auto body = std::make_shared<CountingBody>(period);
                body->stationary = period == 0;
                OrbitCache cache("", body, nullptr, regular, accuracy);
                // A body that stands still is where it was at the date 0; others have gone on.
                const Vector3D expected =
                    body->GetPosition(accuracy > 0 && period == 0 ? 0 : 2451545);
                // The date 2451545 is one day past a multiple of 8, an eighth of a turn from the
                // place at 0 and about 7.7 Earth radii away from it, so a mix-up of the two dates
                // would show.
                const Vector3D answer = cache.GetPositionFromCache(2451545);
                EXPECT_LT(Vector3D::Distance(answer, expected), 0.001)
                    << period << " days, regular: " << regular << ", accuracy " << accuracy;
                // A sampled body that stands still needs no date for its answer, so NaN isn't
                // asked of it. A NaN period differs from 0 and is tested here.
                if (accuracy == 0 || period != 0) {
                    EXPECT_TRUE(std::isnan(cache.GetPositionFromCache(NAN).x));
                }
            }
}

TEST(OrbitCache, AddsTheParentAndLetsGoOfItsModel) {
    auto body = std::make_shared<CountingBody>(8);
    auto cache = std::make_unique<OrbitCache>(
        "", body, [](double jd) { return Vector3D(0, jd, 0); }, false, 0);
    body->SetCache(cache.get());
    EXPECT_LT(Vector3D::Distance(cache->GetRealPositionFromCache(8), {10, 8, 0}), 1e-9);
    {
        // A second segment wraps the same model; the last one attached counts.
        OrbitCache second("", body, nullptr, false, 0);
        body->SetCache(&second);
        // The first cache dies while the model points to the second, so its destructor may clear
        // the pointer only if it is still its own.
        cache.reset();
        EXPECT_EQ(body->Cache(), &second);
    }
    // The second cache has died as the attached one, and the model must not keep a pointer to it.
    EXPECT_EQ(body->Cache(), nullptr);
}

TEST(BodyMath, TurnsTheOrbitIntoTheScene) {
    // Textbook (X, Y, Z) = (0, 1, 0) of the ecliptic; the scene has it at −z.
    auto orbit = [] { return std::make_shared<EllipticalOrbit>(6371, 0, 0, 90, 0, 0, 8, 0); };
    BodyMath ecliptic(orbit(), nullptr, nullptr, BodyMath::EclipticFrame);
    EXPECT_LT(Vector3D::Distance(ecliptic.GetPosition(0), {0, 0, -1}), 1e-9);
    // The same in the equator leans south by 23.44° in the ecliptic.
    BodyMath equator(orbit(), nullptr, nullptr, BodyMath::EquatorFrame);
    const double tilt = 0.4090928022894658;
    // The textbook's Z is the scene's y and its Y the scene's −z. The equator's Y axis is (0, cos,
    // −sin) of the tilt in the ecliptic, which gives about (0, −0.398, −0.917) here.
    EXPECT_LT(Vector3D::Distance(equator.GetPosition(0), {0, -std::sin(tilt), -std::cos(tilt)}),
              1e-9);
    EXPECT_EQ(ecliptic.OrbitPeriod(0), 8);
    // The orbit is given in kilometres; 6371 of them make one Earth radius.
    EXPECT_DOUBLE_EQ(ecliptic.OrbitSize(0), 1);
    EXPECT_EQ(ecliptic.RotationPeriod(), Infinity);
}

TEST(BodyMeanEquatorFrame, FreezesAtAnEpoch) {
    using Rotation::PrecessingRotationModel;
    auto body = std::make_shared<BodyMath>(
        std::make_shared<SunOrbit>(),
        std::make_shared<PrecessingRotationModel>(1, 0, 2451545, 30, 0, 100), nullptr,
        BodyMath::EclipticFrame);
    // The first frame follows the body's axis from date to date. The second takes the axis at
    // 2451570 for whatever date it is asked, so its two orientations are equal to the last bit.
    const BodyMeanEquatorFrame moving(body), frozen(body, 2451570);
    const auto angle = [](const ReferenceFrame& frame) {
        return QuaternionD::Angle(frame.getOrientation(2451545), frame.getOrientation(2451570));
    };
    EXPECT_GT(angle(moving), 1);
    EXPECT_EQ(angle(frozen), 0);

    // The capture has to stand before the frame is made, since the constructor writes the error. A
    // frame without a body then falls back to no rotation, the quaternion with w = 1.
    Engine::Log::Capture log;
    const BodyMeanEquatorFrame nobody(nullptr);
    EXPECT_TRUE(log.Has(Engine::LogLevel::Error, "BodyMeanEquatorFrame.ctor.Null equatorObject"));
    EXPECT_EQ(nobody.getOrientation(0).w, 1);
}
