/*
 * Follows the cloud of a nebula through loading, fading in, fading out and release. The fixture
 * sets up a sky, selects M42 and puts the scene object made from the nebula template on it; Open
 * then changes the shared InfoState, and Run or StepUntil steps the runtime so that the object can
 * react. The tests look at its fade, material and render texture, also when it is closed, unloaded
 * or destroyed before the loading is done.
 */
#include "sky/render/deepsky/TomographySceneObject.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/assets/Resources.h"
#include "engine/assets/Template.h"
#include "engine/core/Log.h"
#include "engine/runtime/DeviceProfile.h"
#include "engine/scene/Node.h"
#include "foundation/threads/Dispatcher.h"
#include "sky/model/DeepSpaceObject.h"
#include "sky/model/InfoState.h"
#include "sky/model/PathManager.h"
#include "sky/studio/BodyViewer.h"
#include "tests/sky/model/SkyInTest.h"
#include "tests/support/StepUntil.h"

namespace Corvane::Sky {

namespace {

constexpr double FrameTime = 0.1;

class Tomography : public testing::Test {
protected:
    explicit Tomography(int quality = 8) {
        Dispatcher::Instance();
        // Has to be set before the scene object is made and run, since the slow fixture differs
        // from this one in nothing but this number.
        Engine::DeviceProfile::Current().quality = quality;
        Objects::Instance().FillDeepSpaceObjects();
        viewer_.Show(2451545);
        const auto& all = Objects::Instance().deepSpaceObjects;
        // M42 must be among the objects filled in above, because the result of the search is
        // dereferenced directly.
        nebula_ = *std::ranges::find(all, "M42", &DeepSpaceObject::name);
        viewer_.selected = nebula_;
        const auto original = Engine::Resources::Load<Engine::Template>("Templates/Sky/Nebula");
        node_ = Engine::Instantiate(original)->Get<TomographySceneObject>();
        node_->dso = nebula_;
    }

    void Open(bool isOpen) {
        InfoState::Current().isInfoMode = isOpen;
        InfoState::Current().skyObject = nebula_;
    }
    // Adding 0.1 ten times gives slightly less than 1, so Run(1) takes 11 steps; Run(FrameTime)
    // takes exactly one.
    void Run(double seconds) {
        for (double t = 0; t < seconds; t += FrameTime)
            Engine::Runtime::Current()->Step();
    }
    bool IsCloudShown() const { return node_->infoBody->ActiveSelf(); }

    // Members are built in this order, so sky_ is there before viewer_ asks for the Earth, and it
    // outlives viewer_.
    SkyInTest sky_{FrameTime};
    BodyViewer viewer_{SkyInTest::Body("Earth")};
    DeepSpaceObject* nebula_;
    TomographySceneObject* node_;
};

class SlowTomography : public Tomography {
protected:
    SlowTomography() : Tomography(1) {}
};

}  // namespace

TEST_F(Tomography, FadesInWhilePeopleReadAndGivesAllBackAfterwards) {
    Run(1);
    EXPECT_FALSE(node_->lodMaterial);
    Open(true);
    // Waits for the cloud and not for a number of seconds, so the fade checks below count from the
    // moment it appears.
    ASSERT_TRUE(StepUntil([&] { return IsCloudShown(); }));
    EXPECT_LT(node_->fade, 0.2f);
    Run(1);
    // Half after about one second means that a whole fade takes about two.
    EXPECT_NEAR(node_->fade, 0.5f, 0.15f);
    Run(2);
    EXPECT_EQ(node_->fade, 1);

    Open(false);
    Run(1);
    EXPECT_NEAR(node_->fade, 0.5f, 0.1f);
    EXPECT_TRUE(IsCloudShown());
    Run(2);
    EXPECT_FALSE(IsCloudShown());
    // The material and the texture may go only once the fade has ended; a second earlier the cloud
    // was still shown.
    EXPECT_FALSE(node_->lodMaterial);
    EXPECT_FALSE(node_->renderTexture);
}

TEST_F(Tomography, OpenedAgainWhileItFadesItComesBack) {
    Open(true);
    ASSERT_TRUE(StepUntil([&] { return node_->fade == 1; }));
    Open(false);
    Run(1);
    Open(true);
    Run(3);
    EXPECT_TRUE(IsCloudShown());
    EXPECT_EQ(node_->fade, 1);
}

TEST_F(Tomography, WhatComesTooLateIsDropped) {
    Open(true);
    Run(FrameTime);
    // The test makes sense only if loading is still going on after one step.
    ASSERT_FALSE(node_->lodMaterial);
    Open(false);
    node_->GetNode()->SetActive(false);  // Its own frames would clear that up.
    Run(3);
    EXPECT_FALSE(node_->lodMaterial);
}

TEST_F(Tomography, OutOfViewItKeepsNothing) {
    Open(true);
    ASSERT_TRUE(StepUntil([&] { return node_->fade == 1; }));
    Open(false);
    // No frame runs after this call, so the release and the reset of fade must happen within it.
    node_->UnloadResources();
    EXPECT_FALSE(node_->lodMaterial);
    EXPECT_FALSE(node_->renderTexture);
    EXPECT_EQ(node_->fade, 0);
}

TEST_F(Tomography, WithoutItsSlicesThePictureStays) {
    // The new name leads the loading to a path without content, which logs two errors in either
    // order.
    nebula_->name = "M0";
    Engine::Log::Capture log;
    Open(true);
    Run(3);
    EXPECT_FALSE(node_->lodMaterial);
    EXPECT_FALSE(IsCloudShown());
    EXPECT_THAT(log.Texts(Engine::LogLevel::Error),
                testing::UnorderedElementsAre(testing::HasSubstr("DSO/Main/M0"),
                                              testing::HasSubstr("M0 has no usable slices")));
}

TEST_F(Tomography, AnObjectThatGoesLeavesNothingBehind) {
    Open(true);
    Run(FrameTime);
    Engine::DestroyNow(node_->GetNode());
    // Passes if the steps run through although the object was destroyed while its loading was
    // under way.
    Run(1);
}

TEST_F(SlowTomography, KeepsThePicture) {
    Open(true);
    Run(3);
    EXPECT_FALSE(node_->lodMaterial);
    EXPECT_FALSE(IsCloudShown());
}

}  // namespace Corvane::Sky
