/*
 * Checks the star field without real catalogue files: the fixture writes an index of 32-bit
 * places, lets a fresh component read it, and the tests then ask for radii, stars and places. Two
 * further tests need no index. One drives the star trails through repeated calls until they
 * settle, the other splits a random star mesh into regions and compares the regions reported as
 * seen with the stars that really project into the view.
 */
#include "sky/render/stars/StarsScript.h"

#include <random>

#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"
#include "engine/scene/Node.h"
#include "sky/model/Star.h"
#include "sky/render/stars/SkyRegions.h"
#include "sky/render/stars/StarTrails.h"
#include "tests/sky/model/SkyInTest.h"
#include "tests/support/TemporaryFolder.h"

namespace Corvane::Sky {

class StarsScriptTest : public testing::Test {
public:
    /// A field without chunks, out of an index with these places.
    StarsScript& Field(const std::vector<int32_t>& places, size_t moreBytes = 0) {
        std::string bytes(reinterpret_cast<const char*>(places.data()), places.size() * 4);
        // Bytes that do not fill a whole 4-byte number imitate a file that was cut off or grew a
        // tail.
        bytes.append(moreBytes, 'x');
        Engine::Files::WriteAtomically(content_ / "data/catalogs/StarsIndex", bytes);
        // The content folder is switched only while the component is added, because the index is
        // read then. The file must be written before and the folders are reset after, so that
        // later loads do not look into the temporary folder.
        Engine::Application::SetFolders({.content = content_.Path()});
        auto* field = Engine::Node::Create("Stars")->Add<StarsScript>();
        Engine::Application::SetFolders({});
        return *field;
    }

