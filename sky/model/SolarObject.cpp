#include "sky/model/SolarObject.h"

#include <algorithm>
#include <cmath>

#include "astronomy/frames/AstroConstants.h"
#include "engine/render/Texture2D.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Time.h"
#include "foundation/Utils.h"
#include "foundation/device/LaterServices.h"
#include "foundation/numbers/MathEx.h"
#include "foundation/texts/StringExtensions.h"
#include "sky/model/BodyId.h"
#include "sky/model/FormatUtils.h"
#include "sky/model/INavigator.h"
#include "sky/model/IViewer.h"
#include "sky/model/InfoState.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/TimeManager.h"
#include "sky/model/database/ObjectsDB.h"
#include "sky/model/missions/MissionSolarObject.h"

namespace Corvane::Sky {

using Astronomy::AstroConstants::AU;
using MathLib::Vector3D;
namespace MathEx = MathLib::MathEx;

namespace {

// Beyond these, surroundings aren't drawn together with a body: radii of the parent, Earth radii.
constexpr double NeighbourhoodInRadii = 59, Neighbourhood = 560;

}  // namespace

SolarObject::SolarObject(int32_t id, SkyObjectType type, const std::string& name,
                         std::shared_ptr<BaseSolarObject> baseObject, bool isMoon)
    : idString(std::to_string(id)),
      typeString(std::to_string(static_cast<int>(type))),
      objString(typeString + "-" + idString),
      baseObject(std::move(baseObject)),
      IsMoon(isMoon),
      type_(type),
      directionCached_(
          [this](IViewer* viewer, int) { return SkyObject::GetDirection(viewer->Position()); }) {
    this->id = id;
    this->name = name;
    if (const auto& make = SkyCoreBase::Instance().MakeTrajectoryObject)
        TrajectoryObject = make(*this);
}

// The compact orrery

void SolarObject::SetFakeSizeProgress(float progress) {
    fakeSizeProgress_ = std::clamp(progress, 0.f, 1.f);
    currentRadiusScale = 1 + (fakeRadiusScale_ - 1) * fakeSizeProgress_;
    currentOrbitScale = 1 + (fakeOrbitScale_ - 1) * fakeSizeProgress_;
    baseObject->OrbitLocalMultiplier = currentOrbitScale;
    UpdateGlobalMultiplier(fakeSizeProgress_);
}

void SolarObject::SetHideInOrrery(bool hide) {
    fakeRadiusScale_ = fakeOrbitScale_ = fakeGlobalScale_ = hide ? 0.f : 1.f;
    SetFakeSizeProgress(fakeSizeProgress_);
}

void SolarObject::UpdateGlobalMultiplier(float progress) {
    baseObject->OrbitGlobalMultiplier =
        std::lerp(sourceFakeGlobalScale_, targetFakeGlobalScale_, std::clamp(progress, 0.f, 1.f));
    IViewer* viewer = SkyCoreBase::Viewer();
    const auto& setScale = SkyCoreBase::Instance().SetTrajectoryScale;
    if (viewer && setScale && TrajectoryObject)
        setScale(*TrajectoryObject, *viewer,
                 baseObject->OrbitLocalMultiplier * baseObject->OrbitGlobalMultiplier);
}

void SolarObject::ResetGlobalMultiplier(bool orreryOn) {
    const float now = baseObject->OrbitGlobalMultiplier;
    sourceFakeGlobalScale_ = orreryOn ? now : 1;
    targetFakeGlobalScale_ = orreryOn ? TargetGlobalScale(ShownJD()) : now;
}

float& SolarObject::MainFakeGlobalScale() {
    static auto& scale = Engine::Application::PerRun<float>(1);
    return scale;
}

float SolarObject::TargetGlobalScale(double JD) {
    if (type() != SkyObjectType::Planet)
        return 1;
    if (!IsMoon)
        return MainFakeGlobalScale();
    auto* selected = dynamic_cast<SolarObject*>(SkyCoreBase::SelectedObject());
    if (!selected)
        return 0;
    using namespace BodyId;  // Pluto and Charon count as one system.
    const BaseSolarObject* parent = baseObject->Parent(JD);
    if (selected->IsMoon)
        return selected->baseObject->Parent(JD) == parent ||
               (selected->id == Charon && id == Pluto);
    return (selected->type() == SkyObjectType::Planet && selected->baseObject.get() == parent) ||
           (selected->id == Pluto && id == Charon);
}

// Drawing

float SolarObject::MinAllowablePixelSize() const {
    return leastSize_ * Utils::NotRoundedPixelScale();
}

bool SolarObject::IsPoint() {
    if (IsPointCustom)
        return IsPointCustom();
    if (!IsSelectable)
        return true;
    IViewer* viewer = SkyCoreBase::Viewer();
    if (viewer && viewer->PixelSize(*this) <= MinAllowablePixelSize())
        return true;
    const auto* craft = dynamic_cast<MissionSolarObject*>(this);
    return craft && !craft->HasModelOn(baseObject->OrbitByJD(ShownJD()));
}

void SolarObject::GetLocalNearFar(double JD, IViewer& viewer, double& near, double& farmnear,
                                  bool withNeighbors) {
    const Vector3D zero = viewer.ZeroPoint() + viewer.Position();
    const Vector3D p = GetPosition(JD, zero);
    double distance = p.magnitude();
    double radius = viewer.SurfaceRadius(*this);
    if (withNeighbors) {
        double reach = std::min(baseObject->Radius * NeighbourhoodInRadii, Neighbourhood);
        BaseSolarObject* top = baseObject.get();
        Vector3D topPosition;
        while (BaseSolarObject* next = top->Parent(JD)) {
            if (!next->Parent(JD))
                break;  // the Sun
            const Vector3D q = next->GetPosition(JD, zero);
            if (Vector3D::Distance(q, p) > Neighbourhood || distance * 10 < q.magnitude())
                break;
            top = next;
            topPosition = q;
        }
        if (top != baseObject.get()) {
            reach = std::max(Vector3D::Distance(topPosition, p),
                             std::min(top->Radius * NeighbourhoodInRadii, Neighbourhood));
            distance = topPosition.magnitude();
        }
        // Along the way that the body takes soon.
        const double period = std::min(
            TrajectoryObject ? TrajectoryObject->TrajectoryPeriod(JD) : baseObject->Period(JD),
            Astronomy::OrbitCache::MAX_ORBIT_PERIOD);
        const Vector3D later = GetPosition(JD + std::max(0.001, period / 100000), zero);
        const double turn = std::sin(std::abs(Vector3D::Angle(p, later)));
        radius = std::max(reach, distance * viewer.UniversalTan() / std::max(0.01, turn));
    }
    near = std::max(viewer.Near(), distance * viewer.UniversalCos() - radius);
    farmnear = radius + distance - near;
}

std::function<float(SolarObject&)>& SolarObject::ExternalAlphaFunction() {
    static auto& function = Engine::Application::PerRun<std::function<float(SolarObject&)>>();
    return function;
}

float SolarObject::ExternalAlpha() {
    const auto& function = ExternalAlphaFunction();
    return function ? function(*this) : InfoState::Current().AnimationAlpha(*this);
}

double SolarObject::SurfaceRadiusAtMaximalZoom() const {
    return baseObject->Radius > 0 ? baseObject->Radius : 1;
}

bool SolarObject::HasLandingMission(SkyObject* object) {
    auto* mission = dynamic_cast<MissionSolarObject*>(object);
    if (!mission)
        return false;
    const SolarOrbit& orbit = mission->baseObject->OrbitByJD(ShownJD());
    return orbit.parent == baseObject.get() && orbit.orbitType == SolarOrbit::Stationary;
}

// For an observer

double SolarObject::SpheroidAngularSize() {
    const Vector3D p = GetRealPosition(ShownJD(), SkyCoreBase::NavigatorCenter());
    return std::atan2(baseObject->Radius, Vector3D::Distance(p, SkyCoreBase::NavigatorPosition()));
}

Vector3D SolarObject::GetPosition(double JD, const Vector3D& zeroPoint) {
    return baseObject->GetPosition(JD, zeroPoint);
}

Vector3D SolarObject::GetRealPosition(double JD, const Vector3D& zeroPoint) {
    return baseObject->GetHeliocentricEclipticPosition(JD, false) - zeroPoint;
}

Vector3D SolarObject::GetDirection(IViewer& viewer) {
    return directionCached_.CachedData(&viewer, Engine::Time::FrameCount());
}

double SolarObject::TargetFov(const Vector3D& from, double JD) {
    const BaseSolarObject* parent = IsMoon ? baseObject->Parent(JD) : nullptr;
    double radius = (parent ? *parent : *baseObject).Radius;
    if (!(radius > 0))
        radius = 1;
    return 2 * MathEx::Rad2Deg *
           std::atan2(radius * InfoState::InfoScreenGap(), Vector3D::Distance(position, from));
}

float SolarObject::GetMagnitude(SkyObject&, double JD, INavigator& navigator) {
    // An evenly scattering ball in the light of the Sun, which has magnitude -26.73 at 1 AU.
    const Vector3D observer = navigator.Position(JD) + navigator.Center(JD);
    const double toObserver = Vector3D::SqrDistance(observer, realPosition) / (AU * AU);
    const double toSun = realPosition.sqrMagnitude() / (AU * AU);
    const double phase = UnsignedPhaseAngle(observer);
    const double cosine = std::cos(phase);
    const double light =
        (1 - phase / std::numbers::pi) * cosine + std::sqrt(1 - cosine * cosine) / std::numbers::pi;
    const double radius = baseObject->Radius / AU;
    return static_cast<float>(
        -2.5 * std::log10(light * 2 * Albedo * radius * radius / (3 * toObserver * toSun)) - 26.73);
}

double SolarObject::RiseSetCorrection() {
    return SpheroidAngularSize() / 2 * MathEx::Rad2Deg;
}

// Texts

std::string SolarObject::tag() {
    if (!tag_) {
        tag_ = name;
        if (IsElliptical()) {
            StringExtensions::ReplaceAll(*tag_, "/", "_");
            StringExtensions::ReplaceAll(*tag_, "ʻ", "");
        }
    }
    return *tag_;
}

std::string SolarObject::Title() {
    if (!title_) {
        const std::string key = "name_" + tag();
        const std::string text = LaterServices::Current().Localize(key, "name");
        title_ = text == key ? baseObject->Name : text;
    }
    return *title_;
}

std::vector<std::string> SolarObject::Search() {
    if (search_.empty()) {
        search_ = {Title()};
        if (const auto comment = Comment())
            search_.push_back(*comment);
    }
    return search_;
}

std::vector<std::string> SolarObject::GetFactsIdentifiers() {
    std::vector<std::string> identifiers{tag()};
    if (const auto kind = TypeIdentifier())
        identifiers.push_back(*kind);
    return identifiers;
}

std::optional<std::vector<std::string>> SolarObject::Missions() {
    if (!HasMissions)
        return std::nullopt;
    return ObjectsDB::MissionsTags(*this);
}

std::optional<std::string> SolarObject::GetValueForKey(const std::string& key, double JD,
                                                       SkyObject& sun, INavigator& navigator) {
    const std::string textKey = key + "_TAG_VALUE_" + tag();
    if (const std::string text = LaterServices::Current().Localize(textKey, "info");
        text != textKey)
        return text;

    using namespace FormatUtils;
    const Vector3D observer = navigator.Position(JD) + navigator.Center(JD);
    if (key == "RA")
        return HourToString(GetRa(observer));
    if (key == "DEC")
        return DegreeToString(GetDec(observer), true);
    if (key == "AZM")
        return DegreeToString(GetAzimuth(JD, navigator), true);
    if (key == "ALT")
        return DegreeToString(GetAltitude(JD, navigator), true);
    if (key == "RISE")
        return FormatTime(GetRiseTime(JD, navigator), true);
    if (key == "SET")
        return FormatTime(GetSetTime(JD, navigator, 0), true);
    if (key == "DISTANCE_FROM_SUN")
        return name == "Sun"
                   ? "-"
                   : FormatDistanceAU(Vector3D::Distance(realPosition, sun.realPosition) / AU);
    if (key == "DISTANCE_FROM_EARTH")
        return FormatDistanceAU(Vector3D::Distance(realPosition, observer) / AU);
    if (key == "VISUAL_MAGNITUDE") {
        const float magnitude = GetMagnitude(sun, JD, navigator);
        return std::isfinite(magnitude) ? FormatValue(magnitude) : "-";
    }
    if (key == "APPARENT_DIAMETER") {
        const double size = AngularSize();
        return size < 1e-7 ? "-" : DegreeToString(2 * size * MathEx::Rad2Deg, false);
    }
    if (key == "ALBEDO")
        return Albedo == 0 ? "-" : FormatValue(Albedo);
    if (key == "RADIUS")
        return baseObject->Radius == 0
                   ? "-"
                   : FormatKM(baseObject->Radius * Astronomy::AstroConstants::EarthRadiusKM);
    if (key == "PERIOD") {
        const double period = baseObject->Period(JD);
        return period > 1e20 ? "-" : FormatOrbitPeriod(period);
    }
    return std::nullopt;
}

}  // namespace Corvane::Sky
