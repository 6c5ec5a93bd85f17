/*
 * Drives a body made of test layers through modes, fades and broken templates, and checks which
 * surfaces are open afterwards. SetSurfaceMode asks for a change, the frames run after it carry it
 * out, and LayerInTest::allReady can hold it up midway. BodyInTest brings the templates, the
 * runtime and the body, except where a test needs broken templates of its own. The last tests
 * cover the keyword lists of a surface and the scale of a PointBody.
 */
#include "sky/render/bodies/BaseBody.h"

#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "sky/render/bodies/PointBody.h"
#include "sky/render/bodies/SurfaceActionQueue.h"
#include "tests/sky/render/bodies/BodyInTest.h"

namespace Corvane::Sky {

const std::vector<std::string> Layers{"Earth", "EarthAtmosphere", "Aurora", "Ring"};

TEST(BaseBody, ModesOpenAndCloseSurfaces) {
    struct Case {
        const char* mode;
        const char* open;
    };
    // "HD" has no template here: it is left out, and the others open all the same.
    const Case cases[] = {{"AtlasMode", "Atlas Aurora Earth EarthAtmosphere Ring"},
                          {"InteriorMode", "Earth EarthAtmosphere Interior Ring"},
                          {"NoSuchMode", "Aurora Earth EarthAtmosphere Ring"},
                          {"InteriorMode", "Earth EarthAtmosphere Interior Ring"},
                          {"", "Aurora Earth EarthAtmosphere Ring"}};
    // One body goes through all the cases, so each begins with what the one before left open.
    // InteriorMode comes twice: first after the atlas, then after the base surfaces.
    BodyInTest test(Layers);
    for (const auto& [mode, open] : cases) {
        test.body->SetSurfaceMode(mode);
        test.RunFrames();
        EXPECT_EQ(test.Open(), open) << mode;
    }
}

TEST(BaseBody, OnlyTheEmptyModeDestroysWhatItCloses) {
    BodyInTest test({"Earth"});
    for (const char* mode : {"BaseMode", ""}) {
        test.body->SetSurfaceMode("AtlasMode");
        test.RunFrames();
        test.body->SetSurfaceMode(mode);
        test.RunFrames();
        EXPECT_EQ(test.Open(), "Earth");
        // True for "BaseMode" and false for the empty string, whose first character is the
        // terminator.
        EXPECT_EQ(test.body->HasSurface("Atlas"), *mode != 0) << mode;
    }
}

TEST(BaseBody, WhatWasCalledOffBeforeItOpenedIsDestroyedToo) {
    BodyInTest test({"Earth"});
    // Keeps Interior from opening, so the empty mode calls off a change that is still under way.
    LayerInTest::allReady = false;
    for (const char* mode : {"InteriorMode", ""}) {
        test.body->SetSurfaceMode(mode);
        test.RunFrames();
    }
    LayerInTest::allReady = true;
    test.RunFrames();
    EXPECT_EQ(test.Open(), "Earth");
    EXPECT_FALSE(test.body->HasSurface("Interior"));
}

TEST(BaseBody, AChangeWaitsForMissingMapsAndGoesOnWithThem) {
    BodyInTest test({"Earth", "Aurora"});
    test.body->SetSurfaceMode("InteriorMode");
    LayerInTest::allReady = false;
    test.RunFrames(3);
    // While the maps are missing nothing changes, and even Aurora, which this mode closes, stays
    // open.
    EXPECT_EQ(test.Open(), "Aurora Earth");

    // They get lost again between two surfaces of the same change.
    LayerInTest::allReady = true;
    // The change of Aurora makes all layers unready, so Interior stays closed for now.
    const auto subscription = BaseBody::OnSurfaceChanged().Add(
        [](BaseBody*, const std::string& name) { LayerInTest::allReady = name != "Aurora"; });
    test.RunFrames();
    EXPECT_EQ(test.Open(), "Earth");
    // Set by hand, as the subscriber is called only when a surface changes.
    LayerInTest::allReady = true;
    test.RunFrames();
    EXPECT_EQ(test.Open(), "Earth Interior");
}

TEST(BaseBody, FadesToTheExactEndAndTurnsRoundOnItsWay) {
    BodyInTest test({"Earth"});
    BaseBody& body = *test.body;
    body.SetOpacityState(false);
    test.RunFrames(3);  // of 0.1 s; a fade takes 0.5
    const float half = body.opacity();
    EXPECT_GT(half, 0);
    EXPECT_LT(half, 1);
    EXPECT_EQ(test.Layer("Earth").opacity, half);
    body.SetOpacityState(true);
    test.RunFrames(2);
    EXPECT_EQ(body.opacity(), 1);

    body.SetOpacityState(false);
    // Six frames last 0.6, longer than the fade, so the opacity has to stop at 0 and not run below
    // it.
    test.RunFrames(6);
    EXPECT_EQ(body.opacity(), 0);
    EXPECT_FALSE(body.OpacityState());
}

TEST(BaseBody, SurfacesKnowTheirBodyWhenTheyAreEnabled) {
    // Notes its body at the moment it is enabled; null would mean that it did not yet know one.
    struct Watcher : BaseSurface {
        void OnEnable() override { bodyAtEnable = baseBody; }
        BaseBody* bodyAtEnable = nullptr;
    };
    BodyInTest test({});
    auto* watcher = Engine::Node::Create("Watcher", test.body->GetNode())->Add<Watcher>();
    // Entered by hand, as the content folder has no template of this name.
    test.body->surfaces["Watcher"] = watcher;
    test.body->AddSurface("Watcher", true);
    EXPECT_EQ(watcher->bodyAtEnable, test.body);
}

TEST(BaseBody, ABrokenLayerIsLeftOut) {
    const std::string folder = "resources/Templates/Solar/Surface/";
    // One template names an unknown class and the other breaks off in the middle of its JSON. Each
    // costs its own layer and one error, and Earth is still created.
    const TemporaryContent content{
        {folder + "AuroraSurface.template.json",
         R"({"name": "Aurora", "components": [{"class": "No.Such.Class"}]})"},
        {folder + "HaloSurface.template.json", "{ \"name\": "},
        {folder + "EarthSurface.template.json",
         R"({"name": "Earth", "components": [{"class": "Test.Layer"}]})"}};
    const Engine::Runtime runtime;
    const Engine::Log::Capture log;
    auto* body = Engine::Node::Create("Body")->Add<BaseBody>();
    body->mainSurfaceNames = {"Aurora", "Halo", "Earth"};
    body->Init(nullptr, std::make_shared<ProviderInTest>(), nullptr);
    EXPECT_EQ(body->surfaces.size(), 1);
    EXPECT_TRUE(body->HasSurface("Earth"));
    EXPECT_EQ(log.Texts(Engine::LogLevel::Error).size(), 2);
}

TEST(BaseBody, WithoutSurfacesItIsReady) {
    BodyInTest test({});
    EXPECT_TRUE(test.body->IsReady());
    EXPECT_TRUE(test.body->EnabledFadeColor());
    // Interior counts as a main surface although the list of them is empty.
    EXPECT_TRUE(test.body->IsMainSurface("Interior"));
    const Engine::Log::Capture log;
    test.body->SurfaceActionFinished(nullptr);
    EXPECT_TRUE(log.Contains(Engine::LogLevel::Error, "surface action is NULL"));
}

TEST(BaseSurface, AKeywordIsInOneOfTheTwoLists) {
    BodyInTest test({"Earth"});
    LayerInTest& layer = test.Layer("Earth");
    const std::vector<std::string> none, one{"A"};
    // Disabling a keyword that was not enabled before leaves no trace in either list.
    layer.DisableKeyword("A");
    EXPECT_EQ(layer.keywordsOff, none);
    layer.EnableKeyword("A");
    layer.EnableKeyword("A");
    EXPECT_EQ(layer.keywordsOn, one);
    layer.DisableKeyword("A");
    EXPECT_EQ(layer.keywordsOn, none);
    EXPECT_EQ(layer.keywordsOff, one);
}

TEST(PointBody, FollowsItsRadius) {
    BodyInTest test({});
    auto* point = Engine::Node::Create("Point")->Add<PointBody>();
    point->Init(nullptr, test.provider, nullptr);
    // The repeated 2 covers a frame without a change, and the 3 shows that a later change is still
    // noticed.
    for (const double radius : {2.0, 2.0, 3.0}) {
        test.provider->radius = radius;
        test.RunFrames();
        EXPECT_EQ(point->GetNode()->LocalScale().x, radius);
    }
}

}  // namespace Corvane::Sky
