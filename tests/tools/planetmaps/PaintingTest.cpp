/*
 * Paints globes from short JSON descriptions and looks at single places for colour or height. A
 * helper puts the layers of a test over a black ground, without shading, so that any brightness
 * comes from those layers. The other tests of the kind read the descriptions of the real worlds,
 * or paint one description twice and compare the results.
 */
#include "tools/planetmaps/Painting.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>

#include "engine/core/Errors.h"
#include "engine/core/Json.h"

using namespace Corvane::Maps;

namespace {

Globe Painted(const std::string& layers, int width = 128) {
    return PaintGlobe(
        Json::parse(R"({"radius": 6371, "shade": 0, "layers": [{"fill": [0, 0, 0]}, )" + layers +
                    "]}"),
        width);
}

/// How bright the map is at a place in degrees, from 0 to 1.
float LightAt(Globe& globe, float latitude, float longitude) {
    // Column 0 is at 180 degrees west and row 0 at the north pole. With 128 columns, longitude 0
    // falls into column 64 and 170 into column 124.
    return globe
        .At(int((longitude + 180) / 360 * globe.width), int((90 - latitude) / 180 * globe.height))
        .colour.x;
}

}  // namespace

TEST(PlanetMaps, EachWorldHasADescriptionThatPaints) {
    for (const auto& file : std::filesystem::directory_iterator("tools/planetmaps/bodies")) {
        std::ifstream stream(file.path());
        // The last argument lets the descriptions contain comments. A width of 32 keeps the
        // painting of all worlds short.
        const Globe globe = PaintGlobe(Json::parse(stream, nullptr, true, true), 32);
        for (const Spot& spot : globe.spots)
            ASSERT_TRUE(std::isfinite(spot.colour.SqrLength() + spot.height)) << file.path();
    }
    // A misspelt key must be refused; otherwise its layer would be left out without a word.
    EXPECT_THROW(Painted(R"({"pacth": "misspelt"})"), Engine::FormatError);
}

TEST(PlanetMaps, AShoreEnclosesItsLandOnBothSidesOfTheDateLine) {
    // The shore is a list of latitude and longitude. It runs on to 200 instead of jumping to -160,
    // so the place at -170 lies inside as 190.
    Globe globe = Painted(R"({"area": "island", "rough": 1, "soft": 1, "colour": [255, 255, 255],
                              "shore": [[20, 160], [20, 200], [-20, 200], [-20, 160]]})");
    EXPECT_FLOAT_EQ(LightAt(globe, 0, 170), 1);
    EXPECT_FLOAT_EQ(LightAt(globe, 0, -170), 1);
    EXPECT_FLOAT_EQ(LightAt(globe, 0, 150), 0);
    EXPECT_FLOAT_EQ(LightAt(globe, 30, 180), 0);
}

// At 111.2 km to a degree, 12.87 m/s give 1112 km a day. After 3 days the cloud painted at
// longitude 0 must be at 30, and its old place must be dark.
TEST(PlanetMaps, JetsCarryAPatternEastAtTheirSpeed) {
    // 12.87 m/s make 10 degrees a day at the equator of a globe of 6371 km.
    Globe globe = Painted(R"({"jets": [[-90, 12.87, 0], [90, 12.87, 0]], "days": 3},
                             {"patch": "cloud", "at": [0, 0], "size": [1200, 1200], "rough": 0,
                              "colour": [255, 255, 255]})");
    EXPECT_FLOAT_EQ(LightAt(globe, 0, 30), 1);
    EXPECT_FLOAT_EQ(LightAt(globe, 0, 0), 0);
}

TEST(PlanetMaps, AMaskHidesWhatIsPaintedBesideIt) {
    // The window is 4000 km wide, about 36 degrees, so longitude 60 lies well outside it.
    Globe globe = Painted(R"({"inside": [{"patch": "window", "at": [0, 0], "size": [4000, 4000],
                                          "rough": 0}],
                              "layers": [{"fill": [255, 255, 255]}]})");
    EXPECT_FLOAT_EQ(LightAt(globe, 0, 0), 1);
    EXPECT_FLOAT_EQ(LightAt(globe, 0, 60), 0);
}

TEST(PlanetMaps, YoungCratersBuryOlderOnes) {
    const std::string old = R"({"crater": "old", "at": [0, 0], "diameter": 2000, "peak": 0})";
    const std::string young = R"({"crater": "young", "at": [0, 9], "diameter": 2000, "peak": 0})";
    const auto highest = [](const std::string& layers) {  // Where the old rim stands
        Globe globe = Painted(layers, 512);
        float height = -1;
        // A radius of 1000 km is 9 degrees. Columns 268 to 271 of 512 cover 8.4 to 11.2 degrees
        // east, where the rim of the old crater crosses the equator and where the young one has
        // its middle.
        for (int x = 268; x < 272; ++x)
            height = std::max(height, globe.At(x, 128).height);
        return height;
    };
    EXPECT_GT(highest(old), 0);
    // Below zero, not just lower: the young crater's floor must replace the old rim, not be added
    // to it.
    EXPECT_LT(highest(old + "," + young), -0.002f);
}

TEST(PlanetMaps, AHollowLiesLowerThanItsSurroundings) {
    // The relief layer paints by height: the crater's floor must come out nearly white, and a
    // place far from it nearly black.
    Globe globe = Painted(R"({"noise": 1, "from": -9, "to": -8, "height": 50},
                             {"crater": "hollow", "at": [0, 0], "diameter": 1200, "peak": 0},
                             {"relief": 2500, "from": -2, "to": -6, "colour": [255, 255, 255]})");
    EXPECT_GT(LightAt(globe, 0, 0), 0.9f);
    EXPECT_LT(LightAt(globe, 40, 90), 0.1f);
}

/// Rows are painted by several threads at once.
TEST(PlanetMaps, TheSameDescriptionGivesTheSamePicture) {
    const std::string layers = R"({"craters": 200, "smallest": 200, "largest": 2000, "fresh": 0.2},
                                  {"noise": 3, "broken": 1, "blown": 90, "lighten": 0.2})";
    const Globe first = Painted(layers, 256), second = Painted(layers, 256);
    for (size_t i = 0; i < first.spots.size(); ++i) {
        // Exactly equal, as even a rounding that depended on the order of the threads would be a
        // fault.
        ASSERT_EQ(first.spots[i].height, second.spots[i].height);
        ASSERT_EQ(first.spots[i].colour.x, second.spots[i].colour.x);
    }
}
