/*
 * Joins the rows of figures.tsv with the solar objects of the program to make one Body for each.
 * Measured values come from the row, the radius from the object, and the orbit from sampling the
 * positions that the program itself computes. Volume, density, gravity and escape velocity aren't
 * stored: the methods of Body work them out from mass and radius when asked. A missing value stays
 * missing all the way through and never turns into 0.
 */
#include <algorithm>
#include <cmath>
#include <numbers>
#include <sstream>

#include "astronomy/frames/AstroConstants.h"
#include "foundation/threads/Dispatcher.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"
#include "tools/figures/Figures.h"
#include "tools/tables/TextTable.h"

namespace Corvane::Figures {

using MathLib::Vector3D;
using Sky::Objects;
using Sky::SolarObject;
using Figure = Body::Figure;

namespace {

constexpr double GravitationalConstant = 6.6743e-11;  // m³/(kg s²)
// The Julian date of 1 January 2026, 0 h. Parents and periods are asked for this day, and the
// sampling of each orbit starts here.
constexpr double Now = 2461041.5;                     // 2026

/// Of what follows from the mass; `factor` holds the rest.
Figure FromMass(const Figure& mass, double factor) {
    return mass ? Figure(*mass * factor) : std::nullopt;
}

/// What a body goes round: moons their planet, Charon and Pluto have only a point between them.
SolarObject* CentreOf(const SolarObject& body) {
    const auto& all = Objects::Instance().solarObjects;
    const auto* parent = body.baseObject->Parent(Now);
    const auto found =
        std::ranges::find_if(all, [&](SolarObject* o) { return o->baseObject.get() == parent; });
    // A parent that isn't among the objects gives no centre. Only one that is there but can't be
    // selected, a mere point, leads on to the last line: Charon is then measured from Pluto, all
    // others from the Sun.
    if (found == all.end() || (*found)->IsSelectable)
        return found == all.end() ? nullptr : *found;
    return body.name == "Charon" ? Objects::Instance().SolarObjectByTag("Pluto") : Objects::sun();
}

/// As the program flies it: half of an ellipse's long axis, which is what 1 by the mean of 1 by the
/// distance gives. Several quick rounds, because the Sun tugs at the Moon.
Figure MeanDistance(const SolarObject& body) {
    SolarObject* centre = CentreOf(body);
    if (!centre)
        return std::nullopt;
    auto* parent = body.baseObject->Parent(Now);
    // Measured from the Sun, but moving round a point in between: the body's own period would be
    // its short turn about that point, so the point's period is taken.
    const bool isInPair = centre == Objects::sun() && parent != centre->baseObject.get();
    const double period = (isInPair ? parent : body.baseObject.get())->Period(Now);
    constexpr double Year = 365.25, Longest = 20000 * Year;
    // Written as a negation so that a period that isn't a number is refused too.
    if (!(period > 0 && period < Longest))
        return std::nullopt;
    // Below 91.3 days the samples spread over 247 rounds, about 20 to a round with 5000 steps. As
    // 247 has no factor in common with either number of steps, no two samples fall on the same
    // phase.
    const int rounds = period < Year / 4 ? 247 : 1;
    const int steps = body.IsElliptical() ? 20000 : 5000;  // Comets rush past the Sun.
    double sum = 0;
    for (int i = 0; i < steps; ++i) {
        const double jd = Now + period * rounds * i / steps;
        sum +=
            1 / Vector3D::Distance(body.baseObject->GetHeliocentricEclipticPosition(jd, false),
                                   centre->baseObject->GetHeliocentricEclipticPosition(jd, false));
    }
    // The harmonic mean of the distances: 1 and 3 would give 2 / (1 + 1/3) = 1.5. Positions are in
    // Earth radii, hence the factor.
    return steps / sum * Astronomy::AstroConstants::EarthRadiusKM;
}

std::vector<std::string> Split(const std::string& list) {
    std::vector<std::string> names;
    std::istringstream stream(list);
    // Skipping white space before each name makes "A, B" into "A" and "B", and a comma at the end
    // adds no empty name.
    for (std::string name; std::getline(stream >> std::ws, name, ',');)
        names.push_back(name);
    return names;
}

Body ReadBody(const Catalog::TextTable::Row& row, const SolarObject& object) {
    const auto figure = [&](const char* column) {
        // An empty cell means unknown, which must stay apart from a true 0.
        return row.Text(column).empty() ? std::nullopt : Figure(row.Number(column));
    };
    const auto count = [&](const char* column) {
        return row.Text(column).empty() ? std::nullopt : std::optional(row.Integer(column));
    };
    Body body;
    body.tag = row.Text("tag");
    body.isSmall = object.type() != Sky::SkyObjectType::Planet;
    body.radius = object.baseObject->Radius * Astronomy::AstroConstants::EarthRadiusKM;
    body.mass = figure("mass");
    body.day = figure("day");
    body.tilt = figure("tilt");
    body.coldest = figure("coldest");
    body.mean = figure("mean");
    body.hottest = figure("hottest");
    body.pressure = figure("pressure");
    body.equator = figure("equator");
    body.orbit = MeanDistance(object);
    body.moons = count("moons");
    body.counted = count("counted");
    body.discovered = count("discovered");
    body.discoverers = Split(row.Text("discoverer"));
    return body;
}

}  // namespace

Figure Body::Volume() const {
    return 4 * std::numbers::pi / 3 * std::pow(radius, 3);
}

Figure Body::Surface() const {
    return 4 * std::numbers::pi * radius * radius;
}

Figure Body::Density() const {
    constexpr double GramsPerKg = 1e3, CubicCentimetres = 1e15;
    // Kilograms become grams and km³ become cm³. For the Earth 5.972e27 g in 1.083e27 cm³ make
    // about 5.51.
    return FromMass(mass, GramsPerKg / (*Volume() * CubicCentimetres));
}

Figure Body::Gravity() const {
    // The equator where the row gives one, otherwise the mean radius. The Earth with 6378 km comes
    // to about 9.80 m/s².
    const double metres = equator.value_or(radius) * 1000;
    return FromMass(mass, GravitationalConstant / (metres * metres));
}

Figure Body::EscapeVelocity() const {
    const Figure gravity = Gravity();
    // The root of 2·g·r, with g in km/s² to match the radius in km. For the Earth 2 · 0.0098 ·
    // 6378 is 125, so about 11.2 km/s.
    return gravity ? Figure(std::sqrt(2 * *gravity / 1000 * equator.value_or(radius)))
                   : std::nullopt;
}

std::vector<Body> ReadBodies(const std::filesystem::path& content) {
    Dispatcher::Instance()->Ensure();
    Objects& objects = Objects::Instance();
    // Filled only when empty, so a second call doesn't fill the list again.
    if (objects.solarObjects.empty())
        objects.FillSolarObjects();
    std::vector<Body> bodies;
    const auto table = Catalog::TextTable::Read(content / "catalog/figures.tsv");
    // The table also has rows for spacecraft. Tags without a solar object are passed over.
    for (size_t i = 0; i < table.Size(); ++i)
        if (const SolarObject* object = objects.SolarObjectByTag(table[i].Text("tag")))
            bodies.push_back(ReadBody(table[i], *object));
    return bodies;
}

}  // namespace Corvane::Figures
