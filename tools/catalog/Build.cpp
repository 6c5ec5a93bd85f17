/*
 * Turns the text tables into rows of the sky's database and into the star files. Build reads the
 * stars first, because the database, the constellations and the star files share them;
 * WriteDatabase then fills a new file within one transaction, and the finished file is copied over
 * the old one. Stars, constellations, deep-sky objects and meteor showers get their ids from the
 * place of their row, so the order of rows in those tables matters. Check runs the same Build into
 * a temporary folder and compares bytes.
 */
#include "tools/catalog/Build.h"

#include <fmt/format.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <map>
#include <numbers>
#include <set>

#include "engine/core/Errors.h"
#include "engine/runtime/Files.h"
#include "foundation/Utils.h"
#include "foundation/numbers/MathEx.h"
#include "foundation/numbers/QuaternionD.h"
#include "sky/model/SkyUtils.h"
#include "sky/model/database/Rows.h"
#include "sky/model/database/SQLite.h"
#include "sky/model/missions/MissionDataProvider.h"
#include "tools/catalog/StarFiles.h"
#include "tools/tables/InteriorTable.h"
#include "tools/tables/TextTable.h"

namespace Corvane::Catalog {

namespace fs = std::filesystem;
using namespace Sky;
using MathLib::QuaternionD;
using MathLib::Vector3D;

namespace {

constexpr const char* DatabaseFile = "data/catalogs/objects.sqlite";

/// Those that turn into a cloud when people read about them. `tools/deepsky` makes their slices.
constexpr std::string_view NebulaeWithDepth[] = {"M1", "M27", "M42", "M57"};

float Float(const TextTable::Row& row, std::string_view column) {
    return static_cast<float>(row.Number(column));
}

/// A body of no size would be drawn as if its size were unknown.
float Radius(const TextTable::Row& row) {
    const float radius = Float(row, "radius");
    // Written as a negation so that NaN fails as well: NaN > 0 is false.
    if (!(radius > 0))
        row.Fail(fmt::format("expected a radius above 0 km, got {}", radius));
    return radius;
}

/// The number of a linked body: 6 of "2-6".
int32_t BodyOf(const ObjectLink& link) {
    // Without a dash `find` gives npos, and npos + 1 is 0, so the whole text is read: "6" gives 6
    // just as "2-6" does. Text that doesn't start with a number there makes stoi throw.
    return std::stoi(link.objID.substr(link.objID.find('-') + 1));
}

/// Bodies that spacecraft went to.
std::set<int32_t> VisitedBodies(const MissionDataProvider& missions) {
    std::set<int32_t> bodies;
    // Missions without an orbit and the one with id 0 count here too, although WriteMissions
    // leaves them out.
    for (const MissionData& mission : missions.AllMissions())
        for (const ObjectLink& link : mission.tagLinks)
            bodies.insert(BodyOf(link));
    return bodies;
}

std::vector<PlanetObject> Planets(const fs::path& tables, const std::set<int32_t>& visited) {
    const TextTable table = TextTable::Read(tables / "planets.tsv");
    std::vector<PlanetObject> planets;
    std::set<int32_t> known;
    for (size_t i = 0; i < table.Size(); ++i) {
        const auto row = table[i];
        PlanetObject& planet = planets.emplace_back();
        planet.id = row.Integer("id");
        planet.name = row.Text("name");
        planet.parentID = row.Integer("parentID");
        planet.radius = Radius(row);
        planet.fakeRadiusScale = Float(row, "fakeRadiusScale");
        planet.fakeOrbitScale = Float(row, "fakeOrbitScale");
        planet.fakeGlobalScale = Float(row, "fakeGlobalScale");
        planet.selectable = row.Integer("selectable") != 0;
        planet.hasModel = static_cast<ModelType>(row.Integer("hasModel"));
        planet.hasMissions = visited.contains(planet.id);
        // The id goes in before the parent is looked up, so a body may name itself as its parent.
        // The first row has no other choice, since its own id is the only one known by then.
        if (!known.insert(planet.id).second)
            row.Fail(fmt::format("id {} stands here twice", planet.id));
        if (!known.contains(planet.parentID))
            row.Fail(fmt::format("parent {} must stand before its moons", planet.parentID));
    }
    return planets;
}

// The table gives each orbit in one of two ways: by `a` with an epoch and a mean anomaly, or by
// `q` with the time of the pericentre. The remaining elements are worked out here, so that both
// kinds of rows end up with the same fields.
std::vector<EllipticalObject> SmallBodies(const fs::path& tables) {
    const TextTable table = TextTable::Read(tables / "small-bodies.tsv");
    std::vector<EllipticalObject> bodies;
    std::set<int32_t> known;
    for (size_t i = 0; i < table.Size(); ++i) {
        const auto row = table[i];
        constexpr double Absent = std::numeric_limits<double>::quiet_NaN();
        EllipticalObject& body = bodies.emplace_back();
        body.id = row.Integer("id");
        if (!known.insert(body.id).second)
            row.Fail(fmt::format("id {} stands here twice", body.id));
        body.type = static_cast<SkyObjectType>(row.Integer("type"));
        body.name = row.Text("name");
        const double e = body.eccentricity = row.Number("e");
        body.inclination = row.Number("inclination");
        body.ascendingNode = row.Number("node");
        body.argOfPericenter = row.Number("pericentre");
        const double a = row.Number("a", Absent), q = row.Number("q", Absent);
        // Exactly one of the two must be there: both missing or both given make the two sides
        // equal. Which one it is also decides below which columns hold the times.
        if (std::isnan(a) == std::isnan(q))
            row.Fail("expected either a or q");
        // Both follow from q = a (1 − e): q = 1 with e = 0.9 gives a = 10. With e above 1 the axis
        // comes out negative, as is usual for hyperbolas; with e = 1 it is infinite, and the mean
        // motion then becomes 0.
        body.semiMajorAxis = std::isnan(a) ? q / (1 - e) : a;
        body.pericenterDistance = std::isnan(q) ? a * (1 - e) : q;
        // The sign must go, because a negative number to the power of 1.5 is NaN.
        const double size = std::abs(body.semiMajorAxis);
        const double siderealYears = std::pow(size, 1.5);
        // Kepler's third law: an axis of 4 astronomical units gives 4^1.5 = 8 sidereal years. The
        // period is converted to years of 365.25 days. The mean motion is in degrees per day, 360
        // / 365.2568983 for one such year, so about 0.1232 for eight.
        body.period = siderealYears * 365.2568983 / 365.25;
        body.meanMotion = 0.9856076686 / siderealYears;
        // With e of 1 or more the orbit is open and has no farthest point; 0 stands for that.
        body.apocenterDistance = e < 1 ? size * (1 + e) : 0;
        if (std::isnan(a)) {
            // The mean anomaly is 0 at the pericentre, so this moment can serve as the epoch and
            // meanAnomaly isn't set.
            body.epoch = body.timeOfPericenter = row.Number("pericentreTime");
        } else {
            body.epoch = row.Number("epoch");
            body.meanAnomaly = row.Number("meanAnomaly");
            // Goes back by the days that the body needed for its anomaly: 12.32 degrees at 0.1232
            // degrees per day put the pericentre 100 days before the epoch. The mean motion must
            // therefore be known by now.
            body.timeOfPericenter = body.epoch - body.meanAnomaly / body.meanMotion;
        }
        body.radius = Radius(row);
        body.albedo = Float(row, "albedo");
        body.hasModel = static_cast<ModelType>(row.Number("ownMesh", 0));
        body.hasTexture = row.Number("ownMap", 0) != 0;
    }
    return bodies;
}

/// Labels point at the two cut faces, which stand so many degrees to both sides of −z.
constexpr float CutFaceAngle = 50;

std::vector<InteriorObject> Interiors(const fs::path& tables) {
    std::vector<InteriorObject> layers;
    // Layers are numbered from 0 anew within each body, in the order in which ReadInteriors gives
    // them.
    for (const Interior& interior : ReadInteriors(tables))
        for (size_t i = 0; i < interior.layers.size(); ++i)
            layers.push_back({interior.layers[i].name, interior.body, int32_t(i),
                              interior.LabelRadius(i), CutFaceAngle});
    return layers;
}

// Answers all stars and adds those marked in the column `named` to the second list as well. Both
// lists come from one pass, so they agree on ids and values.
std::vector<StarRow> Stars(const fs::path& tables, std::vector<NamedStar>& named) {
    const TextTable table = TextTable::Read(tables / "stars.tsv");
    const TextTable exceptions = TextTable::Read(tables / "star-classes.tsv");
    // These classes win over the letter that SpectralLetter works out from colour, magnitude and
    // distance. A HIP number that is listed twice keeps its last class.
    std::map<int, std::string> classes;
    for (size_t i = 0; i < exceptions.Size(); ++i)
        classes[exceptions[i].Integer("hip")] = exceptions[i].Text("class");
    std::vector<StarRow> stars;
    for (size_t i = 0; i < table.Size(); ++i) {
        const auto row = table[i];
        StarRow& star = stars.emplace_back();
        // The lines of the constellations refer to stars by this index, so the rows in the
        // database and the pairs must come from the same reading of the table.
        star.id = static_cast<int32_t>(i);
        star.name = row.Text("designation");
        star.constellation = row.Text("constellation");
        star.magnitude = Float(row, "magnitude");
        star.ra = Float(row, "ra");
        star.dec = Float(row, "dec");
        // A star of unknown distance counts as infinitely far away, and SpectralLetter gets that
        // value too.
        star.distance =
            static_cast<float>(row.Number("distance", std::numeric_limits<double>::infinity()));
        star.bv = static_cast<float>(row.Number("bv", 0.6));  // like the Sun's
        star.HIP = row.Integer("hip");
        const auto known = classes.find(star.HIP);
        star.spectralType = known != classes.end()
                                ? known->second
                                : SpectralLetter(star.bv, star.magnitude, star.distance);
        star.HD = static_cast<int32_t>(row.Number("hd", 0));
        // There are no Bright Star numbers, but each star needs a tag of its own.
        star.HR = 100000 + star.HIP;
        // Stands at the end of the loop, so that the named star is made of a complete row.
        if (row.Text("named") == "1")
            named.push_back({star});
    }
    return stars;
}

/// Larger figures would never be shown: they appear when the field of view fits them, and the
/// program's camera doesn't zoom by its lens.
constexpr double LargestFigure = 0.45;

/// A constellation's figure in the sky.
struct Figure {
    // Directions to both ends of each line. A star where several lines meet stands here several
    // times, which doesn't change the smallest circle. Centre starts from the first entry, so
    // there must be at least one.
    std::vector<Vector3D> ends;

