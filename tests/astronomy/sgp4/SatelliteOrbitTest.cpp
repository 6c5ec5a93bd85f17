/*
 * Compares the satellite propagator with the results of its official verification run and checks
 * the reader of two-line element sets. One helper reads the sets in file order; the first test
 * walks through them and the expected results in step, and later tests pick single satellites by
 * number. Times are minutes from a set's epoch. The data paths are relative, so the tests must
 * start in the folder that holds `tests`.
 */
#include "astronomy/sgp4/SatelliteOrbit.h"

#include <gtest/gtest.h>

#include <cmath>
#include <fstream>
#include <map>
#include <numbers>
#include <sstream>

using namespace Corvane::Astronomy;

namespace {

// The format goes by column, so the runs of blanks matter. The tests below overwrite single
// columns of these two lines.
const char* const Station1 =
    "1 25544U 98067A   18020.89808844  .00002078  00000-0  38550-4 0  9992";
const char* const Station2 =
    "2 25544  51.6424  32.9776 0003646  28.7227  39.5332 15.54190080 95614";

/// The element sets of the propagator's official verification run, in the order of its results.
std::vector<ElementSet> ReadVerificationSets() {
    // Lines that start with neither "1 " nor "2 " are passed over. A first line is kept until its
    // second one arrives; the set takes its catalog number, columns 3 to 7, as its name.
    std::ifstream file("tests/data/sgp4/SGP4-VER.TLE");
    std::vector<ElementSet> sets;
    std::string line, first;
    while (std::getline(file, line)) {
        if (line.starts_with("1 "))
            first = line;
        else if (line.starts_with("2 "))
            sets.push_back(ElementSet::Parse(first.substr(2, 5), first, line));
    }
    return sets;
}

}  // namespace

TEST(SatelliteOrbit, AgreesWithTheOfficialVerificationRun) {
    const std::vector<ElementSet> sets = ReadVerificationSets();
    ASSERT_EQ(sets.size(), 33u);
    std::ifstream file("tests/data/sgp4/tcppver.out");
    std::optional<SatelliteOrbit> orbit;
    size_t next = 0;
    int compared = 0;
    for (std::string line; std::getline(file, line);) {
        // Such a line opens the next satellite's block. `orbit` is empty until then, so the
        // results must begin with one, and the blocks must follow the order of the sets.
        if (line.find("xx") != std::string::npos) {
            orbit.emplace(sets.at(next++));
            continue;
        }
        std::istringstream columns(line);
        double minutes, expected[6];
        columns >> minutes;
        for (double& value : expected)
            columns >> value;
        if (orbit->CatalogNumber() == "33334")
            continue;  // Fails at its epoch; the line is no position.
        SCOPED_TRACE(orbit->CatalogNumber() + " at minute " + std::to_string(minutes));
        const auto [position, velocity] = orbit->At(minutes);
        for (int i = 0; i < 3; ++i) {
            EXPECT_NEAR(position[i], expected[i], 1e-6);
            // A little more than 1e-9, so that a difference of 1e-9 still passes when the
            // subtraction rounds it up.
            EXPECT_NEAR(velocity[i], expected[i + 3], 1.0001e-9);
        }
        ++compared;
    }
    EXPECT_EQ(next, 33u);
    // The exact count shows that no block was lost in reading and that nothing but the one
    // satellite above was skipped.
    EXPECT_EQ(compared, 666);
}

TEST(SatelliteOrbit, FailsWhereTheVerificationRunFails) {
    const std::tuple<int, double, int> cases[] = {
        {22312, 494.2028672, 1}, {28350, 1560, 1}, {28872, 55, 6},     {29141, 440, 6},
        {33333, 25, 4},          {33334, 0, 3},    {20413, 1844345, 6}};
    std::map<int, ElementSet> sets;  // Of a number that stands twice, the second is meant.
    for (ElementSet& set : ReadVerificationSets())
        sets[set.catalogNumber] = set;
    for (const auto& [number, minutes, code] : cases) {
        try {
            SatelliteOrbit(sets.at(number)).At(minutes);
            ADD_FAILURE() << number << " has a position";
        } catch (const PropagationError& error) {
            EXPECT_EQ(error.code, code) << number;
        }
    }
}

