// What people see of the bodies of the solar system.

#include <numeric>

#include "astronomy/motion/StationaryBodyMath.h"
#include "astronomy/time/DateText.h"
#include "sky/model/Objects.h"
#include "sky/render/bodies/BaseSurface.h"
#include "sky/studio/BodyPicture.h"
#include "tests/support/PictureTest.h"
#include "tests/support/StepUntil.h"
#include "tools/skypicture/Facts.h"

namespace Corvane::Sky {

/// A map as it is, without light.
constexpr const char* PlainMap =
    R"(/*{ "properties": { "_MainTex": "texture white" }, "passes": [{}] }*/
#include "Engine.glsl"
VARYING vec2 uv;
#ifdef VERTEX
void main() { gl_Position = ObjectToClip(inPosition); uv = inUv; }
#else
void main() { outColor = texture(_MainTex, uv); }
#endif
)";

using Engine::Color;
using Engine::Material;
using Engine::Ref;
using Engine::Texture2D;
using MathLib::Vector3D;
using Standpoint::LonLat;

// Show() puts a body into a new scene, aims the camera, waits until all is loaded and takes the
// picture; the Mean functions then read colours from it. Tests that change the scene afterwards
// must take or draw the picture again.
class BodiesTest : public PictureTest {
public:
    BodiesTest() : PictureTest(640, 360, FineDevice()) { Objects::Instance().FillSolarObjects(); }

    // Static, as it is called for the base class's constructor, before this object exists.
    static Engine::Options FineDevice() {
        Engine::Options options;
        options.frameTime = 1.0 / 60;
        options.quality = 10;
        return options;
    }

    // The result is dereferenced at once, so the tag must be one of the solar objects filled in by
    // the constructor.
    static SolarObject& Body(std::string_view tag) {
        return *Objects::Instance().SolarObjectByTag(tag);
    }

    /// Seen from above a place, or from where `direction` points.
    void Show(std::string_view tag, const char* date, const LonLat& above, double fill = 0.8) {
        const double JD = Astronomy::ParseDate(date);
        Show(tag, JD, Standpoint::Above(Body(tag), JD, above), fill);
    }
    void Show(std::string_view tag, double JD, const Vector3D& direction, double fill = 0.8) {
        scene.reset();
        scene.emplace(Body(tag), JD);
        scene->LookFrom(direction, scene->DistanceToFill(fill));
        // A failure here leaves only Show(), not the test that called it, and the picture stays
        // what it was before.
        ASSERT_TRUE(scene->Prepare()) << scene->WhatIsMissing();
        picture = scene->Take();
    }

    /// Around that pixel, which counts from the upper left corner.
    Color MeanAt(const Engine::Vector2& pixel, int reach = 4) const {
        // With a reach of 4 this is the mean of 9 by 9 pixels. The whole square must lie within
        // the picture.
        Color sum{0, 0, 0, 0};
        for (int y = -reach; y <= reach; ++y) {
            // GetPixel counts rows from below: row 180 from above is row 179 of 360.
            for (int x = -reach; x <= reach; ++x)
                sum = sum +
                      picture->GetPixel(int(pixel.x) + x, picture->Height() - 1 - int(pixel.y) + y);
        }
        const float count = float((2 * reach + 1) * (2 * reach + 1));
        return {sum.r / count, sum.g / count, sum.b / count, 1};
    }
    Color MeanOver(const LonLat& place, int reach = 4) {
        // A place that can't be seen has no pixel, and value() then throws instead of giving a
        // colour from elsewhere.
        return MeanAt(scene->PixelOf(place).value(), reach);
    }
    static float Light(const Color& color) { return (color.r + color.g + color.b) / 3; }

    std::optional<BodyPicture> scene;
    Ref<Texture2D> picture;
};