    SkyInTest sky;

private:
    TemporaryFolder content_;
};

TEST_F(StarsScriptTest, RadiusFollowsBrightnessAndLayer) {
    struct Case {
        int chunk;
        float magnitude, scale, radius;
    };
    // With the component's own values
    const Case cases[] = {{0, 1, 0, 12},  {1, 1, 0, 12},       {2, 1, 0, 0},  {5, 1, 0, 0},
                          {0, 0, 0, 0},   {0, 0.5f, 0, 3.75f}, {0, 2, 0, 30}, {2, 0, 1, 116},
                          {3, 0, 1, 104}, {7, 0, 5, 104}};
    const StarsScript& field = Field({0});
    for (const auto& [chunk, magnitude, scale, radius] : cases)
        EXPECT_FLOAT_EQ(field.RadiusScale(chunk, magnitude, scale), radius)
            << chunk << ' ' << magnitude << ' ' << scale;
    EXPECT_EQ(StarsScript::FirstShaderRadius(1), 4);
    EXPECT_EQ(StarsScript::FirstShaderRadius(100), 32);
}

TEST_F(StarsScriptTest, DamagedIndexOnlyMakesStarsUnknown) {
    Star star;
    star.id = 1;
    // Ten bytes hold two numbers and a remainder. The remainder is ignored, and star 1 still
    // stands at place 1.
    EXPECT_EQ(Field({0, 1}, 2).GetStar(0, 1)->id, 1) << "two bytes more than two numbers";
    for (const int32_t place : {StarsScript::MostStars, -1}) {
        // The capture has to exist before Field() runs, since the error is logged while the index
        // loads.
        Engine::Log::Capture log;
        StarsScript& field = Field({0, place});
        EXPECT_TRUE(log.Contains(Engine::LogLevel::Error, "star 1: expected a place below 147456"));
        // Star 0 has a valid place, yet it is unknown too: one bad entry discards the whole index.
        EXPECT_EQ(field.GetStar(0, 0), nullptr);
        EXPECT_FALSE(field.PlaceOf(star));
        EXPECT_EQ(field.StarVisualRadius(star), 0);
    }
    EXPECT_FALSE(Field({0}).PlaceOf(star)) << "an index that is too short";
}

TEST_F(StarsScriptTest, TrailsSettleAndDisappear) {
    auto* trails = Engine::Node::Create("Trails")->Add<StarTrails>();
    trails->meshRenderer = trails->GetNode()->Add<Engine::MeshRenderer>();
    for (int i = 0; i < 300; ++i)
        trails->SetTailAngle(10);
    // A target of 10 ends at the limit with its sign turned, and exactly there, not just near it.
    EXPECT_EQ(trails->TailAngle(), -trails->maxTailAngle);
    EXPECT_TRUE(trails->GetNode()->ActiveSelf());
    trails->SetTailAngle(0);
    // One call covers a twentieth of the way to the target, so 95% of the angle is left and the
    // trails must stay visible.
    EXPECT_FLOAT_EQ(trails->TailAngle(), -0.95f * trails->maxTailAngle);
    EXPECT_TRUE(trails->GetNode()->ActiveSelf());
    for (int i = 0; i < 300; ++i)
        trails->SetTailAngle(0);
    // Shrinking by 5% a call alone would leave about 2e-7 of the angle after 300 calls, so the
    // exact 0 needs a last jump. Only then is the node switched off.
    EXPECT_EQ(trails->TailAngle(), 0);
    EXPECT_FALSE(trails->GetNode()->ActiveSelf());
}

TEST_F(StarsScriptTest, EveryStarThatTheCameraSeesIsDrawn) {
    std::mt19937 random(1);
    std::normal_distribution<float> any;
    std::vector<Engine::Vector3> stars(2000);
    std::vector<int> triangles;
    for (int i = 0; i < int(stars.size()); ++i) {
        // Three normally distributed coordinates have no preferred direction, so normalizing them
        // spreads the stars evenly over a sphere of radius 100.
        stars[i] = Engine::Vector3{any(random), any(random), any(random)}.Normalized() * 100;
        // Each star is a triangle with three equal corners. Split may move triangles between
        // submeshes, but their indices still lead back to the star.
        triangles.insert(triangles.end(), {i, i, i});
    }
    Engine::Mesh field;
    field.SetVertices(stars);
    field.SetTriangles(triangles);
    const float nearest = SkyRegions::Split(field);

    auto* camera = Engine::Node::Create("Camera")->Add<Engine::Camera>();
    Engine::Node* node = Engine::Node::Create("Stars");
    node->SetLocalRotation(Engine::Quaternion::Euler(20, 30, 40));
    int seenStars = 0, drawnStars = 0;
    for (int view = 0; view < 60; ++view) {
        camera->SetFieldOfView(view % 3 ? 40 : 100);
        // In the middle, then among the stars and outside
        const float away = view < 30 ? 1 : 80;
        camera->GetNode()->SetLocalPosition(Engine::Vector3{any(random), any(random), any(random)} *
                                            away);
        camera->GetNode()->SetLocalRotation(
            Engine::Quaternion::Euler(any(random) * 90, any(random) * 90, any(random) * 90));
        const uint64_t drawn = SkyRegions::SeenBy(*camera, *node, nearest, 0);
        for (int region = 0; region < field.SubMeshCount(); ++region)
            for (size_t i = 0; i < field.Triangles(region).size(); i += 3) {
                const auto place =
                    node->LocalToWorld().TransformPoint(stars[field.Triangles(region)[i]]);
                const Engine::Vector3 onScreen = camera->WorldToViewportPoint(place);
                const bool isSeen =
                    onScreen.z > 0 && Engine::Rect{0, 0, 1, 1}.Contains({onScreen.x, onScreen.y});
                const bool isDrawn = drawn >> region & 1;
                // The check has one direction: a region may be drawn for nothing, but a visible
                // star may not lie in a region that is left out.
                EXPECT_TRUE(isDrawn || !isSeen) << view << ' ' << region;
                seenStars += isSeen;
                drawnStars += isDrawn;
            }
    }
    // Without these two bounds the test would pass if no star came into view, or if each region
    // were always drawn.
    EXPECT_GT(seenStars, 1000);
    EXPECT_LT(drawnStars, seenStars * 4);
}

}  // namespace Corvane::Sky
