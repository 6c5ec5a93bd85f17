#include "sky/missions/builders/LagrangeOrbitBuilder.h"

#include <cmath>
#include <numbers>

#include "astronomy/bodies/PrimaryPlanets.h"
#include "astronomy/frames/AstroConstants.h"
#include "astronomy/motion/ApolloTwoPointBodyMath.h"
#include "astronomy/motion/BodyMath.h"
#include "astronomy/motion/DynamicEllipseBodyMath.h"
#include "astronomy/motion/LagrangeBodyMath.h"
#include "astronomy/motion/MultiEllipseBodyMath.h"
#include "astronomy/motion/OrbitCache.h"
#include "astronomy/motion/SplineBodyMath.h"
#include "engine/core/Errors.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"

namespace Corvane::Sky {

using namespace Astronomy;
using MathLib::QuaternionD;
using MathLib::Vector3D;
using MathLib::MathEx::clamp01;
using Planets::Theories::EllipticalOrbit;

namespace {

constexpr double Pi = std::numbers::pi;
constexpr double Km = AstroConstants::EarthRadiusKM;

enum class Transfer { GrowingEllipse, Table, PassFromFixedStart, PhasingEllipses, PassFromLaunch };

struct Settings {
    int32_t id;
    int point;
    double radiusCorrection, launchDays, phase;  // degrees
    Transfer transfer;
};

constexpr Settings Observatories[] = {
    {199407101, 1, 1.002, 0.07, 0, Transfer::GrowingEllipse},
    {199506501, 1, 1.001, 0.07, 30, Transfer::Table},
    {199704501, 1, 1.001, 0.07, 0, Transfer::PassFromFixedStart},
    {201307401, 2, 1, 0.03, 170, Transfer::Table},
    {201500701, 1, 1, 0.03, 45, Transfer::Table},
    {201507001, 1, 1, 0.06, 0, Transfer::PhasingEllipses},
    {201904001, 2, 1, 0.01, -45, Transfer::PassFromLaunch},
};

const Settings& SettingsOf(int32_t id) {
    for (const Settings& settings : Observatories)
        if (settings.id == id)
            return settings;
    throw Engine::ArgumentError("Unknown Lagrange " + std::to_string(id));
}

class Flight {
public:
    using Orbit = OrbitBuilder::Orbit;
    using Orbits = OrbitBuilder::Orbits;

    Flight(const std::string& name, const MissionData& mission, const Settings& settings)
        : name_(name),
          mission_(mission),
          settings_(settings),
          launchEndJD_(mission.launchJD + settings.launchDays),
          point_(std::make_shared<LagrangeBodyMath>(
              OrbitBuilder::ModelOf(*Objects::sun()), earthBody_,
              LagrangeBodyMath::EarthToSunMassRatio, settings.radiusCorrection, settings.point)),
          lagrange_(OrbitBuilder::Segment(name + " lagrange", *Objects::sun(), SolarOrbit::Orbiting,
                                          point_, 0)) {}

    Orbits Build() {
        const Orbit transfer = MakeTransfer();
        lagrange_->startJD = transfer->finishJD;
        if (!launch_)
            launch_ = OrbitBuilder::CreateLaunch(mission_, transfer->bodyMath, launchEndJD_);
        return {launch_, transfer, lagrange_};
    }

private:
    Orbit MakeTransfer() {
        switch (settings_.transfer) {
            case Transfer::GrowingEllipse:
                return GrowingEllipse();
            case Transfer::Table:
                return Table();
            case Transfer::PassFromFixedStart:
                return PassFromFixedStart();
            case Transfer::PhasingEllipses:
                return PhasingEllipses();
            default:
                return PassFromLaunch();
        }
    }

    /// Lets the craft swing around the point; before anybody asks where that is.
    void Swing(double fromJD, double period, double amplitude, double phase, double kY, double kZ,
               double cZ) {
        point_->GetDeviation = [=, point = point_.get()](double jd) {
            return point->LissajoisDeviation(jd, fromJD, period, amplitude, phase, kY, kZ, cZ);
        };
        lagrange_->orbit->ResetCache();
    }