    /// The middle of the smallest circle around all stars: from anywhere near it ever shorter steps
    /// towards the farthest star lead there.
    Vector3D Centre() const {
        constexpr int Steps = 1000;
        Vector3D centre = ends.front();
        // The first step goes half of the way to the farthest star, the next a third, the last
        // 1/1001, so the point settles down. Each step cuts through the sphere, and `normalized`
        // brings the point back onto it.
        for (int i = 1; i <= Steps; ++i)
            centre = (centre + (FarthestFrom(centre) - centre) / (i + 1)).normalized();
        return centre;
    }
    // Between directions of equal length the smallest dot product means the widest angle, which
    // spares an arc cosine for each star. The answer refers to an element of `ends` and holds as
    // long as that list stays unchanged.
    const Vector3D& FarthestFrom(const Vector3D& centre) const {
        return *std::ranges::min_element(
            ends, {}, [&](const Vector3D& end) { return Vector3D::Dot(centre, end); });
    }

    void Measure(ConstellationRow& row) const {
        const Vector3D centre = Centre();
        const double radius = Vector3D::Angle(centre, FarthestFrom(centre));
        const Engine::Vector2 place = SkyUtils::WorldToRaDec(centre);
        row.ra = row.imageRa = place.x;
        row.dec = row.imageDec = place.y;
        // A radius of 5 degrees gives 4 × 0.0875 = 0.35; one of 10 degrees would give 0.71 and is
        // cut to 0.45.
        row.scale = static_cast<float>(std::min(4 * std::tan(radius), LargestFigure));
    }
};

// Works in three passes: the rows first, as the lines find their constellation through `ids`; then
// the lines, which fill `pairs` and collect the ends of each figure; at last the measuring, which
// needs all ends.
std::vector<ConstellationRow> Constellations(const fs::path& tables,
                                             const std::vector<StarRow>& stars,
                                             std::vector<StarsPair>& pairs) {
    std::map<int32_t, const StarRow*> byHip;
    std::map<std::string, int32_t> visible;
    for (const StarRow& star : stars) {
        // The pointers lead into `stars`, which stays unchanged here. If a HIP number comes twice,
        // emplace keeps the first star.
        byHip.emplace(star.HIP, &star);
        // The comparison adds 1 or 0: a star of magnitude 6.5 still counts, a fainter one doesn't.
        visible[star.constellation] += star.magnitude <= 6.5f;
    }

    const TextTable table = TextTable::Read(tables / "constellations.tsv");
    std::vector<ConstellationRow> rows;
    std::map<std::string, int32_t> ids;
    for (size_t i = 0; i < table.Size(); ++i) {
        ConstellationRow& row = rows.emplace_back();
        row.id = static_cast<int32_t>(i);
        row.name = row.model = table[i].Text("code");
        row.latinName = table[i].Text("latinName");
        row.numberOfStars = visible[row.name];
        row.distance = row.brightness = 1;
        ids[row.name] = row.id;
    }

    const TextTable lines = TextTable::Read(tables / "constellation-lines.tsv");
    // Shares its index with `rows`, since the id of a constellation is its place there.
    std::vector<Figure> figures(rows.size());
    for (size_t i = 0; i < lines.Size(); ++i) {
        const auto line = lines[i];
        const auto home = ids.find(line.Text("constellation"));
        if (home == ids.end())
            line.Fail("unknown constellation " + line.Text("constellation"));
        // Does two things for one end of a line: it adds the star's direction to the figure and
        // answers the star's id for the pair. The star is found by its HIP number alone, so a line
        // may end at a star that belongs to another constellation.
        const auto star = [&](const char* column) {
            const auto found = byHip.find(line.Integer(column));
            if (found == byHip.end())
                line.Fail("unknown star HIP " + line.Text(column));
            figures[home->second].ends.push_back(
                SkyUtils::RaDecToWorld(found->second->ra, found->second->dec));
            return found->second->id;
        };
        const int32_t from = star("hip1"), to = star("hip2");
        pairs.push_back({home->second, from, to});
    }
    for (size_t i = 0; i < rows.size(); ++i)
        figures[i].Measure(rows[i]);
    return rows;
}

/// A published angle; galaxies are turned by them, so one that is missing would be a mistake.
double Angle(const TextTable::Row& row, std::string_view column, double most) {
    const double degrees = row.Number(column);
    // The limits themselves pass; NaN fails, as it does in Radius.
    if (!(degrees >= 0 && degrees <= most))
        row.Fail(fmt::format("{}: expected 0 to {} degrees, got {}", column, most, degrees));
    return degrees;
}

/// The axis of the sky's compass that leads from a place to this side, given as in "NW".
double Compass(const TextTable::Row& row, const std::string& side) {
    // Degrees from north through east, counted like the position angle, so that TurnGalaxy can put
    // both through `towards`.
    static const std::map<std::string, double> Sides{{"N", 0},    {"NE", 45}, {"E", 90},
                                                     {"SE", 135}, {"S", 180}, {"SW", 225},
                                                     {"W", 270},  {"NW", 315}};
    const auto found = Sides.find(side);
    if (found == Sides.end())
        row.Fail("expected a side such as N or NW, got " + side);
    return found->second;
}

/// How the arms of a galaxy turn on their way outwards, as seen from here.
bool WindsClockwise(const TextTable::Row& row) {
    // An empty cell is allowed and counts as clockwise, which is how the arms wind on the upper
    // side of the model.
    const std::string& winding = row.Text("winding");
    if (!winding.empty() && winding != "clockwise" && winding != "anticlockwise")
        row.Fail("expected clockwise or anticlockwise, got " + winding);
    return winding != "anticlockwise";
}

/// Turns the model of a galaxy, whose disc lies in the plane y = 0 and is longest along x, as the
/// real one is.
void TurnGalaxy(const TextTable::Row& row, DeepSpaceRow& galaxy) {
    constexpr double Degree = std::numbers::pi / 180;
    const double positionAngle = Angle(row, "positionAngle", 180);
    // With 0 degrees the normal below points straight at us or away, and the disc is seen face on;
    // with 90 degrees it runs along the short axis, and the disc is seen edge on.
    const double inclination = Angle(row, "inclination", 90) * Degree;
    const std::string& nearEdge = row.Text("nearEdge");

    const Vector3D away = SkyUtils::RaDecToWorld(galaxy.ra, galaxy.dec);
    const Vector3D pole = SkyUtils::RaDecToWorld(0, 90);
    // North as seen at the galaxy: the direction to the pole without its share along the line of
    // sight. At the pole itself nothing would be left to normalize.
    const Vector3D north = (pole - away * Vector3D::Dot(pole, away)).normalized();
    // Right ascension counts hours, so 6 more is a quarter turn: the east of a galaxy at 3 h is
    // the point at 9 h on the equator, whatever its declination.
    const Vector3D east = SkyUtils::RaDecToWorld(galaxy.ra + 6, 0);
    const auto towards = [&](double degrees) {
        return north * std::cos(degrees * Degree) + east * std::sin(degrees * Degree);
    };
    // Across the long axis, to the farther edge
    Vector3D farEdge = towards(positionAngle + 90);
    // The short axis has two ends, and the table may name the nearer one. With a position angle of
    // 30, farEdge first points to 120 degrees; a near edge in the SE, at 135, lies on that same
    // side, so farEdge turns round to 300. Without an entry the first choice stays.
    if (!nearEdge.empty() && Vector3D::Dot(farEdge, towards(Compass(row, nearEdge))) > 0)
        farEdge = -farEdge;
    // Its upper side, on which the arms wind clockwise, looks at us or away.
    const Vector3D normal = (farEdge * std::sin(inclination) - away * std::cos(inclination)) *
                            (WindsClockwise(row) ? 1 : -1);
    // The model's y gets the normal and its z the direction across both, which leaves x, along
    // which the model is longest, for the long axis.
    const Vector3D longAxis = towards(positionAngle);
    const QuaternionD turn =
        QuaternionD::LookRotation(Vector3D::Cross(longAxis, normal).normalized(), normal);

    Vector3D axis;
    double angle;
    // The conjugate of a rotation is its inverse, so the row holds the turn from the sky back to
    // the model. NebulaInfo stores its turn the same way, and whatever reads these columns has to
    // treat both alike.
    QuaternionD::Conjugate(turn).GetAxisAngleAbs(axis, angle);
    galaxy.axisX = float(axis.x);
    galaxy.axisY = float(axis.y);
    galaxy.axisZ = float(axis.z);
    galaxy.angle = float(angle / Degree);
}

DSOGalaxyInfo GalaxyInfo(const TextTable::Row& row, int32_t id) {
    DSOGalaxyInfo info{id, row.Text("galaxyType")};
    // Called for its check alone: a text that isn't a type of galaxies throws, and the error is
    // then reported through the row it came from.
    try {
        info.Type();
    } catch (const Engine::FormatError&) {
        row.Fail("expected a type of galaxies such as Sb or E0, got " + info.type);
    }
    return info;
}

DSOGlobularInfo GlobularInfo(const TextTable::Row& row, int32_t id) {
    constexpr int Classes = 12;
    const int32_t index = row.Integer("concentrationClass");
    // The range matters for the figure below: class 1 gives 12/12 = 1 and class 12 gives 1/12,
    // while 13 would give 0.
    if (index < 1 || index > Classes)
        row.Fail(
            fmt::format("expected a concentration class from 1 to {}, got {}", Classes, index));
    return {id, float(Classes + 1 - index) / Classes, index};
}

/// How the volume of a nebula stands in space, whose z leads away from the Sun and y to the north.
DSONebulaInfo NebulaInfo(const DeepSpaceRow& object) {
    const Vector3D away = SkyUtils::RaDecToWorld(object.ra, object.dec);
    const Vector3D north = SkyUtils::RaDecToWorld(0, 90);
    Vector3D axis;
    double angle;
    QuaternionD::Conjugate(QuaternionD::LookRotation(away, north)).GetAxisAngleAbs(axis, angle);
    DSONebulaInfo info;
    info.id = object.id;
    info.fade = 2;  // for 32 squares
    info.scale = 1;
    info.angle = float(angle * MathLib::MathEx::Rad2Deg);
    info.axisX = float(axis.x);
    info.axisY = float(axis.y);
    info.axisZ = float(axis.z);
    info.ra = object.ra;
    info.dec = object.dec;
    return info;
}

// `infoType` tells which further table describes an object under the same id: 3 galaxies, 2
// globular clusters, 1 nebulae with a volume. For other objects it isn't set, and they have a row
// in the main table alone.
void WriteDeepSky(SQLite::ISQLiteConnection& database, const fs::path& tables) {
    const TextTable table = TextTable::Read(tables / "deep-sky.tsv");
    std::vector<DeepSpaceRow> objects;
    std::vector<DSOGalaxyInfo> galaxies;
    std::vector<DSOGlobularInfo> globulars;
    std::vector<DSONebulaInfo> nebulae;
    for (size_t i = 0; i < table.Size(); ++i) {
        const auto row = table[i];
        DeepSpaceRow& object = objects.emplace_back();
        object.id = static_cast<int32_t>(i + 1);
        object.name = row.Text("name");
        object.constellation = row.Text("constellation");
        object.magnitude = Float(row, "magnitude");
        object.ra = Float(row, "ra");
        object.dec = Float(row, "dec");
        object.distance = Float(row, "distance");
        object.objectType = row.Integer("type");
        object.dimension = Float(row, "dimension");
        // TurnGalaxy and NebulaInfo read the object's place in the sky, and the further rows take
        // its id, so these fields must be filled before this point.
        if (object.objectType <= 3) {
            object.infoType = 3;
            galaxies.push_back(GalaxyInfo(row, object.id));
            TurnGalaxy(row, object);
        } else if (object.objectType == 4) {
            object.infoType = 2;
            globulars.push_back(GlobularInfo(row, object.id));
        } else if (std::ranges::find(NebulaeWithDepth, object.name) != std::end(NebulaeWithDepth)) {
            object.infoType = 1;
            nebulae.push_back(NebulaInfo(object));
        }
    }
    database.InsertAll(objects);
    database.InsertAll(galaxies);
    database.InsertAll(globulars);
    database.InsertAll(nebulae);
}

std::vector<MeteorRow> Meteors(const fs::path& tables) {
    const TextTable table = TextTable::Read(tables / "meteors.tsv");
    std::vector<MeteorRow> showers;
    for (size_t i = 0; i < table.Size(); ++i) {
        const auto row = table[i];
        MeteorRow& shower = showers.emplace_back();
        // Counted from 1 like the deep-sky objects, whereas stars and constellations start at 0.
        shower.id = static_cast<int32_t>(i + 1);
        shower.name = row.Text("name");
        shower.ra = Float(row, "ra");
        shower.dec = Float(row, "dec");
        shower.distance = 1;
        shower.speed = Float(row, "speed");
        shower.rating = row.Integer("rating");
        shower.startDay = row.Integer("startDay");
        shower.peakDay = row.Integer("peakDay");
        shower.finishDay = row.Integer("finishDay");
    }
    return showers;
}

/// The rows of one of the three tables of spacecraft.
template <class Row>
class MissionRows {
public:
    /// Once for each craft and body. Only the body of the craft's own orbit gets its figures.
    void Add(const MissionData& mission, int32_t body) {
        // A second call with the same craft and body changes nothing; the first row stays.
        if (!known_.insert({mission.id, body}).second)
            return;
        Row& row = rows_.emplace_back();
        row.id = mission.id;
        row.parent = body;
        row.name = mission.Tag();
        row.modelTag = mission.model;
        row.launchSiteID = mission.launchSiteID;
        row.launchTime = mission.launchJD;
        // The orbit is used without a test for null, so callers must leave out missions that have
        // none, as WriteMissions does. Under any other body the figures keep their defaults.
        if (const OrbitData& data = *mission.OrbitData; data.ParentID == body)
            Place(row, data);
    }
    /// Icons are looked up here whatever the craft does at the moment.
    void AddModel(const MissionData& mission) {
        // A craft without a row in this table gets one under the body −1, which carries its model.
        // This has to come after the Add calls for the craft, or the extra row would stand beside
        // a real one.
        constexpr int32_t NoBody = -1;
        if (std::none_of(rows_.begin(), rows_.end(),
                         [&](const Row& row) { return row.id == mission.id; }))
            Add(mission, NoBody);
    }
    const std::vector<Row>& Rows() const { return rows_; }

private:
    // The three row types have different fields, and each `requires` decides at compile time
    // whether a block applies. It asks for one field on behalf of the block: a type with `epoch`
    // must have the seven others too.
    static void Place(Row& row, const OrbitData& data) {
        if constexpr (requires { row.latitude; }) {
            row.latitude = data.Latitude;
            row.longitude = data.Longitude;
        }
        if constexpr (requires { row.orbit; })
            row.orbit = data.Orbit;
        if constexpr (requires { row.epoch; }) {
            row.epoch = data.Epoch;
            row.period = data.Period;
            row.semiMajorAxis = data.SemiMajorAxis;
            row.eccentricity = data.Eccentricity;
            row.inclination = data.Inclination;
            row.ascendingNode = data.AscendingNode;
            row.argOfPericenter = data.ArgOfPericenter;
            row.meanAnomaly = data.MeanAnomaly;
        }
    }