TEST_F(BodiesTest, MapMeshRotationAndCameraAgreeAboutPlaces) {
    struct Case {
        LonLat place;
        const char* name;
    };
    const Case cases[] = {
        {{2.35, 48.86}, "Paris"}, {{18.42, -33.92}, "Cape Town"}, {{151.21, -33.87}, "Sydney"}};
    const char* date = "2024-03-20T12:00";
    const double JD = Astronomy::ParseDate(date);
    for (const auto& [place, name] : cases) {
        // Seen from 20 degrees farther east and half the latitude, the place lies away from the
        // middle of the picture. In the middle, a mirrored or wrongly scaled axis would go
        // unnoticed.
        Show("Earth", date, {place.longitude + 20, place.latitude / 2});

        // A black map with one white dot, and no clouds or lights
        constexpr int Width = 2048, Height = 1024;
        const auto map =
            Engine::Make<Texture2D>(Width, Height, Engine::TextureFormat::RGB24, false);
        map->SetPixels(std::vector<Engine::Color32>(Width * Height, {0, 0, 0, 255}));
        // Longitude 0 is in the middle of the map and the south at row 0. Paris comes to column
        // 1037 of 2048 and row 789 of 1024.
        const int u = int((0.5 + place.longitude / 360) * Width);
        const int v = int((0.5 + place.latitude / 180) * Height);
        // A square of 9 by 9 around that point: i % 9 gives the column and i / 9 the row.
        for (int i = 0; i < 81; ++i)
            map->SetPixel(u - 4 + i % 9, v - 4 + i / 9, Color::White);
        map->Apply();
        BaseBody& body = *scene->BodyNode().surfaceBody;
        for (const char* layer : {"EarthAtmosphere", "Aurora"})
            body.GetSurface(layer)->GetNode()->SetActive(false);
        BaseSurface& globe = *body.GetSurface("Earth");
        const auto plain = Engine::Make<Material>(Engine::Shader::Add("Test/Map", PlainMap));
        plain->SetMainTexture(map);
        globe.meshRenderer->SetSharedMaterials({plain});
        picture = Draw();

        // The centre of the light, each pixel weighted by its brightness. The half added to x and
        // y puts a pixel's light in its middle.
        Engine::Vector2 sum{0, 0};
        float weight = 0;
        for (int y = 0; y < picture->Height(); ++y) {
            for (int x = 0; x < picture->Width(); ++x) {
                // Without the glow of a Sun that sets behind the edge
                const float light = std::max(0.0f, Light(picture->GetPixel(x, y)) - 0.2f);
                sum = sum + Engine::Vector2{x + 0.5f, y + 0.5f} * light;
                weight += light;
            }
        }
        // Checked before the division; without any light there is no centre.
        ASSERT_GT(weight, 0) << name;
        const Engine::Vector2 dot = sum / weight;
        const Engine::Vector2 pixel = scene->PixelOf(place).value();
        EXPECT_NEAR(dot.x, pixel.x, 1) << name;
        // The dot was measured from below, PixelOf counts from above.
        EXPECT_NEAR(picture->Height() - dot.y, pixel.y, 1) << name;

        // A craft that stands there stands over the dot.
        Astronomy::StationaryBodyMath craft(Body("Earth").baseObject->OrbitByJD(JD).bodyMath,
                                            place.latitude, place.longitude, 1);
        // The mathematics of a standing craft must point in the same direction as that of the
        // view, or landers would be drawn beside their places.
        const Vector3D up = Standpoint::Above(Body("Earth"), JD, place);
        EXPECT_LT(Vector3D::Angle(craft.GetPosition(JD), up), 1e-3) << name;
    }
}

TEST_F(BodiesTest, SunStandsWhereAlmanacsHaveIt) {
    struct Case {
        const char* body;
        const char* date;
        std::optional<double> longitude;
        double latitude, tolerance;
    };
    // At 18:17 the Earth has turned 94.25 degrees since noon at Greenwich; the equation of time
    // takes off the rest to -93.8. The June and December rows are solstices, with the Sun over a
    // tropic.
    const Case cases[] = {{"Earth", "2024-04-08T18:17", -93.8, 7.6, 0.5},
                          {"Earth", "2024-06-20T20:51", -132.4, 23.4, 0.5},
                          {"Earth", "2024-12-21T09:20", 39.5, -23.4, 0.5},
                          {"Mars", "2023-07-12T00:00", std::nullopt, 25, 0.5},
                          {"Saturn", "2025-05-06T00:00", std::nullopt, 0, 0.2}};
    for (const auto& [body, date, longitude, latitude, tolerance] : cases) {
        const LonLat sun = Standpoint::SunPlace(Body(body), Astronomy::ParseDate(date));
        EXPECT_NEAR(sun.latitude, latitude, tolerance) << body << ' ' << date;
        // Without a longitude in the table, the value is compared with itself and so passes.
        EXPECT_NEAR(sun.longitude, longitude.value_or(sun.longitude), tolerance) << date;
    }
    // In March 2025 the Earth crossed the plane of Saturn's rings.
    const double JD = Astronomy::ParseDate("2025-03-23T12:00");
    SolarObject& saturn = Body("Saturn");
    // The direction to the Earth is turned into the place on Saturn below it. In the ring plane
    // that place is on the equator.
    const Vector3D earth = Standpoint::Towards(saturn, JD, Body("Earth"));
    EXPECT_NEAR(Standpoint::PlaceBelow(saturn, JD, earth).latitude, 0, 0.2);
}

