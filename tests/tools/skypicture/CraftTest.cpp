// What people see of spacecraft and small bodies.

#include <functional>

#include "astronomy/time/DateText.h"
#include "sky/model/Objects.h"
#include "sky/model/missions/MissionDataProvider.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "sky/studio/Backdrop.h"
#include "sky/studio/BodyPicture.h"
#include "tests/support/PictureTest.h"

namespace Corvane::Sky {

using Engine::Color;
using MathLib::Vector3D;

// Each test puts a body into `scene`, takes `picture` from it and judges shares of its pixels.
// ShareOf reads `picture` without a check, so Show, or the same steps done by hand, has to come
// first.
class CraftTest : public PictureTest {
public:
    static constexpr int Width = 320, Height = 180;

    CraftTest() : PictureTest(Width, Height, {}) { Objects::Instance().FillSolarObjects(); }

    SolarObject& Craft(const std::string& name) {
        // The name has to match a record: without a match `craft` stays as it was, and it is empty
        // when a test starts. The fixture owns the craft, so the reference that comes back holds
        // until another one replaces it.
        for (MissionData& record : MissionDataProvider::Instance().AllMissions())
            if (record.name == name)
                craft = MissionSolarObject::CreateFromMissionData(record);
        return *craft;
    }

    /// From above a place of the body's own frame.
    void Show(SolarObject& body, const char* date, const Standpoint::LonLat& above, double radii) {
        const double JD = Astronomy::ParseDate(date);
        scene.emplace(body, JD);
        // The distance counts in radii of the body, so the same kind of number frames a lander
        // (3.6) and a comet with its whole tail (6e6).
        scene->LookFrom(Standpoint::Above(body, JD, above),
                        radii * scene->Viewer().SurfaceRadius(body));
        ASSERT_TRUE(scene->Prepare()) << scene->WhatIsMissing();
        picture = scene->Take();
    }

    /// Of the pixels between two corners, as shares of the picture from its lower left.
    float ShareOf(const std::function<bool(const Color&)>& isWanted, float left, float bottom,
                  float right, float top) const {
        // Left and bottom edges count, right and top ones don't. From 0.85 to 1 in height means
        // rows 153 to 179 of 180, the topmost 27. An area without a pixel would give 0/0, which
        // fails each comparison.
        int wanted = 0, all = 0;
        for (int y = int(bottom * Height); y < int(top * Height); ++y)
            for (int x = int(left * Width); x < int(right * Width); ++x, ++all)
                wanted += isWanted(picture->GetPixel(x, y));
        return float(wanted) / float(all);
    }

    static bool IsDark(const Color& c) { return c.r + c.g + c.b < 0.06f; }
    static bool IsGold(const Color& c) { return c.r > 0.15f && c.r > 1.8f * c.b; }
    // Green isn't looked at, so callers who want a bright grey ask for it themselves. Gold and
    // grey can overlap: red 0.2 with blue 0.1 counts as both.
    static bool IsGrey(const Color& c) { return !IsDark(c) && std::abs(c.r - c.b) < 0.12f; }

