#include "tools/missions/Bodies.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <map>

#include "astronomy/frames/AstroConstants.h"
#include "engine/core/Errors.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"

namespace Corvane::Missions {

using Astronomy::AstroConstants::EarthRadiusKM;

namespace {

/// km³/s², by the numbers of the catalogue; published by JPL, rounded. Others hold nothing.
const std::map<int32_t, double> Gravities{
    {0, SunGravity}, {1, 22032},     {2, 324859},     {3, 398600.4},   {31, 4902.8},
    {4, 42828.4},    {5, 126686534}, {51, 7179},      {52, 9888},      {53, 3203},
    {54, 5960},      {6, 37931187},  {63, 8978},      {7, 5793939},    {8, 6836529},
    {9, 975},        {91, 870},      {2000001, 62.6}, {2000004, 17.3}, {2000433, 4.46e-4}};

Sky::SolarObject* FindBody(const std::string& name) {
    const Sky::Objects& objects = Sky::Objects::Instance();
    int32_t id = 0;
    const auto [stop, error] = std::from_chars(name.data(), name.data() + name.size(), id);
    if (error == std::errc() && stop == name.data() + name.size())
        return objects.FindSolarObjectById(id);
    return objects.SolarObjectByTag(name);
}

/// The Moon around the Earth in the scene's axes. Its model runs straight for an hour at a time,
/// which is too rough to take speeds from: here a smooth curve leads through exact places.
Vector3D SmoothMoon(Astronomy::IBodyMath& moon, double jd) {
    constexpr double Step = 0.25;  // days
    constexpr int Points = 6;
    static std::map<int64_t, Vector3D> places;
    const double at = jd / Step;
    const auto first = static_cast<int64_t>(std::floor(at)) - Points / 2 + 1;
    Vector3D sum;
    for (int i = 0; i < Points; ++i) {
        const auto [place, isNew] = places.try_emplace(first + i);
        if (isNew)
            place->second = moon.GetPosition(static_cast<double>(first + i) * Step);
        double weight = 1;
        for (int j = 0; j < Points; ++j)
            if (j != i)
                weight *= (at - static_cast<double>(first + j)) / (i - j);
        sum += place->second * weight;
    }
    return sum;
}

/// Where the scene shows it: that is some kilometres beside the models, and far more for comets.
Vector3D PositionOf(Sky::SolarObject& body, double jd) {
    if (&body != Sky::Objects::moon())
        return body.baseObject->GetHeliocentricEclipticPosition(jd, false);
    return PositionOf(*Sky::Objects::earth(), jd) +
           SmoothMoon(*body.baseObject->OrbitByJD(jd).bodyMath, jd);
}

}  // namespace

Vector3D FromScene(const Vector3D& p) {
    return Vector3D{-p.x, -p.z, p.y} * EarthRadiusKM;
}

Vector3D ToScene(const Vector3D& p) {
    return Vector3D{-p.x, p.z, -p.y} / EarthRadiusKM;
}

Body::Body(const std::string& name) : object_(FindBody(name)) {
    if (!object_)
        throw Engine::ArgumentError("no body has the name or number " + name);
}

const std::string& Body::Name() const {
    return object_->name;
}

double Body::Radius() const {
    return object_->baseObject->Radius * EarthRadiusKM;
}

double Body::Gravity() const {
    const auto found = Gravities.find(object_->id);
    return found == Gravities.end() ? 0 : found->second;
}

double Body::Sphere(double jd) const {
    Sky::BaseSolarObject* parent = object_->baseObject->Parent(jd);
    const Sky::SolarObject* sun = Sky::Objects::sun();
    const bool isMoon = parent && parent != sun->baseObject.get();
    double centre = SunGravity;
    if (isMoon)
        for (const Sky::SolarObject* planet : Sky::Objects::Instance().solarObjects)
            if (planet->baseObject.get() == parent)
                centre = Gravities.at(planet->id);
    const double distance = object_->baseObject->GetEclipticPosition(jd).magnitude();
    return distance * EarthRadiusKM * std::pow(Gravity() / centre, 0.4);
}

Vector3D Body::At(double jd) const {
    return FromScene(PositionOf(*object_, jd));
}

State Body::StateAt(double jd) const {
    return StateOn([this](double date) { return At(date); }, jd);
}

Vector3D Body::Pole(double jd) const {
    return FromScene(object_->baseObject->GetLocalRotation(jd) * Vector3D::up).normalized();
}

Vector3D Body::Direction(double jd, double longitude, double latitude) const {
    return FromScene(object_->baseObject->GetLocalRotation(jd) *
                     MathLib::MathEx::LonLatDegToDecart(longitude, latitude))
        .normalized();
}

State StateOn(const Path& path, double jd, double step) {
    // A Julian date plus this is exact, so that only the path itself makes the difference.
    constexpr double Grid = 1.0 / (1 << 20);
    step = std::max(16.0, std::round(step / Grid)) * Grid;
    // The differences of the fourth order, so that the curve may bend
    const Vector3D near = path(jd + step) - path(jd - step);
    const Vector3D far = path(jd + 2 * step) - path(jd - 2 * step);
    return {path(jd), (8 * near - far) / (12 * step * SecondsPerDay)};
}

double Ease(double jd, double from, double to) {
    const double t = std::clamp((jd - from) / (to - from), 0.0, 1.0);
    return t * t * t * (10 + t * (6 * t - 15));
}

}  // namespace Corvane::Missions
