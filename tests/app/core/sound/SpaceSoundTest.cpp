/*
 * Checks when the sounds attached to bodies in the sky are heard, where they stand and how their
 * description is read. The fixture tests share a SceneInTest: they open or arrive at a body, run
 * frames so that the change takes effect, and then look at the mixed samples, the source or the
 * nodes below the body's surface. The last test needs no scene, since the loader reads its JSON
 * from a string and reports bad entries to the log.
 */
#include "app/core/sound/SpaceSoundLoader.h"

#include <gtest/gtest.h>

#include "app/core/scene/SolarScript.h"
#include "app/core/state/States.h"
#include "engine/audio/AudioDevice.h"
#include "engine/core/Log.h"
#include "engine/scene/Node.h"
#include "foundation/numbers/MathEx.h"
#include "sky/render/bodies/SolarSceneObject.h"
#include "tests/app/core/SceneInTest.h"

namespace Corvane::Kelvara2 {

using MathLib::QuaternionD;

class SpaceSoundTest : public testing::Test {
public:
    /// Root mean square of half a second.
    double Loudness() {
        // These frames aren't measured: they give a camera move made just before the call time to
        // reach the sound.
        scene.Frames(3);
        double sum = 0;
        size_t count = 0;
        // 25 frames are half a second only at 0.02 seconds a frame; with another frame time the
        // span changes too.
        for (int i = 0; i < 25; ++i) {
            scene.Frames(1);
            for (const float sample : Engine::AudioDevice::Current().LastFrame()) {
                sum += double(sample) * sample;
                ++count;
            }
        }
        // Without samples the result is 0 instead of a division by zero.
        return count ? std::sqrt(sum / double(count)) : 0;
    }
    static Engine::Node& SurfaceOf(std::string_view tag) {
        auto* solar = Engine::Node::FindFirst<SolarScript>();
        return *solar->FindObjectByTag(tag)->surfaceBody->GetNode();
    }

    SceneInTest scene;
};

TEST_F(SpaceSoundTest, IsLouderNearByAndSilentFarAway) {
    scene.Open();
    const double arrived = Loudness();
    SceneInTest::Camera().FixCamera(1200, QuaternionD::identity, true);
    const double farther = Loudness();
    EXPECT_GT(arrived, 1.5 * farther);
    // The middle distance has to be audible, or the ratio above would also hold for a sound that
    // is already silent at 1200.
    EXPECT_GT(farther, 1e-4);
    SceneInTest::Camera().FixCamera(1800, QuaternionD::identity, true);
    EXPECT_LT(Loudness(), 1e-6);
}

TEST_F(SpaceSoundTest, SettingAndOrreryDecideWhoIsHeard) {
    scene.Open();
    const auto& source = SurfaceOf("Sun").GetInChildren<SpaceSound>(true)->Source();
    struct Case {
        bool setting, orrery;
        const char* selected;
        bool playing;
    };
    // The Sun is heard when the setting is on and either the orrery is off or the Sun itself is
    // selected. So selecting Mars silences it in the orrery only.
    const Case cases[] = {{true, false, "Sun", true},  {false, false, "Sun", false},
                          {true, false, "Mars", true}, {true, true, "Mars", false},
                          {true, true, "Sun", true},   {false, true, "Sun", false}};
    for (const auto& [setting, orrery, selected, playing] : cases) {
        States::isPlanetSounds = setting;
        States::isOrreryMode = orrery;
        SceneInTest::Select(selected);
        scene.Frames(1);
        EXPECT_EQ(source->IsPlaying(), playing) << setting << orrery << selected;
    }
}

TEST_F(SpaceSoundTest, SurfaceSoundsStandHalfwayToTheCamera) {
    SceneInTest::Select("Earth");
    scene.Arrive();
    scene.Frames(60);
    for (const SpaceSound* sound : SurfaceOf("Earth").GetAllInChildren<SpaceSound>(true)) {
        const bool isOnSurface = sound->Name() == "SpaceSound (Space/Earth Chirps)";
        const Engine::Vector3 place = sound->GetNode()->LocalPosition();
        // A sound without a place on the surface stays at the centre, with length 0. The other one
        // moves with the camera: at a distance of 8 it would stand 4 from the centre.
        EXPECT_NEAR(place.Length(), isOnSurface ? sound->CameraDistance() / 2 : 0, 0.01f);
        if (isOnSurface) {
            // The height over the length is the sine of the latitude, here sin 65° or about 0.906,
            // whatever the distance.
            EXPECT_NEAR(place.y / place.Length(), std::sin(65 * MathLib::MathEx::Deg2Rad), 1e-4);
        }
    }
}

TEST_F(SpaceSoundTest, MakingThemAgainLeavesOneSet) {
    Engine::Node::FindFirst<SpaceSoundLoader>()->ReloadSounds();
    scene.Frames(1);
    // A set left over beside the new one would make this 4.
    EXPECT_EQ(SurfaceOf("Earth").GetAllInChildren<SpaceSound>(true).size(), 2u);
}

TEST(SpaceSoundLoader, LeavesOutFaultyEntries) {
    Engine::Log::Capture log;
    // Two of the four entries for the Sun are dropped, one without a sound and one without a
    // radius, and each leaves a line in the log. The entry with a latitude but no longitude stays,
    // without a line, and loses its latitude.
    const auto sounds = SpaceSoundLoader::Read(R"({
        "Sun": [ {"sound": "a", "radius": 1}, {"radius": 1}, {"sound": "b"},
                 {"sound": "c", "radius": 2, "lat": 5} ],
        "Moon": [ {"sound": "d", "radius": 3, "lat": 5, "lon": 6} ] })");
    ASSERT_EQ(sounds.size(), 2u);
    ASSERT_EQ(sounds[0].second.size(), 2u);
    EXPECT_EQ(sounds[0].second[1].sound, "c");
    EXPECT_FALSE(sounds[0].second[1].lat) << "one coordinate alone is none";
    EXPECT_EQ(sounds[1].second[0].lon, 6);
    EXPECT_EQ(log.Take().size(), 2u);
    // Empty text, an array cut short and a number in place of a list must not throw. Either no
    // body comes back or the first one has no sounds.
    for (const char* broken : {"", "[1, 2", "{\"Sun\": 5}"}) {
        EXPECT_TRUE(SpaceSoundLoader::Read(broken).empty() ||
                    SpaceSoundLoader::Read(broken)[0].second.empty())
            << broken;
    }
}

}  // namespace Corvane::Kelvara2
