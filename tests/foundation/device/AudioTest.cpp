/*
 * Plays sounds through the real audio device code and judges them by the samples of the last
 * frame. Time is fixed at 0.02 seconds a frame, so running for some seconds is a known number of
 * steps and fades can be measured. The tests steer volume, music and catalogue through the hooks
 * of Audio. One clip is listed but has no file, which lets silence be tested as well.
 */
#include "foundation/device/Audio.h"

#include <gtest/gtest.h>

#include <fstream>

#include "engine/audio/AudioDevice.h"
#include "engine/core/Log.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "tests/support/LevelSound.h"
#include "tests/support/TemporaryContent.h"

namespace {

/// Runs with a few clips whose loudness tells which one is heard.
class AudioTest : public testing::Test {
protected:
    explicit AudioTest(const std::string& catalogue =
                           R"({"Buttons": ["Click"], "Background": ["One", "Gone"], "Odd": [1]})")
        : content_{{"resources/Sounds/sounds.json", catalogue},
                   {"resources/Sounds/Buttons/Click.wav", LevelSound(0.1, 0.5)},
                   {"resources/Sounds/Background/One.wav", LevelSound(0.5, 0.2)}},
          runtime_(FixedTime()) {
        // Captures the fixture, so a test turns music on or off by setting its flag between
        // frames.
        Audio::IsMusicOn = [this] { return musicIsOn; };
    }

    static Engine::Options FixedTime() {
        Engine::Options options;
        options.frameTime = FrameTime;
        return options;
    }

    void Run(double seconds) {
        // Rounded, because a quotient of two doubles can fall just short of the whole number.
        for (int i = 0; i < std::lround(seconds / FrameTime); ++i)
            runtime_.Step();
    }
    /// At the end of the last frame.
    static float Loudness() {
        const auto& frame = Engine::AudioDevice::Current().LastFrame();
        return frame.empty() ? 0 : frame.back();
    }
    /// Until it is heard; seconds, at most `limit`.
    double TimeOfSilence(double limit) {
        double time = 0;
        for (; time < limit && Loudness() == 0; time += FrameTime)
            runtime_.Step();
        return time;
    }

    static constexpr double FrameTime = 0.02;
    bool musicIsOn = false;
    TemporaryContent content_;
    // Declared after the content, so that it starts when the files exist and ends before they are
    // removed.
    Engine::Runtime runtime_;
};

// Its category holds a text where a list is expected.
struct BrokenCatalogue : AudioTest {
    BrokenCatalogue() : AudioTest(R"({"Background": "One"})") {}
};

}  // namespace

TEST_F(AudioTest, ClicksAsLoudAsTheHookSays) {
    Audio::PlayOneOfCategory("Buttons");
    Run(0.04);
    EXPECT_EQ(Loudness(), 0) << "nobody made the player yet";

    Audio::PlayClick();
    Run(0.06);
    // The clip's level of 0.5 times 0.15, the volume used while no hook is set.
    EXPECT_NEAR(Loudness(), 0.5f * 0.15f, 0.005f);
    // Lets the click die away, so that it can't add to the next one.
    Run(0.2);
    Audio::SetInterfaceVolume(0.5f);
    Audio::PlayClick();
    Run(0.06);
    EXPECT_NEAR(Loudness(), 0.5f * 0.15f, 0.005f) << "the same at any volume";
    Run(0.2);
    Audio::CustomVolume = [] { return 1.0f; };
    Audio::PlayClick();
    Run(0.06);
    // With the hook the interface volume counts too: 0.5 * 0.5 * 1 = 0.25.
    EXPECT_NEAR(Loudness(), 0.25f, 0.005f);
    Run(0.2);

    // Four reasons for silence follow: the hook says no, the volume is zero, the entry isn't a
    // name, the category doesn't exist.
    Audio::IsSoundsOn = [] { return false; };
    Audio::PlayClick();
    Audio::IsSoundsOn = nullptr;
    Audio::SetInterfaceVolume(0);
    Audio::PlayClick();
    Audio::PlayOneOfCategory("Odd");
    Audio::PlayOneOfCategory("Missing");
    Run(0.06);
    EXPECT_EQ(Loudness(), 0);
}

