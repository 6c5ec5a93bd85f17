#include "tools/catalog/Satellites.h"

#include <fmt/format.h>

#include <cmath>
#include <map>
#include <sstream>

#include "astronomy/sgp4/SatelliteOrbit.h"
#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/runtime/Files.h"
#include "foundation/numbers/MathEx.h"
#include "tools/tables/TextTable.h"

namespace Corvane::Catalog {

namespace fs = std::filesystem;
namespace MathEx = MathLib::MathEx;
using Astronomy::ElementSet;

namespace {

constexpr double Epoch = 2461000.5;
constexpr const char* EpochText = "25325.00000000";  // the same as year and day of the year

struct Lines {
    std::string first, second;
};

/// By the satellites' numbers, as "[25544]" heads them.
std::map<int, Lines> ReadSets(const fs::path& file) {
    std::map<int, Lines> sets;
    std::istringstream text(Engine::Files::Read(file));
    int number = 0;
    for (std::string line; std::getline(text, line);) {
        if (!line.empty() && line.back() == '\r')
            line.pop_back();
        if (line.starts_with("["))
            number = std::stoi(line.substr(1));
        else if (line.starts_with("TLE1="))
            sets[number].first = line.substr(5);
        else if (line.starts_with("TLE2="))
            sets[number].second = line.substr(5);
    }
    return sets;
}

/// The secular effect of the Earth's flattening, in the first order.
void MoveToEpoch(ElementSet& set) {
    constexpr double Mu = 398600.8, J2 = 0.00108263, EquatorKm = 6378.135;
    const double n = set.meanMotion * 2 * std::numbers::pi / 86400;
    const double a = std::cbrt(Mu / (n * n));
    const double p = a * (1 - set.eccentricity * set.eccentricity);
    const double k = 1.5 * J2 * (EquatorKm / p) * (EquatorKm / p) * n;
    const double i = set.inclination * MathEx::Deg2Rad;
    const double seconds = (Epoch - set.epochJD) * 86400;
    const auto move = [&](double& angle, double rate) {
        angle = MathEx::Remainder(angle + rate * seconds * MathEx::Rad2Deg, 360.0);
    };
    move(set.node, -k * std::cos(i));
    move(set.perigee, k * (2 - 2.5 * std::sin(i) * std::sin(i)));
    move(set.meanAnomaly, n);
    set.epochJD = Epoch;
}

/// Puts a satellite that turns with the Earth over its place. Nobody steers these elements: Sun,
/// Moon and the equator's bulges pull them along until the program, a year after the epoch, lets
/// the last revolution repeat. So it tries where a satellite must begin to end up there.
void StandOver(ElementSet& set, double longitude) {
    constexpr double EarthTurns = 1.00273791;  // a day
    set.meanMotion = EarthTurns;
    // The equations count a slightly different period.
    set.meanMotion *= Astronomy::SatelliteOrbit(set).PeriodDays() * EarthTurns;
    const double end = Epoch + 365;
    double best = 360, bestAnomaly = 0;
    for (set.meanAnomaly = 0; set.meanAnomaly < 360; set.meanAnomaly += 0.05) {
        const auto state = Astronomy::SatelliteOrbit(set).At((end - Epoch) * 1440);
        const double there =
            Astronomy::SatelliteOrbit::ToGeodetic(state, end).longitude * MathEx::Rad2Deg;
        const double off = std::abs(std::remainder(there - longitude, 360));
        if (off < best) {
            best = off;
            bestAnomaly = set.meanAnomaly;
        }
    }
    set.meanAnomaly = bestAnomaly;
}

/// Digits count as themselves, a minus as 1.
std::string WithCheckDigit(const std::string& line) {
    int sum = 0;
    for (const char c : line)
        sum += c >= '0' && c <= '9' ? c - '0' : c == '-' ? 1 : 0;
    return line + std::to_string(sum % 10);
}

/// An angle that rounds up to a whole turn is 0 again.
double Angle(double degrees) {
    return degrees >= 359.99995 ? 0 : degrees;
}

Lines Write(const ElementSet& set, const std::string& designator) {
    return {WithCheckDigit(fmt::format("1 {:05}U {:<8} {}  .00000000  00000-0  00000-0 0  999",
                                       set.catalogNumber, designator, EpochText)),
            WithCheckDigit(fmt::format("2 {:05} {:8.4f} {:8.4f} {:07} {:8.4f} {:8.4f} {:11.8f}{:5}",
                                       set.catalogNumber, set.inclination, Angle(set.node),
                                       std::lround(set.eccentricity * 1e7), Angle(set.perigee),
                                       Angle(set.meanAnomaly), set.meanMotion, 0))};
}

}  // namespace

void WriteSatellites(const fs::path& sources, const fs::path& tables, const fs::path& content) {
    const auto sets = ReadSets(sources / "gpredict/usr/share/gpredict/data/satdata/satellites.dat");
    const TextTable table = TextTable::Read(tables / "satellites.tsv");
    std::string rows;
    for (size_t i = 0; i < table.Size(); ++i) {
        const auto row = table[i];
        const auto found = sets.find(row.Integer("id"));
        if (found == sets.end())
            row.Fail("gpredict has no elements of " + row.Text("id"));
        const auto& [first, second] = found->second;
        ElementSet set = ElementSet::Parse(row.Text("name"), first, second);
        MoveToEpoch(set);
        if (!row.Text("longitude").empty())
            StandOver(set, row.Number("longitude"));
        const Lines lines = Write(set, first.substr(9, 8));
        const Json doc{{"name", row.Text("name")}, {"tle1", lines.first}, {"tle2", lines.second}};
        rows += (rows.empty() ? "\n" : ",\n") + Json{{"doc", doc}}.dump();
    }
    Engine::Files::WriteAtomically(content / "data/catalogs/KLV2_v8",
                                   "{\"rows\":[" + rows + "]}\n");
}

}  // namespace Corvane::Catalog
