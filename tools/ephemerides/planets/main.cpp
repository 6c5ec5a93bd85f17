// planets DATE [--from BODY] [--moons]: where everything is, to compare with an almanac.

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <optional>
#include <stdexcept>

#include "astronomy/bodies/AllBodies.h"
#include "astronomy/frames/AstroConstants.h"
#include "astronomy/motion/LaunchBodyMath.h"
#include "astronomy/time/AstroDate.h"
#include "astronomy/time/DateText.h"
#include "engine/core/Errors.h"
#include "foundation/numbers/MathEx.h"

using namespace Corvane::Astronomy;
using Corvane::MathLib::QuaternionD;
using Corvane::MathLib::Vector3D;
namespace MathEx = Corvane::MathLib::MathEx;

namespace {

constexpr const char* Usage =
    "usage: planets DATE [--from BODY] [--moons]\n"
    "  DATE  a Julian date (2451545.0) or a date in UTC (2024-04-08T18:20); year 0 is 1 BC,\n"
    "        before 15 October 1582 the calendar is the Julian one\n"
    "  BODY  from where directions and distances are meant: Earth unless told otherwise\n";

/// What the user got wrong.
using UsageError = Engine::FormatError;

struct Options {
    double jd = 0;
    std::string from = "Earth";
    bool moons = false;
};

// Takes the words in any order and refuses a second date. `--from` as the last word has no body
// behind it and falls through to the unexpected arguments.
Options ParseOptions(std::vector<std::string> arguments) {
    Options options;
    std::optional<std::string> date;
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string& argument = arguments[i];
        // Two dashes make an option; a word with a single one in front, such as a negative year,
        // is still taken for the date.
        if (argument == "--moons")
            options.moons = true;
        else if (argument == "--from" && i + 1 < arguments.size())
            options.from = arguments[++i];
        else if (argument.starts_with("--") || date)
            throw UsageError("unexpected argument: " + argument);
        else
            date = argument;
    }
    if (!date)
        throw UsageError("no date given");
    // Read only after all words have been looked at, so a wrong option is reported before a wrong
    // date.
    options.jd = ParseDate(*date);
    return options;
}

// All bodies at one moment. What Find and Bodies hand out points into the list held here, so it is
// valid only as long as this object, and Print can tell the observer by its address.
class SolarSystem {
public:
    explicit SolarSystem(double jd) : jd_(jd), bodies_(MakeAllBodies()) {}

    const std::vector<ListedBody>& Bodies() const { return bodies_; }

    // Upper and lower case don't matter, but the whole name must fit: "mars" finds Mars, "mar"
    // finds nothing and throws.
    const ListedBody& Find(const std::string& name) const {
        const auto same = [](char a, char b) { return std::tolower(a) == std::tolower(b); };
        for (const ListedBody& body : bodies_)
            if (std::ranges::equal(body.name, name, same))
                return body;
        throw UsageError("no such body: " + name);
    }

    /// From the Sun's centre, in the scene's frame and Earth radii.
    Vector3D Position(const ListedBody& body) const {
        const Vector3D position = body.model->GetPosition(jd_);
        // A body with a parent is placed relative to it, so the parents' positions are added up
        // until one has none. The names of parents must therefore be in the list and never lead
        // back to the body itself.
        return body.parent.empty() ? position : position + Position(Find(std::string(body.parent)));
    }

    /// East longitude and latitude of the point that has the Sun overhead, degrees.
    std::pair<double, double> SubSolarPoint(const ListedBody& body) const {
        // Pluto turns as one of a pair; the model of its way around the Sun has no true rotation.
        const ListedBody& turning = body.name == "Pluto" ? Find("Pluto in the pair") : body;
        // The rotation leads from the body's own frame into the scene; its conjugate leads back.
        // Positions count from the Sun, so the negative one points from the body to the Sun, and
        // its longitude and latitude are the place below it.
        const QuaternionD rotation = LaunchBodyMath::LocalRotation(*turning.model, jd_);
        double longitude, latitude;
        MathEx::DecartToLonLatDeg(QuaternionD::Conjugate(rotation) * -Position(body), longitude,
                                  latitude);
        // Brings the longitude between −180 and 180: 270 becomes −90.
        return {std::remainder(longitude, 360), latitude};
    }

private:
    double jd_;
    std::vector<ListedBody> bodies_;
};

