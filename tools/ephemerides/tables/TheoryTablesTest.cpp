/*
 * Small excerpts written as strings stand in for the published sources, so these tests need no
 * files on disk. The VSOP87 tests send one through ReadVsop87 and then CutVsop87, the same path
 * that the table writer takes. The ELP tests take reading, folding and encoding one at a time, and
 * the last two build their ElpSeries by hand so that each expected number can be worked out on
 * paper.
 */
#include <gmock/gmock.h>

#include <cmath>

#include "tools/ephemerides/tables/Elp82bTables.h"
#include "tools/ephemerides/tables/Vsop87Tables.h"

using namespace Corvane::EphemerisTables;

namespace {

// The top-level names have no quotes here, so this isn't JSON until ReadVsop87 adds them.
const char* const PlanetSource = R"(const m = {
  L: {
    "0": [
      [1.75347045673, 0, 0],
      [0.03341656453, 4.66925680415, 6283.0758499914],
      [8.6e-10, 2.82886579754, 3.523118349]
    ],
    "1": [
      [6283.0758499914, 0, 0]
    ]
  },
  name: "earth",
  type: "B"
};
export default m;)";

/// Two tables as they stand in libnova's lunar.c.
const char* const MoonSource = R"(
#define ELP1_SIZE	3  	/* Longitude (sine) */
#define ELP4_SIZE	2
static const struct main_problem main_elp1[ELP1_SIZE] =
{
	{{0, 0, 0, 2}, -411.602870, {168.480000, -18433.810000, -121.620000, 0.400000, -0.180000}},
	{{0, 0, 0, 4}, 0.420340, {-0.390000, 37.650000, 0.570000, 0.000000, 0.000000}},
	{{2, 0, -1, 0}, 1.5, {0, 0, 0, 0, 0}}
};
static const struct earth_pert earth_pert_elp4 [ELP4_SIZE] = 
{
	{0, {0, 0, 0, 1}, 270.000000, 0.000030, 0.075000},
	{0, {0, 0, 0, 2}, 0.000000, 0.000370, 0.037000},
};)";

}  // namespace

TEST(Vsop87Tables, KeepsTheFirstRowsAndFillsEmptyPowers) {
    const Vsop87Coordinate published = ReadVsop87(PlanetSource, "L");
    const Vsop87Coordinate expected = {
        {{1.75347045673, 0, 0}, {0.03341656453, 4.66925680415, 6283.0758499914}},
        {{6283.0758499914, 0, 0}},
        {{0, 0, 0}}};
    // The count 2 drops the third row of power 0. The count 0 asks for power 2, which the source
    // doesn't have, and still yields a row of zeros.
    EXPECT_EQ(CutVsop87(published, {2, 1, 0}), expected);
}

TEST(Vsop87Tables, RefusesASeriesThatIsTooShort) {
    const Vsop87Coordinate published = ReadVsop87(PlanetSource, "L");
    // Power 0 has 3 rows where 4 are wanted.
    EXPECT_THROW(CutVsop87(published, {4}), std::runtime_error);
    // The third count asks for one row of power 2; a power that isn't there counts as having no
    // rows.
    EXPECT_THROW(CutVsop87(published, {1, 1, 1}), std::runtime_error);
}

TEST(Elp82bTables, ReadsBothLayoutsAndCountsTheirRows) {
    // The nested braces are flattened: four multiples, the coefficient and five more numbers make
    // ten columns.
    EXPECT_EQ(ReadElpFile(MoonSource, 1).at(1),
              (std::vector<double>{0, 0, 0, 4, 0.42034, -0.39, 37.65, 0.57, 0, 0}));
    EXPECT_EQ(ReadElpFile(MoonSource, 4).at(0),
              (std::vector<double>{0, 0, 0, 0, 1, 270, 0.00003, 0.075}));

    std::string cut = MoonSource;
    // What is erased begins with the second row, so fewer whole rows are left than the 3 of
    // ELP1_SIZE.
    cut.erase(cut.find("\t{{0, 0, 0, 4}"), 85);
    EXPECT_THROW(ReadElpFile(cut, 1), std::runtime_error);
}

TEST(Elp82bTables, FoldsOppositeArgumentsIntoOneTerm) {
    ElpSeries series;
    // 2·sin(30° + F) and 1·sin(30° − F), F with its constant part.
    AddElpRow(4, {0, 0, 0, 0, 1, 30, 2, 0}, series);
    AddElpRow(4, {0, 0, 0, 0, -1, 30, 1, 0}, series);
    ASSERT_EQ(series[0].size(), 1u);
    const auto& [multiples, term] = *series[0].begin();
    // The difference is 335779.55755 arcseconds, about 93.27°.
    const double F = (785939.95571 - 450160.39816) / 3600 * M_PI / 180;
    for (const double x : {0.0, 0.7, 2.5}) {
        // Here x is the argument F without its constant part. Comparing sums at several x tests c
        // and s together.
        const double expected = 2 * std::sin(M_PI / 6 + F + x) + std::sin(M_PI / 6 - F - x);
        EXPECT_NEAR(term.c * std::cos(x) + term.s * std::sin(x), expected, 1e-12);
    }
}

TEST(Elp82bTables, SharesTheStartOfArgumentsInTheTree) {
    ElpSeries series;
    series[0][{1}] = {1, 2};
    series[2][{1}] = {3, 4};
    series[0][{1, -2}] = {5, 6};
    // Without multiples the argument is 0 and its cosine 1, so the 7 goes to the constants and not
    // to the coefficients.
    series[1][{}] = {7, 0};
    const ElpProgram program = EncodeElp(series);
    // D once: pair 0; l′ twice backwards: the fourth pair after D's two.
    EXPECT_EQ(program.instructions, (std::vector<uint8_t>{32, 0, 0, 2, 16, 5, 0, 254, 254, 255}));
    // Pairs follow the walk through the tree, not the order of the series: both terms of D come
    // first, then the one below it.
    EXPECT_EQ(program.coefficients, (std::vector<double>{1, 2, 3, 4, 5, 6}));
    EXPECT_EQ(program.constants[1], 7);
}
