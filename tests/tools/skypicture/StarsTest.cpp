// The night sky against published places of stars.

#include "app/core/scene/SkyCore.h"
#include "astronomy/frames/AstroConstants.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/Objects.h"
#include "sky/studio/BodyPicture.h"
#include "tests/support/PictureTest.h"
#include "tools/skypicture/Request.h"

namespace Corvane::Sky {

using Engine::Color;
using MathLib::MathEx::Deg2Rad;

/// Hours and degrees, J2000.
struct Place {
    double ra, dec;
};

// Look points the camera and takes the picture; PixelOf and the two methods for light work on what
// it left behind. PixelOf measures from the `centre_` of the latest Look, so a place has to be
// turned into a pixel before the next one.
class SkyTest : public PictureTest {
public:
    SkyTest() : PictureTest(640, 360) { Objects::Instance().FillSolarObjects(); }

    void Look(const Place& centre, bool stars, bool milkyWay, float fieldOfView = 30) {
        centre_ = centre;
        scene_.reset();
        scene_.emplace(*Objects::earth(), 2451545);
        scene_->Viewer().fieldOfView = fieldOfView;
        scene_->LookAtSky(centre.ra, centre.dec);
        if (stars)
            scene_->ShowStars();
        if (milkyWay)
            scene_->ShowMilkyWay(Kelvara2::SkyCore::GalaRotation());
        scene_->Prepare();
        picture_ = scene_->Take();
    }

    /// Where textbooks draw it: projected from the sphere's centre, north up, east left.
    Engine::Vector2 PixelOf(const Place& place) {
        // An hour of right ascension is 15 degrees.
        const double a = (place.ra - centre_.ra) * 15 * Deg2Rad, d = place.dec * Deg2Rad;
        const double d0 = centre_.dec * Deg2Rad;
        // The cosine of the angle between the place and the middle of the view. It has to be
        // positive: a place 90 degrees or more away has no point on the picture's plane.
        const double depth = std::sin(d0) * std::sin(d) + std::cos(d0) * std::cos(d) * std::cos(a);
        const double east = std::cos(d) * std::sin(a) / depth;
        const double north =
            (std::cos(d0) * std::sin(d) - std::sin(d0) * std::cos(d) * std::cos(a)) / depth;
        // Pixels per unit on that plane. Half the height is 180 pixels, so the field of view is
        // taken as the vertical one; 30 degrees give about 672.
        const double scale = 180 / std::tan(scene_->Viewer().FieldOfView() / 2 * Deg2Rad);
        // East is subtracted because it lies on the left. With the middle at 5.6 hours and 0
        // degrees and a field of 30, Mintaka is 1 degree to the west and 0.3 to the south, which
        // gives about (332, 176).
        return {float(320 - east * scale), float(180 + north * scale)};
    }

