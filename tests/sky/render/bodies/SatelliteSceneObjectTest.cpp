/*
 * Follows one satellite as it changes between a point and a model and leaves a trail. Make builds
 * the satellite and its scene object, Place puts the viewer where the model would be pixels_
 * large, and Step runs one frame. A test changes pixels_ or the selection and then steps, as
 * nothing follows before that. A model may take several frames to come, so the tests wait for it
 * with StepUntil.
 */
#include "sky/render/bodies/SatelliteSceneObject.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <cmath>

#include "engine/assets/Resources.h"
#include "engine/assets/Template.h"
#include "engine/runtime/Screen.h"
#include "engine/scene/Node.h"
#include "foundation/threads/Dispatcher.h"
#include "sky/model/PathManager.h"
#include "sky/model/TimeManager.h"
#include "sky/model/satellites/SatelliteSolarObject.h"
#include "sky/studio/BodyViewer.h"
#include "tests/sky/model/SkyInTest.h"
#include "tests/support/StepUntil.h"

namespace Corvane::Sky {

using MathLib::QuaternionD;
using MathLib::Vector3D;

namespace {

class Viewer : public BodyViewer {
public:
    using BodyViewer::BodyViewer;
    double TargetFov(SkyObject&) override { return FieldOfView(); }
};

class Satellite : public testing::Test {
protected:
    Satellite() {
        Dispatcher::Instance();
        viewer_.selected = nullptr;
        PathManager::Current().SatelliteModelPathPrefix = [] { return "Satellites"; };
        TimeManager::Instance().SetJDspeed(60 * TimeManager::NowSpeed);
        Make(25544);
    }

    void Make(int32_t number) {
        // The old node goes first, as it was created with a reference to the satellite that is
        // replaced next.
        if (node_)
            Engine::DestroyNow(node_->GetNode());
        satellite_ = std::make_unique<SatelliteSolarObject>(
            number, "Somebody",
            fmt::format("1 {}U 98067A   25325.00000000  .00000000  00000-0  00000-0 0  9997",
                        number),
            fmt::format("2 {}  51.6424 167.3949 0003646 226.6425  25.8849 15.54190080    08",
                        number));
        const auto original = Engine::Resources::Load<Engine::Template>("Templates/Sky/Satellite");
        node_ = Engine::Instantiate(original)->Get<SatelliteSceneObject>();
        // The satellite has its position and the viewer its place before Create is called.
        Place();
        node_->Create(*satellite_);
    }

    void Place() {
        const double JD = ShownJD();
        viewer_.Show(JD);
        satellite_->realPosition = satellite_->GetRealPosition(JD, Vector3D::zero);
        satellite_->position = satellite_->realPosition - viewer_.ZeroPoint();
        // So far away that its model is so many pixels large
        const double distance =
            SatelliteModelSurface::Radius * viewer_.Height() / viewer_.Tan() / pixels_;
        // Fewer pixels mean a greater distance: from 17 to 15 it grows by 17/15, about 1.13 times.
        viewer_.Stand(satellite_->position - Vector3D::forward * distance, QuaternionD());
    }
    // The clock moves first, then satellite and viewer follow to the new date, so that
    // UpdateVisibility judges the places of this frame.
    void Step() {
        TimeManager::Instance().Update();
        Place();
        node_->UpdateVisibility();
        Engine::Runtime::Current()->Step();
    }
    void Run(int frames) {
        for (int i = 0; i < frames; ++i)
            Step();
    }
    bool IsModel() const {
        // Each call also checks that exactly one of the two is active.
        EXPECT_NE(node_->model->GetNode()->ActiveSelf(), node_->point->GetNode()->ActiveSelf());
        return node_->model->GetNode()->ActiveSelf();
    }
    // The distance from the satellite to the farthest point of its tail, or 0 if the tail is
    // empty.
    double TailLength() const {
        double longest = 0;
        for (const auto& [slot, place] : node_->tailPath)
            longest = std::max(longest, Vector3D::Distance(place, satellite_->position));
        return longest;
    }

    SkyInTest sky_{1 / 60.0};
    Viewer viewer_{SkyInTest::Body("Earth")};
    // Has its value before the constructor's body runs, where Make already calls Place.
    double pixels_ = 15;
    std::unique_ptr<SatelliteSolarObject> satellite_;
    SatelliteSceneObject* node_ = nullptr;
};

}  // namespace

TEST_F(Satellite, BecomesAModelFromSixteenPixelsOnWhenThatHasCome) {
    Run(5);
    EXPECT_FALSE(IsModel());
    EXPECT_FALSE(node_->model->IsReady());
    pixels_ = 17;
    Step();
    // The model has yet to come, so the point stays, with its size of 8.
    EXPECT_EQ(satellite_->PixelSize, 8);
    ASSERT_TRUE(StepUntil([&] {
        Step();
        return IsModel();
    }));
    Step();
    EXPECT_NEAR(satellite_->PixelSize, 17, 0.1);
    pixels_ = 15;
    Run(2);
    EXPECT_FALSE(IsModel());
    // Once too small, the model is given up and not merely hidden.
    EXPECT_FALSE(node_->model->IsReady());
}

TEST_F(Satellite, WithoutAModelOfItsOwnItHasThatOfAllOthers) {
    Make(99991);
    pixels_ = 100;
    EXPECT_TRUE(StepUntil([&] {
        Step();
        return IsModel();
    }));
}

TEST_F(Satellite, ASelectedOneKeepsItsModelReady) {
    viewer_.selected = satellite_.get();
    ASSERT_TRUE(StepUntil([&] {
        Step();
        return node_->model->IsReady();
    }));
    // 15 pixels are too few to show the model, though it is ready.
    EXPECT_FALSE(IsModel());
    viewer_.selected = nullptr;
    Step();
    EXPECT_FALSE(node_->model->IsReady());
}

TEST_F(Satellite, LeavesATrailThatBeginsAnewAfterAPause) {
    Run(20);
    EXPECT_TRUE(node_->tail->GetNode()->ActiveSelf());
    const double length = TailLength();
    EXPECT_GT(length, 0);
    // Shortens the tail at once, without a frame in between.
    node_->OnPause(false);
    EXPECT_LT(TailLength(), length / 4);

    TimeManager::Instance().SetJDspeed(0);
    // With the clock at rest the trail is switched off.
    Run(2);
    EXPECT_FALSE(node_->tail->GetNode()->ActiveSelf());
}

}  // namespace Corvane::Sky
