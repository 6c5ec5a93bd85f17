/*
 * Checks what is shown of the far sky, the constellation figures and deep sky objects, and how the
 * camera travels to it. The first test asks the rule for the figures' strength directly, with
 * made-up surroundings. The others open a scene at the Earth, turn or send the camera somewhere,
 * run frames until the sky has followed, and then ask the shared far sky object, the node tree or
 * the viewer. They flip a global switch for selectable stars and put it back on afterwards.
 */
#include "app/core/stars/FarSky.h"

#include <gtest/gtest.h>

#include "app/core/state/States.h"
#include "engine/scene/Node.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/Constellation.h"
#include "sky/model/DeepSpaceObject.h"
#include "tests/app/core/SceneInTest.h"

namespace Corvane::Kelvara2 {

using MathLib::Vector3D;
using Sky::Objects;

TEST(FarSky, FiguresDisturbNoPlanetAndFadeBeforeTheyAreWrong) {
    struct Case {
        const char* name;
        // Fields a case doesn't name keep their defaults, so a case states only what matters to
        // it. The cases that expect 1 without naming isOn rely on its being on by default.
        FarSky::Surroundings view;
        float shown;
    };
    // The sizes 0.35 and 0.36 enclose the limit beyond which a followed body hides the figures,
    // and standing on the ground lifts that limit. Distances count 23481 to the astronomical unit:
    // 2e6 is about 85 and 8e6 about 340. Halfway between these two, at 5e6, half the strength is
    // left.
    const Case cases[] = {
        {"beside the small Earth", {.followedSize = 0.35, .fromSun = 23481}, 1},
        {"behind a large planet", {.followedSize = 0.36, .fromSun = 23481}, 0},
        {"over the horizon of Mars", {.isOnGround = true, .followedSize = 0.5, .fromSun = 4e4}, 1},
        {"switched off", {.isOn = false, .fromSun = 23481}, 0},
        {"in the orrery", {.isOrrery = true, .fromSun = 23481}, 0},
        {"at 85 astronomical units", {.fromSun = 2e6}, 1},
        {"on the way out", {.fromSun = 5e6}, 0.5f},
        {"at 340 astronomical units", {.fromSun = 8e6}, 0},
        {"among the stars", {.fromSun = 5e7}, 0},
    };
    for (const Case& c : cases)
        EXPECT_FLOAT_EQ(FarSky::FiguresIn(c.view), c.shown) << c.name;
}

class FarSkyInSceneTest : public testing::Test {
public:
    FarSkyInSceneTest() {
        scene.Open();
        // From the Earth at Orion, the planet small in the middle
        SceneInTest::Select("Earth");
        scene.Arrive();
    }

    static Sky::SkyObject& Find(const char* tag) {
        return *Objects::Instance().SkyObjectByTag(tag);
    }
    static bool Has(const std::vector<Sky::SkyObject*>& shown, const char* tag) {
        // Compares addresses, so it has to be the very object the catalogue returns for the tag.
        return std::ranges::find(shown, &Find(tag)) != shown.end();
    }
    /// Looks from far outside the Earth past it.
    void LookTowards(const char* tag) {
        // The cast to a reference throws for an object that isn't a StaticObject, such as a planet
        // that moves.
        const Vector3D direction = dynamic_cast<Sky::StaticObject&>(Find(tag)).direction;
        // The greatest distance keeps the Earth small in the view, since a large followed body
        // would hide the figures.
        SceneInTest::Camera().FixCamera(SceneInTest::Camera().limits.MaxDistance,
                                        MathLib::QuaternionD::LookRotation(direction, Vector3D::up),
                                        true);
        scene.Frames(60);
    }
    void Select(const char* tag) {
        SceneInTest::Selection().SetSelectedObject(&Find(tag));
        scene.Arrive();
        scene.Frames(2);
    }

