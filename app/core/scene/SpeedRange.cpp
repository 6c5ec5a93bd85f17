// Periods are days, sizes on the screen pixels.

#include "app/core/scene/SpeedRange.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "app/core/camera/CameraManager.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/scene/SolarScript.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/time/KelvaraTimeManager.h"
#include "app/core/viewer/SkyObjectExtensions.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "astronomy/rotation/RotationModel.h"
#include "engine/core/Log.h"
#include "engine/runtime/Screen.h"
#include "engine/runtime/Time.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/Objects.h"
#include "sky/model/SkyUtils.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "sky/render/trajectories/Trajectory.h"

namespace Corvane::Kelvara2 {

using MathLib::Vector3D;
using Sky::MissionSolarObject;
using Sky::Objects;
using Sky::SkyObject;
using Sky::SkyObjectType;
using Sky::SolarObject;
using Sky::TimeManager;
using Sky::Trajectory;
namespace MathEx = MathLib::MathEx;

namespace {

constexpr double PeriodShare = 0.1;  // of a period in a second
constexpr double FlightSpeed = 5 * TimeManager::NowSpeed;
constexpr double GreatestNearMission = 0.05;

constexpr double BigBody = 0.125;  // share of the screen's shorter side
constexpr double LessOfTwo = 0.2;  // weight of the smaller of two speeds

// How fast the range grows, in days a second
constexpr float LeastStep = 0.05f;
constexpr float StepInFlight = 0.001f;

double ShorterSide() {
    return std::min(Engine::Screen::Width(), Engine::Screen::Height());
}

double Period(const SolarObject& body) {
    return body.baseObject->Period(Sky::ShownJD());
}

/// The speed that a moon's period allows.
double MoonSpeed(const SolarObject& moon) {
    return PeriodShare * std::min(std::abs(Period(moon)), Trajectory::MaxPeriod);
}

bool IsBig(SkyObject& object) {
    return SkyCore::skyViewer->PixelSize(object) > BigBody * ShorterSide();
}

/// How large a body's orbit is on the screen.
struct OrbitView {
    explicit OrbitView(SolarObject& body) {
        SkyViewerScript& viewer = *SkyCore::skyViewer;
        const double size =
            body.TrajectoryObject ? body.TrajectoryObject->TrajectorySize(Sky::ShownJD(), true) : 0;
        const auto pixels = [&](double distance) {
            return Sky::SkyUtils::PixelSizeByRadius(viewer.Height(), viewer.Tan(), size, distance);
        };
        whenBodyIsBig = pixels(viewer.SurfaceRadius(body) * viewer.UniversalHeight() /
                               (BigBody * ShorterSide() * viewer.UniversalTan()));
        now = pixels(SkyCore::InfoTargetDistance(body));
        isSmall = !(now > viewer.BIG_ORBIT_SIZE);
    }
    /// From the speed for the big body to that for its small orbit.
    double Between(double whenBig, double whenSmall) const {
        const float border = SkyCore::skyViewer->BIG_ORBIT_SIZE;
        const float share = (whenBodyIsBig - now) / (whenBodyIsBig - border);
        return std::lerp(static_cast<float>(whenBig), static_cast<float>(whenSmall),
                         std::clamp(share, 0.f, 1.f));
    }
    float whenBodyIsBig, now;
    bool isSmall;
};

/// What a moon says about the speed.
struct MoonAdvice {
    double speed;
    const SolarObject* moon = nullptr;

