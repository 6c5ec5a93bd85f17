/*
 * Tests the camera's flight by itself, with a plain camera that takes over whatever the flight
 * tells it. SetAnimation queues legs, Start sets them going, and Frame then steps the clock, moves
 * the camera and updates the flight, until no legs are left. Each test makes its own camera with
 * its own runtime, so nothing carries over from one case to the next.
 */
#include "app/core/camera/CameraFlight.h"

#include <gtest/gtest.h>

#include "sky/model/Star.h"
#include "tests/sky/model/SkyInTest.h"

using namespace Corvane;
using namespace Corvane::Kelvara2;
using MathLib::QuaternionD;
using MathLib::Vector3D;
using Sky::SkyObject;

namespace {

constexpr float FrameTime = 0.02f;

/// A camera that only follows its flight. Objects stand still.
struct FollowingCamera : IFlyingCamera {
    // Earth and Mars are put 1000 apart along z and the star far off along x, so that the expected
    // places can be read off easily. The flight reports the end of a leg through flightUpdated;
    // the camera counts that and follows once more, or it would miss the leg's last position.
    FollowingCamera() : runtime(Options()) {
        Sky::Objects::Instance().FillSolarObjects();
        a = &Sky::SkyInTest::Body("Earth");
        b = &Sky::SkyInTest::Body("Mars");
        a->position = {0, 0, 0};
        b->position = {0, 0, 1000};
        star.position = {1e6, 0, 0};
        handler = flight.flightUpdated.Add([this] {
            ++ended;
            Follow();
        });
    }
    static Engine::Options Options() {
        Engine::Options options = Sky::SkyInTest::InUtc();
        options.frameTime = FrameTime;
        return options;
    }

    Vector3D CameraPosition() override { return position; }
    QuaternionD CameraRotation() override { return rotation; }
    QuaternionD CameraExtRotation() override { return extRotation; }
    double CameraDistance() const override { return distance; }
    bool IsJumping() const override { return isJumping; }

    // The position comes last, as it is worked out from the rotation and distance just taken over:
    // back from the point looked at, against the direction of view.
    void Follow() {
        distance = flight.LookDistance();
        rotation = flight.LookRotation();
        extRotation = flight.LookExtRotation();
        position = flight.LookPoint() - rotation * Vector3D::forward * distance;
    }
    // The camera follows what the flight worked out in the frame before, and the flight is updated
    // afterwards.
    void Frame() {
        runtime.Step();
        if (flight.IsFlying())
            Follow();
        flight.Update();
    }
    /// How many frames pass until nothing is left to fly.
    int FramesToEnd() {
        // The bound of 2000 frames, 40 s, ends the loop even if a leg is never finished.
        int frames = 0;
        for (; !flight.Legs().empty() && frames < 2000; ++frames)
            Frame();
        return frames;
    }

    // Comes before the flight and the objects' positions, since the catalogue is filled with the
    // runtime already in place.
    Engine::Runtime runtime;
    SkyObject *a, *b;
    Sky::Star star;
    Vector3D position{0, 0, -10};
    QuaternionD rotation, extRotation;
    double distance = 10;
    bool isJumping = false;
    int ended = 0;
    CameraFlight flight{*this};
    // Declared last and so destroyed first, before the flight it listens to.
    Engine::Subscription handler;
};

}  // namespace

// Distances worked out by hand from the curve 0.5 - 0.5·cos(πt), smoothed once more.
TEST(CameraFlight, OpensTheProgram) {
    FollowingCamera camera;
    // The float nearest to 5e10.
    camera.distance = 49999998976.0;
    camera.flight.SetAnimation(nullptr, camera.a, 582.69, {}, 3);
    camera.flight.Start();
    // Frames and distances. At 0.02 s a frame the 504 frames are 10.08 s. The distances fall from
    // 5e10 to 583, so they are compared by their ratio and not by their difference.
    const std::map<int, double> expected = {{50, 4.881e10}, {125, 2.547e10}, {200, 1.384e9},
                                            {252, 5e6},     {300, 4.898e6},  {400, 1.502e6},
                                            {450, 159632},  {490, 1244},     {504, 582.69}};
    for (int frame = 1; frame <= 504; ++frame) {
        camera.Frame();
        if (const auto found = expected.find(frame); found != expected.end()) {
            EXPECT_NEAR(camera.distance / found->second, 1, 5e-4) << frame;
        }
    }
    const QuaternionD end{0.27060, -0.65328, 0.27060, 0.65328};
    EXPECT_LT(QuaternionD::Angle(camera.rotation, end), 5e-3);
    EXPECT_FALSE(camera.flight.IsFlying());
}