    Vector3D EarthAt(double jd) const { return earthBody_->GetPosition(jd); }
    Vector3D PointAt(double jd) const { return point_->Cache()->GetPositionFromCache(jd); }
    Orbit AroundEarth(const char* suffix, OrbitBuilder::Body body, double finishJD) const {
        return OrbitBuilder::Segment(name_ + suffix, *Objects::earth(), SolarOrbit::Orbiting,
                                     std::move(body), launchEndJD_, finishJD);
    }

    Orbit GrowingEllipse();
    Orbit PassFromFixedStart();
    Orbit PhasingEllipses();
    Orbit PassFromLaunch();
    Orbit Table();

    std::string name_;
    const MissionData& mission_;
    const Settings& settings_;
    double launchEndJD_;
    const OrbitBuilder::Body& earthBody_ = OrbitBuilder::ModelOf(*Objects::earth());
    std::shared_ptr<LagrangeBodyMath> point_;
    Orbit lagrange_;
    Orbit launch_;  // null until a transfer needs it
};

/// The far end of the ellipse always lies towards the Sun and reaches the point at last.
OrbitBuilder::Orbit Flight::GrowingEllipse() {
    constexpr double LastApoapsisJD = 2453005.5;
    constexpr double FirstFar = 70.63255375922147, FirstNear = 1.1, LastNear = 5;  // Earth radii
    const double lastFar =
        EarthAt(LastApoapsisJD).magnitude() - point_->GetPosition(LastApoapsisJD).magnitude();
    EllipticalOrbit ellipse(FirstNear * Km, (FirstFar - FirstNear) / (FirstFar + FirstNear), 0, 0,
                            0, 0, 17.5, launchEndJD_);
    ellipse.SetPlaneRotation(EarthAt(launchEndJD_).normalized(), -Pi / 2);
    const auto way = std::make_shared<DynamicEllipseBodyMath>(ellipse, BodyMath::EclipticFrame);
    const auto between = [startJD = launchEndJD_](double jd, double first, double last) {
        const double t = clamp01((jd - startJD) / (LastApoapsisJD - startJD));
        return first * (1 - t) + last * t;
    };
    way->GetPericenter = [=](double jd) { return between(jd, FirstNear, LastNear) * Km; };
    way->GetEccentricity = [=](double jd) {
        const double near = between(jd, FirstNear, LastNear), far = between(jd, FirstFar, lastFar);
        return (far - near) / (far + near);
    };
    way->GetPlaneRotation = [earth = earthBody_](double jd) {
        return EllipticalOrbit::PlaneRotation(earth->GetPosition(jd).normalized(), -Pi / 2);
    };
    const double lastPericentreJD = way->CalculateDynamicPeriods(launchEndJD_, LastApoapsisJD);
    const double period = way->OrbitPeriod(lastPericentreJD);
    const double insertionJD = lastPericentreJD + period / 2;

    Swing(insertionJD, 100, 25, 0, 1.1, 1.3, 0.1);
    const Vector3D earth = Objects::earth()->baseObject->GetPosition(insertionJD, {});
    const Vector3D gap = PointAt(insertionJD) - earth + earth.normalized() * lastFar;
    way->GetCorrection = [=](double jd) {
        return jd < lastPericentreJD
                   ? Vector3D::zero
                   : gap * MotionMath::Blend((jd - lastPericentreJD) * 2 / period);
    };
    return AroundEarth(" ellipse", way, insertionJD);
}

OrbitBuilder::Orbit Flight::PassFromFixedStart() {
    const double insertionJD = launchEndJD_ + 115;
    Swing(insertionJD, -100, 25, settings_.phase, 1.1, 1.3, 0.1);
    const Vector3D start = QuaternionD::AngleAxis(2.9845130209103035, Vector3D::up) *
                           EarthAt(launchEndJD_).normalized() * 1.1;
    const Vector3D speed = Vector3D::Cross(start, Vector3D::up).normalized() * 104.71975511965978;
    return AroundEarth(" pass",
                       std::make_shared<ApolloTwoPointBodyMath>(earthBody_, start, speed, point_,
                                                                launchEndJD_, insertionJD, 1),
                       insertionJD);
}

/// Six ellipses, each wider than the one before; the last one reaches the point.
OrbitBuilder::Orbit Flight::PhasingEllipses() {
    constexpr double PointJD = 2457434.5, Near = 6562.13;  // km
    constexpr double Amplitude = 50;
    std::vector<EllipticalOrbit> ellipses;
    double epoch = launchEndJD_;
    for (int k = 1; k <= 6; ++k) {
        const double far =
            k < 6 ? k * k * Near
                  : (EarthAt(PointJD).magnitude() - point_->GetPosition(PointJD).magnitude()) * Km;
        const double size = far + Near;
        const double period = std::pow(size / (2 * Near), 1.5) * 0.06;
        EllipticalOrbit& ellipse =
            ellipses.emplace_back(Near, (far - Near) / size, 0, 0, 0, 0, period, epoch);
        ellipse.SetPlaneRotation(EarthAt(epoch + period / 2).normalized(), -Pi / 2);
        epoch += period;
    }
    const double period = ellipses.back().period;
    const double insertionJD = epoch - period / 2;
    const auto way = std::make_shared<MultiEllipseBodyMath>(
        std::move(ellipses), nullptr, BodyMath::EclipticFrame, PrimaryPlanets::sun());
    const Orbit segment = AroundEarth(" ellipses", way, insertionJD);

    Swing(insertionJD, 87, Amplitude, 0, 4.0 / 3, 4.0 / 3, 0.5);
    const QuaternionD look =
        QuaternionD::LookRotation(-EarthAt(insertionJD).normalized(), Vector3D::up);
    const Vector3D gap = PointAt(insertionJD) -
                         (way->GetPosition(insertionJD) + look * (Vector3D::up * Amplitude)) -
                         EarthAt(insertionJD);
    way->GetCorrection = [=](double jd) {
        const double x = clamp01((insertionJD - jd) * 2 / period) * Pi;
        return Amplitude * (look * Vector3D{std::sin(x), 0.5 * std::cos(x) + 0.5, 0}) +
               gap * std::cos(x / 2);
    };
    return segment;
}

OrbitBuilder::Orbit Flight::PassFromLaunch() {
    constexpr double Amplitude = 62.78449223041908;  // 400,000 km
    const double insertionJD = launchEndJD_ + 100;
    Swing(insertionJD, -100, Amplitude, settings_.phase, 1.1, 1.3, 0.1);
    launch_ = OrbitBuilder::CreateLaunch(mission_, nullptr, launchEndJD_);
    return AroundEarth(" pass",
                       std::make_shared<ApolloTwoPointBodyMath>(
                           earthBody_, launch_->bodyMath, point_, launchEndJD_, insertionJD, 1),
                       insertionJD);
}

OrbitBuilder::Orbit Flight::Table() {
    const auto way = std::make_shared<SplineBodyMath>("MissionOrbits/" + name_);
    const double insertionJD = way->LastJD();
    const Orbit segment = OrbitBuilder::Segment(
        name_ + " spline", *Objects::sun(), SolarOrbit::Passing, way, launchEndJD_, insertionJD);
    Swing(insertionJD, 100, 25, settings_.phase, 1, 1, 0.2);
    way->FinishCorrection(*point_, insertionJD, 100);
    return segment;
}

}  // namespace

OrbitBuilder::Orbits LagrangeOrbitBuilder::CreateOrbits(SolarObject& object, MissionData& mission,
                                                        SolarObject*) {
    return Flight(object.name, mission, SettingsOf(mission.id)).Build();
}

}  // namespace Corvane::Sky