    std::string Name() const { return moon ? moon->name : "--"; }
};

/// The first moon whose orbit can be seen and whose speed lies between the two.
MoonAdvice AskMoons(const SolarObject& body, double from, double to) {
    for (SolarObject* moon : SkyCore::solar->GetMoons(&body)) {
        const double speed = MoonSpeed(*moon);
        if (SkyCore::skyViewer->PixelOrbitSize(*moon) > SkyCore::skyViewer->SMALL_ORBIT_SIZE &&
            from < speed && speed < to)
            return {speed, moon};
    }
    return {to};
}

/// The first body round the same parent whose large orbit allows more.
MoonAdvice AskNeighbours(SolarObject& body, double least) {
    const SolarObject* parent = SkyCore::solar->GetParentSolarObject(&body, -1);
    for (SolarObject* moon : SkyCore::solar->GetMoons(parent ? parent : &body)) {
        const double speed = MoonSpeed(*moon);
        if (SkyCore::skyViewer->PixelOrbitSize(*moon) > SkyCore::skyViewer->BIG_ORBIT_SIZE &&
            speed > least)
            return {speed, moon};
    }
    return {least};
}

double Blend(double a, double b) {
    return b == 0 ? std::max(a, b) : std::lerp(std::max(a, b), std::min(a, b), LessOfTwo);
}

/// Earth radii a day, against another body or, without one, the Sun.
double SpeedAgainst(SolarObject& body, Sky::BaseSolarObject* other) {
    constexpr double Step = 0.001;
    const auto offset = [&](double jd) {
        const Vector3D p = body.baseObject->GetHeliocentricEclipticPosition(jd, false);
        return other ? p - other->GetHeliocentricEclipticPosition(jd, false) : p;
    };
    return Vector3D::Distance(offset(Sky::ShownJD() + Step), offset(Sky::ShownJD())) / Step;
}

/// At which a world that a spacecraft passes or leaves stays in view for a while.
double PassingSpeed(SolarObject& mission) {
    constexpr double Near = 50;    // radii of the world
    constexpr double Turn = 0.03;  // radians a second by which it may turn past
    const Sky::BaseSolarObject* parent = mission.baseObject->Parent(Sky::ShownJD());
    double speed = std::numeric_limits<double>::infinity();
    for (const SolarObject* world : Objects::Instance().solarObjects) {
        const double distance = Vector3D::Distance(world->position, mission.position);
        if (world->baseObject.get() != parent && distance < Near * world->baseObject->Radius)
            speed =
                std::min(speed, Turn * distance / SpeedAgainst(mission, world->baseObject.get()));
    }
    return speed;
}

/// By the spacecraft's own way.
double MissionSpeed(SolarObject& mission, SolarObject& followed, double byPeriod) {
    const Sky::SolarOrbit& orbit = mission.baseObject->OrbitByJD(Sky::ShownJD());
    const double speed = mission.type() == SkyObjectType::Satellite
                             ? byPeriod
                             : std::min(byPeriod, PeriodShare * (orbit.finishJD - orbit.startJD));
    if (!std::isnan(speed))
        return speed;
    const double own = SpeedAgainst(followed, followed.baseObject->Parent(Sky::ShownJD()));
    Engine::Log::Info(fmt::format("SpeedForBigView is NAN, calculated object speed = {}", own));
    return own / 1000;
}

}  // namespace

void SpeedRange::UpdateForCurrentView(bool immediately) {
    greatestOptimal_ = std::numeric_limits<double>::infinity();
    if (SkyCore::skyViewer->cameraManager->Flying()) {
        Set(FlightSpeed, false);
        return;
    }
    SkyObject* followed = SkyCore::skyViewer->FollowObject();
    auto* body = dynamic_cast<SolarObject*>(followed);
    if (!body)
        UpdateForStar(followed, immediately);
    else if (dynamic_cast<MissionSolarObject*>(SkyCore::selection->SelectedObject()))
        UpdateForArtificialObject(*body, immediately);
    else
        UpdateForNaturalObject(*body, immediately);
}

void SpeedRange::UpdateForStar(SkyObject* star, bool immediately) {
    if (star)
        Set(IsBig(*star) ? 0.2 * SkyObjectExtensions::StarRotation().Period() : FlightSpeed,
            immediately);
}

void SpeedRange::UpdateForNaturalObject(SolarObject& body, bool immediately) {
    const double period = std::min(Trajectory::MaxPeriod, Period(body));
    const double spin = body.baseObject->SpinPeriod(Sky::ShownJD());
    const double byYear = PeriodShare * period;
    // A quarter of a solar day
    double byDay = byYear;
    if (period == 0)
        byDay = PeriodShare * std::abs(spin);
    else if (spin != period)
        byDay = std::min(0.25 * std::abs(spin) * period / std::abs(spin - period), byYear);

    if (IsBig(body)) {
        const double growth =
            MathEx::clamp(SkyCore::skyViewer->PixelSize(body) / (0.5 * ShorterSide()), 1, 4);
        Set(byDay / (growth * growth), immediately);
        return;
    }
    const OrbitView orbit(body);
    Set(orbit.isSmall ? Blend(AskNeighbours(body, byYear).speed, byYear)
                      : AskMoons(body, byDay, orbit.Between(byDay, byYear)).speed,
        immediately);
}

void SpeedRange::UpdateForArtificialObject(SolarObject& body, bool immediately) {
    auto& mission = dynamic_cast<SolarObject&>(*SkyCore::selection->SelectedObject());
    const double period = Period(mission);
    const double byPeriod = PeriodShare * std::min({period, Trajectory::MaxPeriod, Period(body)});
    double speed = MissionSpeed(mission, body, byPeriod);
    for (SolarObject* moon : SkyCore::solar->GetMoons(&body))
        speed = std::min(speed, MoonSpeed(*moon));
    if (&body != Objects::sun()) {
        speed = std::min(speed, GreatestNearMission);
        greatestOptimal_ = PassingSpeed(mission);
    }

    const auto set = [&](double newSpeed, const char* by, const MoonAdvice* advice) {
        Set(newSpeed, immediately,
            !SkyCore::Instance->LogSpeedForInspector
                ? std::string()
                : by + (advice ? advice->Name() + ", orbit: " : std::string()) +
                      mission.baseObject->OrbitByJD(Sky::ShownJD()).LogString());
    };
    if (IsBig(body)) {
        set(speed, "big view, orbit: ", nullptr);
        return;
    }
    const OrbitView orbit(body);
    if (orbit.isSmall) {
        const MoonAdvice advice = AskNeighbours(body, byPeriod);
        const double own = std::isfinite(period) ? PeriodShare * period : byPeriod;
        set(Blend(advice.speed, own), " by parent moon ", &advice);
    } else {
        const MoonAdvice advice = AskMoons(body, speed, orbit.Between(speed, byPeriod));
        set(advice.speed, " by moon ", &advice);
    }
}

void SpeedRange::Set(double newSpeed, bool immediately, const std::string& reason) {
    // Sizes that say nothing leave the speed as it is.
    if (SkyCore::Instance->blockSpeed || !std::isfinite(newSpeed))
        return;
    if (!reason.empty() && SkyCore::Instance->LogSpeedForInspector)
        Engine::Log::Info(fmt::format("Set speed = {}, log = {}", newSpeed, reason));
    const bool flying = SkyCore::skyViewer->cameraManager->Flying();
    if (flying)
        newSpeed = std::min(target_, newSpeed);
    target_ = newSpeed;
    if (newSpeed < current_ || immediately) {
        current_ = newSpeed;
    } else {
        const auto difference = static_cast<float>(std::abs(current_ - newSpeed));
        const float step = std::max(LeastStep, difference * Engine::Time::Delta());
        MathEx::go_to(current_, target_, flying ? StepInFlight * step : step);
    }
    KelvaraTimeManager& clock = KelvaraTimeManager::Instance();
    clock.UpdateSpeeds(current_);
    if (greatestOptimal_ < clock.OptimalSpeed())
        clock.UpdateSpeeds(clock.MaxSpeed, greatestOptimal_);
}

}  // namespace Corvane::Kelvara2
