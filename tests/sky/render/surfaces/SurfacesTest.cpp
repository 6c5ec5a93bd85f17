/*
 * Loads bodies at fixed dates and checks what their surface layers write into materials, renderers
 * and loaders. Show makes a BodyPicture with the body's layers ready, Layer and MaterialOf fetch
 * parts of it by name, and a test then reads them, often after calling an update method with
 * made-up view data. What these helpers return belongs to the current picture, so it has to be
 * fetched again after another Show. FlowPhase is tested without a body.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/scene/Node.h"
#include "sky/model/InfoState.h"
#include "sky/render/surfaces/AtmosphereSurface.h"
#include "sky/render/surfaces/EarthSurface.h"
#include "sky/render/surfaces/FlowPhase.h"
#include "sky/render/surfaces/RingSurface.h"
#include "sky/render/surfaces/SpriteSurface.h"
#include "sky/studio/BodyPicture.h"
#include "tests/sky/model/SkyInTest.h"

using namespace Corvane::Sky;
using Engine::Material;
using Engine::Vector3;
using Engine::Vector4;

namespace {

constexpr double EclipseJD = 2460409.261806;  // 8 April 2024, 18:17 UTC
constexpr double FullMoonJD = 2460424.5;      // 24 April 2024
constexpr double OpenRingsJD = 2458041.5;     // 15 October 2017

/// One body with all its layers, loaded.
class Surfaces : public testing::Test {
protected:
    // The new picture is built before the assignment drops the old one, so tests that show several
    // bodies reset picture_ first. A failed assertion leaves just Show; the test itself goes on.
    void Show(std::string_view tag, double JD) {
        picture_ = std::make_unique<BodyPicture>(SkyInTest::Body(tag), JD);
        ASSERT_TRUE(picture_->Prepare()) << picture_->WhatIsMissing();
    }

    BaseBody& Body() { return *picture_->BodyNode().surfaceBody; }

    template <class T>
    T& Layer(const std::string& name) {
        // The cast gives null both for an unknown name and for a layer of another type; the
        // exception then ends the test and tells the name.
        auto* layer = dynamic_cast<T*>(Body().GetSurface(name));
        if (!layer)
            throw std::runtime_error("no such layer: " + name);
        return *layer;
    }

    Material& MaterialOf(const std::string& name) {
        return *Layer<BaseSurface>(name).meshRenderer->SharedMaterial();
    }

    SkyInTest sky_{1 / 60.0};
    std::unique_ptr<BodyPicture> picture_;
};

void ExpectNear(const Vector4& found, const Vector4& expected) {
    EXPECT_NEAR(found.x, expected.x, 1e-4f);
    EXPECT_NEAR(found.y, expected.y, 1e-4f);
    EXPECT_NEAR(found.z, expected.z, 1e-4f);
    EXPECT_NEAR(found.w, expected.w, 1e-4f);
}

}  // namespace

TEST(FlowPhase, FadesEachSampleOutBeforeItJumps) {
    // The first phase runs from 0 to 0.5 in half a period and starts again, the second is 0.5
    // ahead, and the third number is 1 - 2 * first. Just before the jump at 5 the second has
    // reached 0.9999 while the third is down to 0.0002.
    ExpectNear(FlowPhase(2.5, 10), {0.25f, 0.75f, 0.5f, 0});
    ExpectNear(FlowPhase(5, 10), {0, 0.5f, 1, 0});
    ExpectNear(FlowPhase(4.999, 10), {0.4999f, 0.9999f, 0.0002f, 0});
    // A float could not hold the 2.5 beside 1e7, so the time has to be reduced as a double.
    ExpectNear(FlowPhase(1e7 + 2.5, 10), {0.25f, 0.75f, 0.5f, 0});
}

TEST_F(Surfaces, MoonThrowsItsShadowOnTheEarthOnlyFromBetween) {
    Show("Earth", EclipseJD);
    const Material& globe = MaterialOf("Earth");
    ASSERT_TRUE(globe.IsKeywordEnabled("SHADOW_1"));
    const float penumbra = globe.GetFloat("_Shadow1ShadowSize");
    EXPECT_NEAR(penumbra, 0.537f, 0.003f);
    EXPECT_NEAR(penumbra - globe.GetFloat("_Shadow1PenumbraSize"), 0.0145f, 0.002f);

    // Objects is shared, so the progress goes back to 0 before the next picture. UpdateMaterial is
    // called by hand, as no frame runs here.
    Objects::Instance().SetFakeSizeProgress(0.5f);
    Layer<EarthSurface>("Earth").UpdateMaterial();
    EXPECT_FALSE(globe.IsKeywordEnabled("SHADOW_1"));
    Objects::Instance().SetFakeSizeProgress(0);
    picture_.reset();

    Show("Earth", FullMoonJD);
    EXPECT_FALSE(MaterialOf("Earth").IsKeywordEnabled("SHADOW_1"));
    picture_.reset();
    // At full moon the Earth is the one nearer the Sun, so the same keyword is on for the Moon and
    // off for the Earth.
    Show("Moon", FullMoonJD);
    EXPECT_TRUE(MaterialOf("Moon").IsKeywordEnabled("SHADOW_1"));
}

TEST_F(Surfaces, LayersOfABodyShareTenQueueNumbers) {
    Show("Earth", EclipseJD);
    // Place 3 in the order gives 2000 + 3 * 10, and each layer adds its own offset: outer air 0,
    // globe 1, inner air 2, ring 3.
    Body().OnTransparentSort({3});
    EXPECT_EQ(MaterialOf("Earth").RenderQueue(), 2031);
    const auto& air = Layer<AtmosphereSurface>("EarthAtmosphere");
    EXPECT_EQ(air.outerMaterial->RenderQueue(), 2030);
    EXPECT_EQ(air.innerMaterial->RenderQueue(), 2032);
    picture_.reset();

    Show("Saturn", OpenRingsJD);
    Body().OnTransparentSort({3});
    EXPECT_EQ(MaterialOf("Saturn").RenderQueue(), 2031);
    EXPECT_EQ(MaterialOf("Ring").RenderQueue(), 2033);
}

TEST_F(Surfaces, MeshesAndMapsComeFromTheFoldersOfTheirKind) {
    // Mesh and map folders are chosen apart: Moon and Mars share one mesh but not their maps, and
    // the ring has a map folder of its own.
    const struct {
        const char *tag, *layer, *mesh, *maps;
    } cases[] = {{"Moon", "Moon", "Planets/Default", "Moons/Moon"},
                 {"Phobos", "Solid", "Moons/Phobos", "Moons/Phobos"},
                 {"Mars", "Mars", "Planets/Default", "Planets/Mars"},
                 {"Saturn", "Saturn", "Planets/Saturn", "Planets/Saturn"},
                 {"Saturn", "Ring", "Planets/SaturnRings", "PlanetRings/Saturn"}};
    for (const auto& c : cases) {
        Show(c.tag, OpenRingsJD);
        const auto& loader = *Layer<SolidSurface>(c.layer).lodLoader();
        EXPECT_EQ(loader.meshPath, c.mesh);
        EXPECT_EQ(loader.texturesPath, c.maps);
        picture_.reset();
    }
}

TEST_F(Surfaces, ShadowsDeepenWhenABodyFillsTheScreen) {
    Show("Moon", FullMoonJD);
    auto& moon = Layer<SolidSurface>("Moon");
    const double fill = InfoState::InfoScreenGap() / picture_->Viewer().UniversalTan();
    const double radius = SkyInTest::Body("Moon").baseObject->Radius;
    // Between sizes 1 and 7 the shadow rises evenly from 0.2 to 0.5, and it stays level outside:
    // size 4 is halfway, 0.35.
    const std::pair<double, float> cases[] = {
        {0.3, 0.2f}, {1, 0.2f}, {4, 0.35f}, {7, 0.5f}, {50, 0.5f}};
    for (const auto& [size, expected] : cases) {
        // Seen this many times as large as the screen.
        moon.UpdateShadowIntensity(*SkyInTest::Body("Moon").baseObject,
                                   Vector3{0, 0, static_cast<float>(radius * fill / size)});
        EXPECT_NEAR(moon.Shadow(), expected, 1e-3f) << size;
        ExpectNear(MaterialOf("Moon").GetVector("_ShadowIntensity"),
                   {expected, 1 - expected, 0, 0});
    }
}

TEST_F(Surfaces, CityLightsComeUpAsTheEarthGrows) {
    Show("Earth", EclipseJD);
    // The share is (size - 0.1) / 0.35, held between 0 and 1, and goes to w. The colour grows with
    // its fourth root: 1/16 gives 0.5, so 4, 2, 1 becomes 2, 1, 0.5.
    const std::pair<float, Vector4> cases[] = {{0.05f, {0, 0, 0, 0}},
                                               {0.1f, {0, 0, 0, 0}},
                                               {0.1f + 0.35f / 16, {2, 1, 0.5f, 1 / 16.0f}},
                                               {0.45f, {4, 2, 1, 1}},
                                               {3, {4, 2, 1, 1}}};
    for (const auto& [size, expected] : cases) {
        BaseBody::WillRenderInfo info;
        info.verticalScreenSize = size;
        Layer<EarthSurface>("Earth").OnMainSurfaceWillRender(info);
        ExpectNear(MaterialOf("Earth").GetVector("_NightColor"), expected);
    }
}

TEST_F(Surfaces, AirFadesWithDistanceAndKnowsWhetherTheCameraIsInIt) {
    Show("Earth", EclipseJD);
    auto& air = Layer<AtmosphereSurface>("EarthAtmosphere");
    // The fade is (size - 0.1) / 0.35 up to 1, so 0.275 gives 0.5. Whether the camera is outside
    // goes by the distance, with the border between 1.03 and 1.04.
    const struct {
        float distance, size, fade;
        bool outside;
    } cases[] = {{1.01f, 3, 1, false},
                 {1.03f, 3, 1, false},
                 {1.04f, 0.45f, 1, true},
                 {9, 0.275f, 0.5f, true},
                 {50, 0.1f, 0, true}};
    for (const auto& c : cases) {
        BaseBody::WillRenderInfo info;
        info.localDistance = c.distance;
        info.verticalScreenSize = c.size;
        info.worldCameraPosition = {0, 0, c.distance};
        air.OnMainSurfaceWillRender(info);
        EXPECT_NEAR(air.outerMaterial->GetFloat("_DistanceFade"), c.fade, 1e-4f);
        EXPECT_EQ(air.outerMaterial->IsKeywordEnabled("CAMERA_OUTSIDE"), c.outside) << c.distance;
        air.OnFrame();
        EXPECT_EQ(air.GetNode()->Get<Engine::MeshRenderer>()->Enabled(), c.fade > 0);
    }
    air.Fog = 1;
    air.OnMainSurfaceWillRender({});
    EXPECT_EQ(air.outerMaterial->GetFloat("_HorizonLengthRecip"), 0);
}

TEST_F(Surfaces, AirIsOneMoreMaterialOfTheGlobeWhileItLives) {
    Show("Earth", EclipseJD);
    auto& globe = Layer<EarthSurface>("Earth");
    auto& air = Layer<AtmosphereSurface>("EarthAtmosphere");
    globe.LoadingComplete(3);
    // A second finished load must not add the air's material twice.
    globe.LoadingComplete(4);
    const auto& materials = globe.meshRenderer->SharedMaterials();
    ASSERT_EQ(materials.size(), 2u);
    EXPECT_EQ(materials[1], air.innerMaterial);
    Engine::DestroyNow(air.GetNode());
    EXPECT_EQ(globe.meshRenderer->SharedMaterials().size(), 1u);
}

TEST_F(Surfaces, PlanetsShadowOnTheRingIsAsLongAsTheSunIsLow) {
    Show("Saturn", OpenRingsJD);
    const double sun = Standpoint::SunPlace(SkyInTest::Body("Saturn"), OpenRingsJD).latitude;
    EXPECT_NEAR(sun, 26.7, 0.2);
    const Engine::Vector2 scale = MaterialOf("Ring").GetTextureScale("_ShadowTex");
    EXPECT_EQ(scale.x, 1);
    // Latitude 26.7 gives 0.503 * 1.5, about 0.75; a lower Sun gives a smaller scale.
    EXPECT_NEAR(scale.y, std::tan(sun * M_PI / 180) * 1.5, 0.01);
}

TEST_F(Surfaces, RingsReportAtOnceAndFadeAfterwards) {
    Show("Saturn", OpenRingsJD);
    auto& ring = Layer<RingSurface>("Ring");
    int reports = 0;
    ring.VisibilityChangeFinished = [&] { ++reports; };
    ring.Hide();
    // The report comes with Hide itself, while the node is still active; the node goes off only
    // when the fade has ended.
    EXPECT_EQ(reports, 1);
    EXPECT_TRUE(ring.GetNode()->ActiveSelf());
    sky_.runtime.Step();
    const float faded = MaterialOf("Ring").MainColor().a;
    EXPECT_LT(faded, 1);
    // Shown again on its way, it goes on from where it is.
    ring.Show();
    EXPECT_EQ(reports, 2);
    EXPECT_EQ(ring.anim.Current(), ring.anim.src);

    ring.Hide();
    for (int i = 0; i < 60 && ring.GetNode()->ActiveSelf(); ++i)
        sky_.runtime.Step();
    EXPECT_FALSE(ring.GetNode()->ActiveSelf());
    EXPECT_EQ(reports, 3);
}