TEST(SatelliteOrbit, AnswersTheSameInAnyOrderOfTimes) {
    for (const ElementSet& set : ReadVerificationSets()) {
        if (set.catalogNumber != 8195 && set.catalogNumber != 28626)
            continue;  // One with a half-day, one with a day resonance
        const SatelliteOrbit used(set);
        // The times run far ahead, back across the epoch and forward again, so a state carried
        // from call to call would differ from a new object's.
        for (const double minutes : {9000.0, -3000.0, 2000.0, 2100.0})
            used.At(minutes);
        // Equality without a tolerance: the order of the calls must not change even the last
        // digit.
        EXPECT_EQ(used.At(5000).position, SatelliteOrbit(set).At(5000).position);
    }
}

TEST(SatelliteOrbit, FindsThePointBelow) {
    constexpr double Degree = std::numbers::pi / 180;
    const SatelliteOrbit station(ElementSet::Parse("Station", Station1, Station2));
    const std::array<double, 4> cases[] = {{0, 46.910, 6.727, 407.5},
                                           {1440, -51.701, -151.293, 423.7}};
    for (const auto& [minutes, latitude, longitude, altitude] : cases) {
        // The date is needed besides the position, because the Earth turns below the orbit. The
        // southern latitude of 51.70° may exceed the inclination of 51.64°, as geodetic latitude
        // refers to the flattened Earth.
        const auto place =
            SatelliteOrbit::ToGeodetic(station.At(minutes), station.EpochJD() + minutes / 1440);
        EXPECT_NEAR(place.latitude / Degree, latitude, 0.001);
        EXPECT_NEAR(place.longitude / Degree, longitude, 0.001);
        EXPECT_NEAR(place.altitude, altitude, 0.1);
    }
}

TEST(ElementSet, ReadsFixedColumns) {
    const ElementSet set = ElementSet::Parse("Station", Station1, Station2);
    EXPECT_EQ(set.catalogNumber, 25544);
    EXPECT_EQ(set.designator, "98067A");
    // 18020.89808844 is day 20.898 of 2018: 2458118.5 + 20.89808844.
    EXPECT_NEAR(set.epochJD, 2458139.39808844, 1e-8);
    // The columns leave out the decimal point: 38550-4 means 0.38550e-4, and 0003646 below means
    // 0.0003646.
    EXPECT_DOUBLE_EQ(set.bstar, 0.38550e-4);
    EXPECT_DOUBLE_EQ(set.eccentricity, 0.0003646);
    EXPECT_DOUBLE_EQ(set.meanMotion, 15.54190080);
}

TEST(ElementSet, RejectsWhatItCannotRead) {
    // Columns count from 1, as in the messages. The text replaces as many characters as it has, so
    // the columns behind it stay in place.
    const auto with = [](std::string line, size_t column, const std::string& text) {
        return line.replace(column - 1, text.size(), text);
    };
    // "0x0" starts with a valid digit and would pass as a hexadecimal number; the lone minus sign
    // fills the seven columns of the eccentricity.
    const std::tuple<std::string, std::string, std::string> cases[] = {
        {std::string(Station1).substr(0, 40), Station2, "line 1, column 1: expected at least 61"},
        {Station2, Station2, "line 1, column 1: expected the digit 1"},
        {Station1, with(Station2, 3, "25545"), "line 2, column 3: expected the number 25544"},
        {with(Station1, 21, "0x0"), Station2, "line 1, column 21: expected a number"},
        {Station1, with(Station2, 27, "      -"), "line 2, column 27"},
        {"", "", "line 1, column 1"}};
    for (const auto& [line1, line2, message] : cases) {
        try {
            ElementSet::Parse("Station", line1, line2);
            ADD_FAILURE() << "accepted: " << message;
        } catch (const ElementSetError& error) {
            EXPECT_NE(std::string(error.what()).find("Station: " + message), std::string::npos)
                << error.what();
        }
    }
}
