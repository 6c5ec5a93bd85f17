/*
 * Checks the sums that lead from a direction in space to a tile of a cube's face, and from a tile
 * to its cells and vertices. The first test asks which face lies under known places, compares the
 * spot on it, and goes back from the spot to the direction.
 */
#include "sky/render/hires/CubeFace.h"

#include <gtest/gtest.h>

#include "foundation/numbers/MathEx.h"
#include "sky/render/hires/ObjUtils.h"

namespace Corvane::Sky::HiRes {
namespace {

TEST(CubeFace, KnowsOnWhichTileAPlaceLies) {
    const struct {
        const char* name;
        double latitude, longitude;
        const char* face;
        float u, v;
        int x, y;  // of level 4
    } cases[] = {
        {"Tycho", -43.4, -11.1, "xp", 0.402f, 0.018f, 6, 0},
        {"Copernicus", 9.7, -20.1, "xp", 0.317f, 0.591f, 5, 9},
        {"Plato", 51.6, -9.4, "yp", 0.891f, 0.435f, 14, 6},
        {"Tsiolkovskiy", -21.2, 128.9, "zp", 0.903f, 0.251f, 14, 4},
        {"Olympus Mons", 18.65, 226.2, "zm", 0.021f, 0.734f, 0, 11},
        {"Gale", -5.4, 137.8, "xm", 0.047f, 0.436f, 0, 6},
        {"Etna", 37.75, 15.0, "xp", 0.634f, 0.901f, 10, 14},
        {"Cape Horn", -56.0, -67.3, "ym", 0.630f, 0.811f, 10, 12},
    };
    for (const auto& place : cases) {
        SCOPED_TRACE(place.name);
        const auto direction = static_cast<Engine::Vector3>(
            MathLib::MathEx::LonLatDegToDecart(place.longitude, place.latitude));
        const CubeFace& face = CubeFace::All()[CubeFace::Under(direction)];
        EXPECT_STREQ(face.name, place.face);
        const Engine::Vector2 found = face.PlaceOf(direction);
        EXPECT_NEAR(found.x, place.u, 0.002f);
        EXPECT_NEAR(found.y, place.v, 0.002f);
        // A face is 16 tiles wide at level 4, so Tycho's u of 0.402 gives 6.4 and column 6.
        EXPECT_EQ(int(found.x * 16), place.x);
        EXPECT_EQ(int(found.y * 16), place.y);
        EXPECT_LT(Engine::Vector3::Distance(face.DirectionAt(found), direction), 1e-5f);
    }
}

// The bits of x and y take turns in the index, x lowest: x = 2 gives 4 and y = 1 gives 2, together
// 6. So the cells of a tile follow one another.
TEST(ObjUtils, NumbersTheCellsOfATileOneAfterAnother) {
    const struct {
        int x, y, index;
    } cases[] = {{0, 0, 0}, {1, 0, 1}, {0, 1, 2}, {2, 0, 4}, {2, 1, 6}, {3, 3, 15}, {31, 31, 1023}};
    for (const auto& cell : cases) {
        EXPECT_EQ(ObjUtils::XYToIndex(cell.x, cell.y), cell.index);
        int x, y;
        ObjUtils::IndexToXY(cell.index, x, y);
        EXPECT_EQ(std::pair(x, y), std::pair(cell.x, cell.y));
    }
    int first, cells;
    // A tile of level 1 has 1024 / 4 = 256 cells, and tile 1 starts after those of tile 0.
    ObjUtils::GetArrayRange(ObjUtils::XYToIndex(1, 0), 1, 5, first, cells);
    EXPECT_EQ(std::pair(first, cells), std::pair(256, 256));
    // 32 cells need 33 vertices a row, so row 16, column 16 is 16 * 33 + 16 = 544.
    EXPECT_EQ(ObjUtils::GetTileVertices(1, 1, 1, 5), (ObjUtils::Corners{544, 560, 1072, 1088}));
}

}  // namespace
}  // namespace Corvane::Sky::HiRes
