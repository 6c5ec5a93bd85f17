/*
 * Checks the projection matrix that SkyCoreBase builds from the current viewer, and the errors
 * raised when a viewer or hook is missing. A SkyStandIn serves as the viewer while it exists; its
 * field of view and the screen size go into the matrix, so both are set before UpdateMatrix.
 */
#include "sky/model/SkyCoreBase.h"

#include <gtest/gtest.h>

#include "engine/core/Errors.h"
#include "engine/runtime/Screen.h"
#include "tests/sky/model/SkyInTest.h"

using namespace Corvane::Sky;
using Corvane::MathLib::Vector3D;
using Engine::Matrix4x4;

TEST(SkyCoreBase, MatrixPutsPointsOnTheScreen) {
    SkyInTest sky;
    SkyStandIn viewer;
    Engine::Screen::SetSize(400, 400);
    viewer.fieldOfView = 90;
    struct Case {
        Engine::Vector3 point, screen;
    };
    // The last two arguments below put depth 0 at distance 1 and depth 1 at 1 + 9 = 10. At
    // distance 2 the depth is 10/9 * (1 - 1/2) = 0.5556.
    const Case cases[] = {{{0, 0, 1}, {0, 0, 0}},
                          {{0, 0, 10}, {0, 0, 1}},
                          {{1, 0, 1}, {1, 0, 0}},
                          {{0, -2, 2}, {0, -1, 0.5556f}}};
    Matrix4x4 mvp;
    SkyCoreBase::UpdateMatrix(mvp, Vector3D::zero, Matrix4x4::Identity, 1, 9);
    for (const Case& c : cases) {
        const Engine::Vector3 screen = mvp.Project(c.point);
        EXPECT_NEAR(screen.x, c.screen.x, 1e-5);
        EXPECT_NEAR(screen.y, c.screen.y, 1e-5);
        EXPECT_NEAR(screen.z, c.screen.z, 1e-4);
    }
}

TEST(SkyCoreBase, NobodyUsesAViewerThatIsMissing) {
    const SkyInTest sky;
    EXPECT_FALSE(SkyCoreBase::Viewer());
    EXPECT_THROW(SkyCoreBase::Viewer()->ZeroPoint(), Engine::NullReferenceError);
}

TEST(SkyCoreBase, MatrixIsSteadyFarFromTheOrigin) {
    SkyInTest sky;
    SkyStandIn viewer;
    Engine::Screen::SetSize(400, 400);
    viewer.fieldOfView = 0.001f;
    // A light year from a body of one Earth radius.
    const double away = 1.485e9;
    Matrix4x4 mvp;
    for (int i = 0; i < 5; ++i) {
        // At this distance neighbouring float values are 128 apart, so steps of 0.001 survive only
        // if the observer's place is subtracted in double precision.
        const Vector3D observer{i * 0.001, 0, -away};
        SkyCoreBase::UpdateMatrix(mvp, observer, Matrix4x4::Identity, away / 2, away);
        const double expected = (1 - i * 0.001) / away / viewer.Tan();
        EXPECT_NEAR(mvp.Project({1, 0, 0}).x / expected, 1, 1e-4);
    }
}

TEST(SkyCoreBase, NamesAHookThatNobodyInstalled) {
    Engine::Runtime runtime;
    EXPECT_EQ(SkyCoreBase::Viewer(), nullptr);
    try {
        SkyCoreBase::NavigatorCenter();
        FAIL();
    } catch (const Engine::NullReferenceError& error) {
        // The message has to name the hook, so that one can tell which is not installed.
        EXPECT_NE(std::string(error.what()).find("GetNavigatorCenter"), std::string::npos);
    }
}