TEST(CameraFlight, TakesAsLongAsItNeeds) {
    const QuaternionD halfTurn = QuaternionD::AngleAxis(std::numbers::pi, Vector3D::up);
    struct Case {
        const char* what;
        bool toOther;
        double distance;
        std::optional<QuaternionD> rotation;
        float expected;  // seconds
    };
    const Case cases[] = {{"to another object", true, 10, {}, 3},
                          {"nothing to do", false, 10, {}, 0},
                          {"four times the distance", false, 40, {}, 2},
                          {"half a turn", false, 10, halfTurn, 2},
                          {"never more than planned", false, 1e9, {}, 3}};
    for (const Case& c : cases) {
        FollowingCamera camera;
        camera.flight.SetAnimation(camera.a, c.toOther ? camera.b : camera.a, c.distance,
                                   c.rotation, 3);
        // The cast is needed because Legs gives constant access while FlightTime isn't a const
        // method. The time is asked before Start, while the leg is still in the queue.
        EXPECT_NEAR(const_cast<FlightData&>(camera.flight.Legs()[0]).FlightTime(), c.expected, 1e-4)
            << c.what;
        camera.flight.Start();
        camera.FramesToEnd();
        EXPECT_NEAR(camera.distance, c.distance, 1e-9) << c.what;
        // Even a flight with nothing to do reports its end, and does so once.
        EXPECT_EQ(camera.ended, 1) << c.what;
    }
}

TEST(CameraFlight, TouchesStars) {
    FollowingCamera camera;
    camera.flight.SetAnimation(camera.a, &camera.star, 500, {}, 1);
    camera.flight.SetAnimation(&camera.star, camera.b, 20, {}, 1);
    // A flight to a star first goes up to distance 1 and then out to the one wanted, and a flight
    // away touches it at 1 again. Two flights thus become four legs.
    const std::pair<SkyObject*, double> expected[] = {
        {&camera.star, 1}, {&camera.star, 500}, {&camera.star, 1}, {camera.b, 20}};
    ASSERT_EQ(camera.flight.Legs().size(), std::size(expected));
    for (size_t i = 0; i < std::size(expected); ++i) {
        EXPECT_EQ(camera.flight.Legs()[i].B, expected[i].first) << i;
        EXPECT_EQ(camera.flight.Legs()[i].DistanceB(), expected[i].second) << i;
    }
}

TEST(CameraFlight, JumpsInOneFrame) {
    FollowingCamera camera;
    camera.isJumping = true;
    bool actionRan = false;
    camera.flight.SetAnimation(camera.a, camera.a, 300, {}, 3);
    // Set between the two flights, so it belongs to the end of the first one. A jump must still
    // run it and report both ends.
    camera.flight.SetAnimationEndAction([&] { actionRan = true; });
    camera.flight.SetAnimation(camera.a, camera.b, 20, QuaternionD::identity, 3);
    camera.flight.Start();
    camera.Frame();
    EXPECT_TRUE(actionRan);
    EXPECT_EQ(camera.ended, 2);
    // Mars lies at z = 1000, and an unturned camera looks along z from 20 before it, thus from
    // 980.
    EXPECT_LT(Vector3D::Distance(camera.position, {0, 0, 980}), 1e-9);
}

// The floating origin goes by these.
TEST(CameraFlight, TellsWhatItNearsAndLeaves) {
    FollowingCamera camera;
    camera.flight.SetAnimation(camera.a, camera.b, 100, {}, 1);
    camera.flight.SetAnimation(camera.b, camera.a, 5, {}, 1);
    camera.flight.Start();
    camera.Frame();
    // On the first of two legs just the body left behind is told, on the last one just the goal.
    // Mars, the stop between them, is told in neither of these frames.
    EXPECT_EQ(camera.flight.FromObject(), camera.a);
    EXPECT_EQ(camera.flight.ToObject(), nullptr);
    while (camera.flight.Legs().size() > 1)
        camera.Frame();
    camera.Frame();
    EXPECT_EQ(camera.flight.FromObject(), nullptr);
    EXPECT_EQ(camera.flight.ToObject(), camera.a);
    // Stopping has to forget the goal at once, without another frame.
    camera.flight.StopAnimation();
    EXPECT_EQ(camera.flight.ToObject(), nullptr);
}