TEST_F(BodiesTest, MoonKeepsItsFaceToTheEarth) {
    SolarObject& moon = Body("Moon");
    for (double JD = 2451545; JD < 2451545 + 400; JD += 5) {
        const LonLat middle =
            Standpoint::PlaceBelow(moon, JD, Standpoint::Towards(moon, JD, Body("Earth")));
        // The Moon's librations reach about 8 degrees in longitude and 7 in latitude, together
        // somewhat less than 11. The 400 days cover more than a year of them.
        EXPECT_LT(std::hypot(middle.longitude, middle.latitude), 11) << JD;
    }
}

TEST_F(BodiesTest, NoonComesWithinADay) {
    struct Case {
        const char* body;
        double day;  // from noon to noon
    };
    for (const auto& [name, day] :
         {Case{"Earth", 1}, Case{"Mars", 1.0275}, Case{"Venus", 116.75}, Case{"Moon", 29.53}}) {
        SolarObject& body = Body(name);
        for (const double longitude : {-170.0, 0.0, 300.0}) {
            const double noon = Standpoint::NextNoon(body, 2460000, longitude);
            // The remainder makes longitudes that differ by whole turns equal: a Sun at -60 fits
            // the 300 asked for, as -360 becomes 0.
            EXPECT_NEAR(std::remainder(Standpoint::SunPlace(body, noon).longitude - longitude, 360),
                        0, 0.01)
                << name;
            EXPECT_GE(noon, 2460000 - 1e-6) << name;
            // Solar days vary in length, hence 3 percent more than the mean: 30.4 days for the
            // Moon.
            EXPECT_LE(noon, 2460000 + day * 1.03) << name;
        }
    }
}

TEST_F(BodiesTest, MoonDarkensMexicoInApril2024) {
    const char* date = "2024-04-08T18:17";
    const auto eclipse = FindEclipse(Body("Moon"), Body("Earth"), Astronomy::ParseDate(date));
    // An eclipse can be found without an axis, when the middle of the shadow misses the globe; the
    // place below needs one.
    ASSERT_TRUE(eclipse && eclipse->axis);
    EXPECT_NEAR(eclipse->axis->latitude, 25.3, 3);
    EXPECT_NEAR(eclipse->axis->longitude, -104.1, 3);

    Show("Earth", date, {-104, 25});
    // Only 5 by 5 pixels, to stay within the dark middle of the shadow.
    const float shadow = Light(MeanOver(*eclipse->axis, 2));
    EXPECT_LT(shadow, 0.2f * Light(MeanOver({-81.5, 28})));  // Florida
}

TEST_F(BodiesTest, CitiesShineAtNight) {
    Show("Earth", "2024-03-20T21:30", {12, 38});
    // At longitude 9 it is about ten in the evening. The towns of southern Germany are compared
    // with the Sahara at nearly the same longitude, so both are equally deep in the night.
    EXPECT_GT(Light(MeanOver({9, 48}, 10)), 3 * Light(MeanOver({10, 22}, 10)));
}

TEST_F(BodiesTest, PolarLightsLieAroundTheMagneticPoleByNight) {
    const LonLat oval{-72.7, 59}, pole{-72.7, 80.7};
    // The same view is drawn with and without the aurora. The difference in green is the aurora's
    // own light, whatever ground or city lies below.
    const auto lightAt = [&](const LonLat& place, const char* date) {
        constexpr int Reach = 12;
        Show("Earth", date, place);
        const float with = MeanOver(place, Reach).g;
        scene->BodyNode().surfaceBody->GetSurface("Aurora")->GetNode()->SetActive(false);
        picture = Draw();
        return with - MeanOver(place, Reach).g;
    };
    // At 72.7 degrees west, 05:00 is about midnight and 17:00 about noon. The oval must glow in
    // the first case only, and its middle, nearer to the pole, must stay dark even then.
    EXPECT_GT(lightAt(oval, "2024-12-21T05:00"), 0.03f);
    EXPECT_NEAR(lightAt(pole, "2024-12-21T05:00"), 0, 0.005);
    EXPECT_NEAR(lightAt(oval, "2024-06-21T17:00"), 0, 0.005);
}