/// "18h45m09.1s -23°02′04″" of a direction in the scene.
std::string RightAscensionAndDeclination(const Vector3D& direction) {
    // The scene holds an ecliptic (X, Y, Z) as (−X, Z, −Y).
    const Vector3D v{-direction.x, -direction.z, direction.y};
    // The ecliptic is turned about the X axis, which points to the equinox and belongs to both
    // frames, so x stays as it is.
    const double tilt = AstroConstants::EarthAxisConstantObliquity * MathEx::Deg2Rad;
    const double y = std::cos(tilt) * v.y - std::sin(tilt) * v.z;
    const double z = std::sin(tilt) * v.y + std::cos(tilt) * v.z;
    const double hours = MathEx::Remainder(std::atan2(y, v.x) * MathEx::Rad2Deg / 15, 24.0);
    const double declination = std::atan2(z, std::hypot(v.x, y)) * MathEx::Rad2Deg;

    // Rounded once, before it is split, so that 60.0 seconds can't appear. The remainder turns
    // 23h59m59.97s, rounded to 864000 tenths, into 00h00m00.0s instead of 24h.
    const int tenths = static_cast<int>(std::lround(hours * 36000)) % (24 * 36000);
    // Without its sign, which is printed apart: as a whole number the degrees of −0°30′ are 0 and
    // would lose the minus.
    const int arcSeconds = static_cast<int>(std::lround(std::abs(declination) * 3600));
    // For 675091 tenths: 675091 / 36000 is 18 hours, 1125 % 60 is 45 minutes, and the remaining 91
    // tenths are printed as 09.1 seconds.
    return fmt::format("{:02}h{:02}m{:04.1f}s  {}{:02}°{:02}′{:02}″", tenths / 36000,
                       tenths / 600 % 60, tenths % 600 / 10.0, declination < 0 ? '-' : '+',
                       arcSeconds / 3600, arcSeconds / 60 % 60, arcSeconds % 60);
}

// Prints one line for each body: its distances from the Sun and the observer, its direction as the
// observer sees it, and where on it the Sun is overhead.
void Print(const Options& options) {
    const SolarSystem system(options.jd);
    const ListedBody& observer = system.Find(options.from);
    const Vector3D from = system.Position(observer);

    // Half a second later, so that rounding doesn't show the minute before.
    const AstroDate date(options.jd + 0.5 / 86400, 0);
    fmt::print("{}-{:02}-{:02} {:02}:{:02} UTC, JD {:.5f}, seen from {}\n", date.year, date.month,
               date.day, date.hour, date.minute, options.jd, observer.name);
    fmt::print("Places without light time or aberration, equator and equinox of J2000\n\n");
    fmt::print("{:<18} {:>12} {:>12}  {:<12} {:<12} {:>9} {:>8}\n", "", "from Sun", "distance",
               "right", "declination", "Sun over", "");
    fmt::print("{:<18} {:>12} {:>12}  {:<12} {:<12} {:>9} {:>8}\n", "body", "AU", "AU", "ascension",
               "", "longitude", "latitude");
    for (const ListedBody& body : system.Bodies()) {
        // Whatever has a parent counts as a moon, but the Earth's own is shown without being asked
        // for. Pluto's second entry serves SubSolarPoint alone and would show it twice.
        const bool isMoon = !body.parent.empty() && body.name != "Moon";
        if ((isMoon && !options.moons) || body.name == "Pluto in the pair")
            continue;
        const Vector3D position = system.Position(body), way = position - from;
        std::string line =
            fmt::format("{:<18} {:>12.7f} ", body.name, position.magnitude() / AstroConstants::AU);
        // The observer has no distance or direction from itself: `way` is zero there.
        if (&body == &observer)
            line += fmt::format("{:>12}  {:<25}", "-", "-");
        else
            line += fmt::format("{:>12.7f}  {}", way.magnitude() / AstroConstants::AU,
                                RightAscensionAndDeclination(way));
        // Nor does the Sun stand overhead anywhere on itself.
        if (body.name == "Sun") {
            line += fmt::format(" {:>9} {:>8}", "-", "-");
        } else {
            const auto [longitude, latitude] = system.SubSolarPoint(body);
            line += fmt::format(" {:>9.2f} {:>8.2f}", longitude, latitude);
        }
        fmt::print("{}\n", line);
    }
}

}  // namespace

// The try spans the whole function, so errors in the words, the date's reading and the search for
// a body can end in one place.
int main(int count, char** arguments) try {
    const std::vector<std::string> texts(arguments + 1, arguments + count);
    // Asked for, the usage is the result and goes to stdout with 0; without any words it is a
    // complaint, on stderr with 2.
    if (texts.empty() || texts[0] == "--help") {
        fmt::print(texts.empty() ? stderr : stdout, "{}", Usage);
        return texts.empty() ? 2 : 0;
    }
    Print(ParseOptions(texts));
    return 0;
} catch (const UsageError& error) {
    fmt::print(stderr, "planets: {}\n", error.what());
    return 2;
}
