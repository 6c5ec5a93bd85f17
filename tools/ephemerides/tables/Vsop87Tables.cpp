/*
 * Turns the published VSOP87 series of a planet, given as JavaScript text, into the C++ source of
 * a shortened table. For each of the coordinates L, B and R, WriteVsop87Source has the text
 * parsed, cut to the counts of the planet's Vsop87Cut and written as arrays. The index into the
 * outer vector is the power of time throughout, in the counts as well as in the series. A source
 * that doesn't fit the counts throws, so no table comes out shorter than asked.
 */
#include "tools/ephemerides/tables/Vsop87Tables.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>
#include <stdexcept>

namespace Corvane::EphemerisTables {
namespace {

// This is a pattern for fmt::format: {0} is the planet with a capital, {1} in lower case, and the
// doubled brace comes out as one.
constexpr std::string_view SourceHead =
    R"(// Planetary theory VSOP87, version B, of {0}: the leading rows of each published series.
// Authors: P. Bretagnon and G. Francou, Bureau des Longitudes.
// Taken from the npm package astronomia 4.3.0 (MIT licence), data/vsop87B{1}.js.
// Columns: A (radians, for R astronomical units), B (radians), C (radians per Julian millennium).
// Made by tools/ephemerides/make_tables; don't edit.

#include "astronomy/theories/tables/VSOP87Tables.h"

// clang-format off
namespace Corvane::Astronomy::Planets::Theories {{

)";

// The arrays go into the text before the list that names them, as C++ needs them declared first.
// For "earth" and "L" these are earth_L0, earth_L1 and so on, then earth_L_series[] = {{earth_L0},
// {earth_L1}}.
std::string WriteCoordinate(std::string_view planet, std::string_view letter,
                            const Vsop87Coordinate& coordinate) {
    std::string text, list;
    for (size_t power = 0; power < coordinate.size(); ++power) {
        const std::string name = fmt::format("{}_{}{}", planet, letter, power);
        text += fmt::format("static constexpr double {}[] = {{\n", name);
        // The shortest text that reads back to the same number.
        for (const Vsop87Row& row : coordinate[power])
            text += fmt::format("    {}, {}, {},\n", row[0], row[1], row[2]);
        text += "};\n";
        list += fmt::format("{}{{{}}}", power ? ", " : "", name);
    }
    return text + fmt::format("static constexpr VSOPSeries {}_{}_series[] = {{{}}};\n\n", planet,
                              letter, list);
}

}  // namespace

// Each planet has its counts for longitude, latitude and radius, in this order, and the position
// of a count is its power of time. A count above what the source holds makes CutVsop87 throw.
const std::vector<Vsop87Cut>& Vsop87Cuts() {
    static const std::vector<Vsop87Cut> cuts = {
        {"mercury", {64, 47, 14, 9, 3, 0}, {20, 15, 10, 8, 0, 0}, {55, 12, 8, 6, 0}},
        {"venus", {38, 23, 10, 3, 0, 0}, {10, 5, 4, 3, 1, 0}, {34, 4, 3, 1, 1}},
        {"earth", {61, 41, 27, 5, 1, 0}, {1, 4, 4}, {72, 10, 6, 2, 1, 0}},
        {"mars", {126, 152, 102, 26, 5, 3}, {24, 30, 12, 6, 2, 0}, {198, 119, 86, 8, 6, 2}},
        {"jupiter", {105, 122, 130, 74, 25, 9}, {34, 46, 43, 14, 2, 2}, {297, 168, 186, 97, 45, 9}},
        {"saturn",
         {179, 234, 201, 97, 34, 27},
         {45, 60, 58, 35, 14, 6},
         {777, 551, 338, 154, 65, 27}},
        {"uranus", {162, 163, 99, 30, 2}, {34, 27, 15, 1}, {1387, 625, 249, 69, 12}},
        {"neptune", {56, 33, 20, 4}, {18, 11, 4, 1}, {596, 251, 71, 23, 7}},
    };
    return cuts;
}

Vsop87Coordinate ReadVsop87(const std::string& javaScript, const std::string& coordinate) {
    // From the first brace to the last: this leaves off the assignment before the object and the
    // export after it.
    const size_t begin = javaScript.find('{'), end = javaScript.rfind('}');
    if (begin == std::string::npos || end < begin)
        throw std::runtime_error("VSOP87 source: expected an object in braces");
    // With quotes around its names the object is JSON.
    std::string json = javaScript.substr(begin, end + 1 - begin);
    // The blank before and the colon after keep the search to a bare name used as a key, so the
    // "B" in type: "B" is left alone. The blank stays, and names that don't occur are passed over.
    for (const std::string name : {"L", "B", "R", "name", "type"})
        if (const size_t at = json.find(" " + name + ":"); at != std::string::npos)
            json.replace(at + 1, name.size(), '"' + name + '"');
    const auto object = nlohmann::json::parse(json);
    Vsop87Coordinate series;
    // The JSON library sorts keys as text, which is the order of the powers as long as they have
    // one digit. Comparing each key with the number of series so far refuses a gap, such as "2"
    // straight after "0".
    for (const auto& [power, rows] : object.at(coordinate).items()) {
        if (power != std::to_string(series.size()))
            throw std::runtime_error(fmt::format("VSOP87 source: expected power {} of {}, got {}",
                                                 series.size(), coordinate, power));
        series.push_back(rows.get<std::vector<Vsop87Row>>());
    }
    return series;
}

Vsop87Coordinate CutVsop87(const Vsop87Coordinate& published, const std::vector<int>& counts) {
    Vsop87Coordinate cut;
    for (size_t power = 0; power < counts.size(); ++power) {
        const size_t count = counts[power];
        // A power beyond the published ones counts as having no rows, so only a count of 0 gets
        // past the check.
        const size_t available = power < published.size() ? published[power].size() : 0;
        if (available < count)
            throw std::runtime_error(
                fmt::format("VSOP87 series {}: expected {} rows, got {}", power, count, available));
        // C++ has no empty array without a size, so a power that is left out still needs one row.
        // Its zeros add nothing to the sum.
        if (count == 0)
            cut.push_back({{0, 0, 0}});
        else
            cut.emplace_back(published[power].begin(), published[power].begin() + count);
    }
    return cut;
}

std::string WriteVsop87Source(const Vsop87Cut& cut, const std::string& javaScript) {
    std::string title(cut.planet);
    // In ASCII small letters stand 32 above the capitals: "earth" becomes "Earth".
    title[0] -= 'a' - 'A';
    std::string text = fmt::format(SourceHead, title, cut.planet), members;
    const std::pair<const char*, const std::vector<int>*> coordinates[] = {
        {"L", &cut.longitude}, {"B", &cut.latitude}, {"R", &cut.radius}};
    for (const auto& [letter, counts] : coordinates) {
        text +=
            WriteCoordinate(cut.planet, letter, CutVsop87(ReadVsop87(javaScript, letter), *counts));
        // Collected apart and put after all three coordinates, for example
        // VSOP87OrbitsEarth::earth_L(earth_L_series).
        members += fmt::format("const VSOPSeriesList VSOP87Orbits{0}::{1}_{2}({1}_{2}_series);\n",
                               title, cut.planet, letter);
    }
    return text + members + "\n}  // namespace Corvane::Astronomy::Planets::Theories\n";
}

}  // namespace Corvane::EphemerisTables