TEST_F(BodiesTest, SunIsDarkerAndRedderTowardsItsEdge) {
    Show("Sun", "2026-03-01", {0, 0});
    const auto ring = [&](float radius) {  // In pixels; the disc has 144.
        Color sum{0, 0, 0, 0};
        // Twelve places, 30 degrees apart, so that a single spot counts for little. The sum isn't
        // divided, as only ratios of two such rings are used.
        for (int i = 0; i < 12; ++i) {
            const float angle = float(i) * 0.5236f;
            sum = sum + MeanAt({320 + radius * std::cos(angle), 180 + radius * std::sin(angle)});
        }
        return sum;
    };
    // These are 0.21 and 0.94 of the radius. The squares around the outer places reach to about
    // 142 pixels and so stay on the disc.
    const Color middle = ring(30), edge = ring(136);
    EXPECT_LT(Light(edge), 0.85f * Light(middle));
    EXPECT_LT(edge.g / edge.r, 0.85f * middle.g / middle.r);
}

TEST_F(BodiesTest, SaturnsRingsHaveTheirGap) {
    const double JD = Astronomy::ParseDate("2017-10-15T00:00");
    const double east = Standpoint::SunPlace(Body("Saturn"), JD).longitude;
    Show("Saturn", "2017-10-15T00:00", {east + 15, 60}, 0.4);
    // In the ring plane, to the side of the globe: radii in km
    const Vector3D side = Standpoint::Above(Body("Saturn"), JD, {east + 15 - 90, 0});
    const auto ring = [&](double km) {
        // The scene's unit is the Earth's radius of 6371 km, so 119900 km become 18.8. The screen
        // point counts from below, MeanAt from above.
        const Engine::Vector3 pixel =
            scene->Camera().WorldToScreenPoint(Engine::Vector3(side * (km / 6371)));
        return Light(MeanAt({pixel.x, 360 - pixel.y}, 0));
    };
    // The first radius lies in the Cassini Division, the others in the B ring within it and the A
    // ring outside. Single pixels are read, as the gap is narrow.
    const float gap = ring(119900), inner = ring(108000), outer = ring(129000);
    EXPECT_LT(gap, 0.6f * outer);
    EXPECT_LT(outer, inner);
}

TEST_F(BodiesTest, TitanWearsABlueHaze) {
    const LonLat sun = Standpoint::SunPlace(Body("Titan"), Astronomy::ParseDate("2010-01-01"));
    // From 90 degrees east of the place below the Sun, the left half of the disc is lit.
    Show("Titan", "2010-01-01", {sun.longitude + 90, 0});
    // The disc has a radius of 144 pixels, so 146 is just beyond the ground, on the lit side,
    // where only haze can shine.
    const Color ground = MeanAt({200, 180}), haze = MeanAt({320 - 146, 180}, 0);
    EXPECT_GT(Light(haze), 0.05f);
    EXPECT_GT(haze.b, haze.r);
    EXPECT_LT(ground.b, 0.6f * ground.r);
}

TEST_F(BodiesTest, GreatRedSpotIsRed) {
    SolarObject& jupiter = Body("Jupiter");
    const double noon = Standpoint::NextNoon(jupiter, 2451545, 0);
    Show("Jupiter", noon, Standpoint::Above(jupiter, noon, {0, -10}));
    const Color spot = MeanOver({0, -22}), zone = MeanOver({0, 2});
    // Red against blue, compared with the zone near the equator, so that the brightness of the
    // light cancels out.
    EXPECT_GT(spot.r / spot.b, 1.4f * zone.r / zone.b);
    for (const Engine::Vector2 corner : {Engine::Vector2{20, 20}, {620, 340}})
        EXPECT_EQ(Light(MeanAt(corner)), 0);
}

