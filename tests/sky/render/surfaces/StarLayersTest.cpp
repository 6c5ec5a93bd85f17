/*
 * Tests the layers that make up a star's look, and a few surface helpers that need no body. The
 * fixture builds the Sun's body and AddLayer hangs surfaces on it; a test then sends render
 * information through the body, or steps the runtime, and reads materials, meshes or the state of
 * a fade. Tests without the fixture call plain functions or work on a detached node, which they
 * destroy themselves. The corona's plane mesh is static, so layers share it.
 */
#include <gtest/gtest.h>

#include "engine/render/Camera.h"
#include "engine/render/Mesh.h"
#include "engine/scene/Node.h"
#include "foundation/threads/Dispatcher.h"
#include "sky/render/bodies/SolarBody.h"
#include "sky/render/bodies/SolarBodyProvider.h"
#include "sky/render/stars/StarLevel.h"
#include "sky/render/surfaces/AuroraSurface.h"
#include "sky/render/surfaces/CloudsSurface.h"
#include "sky/render/surfaces/CoronaSurface.h"
#include "sky/render/surfaces/HaloSurface.h"
#include "sky/render/surfaces/StarSunSurface.h"
#include "sky/render/surfaces/StarSurface.h"
#include "sky/render/surfaces/SunSurface.h"
#include "sky/studio/BodyViewer.h"
#include "tests/sky/model/SkyInTest.h"

using namespace Corvane::Sky;
using Engine::Vector2;
using Engine::Vector3;

namespace {

/// The Sun's body without a template: layers are put on it by hand.
class StarLayers : public testing::Test {
protected:
    StarLayers() {
        Corvane::Dispatcher::Instance();
        viewer_.Show(2451545);
        viewer_.Stand({0, 0, -1000}, {});
        node_ = Engine::Node::Create("Sun");
        body_ = node_->Add<SolarBody>();
        body_->Init(&sun_, std::make_shared<SolarBodyProvider>(sun_), nullptr);
    }

    template <class T>
    T& AddLayer() {
        // The node is inactive while the surface gets its body, so it becomes active only with
        // Init done.
        Engine::Node* layer = Engine::Node::Create("Layer", node_);
        layer->SetActive(false);
        T* surface = layer->Add<T>();
        surface->Init(body_);
        layer->SetActive(true);
        return *surface;
    }

    SkyInTest sky_{1 / 60.0};
    SolarObject& sun_ = SkyInTest::Body("Sun");
    BodyViewer viewer_{sun_};
    Engine::Node* node_;
    SolarBody* body_;
};

}  // namespace

TEST_F(StarLayers, GrowTogetherWhenTheStarIsTiny) {
    auto& corona = AddLayer<CoronaSurface>();
    auto& halo = AddLayer<HaloSurface>();
    // The factor is 0.015 / size: 0.0075 gives 2 and 0.01 gives 1.5. From 0.015 on it would be 1
    // or less, so the keyword is off, which 0 stands for here.
    const std::pair<float, float> cases[] = {{0.0075f, 2}, {0.01f, 1.5f}, {0.015f, 0}, {3, 0}};
    for (const auto& [size, factor] : cases) {
        BaseBody::WillRenderInfo info;
        info.verticalScreenSize = size;
        info.worldCameraPosition = {0, 0, -10};
        body_->RaiseMainSurfaceWillRender(info);
        for (const auto& material : {corona.planesMaterial, halo.planesMaterial}) {
            EXPECT_EQ(material->IsKeywordEnabled("FAKE_DISTANCE"), factor > 0) << size;
            if (factor > 0) {
                EXPECT_FLOAT_EQ(material->GetFloat("_FakeDistance"), factor);
            }
        }
    }
}

TEST_F(StarLayers, AreNoLargerThanTheStarWhenOnlyTheyAreInView) {
    auto& corona = AddLayer<CoronaSurface>();
    auto& halo = AddLayer<HaloSurface>();
    corona.ringMesh = CoronaSurface::planeMesh();
    BaseBody::WillRenderInfo fromAfar;
    // A size far below 0.015 leaves FAKE_DISTANCE on in both materials. OnWillRender, called for a
    // camera five units away, must switch it off again.
    fromAfar.verticalScreenSize = 1e-6f;
    body_->RaiseMainSurfaceWillRender(fromAfar);
    auto* camera = Engine::Node::Create("Camera")->Add<Engine::Camera>();
    camera->GetNode()->SetPosition(node_->Position() + Vector3{0, 0, -5});
    corona.OnWillRender(*camera);
    halo.OnWillRender(*camera);
    for (const auto& material : {corona.planesMaterial, halo.planesMaterial})
        EXPECT_FALSE(material->IsKeywordEnabled("FAKE_DISTANCE"));
}

