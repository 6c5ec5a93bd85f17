/*
 * Plays the opening and closing of a planet's interior on a real picture of Mars, frame by frame.
 * Setting a surface mode adds the interior and starts its turn; clearing the mode turns it back
 * and then removes it. Meanwhile the globe's stencil comparison has to change at the right moment,
 * since it decides whether the globe covers the gap. Other tests interrupt the turn, take the
 * files away or unload them too early.
 */
#include "sky/render/surfaces/InteriorSurface.h"

#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "foundation/Utils.h"
#include "sky/model/PathManager.h"
#include "sky/render/bodies/SurfaceActionQueue.h"
#include "sky/studio/BodyPicture.h"
#include "tests/sky/model/SkyInTest.h"

using namespace Corvane::Sky;
using Engine::Vector3;

namespace {

class InteriorTest : public testing::Test {
protected:
    // How the globe's materials compare with the marks on the screen
    static constexpr int WhileOpen = 3, WhileClosed = 6;

    InteriorTest() {
        if (!picture_.Prepare())
            throw std::runtime_error(picture_.WhatIsMissing());
    }

    BaseBody& Body() { return *picture_.BodyNode().surfaceBody; }
    // Gives null once the layer is removed, which is how the tests notice the end of closing.
    // Opened() needs the layer to be there.
    InteriorSurface* Interior() {
        return dynamic_cast<InteriorSurface*>(Body().GetSurface("Interior"));
    }
    int GlobeComparison() {
        return Body().GetSurface("Mars")->meshRenderer->SharedMaterial()->GetInt(
            "_StencilInteriorComp");
    }
    /// Degrees by which the second half is turned.
    float Opened() { return Engine::Quaternion::Angle(Interior()->o2->LocalRotation(), {}); }
    void RunFor(double seconds) {
        // Matches the fixture's step of 1 / 60 s, so 0.3 s are 18 frames.
        for (int i = 0; i < int(seconds * 60); ++i)
            sky_.runtime.Step();
    }
    void SetMode(const std::string& mode) {
        Body().SetSurfaceMode(mode);
        RunFor(0.3);  // for its files
    }

    SkyInTest sky_{1 / 60.0};
    BodyPicture picture_{SkyInTest::Body("Mars"), 2460000};
};

}  // namespace

TEST_F(InteriorTest, OpensInTwoSecondsAndClosesAgain) {
    SetMode("InteriorMode");
    ASSERT_TRUE(Interior() && Interior()->HasModel());
    EXPECT_EQ(GlobeComparison(), WhileOpen);
    // Together with the wait in SetMode, 1.2 s have passed, so the half is still on its way. The
    // next wait brings it to 2.4 s, past the end.
    RunFor(0.9);
    EXPECT_GT(Opened(), 10);
    EXPECT_LT(Opened(), 90);
    RunFor(1.2);
    EXPECT_NEAR(Opened(), 100, 0.1f);
    EXPECT_TRUE(Body().actionQueue->IsIdle());

    SetMode("");
    RunFor(1);
    EXPECT_EQ(GlobeComparison(), WhileOpen) << "the globe may not appear before the gap is closed";
    RunFor(1.2);
    EXPECT_FALSE(Interior());
    EXPECT_EQ(GlobeComparison(), WhileClosed);
}

TEST_F(InteriorTest, TurnsBackWhereItStandsWhenItIsClosedWhileItOpens) {
    SetMode("InteriorMode");
    RunFor(0.8);
    const float before = Opened();
    std::vector<std::string> finished;
    const auto subscription = BaseBody::OnSurfaceChanged().Add(
        [&](BaseBody*, const std::string& name) { finished.push_back(name); });
    // Called directly, because the wait in SetMode would let the half move on before it is
    // compared. Two frames may change the angle only a little, which rules out a jump to either
    // end.
    Body().SetSurfaceMode("");
    sky_.runtime.Step();
    sky_.runtime.Step();
    EXPECT_NEAR(Opened(), before, 5);
    RunFor(2.5);
    EXPECT_FALSE(Interior());
    // The broken-off opening may not report an end of its own beside that of the closing.
    EXPECT_EQ(std::ranges::count(finished, "Interior"), 1);
    EXPECT_EQ(GlobeComparison(), WhileClosed);
}

TEST_F(InteriorTest, WithoutItsFilesShowsNothingAndHoldsNothingUp) {
    // Has to be replaced before the mode is set, as the path is needed when loading starts.
    PathManager::Current().InteriorSurfacePathPrefix = [] { return "Nowhere"; };
    const Engine::Log::Capture log;
    SetMode("InteriorMode");
    ASSERT_TRUE(Interior());
    EXPECT_TRUE(Body().IsReady());
    EXPECT_TRUE(Body().actionQueue->IsIdle());
    EXPECT_FALSE(Interior()->HasModel());
    EXPECT_FALSE(Interior()->GetNode()->ActiveSelf());
    EXPECT_EQ(GlobeComparison(), WhileClosed);
    // SetMode runs 18 frames, so a missing file is reported once and not again in each of them.
    EXPECT_EQ(log.Texts(Engine::LogLevel::Error).size(), 1u);
    SetMode("");
    EXPECT_FALSE(Interior());
}

TEST_F(InteriorTest, ForgetsAnswersThatComeAfterItWasUnloaded) {
    Body().EnableSurface("Interior", false);
    // No frame runs between loading and unloading, so the answers to the first request arrive when
    // nobody waits for them.
    Interior()->LoadResources();
    Interior()->UnloadResources();
    RunFor(1);  // the body asks again in each frame
    EXPECT_TRUE(Interior()->HasModel());
    EXPECT_TRUE(Interior()->o1->Get<Engine::MeshFilter>()->SharedMesh());
}

TEST_F(InteriorTest, KnowsWhereAPlaceOfTheModelStands) {
    SetMode("InteriorMode");
    const Vector3 place{0.3f, -0.5f, -0.7f};
    const Corvane::MathLib::Vector3D scene = Interior()->TransformPoint(place);
    // Model coordinates count in surface radii: this place has a length of about 0.91, so it lies
    // just below the surface.
    EXPECT_NEAR(scene.magnitude(), place.Length() * Body().bodyObject->SurfaceRadius(), 1e-5);
    EXPECT_LT((Interior()->InverseTransformPoint(scene) - place).Length(), 1e-5f);
    EXPECT_LT(Interior()->LocalPointToScreenCentered({}).Length(), 1e-2f);
}