TEST_F(AudioTest, MusicStartsGoesOnAndFades) {
    musicIsOn = true;
    Audio::Launch();
    // A missing clip is silent, and the next choice is the other one.
    EXPECT_GE(TimeOfSilence(2), 0.2);
    Run(3);
    EXPECT_NEAR(Loudness(), 0.2f, 0.005f) << "it repeats";

    musicIsOn = false;
    Run(0.5);
    // Halfway through a fade of about a second, 0.2 has sunk to around 0.1.
    EXPECT_GT(Loudness(), 0.05f);
    EXPECT_LT(Loudness(), 0.15f);
    Run(0.6);
    EXPECT_EQ(Loudness(), 0);
    // The volume stops at 0.01, yet the loudness is exactly zero: the music no longer plays.
    EXPECT_FLOAT_EQ(Audio::Volume(), 0.01f);

    musicIsOn = true;
    EXPECT_LT(TimeOfSilence(2), 1);
    Run(0.1);
    EXPECT_NEAR(Loudness(), 0.2f, 0.005f);
}

TEST_F(AudioTest, MusicComesBackSoftlyAfterAPause) {
    musicIsOn = true;
    Audio::Launch();
    TimeOfSilence(2);
    runtime_.SetPaused(true);
    EXPECT_EQ(Audio::Volume(), 0);
    runtime_.SetPaused(false);
    // The volume stays at zero for about two seconds after the pause and then rises for about one:
    // 2.5 seconds in, it is near a half.
    Run(1.9);
    EXPECT_EQ(Audio::Volume(), 0);
    Run(0.6);
    EXPECT_NEAR(Audio::Volume(), 0.5f, 0.15f);
    Run(1);
    EXPECT_EQ(Audio::Volume(), 1);
}

TEST_F(AudioTest, NeverRepeatsAClipAtOnce) {
    for (const int count : {2, 3, 7}) {
        std::vector<int> chosen(static_cast<size_t>(count));
        int last = -1;
        for (int i = 0; i < 300; ++i) {
            const int next = Audio::RandomIndexWithoutRepeat(count, last);
            ASSERT_NE(next, last);
            ++chosen.at(static_cast<size_t>(next));
            last = next;
        }
        // Half of an even share is enough: for 7 clips 300 / 7 / 2 = 21, in whole numbers.
        EXPECT_GT(*std::ranges::min_element(chosen), 300 / count / 2);
    }
    // A single clip has to repeat, as there is no other.
    EXPECT_EQ(Audio::RandomIndexWithoutRepeat(1, 0), 0);
}

TEST_F(AudioTest, TakesClipsFromABundle) {
    const TemporaryFolder folder;
    // The stream is a temporary and closes at the end of the statement, so the file is complete
    // before it is packed.
    std::ofstream(folder.Path() / "Knock.wav") << LevelSound(0.2, 0.8);
    const Engine::Ref<Engine::AssetBundle> bundle(
        new Engine::AssetBundle("sounds", Engine::AssetBundle::Pack(folder.Path())));
    // The catalogue names a folder that the bundle lacks; the clip is found all the same. Its
    // level gives 0.8 * 0.15 = 0.12, where the fixture's own click would give 0.075.
    Audio::GetExternalCatalog = [] { return R"({"Buttons": ["Deep/Knock"]})"; };
    Audio::GetExternalAssetBundle = [&] { return bundle; };
    Audio::PlayClick();
    Run(0.06);
    EXPECT_NEAR(Loudness(), 0.8f * 0.15f, 0.005f);
}

TEST_F(BrokenCatalogue, IsOneErrorLineAndSilence) {
    const Engine::Log::Capture log;
    musicIsOn = true;
    Audio::PlayClick();
    // Music and a click both need the catalogue, yet it is reported once.
    EXPECT_EQ(log.Texts(Engine::LogLevel::Error).size(), 1u);
    EXPECT_GE(TimeOfSilence(1), 1);
}