    // The mean of a square with `reach` pixels on each side of its middle: a reach of 1 takes 9
    // pixels, a reach of 40 takes 6561. The pixel's fractions are cut off, and the square has to
    // lie within the picture.
    Color MeanAround(const Engine::Vector2& pixel, int reach) const {
        Color sum{0, 0, 0, 0};
        for (int y = -reach; y <= reach; ++y) {
            for (int x = -reach; x <= reach; ++x)
                sum = sum + picture_->GetPixel(int(pixel.x) + x, int(pixel.y) + y);
        }
        const auto count = float((2 * reach + 1) * (2 * reach + 1));
        return {sum.r / count, sum.g / count, sum.b / count, 1};
    }
    float LightAround(const Engine::Vector2& pixel, int reach) const {
        const Color mean = MeanAround(pixel, reach);
        return (mean.r + mean.g + mean.b) / 3;
    }

private:
    Place centre_{};
    std::optional<BodyPicture> scene_;
    Engine::Ref<Engine::Texture2D> picture_;
};

TEST_F(SkyTest, BrightStarsStandWhereAtlasesHaveThem) {
    struct Case {
        Place centre;
        std::vector<std::pair<const char*, Place>> stars;
    };
    const Case cases[] = {{{5.6, 0},
                           {{"Betelgeuse", {5.919, 7.407}},
                            {"Rigel", {5.242, -8.202}},
                            {"Bellatrix", {5.419, 6.350}},
                            {"Saiph", {5.796, -9.670}},
                            {"Mintaka", {5.533, -0.299}},
                            {"Alnilam", {5.604, -1.202}},
                            {"Alnitak", {5.679, -1.943}}}},
                          {{12.5, -60},
                           {{"Acrux", {12.443, -63.099}},
                            {"Mimosa", {12.795, -59.689}},
                            {"Gacrux", {12.519, -57.113}},
                            {"Hadar", {14.064, -60.373}}}}};
    for (const auto& [centre, stars] : cases) {
        Look(centre, true, false);
        for (const auto& [name, place] : stars) {
            const Engine::Vector2 pixel = PixelOf(place);
            const float light = LightAround(pixel, 1);
            EXPECT_GT(light, 0.4f) << name;
            // Light in the right place isn't enough, since a bright haze would have it too. Four
            // squares 9 pixels away have to be less than half as bright, so the light is a point
            // and stands where it should.
            for (const Engine::Vector2 side : {Engine::Vector2{9, 0}, {-9, 0}, {0, 9}, {0, -9}})
                EXPECT_LT(LightAround(pixel + side, 1), light / 2) << name;
        }
    }
}

TEST_F(SkyTest, OrionHasAnOrangeShoulderAndABlueFoot) {
    Look({5.6, 0}, true, true);
    // Colours are compared as ratios of red and blue within the same square, so the test doesn't
    // depend on how bright the star is drawn.
    const Color shoulder = MeanAround(PixelOf({5.919, 7.407}), 2);
    const Color foot = MeanAround(PixelOf({5.242, -8.202}), 2);
    EXPECT_GT(shoulder.r, shoulder.b * 1.2f);
    EXPECT_GT(foot.b, foot.r * 1.1f);
    // Between two stars of the belt
    EXPECT_LT(LightAround(PixelOf({5.5685, -0.75}), 1), 0.15f);
}

TEST_F(SkyTest, MilkyWayRunsThroughSagittariusAndCygnus) {
    // Each call takes a new picture with the place in its middle, so no projection is needed. In a
    // field of 10 degrees the square of 81 pixels is a little more than 2 degrees wide.
    const auto light = [this](const Place& place) {
        Look(place, false, true, 10);
        return LightAround({320, 180}, 40);
    };
    const float nearCentre = light({17.8, -29}), cygnus = light({20.4, 40});
    EXPECT_GT(nearCentre, cygnus);
    EXPECT_GT(cygnus, 0.05f);
    EXPECT_GT(cygnus, 3 * light({18.6, 60})) << "beside the band";
    EXPECT_LT(light({12.86, 27.1}), 0.01f) << "its north pole";
    EXPECT_LT(light({0.86, -27.1}), 0.01f) << "its south pole";
    // The dark cloud is measured against the band right beside it, as it is dark only by
    // comparison.
    EXPECT_LT(light({12.73, -62.9}), 0.7f * light({13.6, -62})) << "the Coalsack";
}

// The sky needs a place of two numbers, a body such as the Earth takes none, and one unknown name
// spoils a whole list. The last line shows that the Milky Way is there without being asked for.
TEST(RequestTest, SkyNeedsAPlaceToLookAt) {
    EXPECT_THROW(Request::Parse({"Sky"}), UsageError);
    EXPECT_THROW(Request::Parse({"Earth", "--look", "5,0"}), UsageError);
    EXPECT_THROW(Request::Parse({"Sky", "--look", "5"}), UsageError);
    EXPECT_THROW(Request::Parse({"Earth", "--show", "stars,ghosts"}), UsageError);
    EXPECT_TRUE(Request::Parse({"Sky", "--look", "5,-3"}).shown.contains("milkyway"));
}

/// On a slow device
class PlainSunTest : public PictureTest {
public:
    PlainSunTest() : PictureTest(640, 360, SlowDevice()) { Objects::Instance().FillSolarObjects(); }

    // Static because its result goes to the base class, before this object exists.
    static Engine::Options SlowDevice() {
        Engine::Options options;
        options.frameTime = 1.0 / 60;
        options.quality = 3;
        return options;
    }
};

TEST_F(PlainSunTest, ShinesAtAllPlanets) {
    using Astronomy::AstroConstants::AU;
    for (const double distance : {0.4 * AU, 5 * AU, 30 * AU}) {
        BodyPicture scene(*Objects::sun(), 2451545);
        scene.LookFrom({0, 0, 1}, distance);
        ASSERT_TRUE(scene.Prepare()) << scene.WhatIsMissing();
        const auto picture = scene.Take();
        EXPECT_GT(picture->GetPixel(320, 180).g, 0.8f) << distance;
        // 40 pixels beside the middle it has to be dark again at each distance, so neither the
        // disc nor its glow may spread that far, even from 0.4 AU.
        EXPECT_LT(picture->GetPixel(360, 180).g, 0.1f) << distance;
    }
}

}  // namespace Corvane::Sky