TEST_F(StarLayers, ReportWhenTheirFadeEnds) {
    auto& halo = AddLayer<HaloSurface>();
    int reports = 0;
    halo.VisibilityChangeFinished = [&] { ++reports; };
    halo.Show();
    EXPECT_EQ(reports, 1) << "shown already";
    halo.Hide();
    // Five steps of 1/60 s end before the fade does; the 30 further down are enough for it. An
    // interrupted Hide sends no report of its own, so the next Show brings the count to 2, not 3.
    for (int i = 0; i < 5; ++i)
        sky_.runtime.Step();
    EXPECT_EQ(reports, 1);
    const float faded = halo.alphaAnim.Current();
    EXPECT_LT(faded, 1);
    halo.Show();
    EXPECT_EQ(halo.alphaAnim.Current(), faded) << "no jump";
    for (int i = 0; i < 30; ++i)
        sky_.runtime.Step();
    EXPECT_EQ(reports, 2);
    halo.Hide();
    for (int i = 0; i < 30; ++i)
        sky_.runtime.Step();
    EXPECT_EQ(reports, 3);
    EXPECT_FALSE(halo.GetNode()->ActiveSelf());
}

TEST_F(StarLayers, FirstCoronaMakesThePlanesForAll) {
    auto& first = AddLayer<CoronaSurface>();
    EXPECT_EQ(first.PlaneCount, 20);
    EXPECT_EQ(CoronaSurface::planeMesh()->VertexCount(), 80);
    // A copy, to compare with what CreateMesh makes below. Each of the 20 planes has four corners
    // of its own, hence 80 vertices.
    const std::vector<Vector3> planes = CoronaSurface::planeMesh()->Vertices();
    auto& second = AddLayer<CoronaSurface>();
    EXPECT_EQ(second.meshFilter->SharedMesh(), first.meshFilter->SharedMesh());
    // The directions depend on the seed alone.
    first.CreateMesh();
    EXPECT_EQ(CoronaSurface::planeMesh()->Vertices(), planes);
}

TEST_F(StarLayers, SunFromAfarIsTheLastStarOfTheAtlas) {
    auto& star = AddLayer<StarSunSurface>();
    EXPECT_EQ(star.meshFilter->SharedMesh()->Uv()[0].x, 0.5f);
    const Vector2 expected[] = {{0.5f, 0}, {0.5f, 0.25f}, {1, 0}, {1, 0.25f}};
    for (int i = 0; i < 4; ++i)
        EXPECT_LT(Vector2::Distance(star.meshFilter->SharedMesh()->Uv()[i], expected[i]), 1e-6f);
    star.minMagnitude = 2;
    star.maxMagnitude = 4;
    // The results fit 1 + x * x times a magnitude between minimum and maximum. For 0.5 that is
    // 1.25 and halfway, 3; for 1.5 it is 3.25 and 4, as the magnitude stops at the maximum.
    EXPECT_FLOAT_EQ(star.RadiusScale(0.5f, 0), 1.25f * 3);
    EXPECT_FLOAT_EQ(star.RadiusScale(1.5f, 0), 3.25f * 4);
}

// Seen from the camera, the disc of the crown ends where the sphere's outline does.
TEST(SunSurface, CrownCoversTheOutline) {
    Engine::Node* crown = Engine::Node::CreateDetached("Crown");
    constexpr float Radius = 10, Shift = 4;
    for (const float distance : {15.0f, 40.0f, 1000.0f}) {
        SunSurface::PlaceObjectBeforeCamera(Radius, Shift, {0, 0, -distance}, distance, {}, *crown);
        // Tangent of the angle between the sphere's centre and its edge, where the line of sight
        // meets the radius at a right angle. At distance 15 it is 10 / sqrt(125), about 0.894.
        const float outline = Radius / std::sqrt(distance * distance - Radius * Radius);
        const float disc = Radius * crown->LocalScale().x / (distance + crown->LocalPosition().z);
        EXPECT_NEAR(disc, outline, 1e-4f) << distance;
    }
    SunSurface::PlaceObjectBeforeCamera(Radius, Shift, {}, 0, {}, *crown);
    EXPECT_LT(crown->LocalPosition().z, 0) << "a camera in the centre changes nothing";
    Engine::DestroyNow(crown);
}

TEST(StarLevel, FollowsTheSize) {
    // Size 0 has to be valid and gives the same level as 1; a size of 9999 gets no more than 960
    // does.
    const std::pair<int, int> cases[] = {{0, 0}, {1, 0}, {64, 1}, {240, 3}, {960, 4}, {9999, 4}};
    for (const auto& [size, level] : cases)
        EXPECT_EQ(StarLevel(size), level) << size;
}

TEST(StarSurface, TakesTheNextLowerShader) {
    EXPECT_EQ(StarSurface::ResourcesByLOD(3, {"a", "", "", ""}), "a");
    // LOD 9 lies past the four entries and ends at index 2; LOD 1 must not take that entry, as it
    // is higher.
    EXPECT_EQ(StarSurface::ResourcesByLOD(9, {"a", "", "c", ""}), "c");
    EXPECT_EQ(StarSurface::ResourcesByLOD(1, {"", "", "c", ""}), "");
}

TEST(CloudsSurface, CloudsGlowWarmlyAtNight) {
    Engine::Node* node = Engine::Node::CreateDetached("Clouds");
    auto* clouds = node->Add<CloudsSurface>();
    clouds->SetCloudsColor(Engine::Color::White);
    EXPECT_EQ(clouds->CloudsColor(), (Engine::Color{0.196f, 0.156f, 0.117f, 1}));
    Engine::DestroyNow(node);
}