    // Members go in reverse order, so the scene is gone before the craft that it was built on.
    std::unique_ptr<MissionSolarObject> craft;
    std::optional<BodyPicture> scene;
    Engine::Ref<Engine::Texture2D> picture;
};

TEST_F(CraftTest, ApolloStandsOnGreyGroundUnderABlackSky) {
    Show(Craft("Apollo 11"), "1969-07-21T12:00", {-90, 12}, 3.6);
    EXPECT_GT(ShareOf(IsDark, 0, 0.85f, 1, 1), 0.9f);
    EXPECT_GT(ShareOf(IsGrey, 0, 0, 1, 0.3f), 0.9f);
    EXPECT_GT(ShareOf(IsGold, 0.4f, 0.3f, 0.6f, 0.55f), 0.1f);
}

TEST_F(CraftTest, CassiniHasItsWhiteDishOnAGoldBody) {
    SolarObject& cassini = Craft("Cassini");
    const double JD = Astronomy::ParseDate("2005-06-01");
    // The camera stands 30 degrees of longitude beside the place under the Sun, so most of the
    // side that it sees is lit.
    const double sun = Standpoint::SunPlace(cassini, JD).longitude;
    Show(cassini, "2005-06-01", {sun + 30, 15}, 3);
    EXPECT_GT(ShareOf(IsGold, 0, 0, 1, 1), 0.002f);
    EXPECT_GT(ShareOf([](const Color& c) { return IsGrey(c) && c.g > 0.5f; }, 0, 0.5f, 1, 1),
              0.002f);
    EXPECT_GT(ShareOf(IsDark, 0, 0, 1, 1), 0.85f);
}

TEST_F(CraftTest, SunlitGroundLiesBelowACraftInALowOrbit) {
    SolarObject& craft = Craft("Lunar Reconnaissance Orbiter");
    SolarObject& moon = *Objects::Instance().SolarObjectByTag("Moon");
    // The search gives back a moment as well as a direction, so the scene has to be built for
    // `place.JD` and not for the date that the search was given.
    const Backdrop place = Backdrop::Find(craft, moon, Astronomy::ParseDate("2012-06-01"), 1, 30);
    scene.emplace(craft, place.JD);
    scene->LookFrom(place.direction, scene->DistanceToFill(0.8), place.up);
    ASSERT_TRUE(scene->Prepare()) << scene->WhatIsMissing();
    picture = scene->Take();
    EXPECT_GT(ShareOf(IsDark, 0, 0.85f, 1, 1), 0.9f);
    EXPECT_GT(ShareOf([](const Color& c) { return IsGrey(c) && c.g > 0.2f; }, 0, 0, 1, 0.2f), 0.9f);
}

TEST_F(CraftTest, NoStarShinesThroughTheDaySkyOfMars) {
    SolarObject& viking = Craft("Viking 1 lander");
    Show(viking, "1976-08-01T18:00", {-90, 12}, 3.6);
    // These pixels have to be fetched before `picture` is replaced below. Both pictures come from
    // the same scene, so they can be compared pixel by pixel and the stars are what was added.
    const auto sky = picture->GetPixels();
    scene->ShowStars();
    ASSERT_TRUE(scene->Prepare()) << scene->WhatIsMissing();
    picture = scene->Take();
    const auto withStars = picture->GetPixels();
    int most = 0;
    for (size_t i = 0; i < sky.size(); ++i)
        most = std::max(most, std::abs(withStars[i].g - sky[i].g));
    EXPECT_LT(most, 16);
}

TEST_F(CraftTest, HalleysTailLeavesTheSunBehind) {
    SolarObject& halley = *Objects::Instance().SolarObjectByTag("1P_Halley");
    const double JD = Astronomy::ParseDate("1986-02-09");
    const double sun = Standpoint::SunPlace(halley, JD).longitude;
    Show(halley, "1986-02-09", {sun + 90, 0}, 6e6);
    const Vector3D towardsSun = Standpoint::Towards(halley, JD, *Objects::sun());
    // The camera's right in the same frame as `towardsSun`. The sign of their product tells in
    // which half of the picture the Sun's side lies.
    const Vector3D aside = scene->Viewer().Rotation() * Vector3D::right;
    const float side = Vector3D::Dot(towardsSun, aside) > 0 ? 1 : -1;  // Of the Sun
    // Shares of the width, counted from the middle and positive towards the Sun. With the Sun on
    // the left, 0.05 to 0.45 becomes 0.45 and 0.05, so the two have to be sorted: ShareOf would
    // find no pixel between swapped edges.
    const auto lit = [&](float from, float to) {
        const float a = 0.5f + side * from, b = 0.5f + side * to;
        return 1 - ShareOf(IsDark, std::min(a, b), 0, std::max(a, b), 1);
    };
    EXPECT_EQ(lit(0.05f, 0.45f), 0);
    EXPECT_GT(lit(-0.3f, -0.05f), 0.005f);
}

TEST_F(CraftTest, Comet67PHasTwoLobesAndANeck) {
    SolarObject& comet = *Objects::Instance().SolarObjectByTag("67P_Churyumov-Gerasimenko");
    const double JD = Astronomy::ParseDate("2012-05-23");
    // Far from the Sun it has no haze. Its long axis is x: seen from the side that the Sun lights
    const double sun = std::remainder(Standpoint::SunPlace(comet, JD).longitude, 360);
    // The remainder lies between -180 and 180, so its sign picks the side: a longitude of 250
    // becomes -110, and the camera stands at -90.
    Show(comet, "2012-05-23", {sun > 0 ? 90. : -90., 0}, 7);
    std::vector<int> heights;
    for (int x = 0; x < Width; ++x) {
        int height = 0;
        // Counts the pixels of a column that aren't dark, which gives the outline's height there,
        // less what lies in shadow.
        for (int y = 0; y < Height; ++y)
            height += !IsDark(picture->GetPixel(x, y));
        heights.push_back(height);
    }
    const auto tallest = [&](int from, int to) {
        return *std::max_element(heights.begin() + from, heights.begin() + to);
    };
    // The thinnest of the 30 columns around the middle. More than 10 pixels there show that the
    // lobes hang together; a neck of 45 pixels needs a column of about 51 on either side to pass.
    const int neck = *std::min_element(heights.begin() + 145, heights.begin() + 175);
    EXPECT_GT(neck, 10);
    EXPECT_LT(neck, 0.9f * tallest(0, 145));
    EXPECT_LT(neck, 0.9f * tallest(175, Width));
}

}  // namespace Corvane::Sky
