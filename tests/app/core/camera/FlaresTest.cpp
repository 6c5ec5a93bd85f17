/*
 * Checks how strong and how large the flares around a bright body are, and when they fade. The
 * fixture sets up a camera at the origin, a Sun straight ahead and one flare sprite, then reports
 * the body as drawn by that camera. Tests move or hide things, step the runtime and read the
 * opacity from the material, so the frames of successive calls add up.
 */
#include "app/core/camera/Flares.h"

#include <gtest/gtest.h>

#include "app/core/state/States.h"
#include "engine/render/Camera.h"
#include "engine/scene/HitSphere.h"
#include "engine/scene/Node.h"
#include "tests/sky/model/SkyInTest.h"

namespace Corvane::Kelvara2 {

using Engine::Node;

/// A bright body 15,500 units before a camera that has drawn it.
class FlaresTest : public testing::Test {
public:
    FlaresTest() {
        Node* eye = Node::Create("Camera");
        camera = eye->Add<Engine::Camera>();
        camera->SetFar(1e6f);
        sun = Node::Create("Sun");
        sun->SetPosition({0, 0, 15500});
        // The node sleeps until the body and the sprite are assigned, so that Flares starts with
        // both in place.
        sun->SetActive(false);
        body = sun->Add<Sky::BaseBody>();
        flares = sun->Add<Flares>();
        flares->baseBody = body;
        const auto picture =
            Engine::Make<Engine::Texture2D>(4, 4, Engine::TextureFormat::RGB24, false);
        flares->items.resize(1);
        flares->items[0].sprite = Engine::Make<Engine::Sprite>(picture, Engine::Rect{0, 0, 4, 4});
        sun->SetActive(true);
        sky.runtime.Step();
        Sky::BaseBody::WillRenderInfo seen;
        seen.cameraId = camera->InstanceId();
        // Raised by hand, since no real surface is drawn here; the camera's id tells which camera
        // saw the body.
        body->RaiseMainSurfaceWillRender(seen);
    }
    float Opacity(int frames) {
        for (int i = 0; i < frames; ++i)
            sky.runtime.Step();
        return sun->Get<Engine::MeshRenderer>()->SharedMaterial()->GetFloat("_Opacity");
    }
    static Engine::HitSphere& AddGlobe(float distance) {
        Node* globe = Node::Create("Globe");
        globe->SetPosition({0, 0, distance});
        auto* sphere = globe->Add<Engine::HitSphere>();
        sphere->Radius = 10;
        return *sphere;
    }

    // As a member it is ready before the constructor's body creates nodes, and it lasts as long as
    // the raw pointers below are used.
    Sky::SkyInTest sky{0.05};
    Engine::Camera* camera = nullptr;
    Node* sun = nullptr;
    Sky::BaseBody* body = nullptr;
    Flares* flares = nullptr;
};

TEST_F(FlaresTest, ChangeWithTheDistance) {
    struct Case {
        bool orrery;
        float distance, size, opacity;
    };
    for (const Case& c : {Case{false, 2500, 0.15f, 0}, Case{false, 15500, 0.225f, 0.19f},
                          Case{false, 5e7f, 0.1f, 0.15f}, Case{true, 11250, 0.175f, 0.15f},
                          Case{true, 1e6f, 0.1f, 0.15f}}) {
        // The mode has to be set before the lookup, because the same distance can lead to another
        // row in the orrery. The flag is static and is put back after the loop.
        States::isOrreryMode = c.orrery;
        const Flares::VisibilityInfo& row = flares->GetVisibilityInfoByDistance(c.distance);
        // The distance is used twice, first to choose the row and then to find the value within
        // it.
        EXPECT_NEAR(row.GetSize(c.distance), c.size, 1e-4) << c.distance;
        EXPECT_NEAR(row.GetOpacity(c.distance), c.opacity, 1e-4) << c.distance;
    }
    States::isOrreryMode = false;
}

TEST_F(FlaresTest, FadeWhenTheBodyIsHidden) {
    // The opacity for 15,500 units, as in the distance test above.
    constexpr float Full = 0.19f;
    EXPECT_NEAR(Opacity(8), Full, 1e-4);
    AddGlobe(20000);
    EXPECT_NEAR(Opacity(8), Full, 1e-4) << "a planet behind the Sun";

    Engine::HitSphere& moon = AddGlobe(500);
    // Three frames catch the fade halfway, between 0.01 and 0.18; eight more must bring it to
    // exactly zero.
    const float fading = Opacity(3);
    EXPECT_TRUE(fading > 0.01f && fading < Full - 0.01f) << fading;
    EXPECT_EQ(Opacity(8), 0);
    moon.GetNode()->SetActive(false);
    EXPECT_NEAR(Opacity(8), Full, 1e-4);

    // This is about 85 degrees away from the viewing direction, with nothing in front of the Sun.
    // Only its place outside the picture can dim it.
    sun->SetPosition({9000, 9000, 1000});
    EXPECT_EQ(Opacity(8), 0) << "beside the picture";
    flares->immediateFlares = true;
    EXPECT_GT(Opacity(1), 0) << "a halo reaches over the edges of a panorama's sides";
}

}  // namespace Corvane::Kelvara2