    std::vector<Row> rows_;
    std::set<std::pair<int32_t, int32_t>> known_;
};

/// Each craft stands once under each body that it went to.
void WriteMissions(SQLite::ISQLiteConnection& database, const MissionDataProvider& missions) {
    constexpr double LongestPass = 1;  // days
    MissionRows<LandingMissionObject> landings;
    MissionRows<OrbitMissionObject> orbits;
    MissionRows<PassingMissionObject> passes;
    for (const MissionData& mission : missions.AllMissions()) {
        if (!mission.OrbitData || mission.id == 0)  // The seasonal one isn't always here.
            continue;
        const OrbitData& data = *mission.OrbitData;
        // Of several links to one body the first decides about the table; later ones are skipped,
        // even if they lasted longer.
        std::set<int32_t> done;
        for (const ObjectLink& link : mission.tagLinks) {
            const int32_t body = BodyOf(link);
            if (!done.insert(body).second)
                continue;
            // Coordinates other than 0, 0 at the body of the craft's own orbit mean a landing.
            // Otherwise the length of the stay decides: half a day, or exactly one, is a pass, and
            // three days are an orbit.
            if (body == data.ParentID && (data.Latitude != 0 || data.Longitude != 0))
                landings.Add(mission, body);
            else if (link.endJD - link.startJD > LongestPass)
                orbits.Add(mission, body);
            else
                passes.Add(mission, body);
        }
        landings.AddModel(mission);
        orbits.AddModel(mission);
        passes.AddModel(mission);
    }
    database.InsertAll(landings.Rows());
    database.InsertAll(orbits.Rows());
    database.InsertAll(passes.Rows());
}

void WriteSatellites(SQLite::ISQLiteConnection& database, const fs::path& tables,
                     const MissionDataProvider& missions) {
    const TextTable table = TextTable::Read(tables / "satellites.tsv");
    std::vector<SatelliteObject> satellites;
    std::vector<SatelliteMagnitude> magnitudes;
    for (size_t i = 0; i < table.Size(); ++i) {
        const auto row = table[i];
        SatelliteObject& satellite = satellites.emplace_back();
        satellite.noradID = row.Integer("id");
        satellite.modelTag = row.Text("id");
        // Joined by the NORAD number. A satellite without a mission keeps the defaults, and of
        // several missions with its number the last one wins.
        for (const MissionData& mission : missions.AllMissions())
            if (mission.noradID == satellite.noradID) {
                satellite.launchSiteID = mission.launchSiteID;
                satellite.launchTime = mission.launchJD;
            }
        // An empty cell leads to no row at all, so that an unknown magnitude can't be taken for 0.
        if (!row.Text("magnitude").empty())
            magnitudes.push_back({row.Integer("id"), Float(row, "magnitude")});
    }
    database.InsertAll(satellites);
    database.InsertAll(magnitudes);
}

template <class... Rows>
void CreateTables(SQLite::ISQLiteConnection& database) {
    (database.CreateTable<Rows>(), ...);
}

/// Throws for mistakes in the tables; the file is half written then.
void WriteDatabase(const fs::path& tables, const fs::path& file, const std::vector<StarRow>& stars,
                   const std::vector<NamedStar>& named) {
    const MissionDataProvider missions;
    fs::create_directories(file.parent_path());
    // A file left over from an earlier run would already contain the tables.
    fs::remove(file);
    const auto connection =
        SQLite::SQLiteFactory::Instance().CreateConnection(file.string(), false);
    SQLite::ISQLiteConnection& database = *connection;
    // SQLite commits each statement by itself outside a transaction, which would make so many
    // inserts slow. The tables must exist before the first insert.
    database.RunInTransaction([&] {
        CreateTables<PlanetObject, EllipticalObject, InteriorObject, StarRow, ConstellationRow,
                     StarsPair, DeepSpaceRow, DSOGalaxyInfo, DSOGlobularInfo, DSONebulaInfo,
                     MeteorRow, OrbitMissionObject, LandingMissionObject, PassingMissionObject,
                     SatelliteObject, SatelliteMagnitude, Location, NamedStar>(database);
        database.InsertAll(Planets(tables, VisitedBodies(missions)));
        database.InsertAll(SmallBodies(tables));
        database.InsertAll(Interiors(tables));
        database.InsertAll(stars);
        database.InsertAll(named);
        // Filled by Constellations, so the pairs can be inserted only after that call.
        std::vector<StarsPair> pairs;
        database.InsertAll(Constellations(tables, stars, pairs));
        database.InsertAll(pairs);
        WriteDeepSky(database, tables);
        database.InsertAll(Meteors(tables));
        WriteMissions(database, missions);
        WriteSatellites(database, tables, missions);
    });
}

}  // namespace

void Build(const fs::path& tables, const fs::path& content) {
    std::vector<NamedStar> named;
    const std::vector<StarRow> stars = Stars(tables, named);
    // A mistake in the tables must not cost the old one.
    const fs::path fresh = fs::temp_directory_path() / fmt::format("catalog-{}.sqlite", getpid());
    // All tables for the database are read in here or above, so a mistake in them throws before
    // anything below `content` has changed.
    WriteDatabase(tables, fresh, stars, named);
    Engine::Files::CopyAtomically(fresh, content / DatabaseFile);
    fs::remove(fresh);
    // Uses the same list as the database, so that ids agree between the two.
    WriteStarFiles(stars, content);
}

std::vector<std::string> Check(const fs::path& tables, const fs::path& content) {
    const fs::path folder = fs::temp_directory_path() / fmt::format("catalog-check-{}", getpid());
    Build(tables, folder);
    std::vector<std::string> differing;
    // Walks through what was just built: a file that is missing or different in `content` is
    // found, but one that exists only there isn't reported.
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
        if (!entry.is_regular_file())
            continue;
        const fs::path name = fs::relative(entry.path(), folder);
        if (Utils::ReadAllBytesSafe((content / name).string()) !=
            Utils::ReadAllBytes(entry.path().string()))
            differing.push_back(name.string());
    }
    fs::remove_all(folder);
    return differing;
}

}  // namespace Corvane::Catalog