    SceneInTest scene;
    // Bound after scene is made but before the constructor's body runs, so farSky has to exist
    // before scene.Open().
    IFarSky& sky = *SkyCore::farSky;
};

TEST_F(FarSkyInSceneTest, OneSwitchHidesEverythingThatIsFar) {
    LookTowards("Ori");
    EXPECT_TRUE(Has(sky.ShownConstellations(), "Ori"));
    EXPECT_FALSE(Has(sky.ShownConstellations(), "Sco")) << "behind the camera";
    EXPECT_TRUE(Has(sky.ShownDeepSky(), "M42"));
    // The projection takes a place relative to the viewer, hence the subtraction.
    const Vector3D p = SceneInTest::Viewer().WorldToScreenCenteredPoint(
        Find("M42").position - SceneInTest::Viewer().Position());
    const Engine::Vector2 tap(p);
    ASSERT_TRUE(sky.NearestTo(tap, 16));
    EXPECT_EQ(sky.NearestTo(tap, 16)->object, &Find("M42"));

    States::isStarsSelectable = false;
    scene.Frames(60);
    EXPECT_TRUE(sky.ShownConstellations().empty());
    EXPECT_TRUE(sky.ShownDeepSky().empty());
    // The same tap found M42 above, so what is hidden can't be picked either.
    EXPECT_FALSE(sky.NearestTo(tap, 16));
    States::isStarsSelectable = true;
    scene.Frames(60);
    EXPECT_TRUE(Has(sky.ShownConstellations(), "Ori"));
}

TEST_F(FarSkyInSceneTest, SwitchedOffOnlyWhatIsSelectedStays) {
    const auto isShown = [](const char* name) {
        return Engine::Node::FindGlobal(std::string("Sky/FarSky/") + name) != nullptr;
    };
    // Runs both ways round, so that a constellation and a deep sky object are each once the
    // selected one and once the other.
    for (const auto& [selected, other] : {std::pair{"Ori", "M42"}, {"M42", "Ori"}}) {
        Select(selected);
        States::isStarsSelectable = false;
        scene.Frames(60);
        EXPECT_TRUE(isShown(selected));
        EXPECT_FALSE(isShown(other)) << "beside " << selected;
        // Back on before the next pass, which has to start with the far sky switched on.
        States::isStarsSelectable = true;
    }
}

TEST_F(FarSkyInSceneTest, TheCameraReachesEveryKindAndComesBack) {
    // Each pair of neighbours is a way of its own.
    constexpr const char *Sirius = "hr132349", *Curiosity = "201107001";
    // The order is the test: a new kind of object needs neighbours that cover the ways to it and
    // from it. Ori and Curiosity, for example, follow each other in both directions.
    for (const char* tag : {"M31", "M42",     Sirius, "M13",     "Earth", "Ori",    "Sco",
                            "M31", "Ori",     Sirius, "Ori",     "Titan", "M45",    Curiosity,
                            "Ori", Curiosity, "M57",  Curiosity, Sirius,  Curiosity}) {
        Select(tag);
        scene.Frames(300);
        Sky::SkyObject& object = Find(tag);
        SkyViewerScript& viewer = SceneInTest::Viewer();
        EXPECT_EQ(viewer.FollowObject(), &object) << tag;
        EXPECT_FALSE(SceneInTest::Camera().Flying()) << tag;
        if (auto* constellation = dynamic_cast<Sky::Constellation*>(&object)) {
            EXPECT_LT(Vector3D::Angle(viewer.Forward(), constellation->direction), 0.001) << tag;
            // A constellation has a direction but no single place to measure from, so the viewer's
            // own place is checked. Position() is relative to an origin that moves with the
            // viewer; adding ZeroPoint() gives the distance from the fixed one.
            EXPECT_NEAR((viewer.Position() + viewer.ZeroPoint()).magnitude(), 1e6, 10) << tag;
            continue;
        }
        const Vector3D way = object.position - viewer.Position();
        // Beside a lander the camera looks up to the horizon.
        EXPECT_LT(Vector3D::Angle(viewer.Forward(), way.normalized()), 0.1) << tag;
        if (object.type() == Sky::SkyObjectType::DeepSpace) {
            // realPosition is measured from the fixed origin, so looking along it means standing
            // on the line from there to the object. From the side, an object could be in the
            // middle of the view and still fail here.
            EXPECT_LT(Vector3D::Angle(viewer.Forward(), object.realPosition.normalized()), 0.001)
                << tag << " isn't seen from the Earth's side";
            // The object fills about 504 of 720 pixels, give or take 14.
            EXPECT_NEAR(viewer.PixelSize(object) / 720, 0.7, 0.02) << tag;
        }
    }
}

}  // namespace Corvane::Kelvara2