TEST_F(BodiesTest, StaysInSightBetweenPointAndSurface) {
    const double JD = 2451545;
    SolarObject& mars = Body("Mars");
    const Vector3D fromSun = Standpoint::Towards(mars, JD, *Objects::sun());
    scene.emplace(mars, JD);
    // The distance at which Mars is as many pixels high as the least size allowed for its surface.
    // The picture has 360 rows.
    const double limit = scene->DistanceToFill(mars.MinAllowablePixelSize() / 360.0);
    scene->LookFrom(fromSun, limit * 0.9);
    ASSERT_TRUE(scene->Prepare());
    int surfaces = 0, points = 0;
    for (int i = 0; i < 240; ++i) {
        // To and fro over the limit, faster and faster
        scene->LookFrom(fromSun, limit * (1 + 0.1 * std::sin(i * i * 0.001)));
        picture = Draw();
        // Every frame must show something in the middle; a gap while surface and point change
        // places would be a flicker.
        ASSERT_GT(Light(MeanAt({320, 180}, 1)), 0.2f) << "frame " << i;
        surfaces += scene->BodyNode().surfaceBody->GetNode()->ActiveSelf();
        points += scene->BodyNode().pointBody->GetNode()->ActiveSelf();
    }
    // Both must have been seen often, or the swings wouldn't have crossed the limit. The two
    // counts may overlap, so they needn't add up to 240.
    EXPECT_GT(surfaces, 50);
    EXPECT_GT(points, 50);
}

TEST_F(BodiesTest, AllBodiesInTurnLeaveNothingBehind) {
    // Without render targets: their pool keeps more or fewer, as the frames of loading fell.
    const auto things = [] {
        return Engine::Object::AliveCount() - Engine::RenderTarget::AliveCount();
    };
    int alive = 0;
    for (int round = 0; round < 3; ++round) {
        for (const char* name : {"Sun", "Mercury", "Venus", "Earth", "Moon", "Mars", "Jupiter",
                                 "Saturn", "Uranus", "Neptune"}) {
            scene.reset();
            scene.emplace(Body(name), 2451545);
            // Each body is loaded completely before it goes, so that its textures and meshes are
            // really there to be left behind.
            ASSERT_TRUE(scene->Prepare()) << scene->WhatIsMissing();
            RunFrames(5);
        }
        scene.reset();
        // Gives what is released later than the scene itself some frames to go before the count.
        RunFrames(10);
        // The first round fills caches.
        if (round == 1)
            alive = things();
    }
    // A texture that was still on its way when its body left may arrive late.
    EXPECT_TRUE(StepUntil([&] { return things() <= alive; })) << things() - alive << " too many";
}

TEST_F(BodiesTest, MoonStaysWholeBeforeAnOpenedEarth) {
    // When it stands over the middle of the opening, seen from behind it.
    constexpr double Opening = -90;
    SolarObject &earth = Body("Earth"), &moon = Body("Moon");
    double JD = 2460000;
    const auto towardsMoon = [&] { return Standpoint::Towards(earth, JD, moon); };
    // A step is 7.2 minutes, in which the Earth turns by 1.8 degrees. The window is 6 degrees
    // wide, so no step can jump over it.
    while (std::abs(Standpoint::PlaceBelow(earth, JD, towardsMoon()).longitude - Opening) > 3)
        JD += 0.005;
    constexpr double Fill = 0.8, Behind = 150;  // Earth radii
    scene.emplace(earth, JD);
    // Half the picture's height must be 1 / 0.8 = 1.25 Earth radii at the Earth's distance. Seen
    // from 150 radii this makes an angle of nearly one degree.
    scene->Viewer().fieldOfView = float(2 * std::atan(1 / (Behind * Fill)) * 180 / 3.14159);
    // The Moon is about 60 Earth radii away, so from 150 it stands between the camera and the
    // Earth.
    scene->LookFrom(towardsMoon(), Behind);
    ASSERT_TRUE(scene->Prepare()) << scene->WhatIsMissing();
    picture = scene->Take();
    // The second place is 82 pixels from the middle: outside the Moon, whose radius is about 65
    // here, and within the Earth's 144.
    const Engine::Vector2 middle{320, 180}, beside = middle + Engine::Vector2{80, 20};
    const Color moonBefore = MeanAt(middle), earthBefore = MeanAt(beside);

    ASSERT_TRUE(scene->Open(1));
    picture = scene->Take();
    EXPECT_NEAR(Light(MeanAt(middle)), Light(moonBefore), 0.01f);
    const Color mantle = MeanAt(beside);
    EXPECT_GT(mantle.r, 2 * mantle.b) << "glowing rock";
    // The same pixels weren't so red before, so the glow comes from the opening and not from the
    // ground that was there.
    EXPECT_LT(earthBefore.r, 2 * earthBefore.b);
}

}  // namespace Corvane::Sky
