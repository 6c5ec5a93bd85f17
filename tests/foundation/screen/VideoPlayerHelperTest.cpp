/*
 * Checks how support for video is found out: a fake player shows a test film, its picture is
 * compared with the expected one, and the answer goes to callbacks and into the preferences. The
 * players differ in the picture they hand out, or never get ready. Each test picks one with Use,
 * starts a check with Write as callback and steps frames until the answers string is no longer
 * empty.
 */
#include "foundation/screen/VideoPlayerHelper.h"

#include <gtest/gtest.h>

#include "engine/bridge/Bridge.h"
#include "engine/core/Log.h"
#include "engine/render/Immediate.h"
#include "engine/runtime/Preferences.h"
#include "engine/scene/Node.h"
#include "foundation/screen/ActiveRenderTexture.h"
#include "foundation/threads/Dispatcher.h"
#include "tests/support/FakeVideoPlayer.h"
#include "tests/support/PictureTest.h"

using namespace Engine;
namespace Helper = Corvane::VideoPlayerHelper;

namespace {

constexpr const char* Key = "Corvane.VideoPlayerHelper.IsSupported";

/// The right picture with a black quarter.
struct TornPlayer : FakeVideoPlayer {
    // Blackens half the width times half the height. The picture can be null, so it is tested
    // before it is drawn on, and the render target is reset before the picture is handed on.
    Ref<RenderTarget> Texture() override {
        const Ref<RenderTarget> picture = FakeVideoPlayer::Texture();
        if (picture) {
            ActiveRenderTexture::Set(picture.Get());
            Immediate::Viewport({0, 0, picture->Width() / 2.0f, picture->Height() / 2.0f});
            Immediate::Clear(false, true, Color::Black);
            ActiveRenderTexture::Reset();
        }
        return picture;
    }
};
struct BlindPlayer : FakeVideoPlayer {
    Ref<RenderTarget> Texture() override { return nullptr; }
};
// Prepare does nothing, so this player never reports a picture or an error. The check has to come
// to an answer without it.
struct SleepyPlayer : VideoPlayer {
    void Prepare() override {}
};

struct VideoPlayerHelperTest : PictureTest {
    std::string answers;  // "T" or "F", small when it was remembered

    VideoPlayerHelperTest() {
        // An answer kept by an earlier test would be returned at once and no player would start.
        Preferences::DeleteAll();
        Corvane::Dispatcher::Instance()->Ensure();
    }
    Helper::Completion Write() {
        return [this](bool isSupported, bool isAsync) {
            answers += isSupported ? (isAsync ? 'T' : 't') : (isAsync ? 'F' : 'f');
        };
    }
    template <class Player>
    void Use() {
        VideoPlayer::SetMaker([](Node& node) { return node.Add<Player>(); });
    }
    void RunUntilAnswered() {
        // The limit of 2000 rounds turns a missing answer into a failed expectation instead of an
        // endless loop.
        for (int i = 0; i < 2000 && answers.empty(); ++i)
            RunFrames();
    }
};

}  // namespace

TEST_F(VideoPlayerHelperTest, RecognisesTheTestFilmAndRemembersIt) {
    Use<FakeVideoPlayer>();
    Helper::CheckIsSupported(Write());
    // This request joins the check that is already running, so there is still one player. Its
    // callback asks a third time, when the answer is already stored, and gets the small "t" after
    // the first request's "T".
    Helper::CheckIsSupported([this](bool, bool) { Helper::CheckIsSupported(Write()); });
    EXPECT_EQ(Node::FindAll<VideoPlayer>().size(), 1u);
    EXPECT_EQ(Helper::IsSupported(), std::nullopt);
    RunUntilAnswered();
    EXPECT_EQ(answers, "Tt");
    EXPECT_EQ(Helper::IsSupported(), true);
    // The default 7 is neither 0 nor 1, so it would show that nothing was stored.
    EXPECT_EQ(Preferences::GetInt(Key, 7), 1);
    RunFrames();
    EXPECT_TRUE(Node::FindAll<VideoPlayer>().empty());
}

TEST_F(VideoPlayerHelperTest, AnswersNoToWrongAndMissingPictures) {
    for (const auto use :
         {&VideoPlayerHelperTest::Use<TornPlayer>, &VideoPlayerHelperTest::Use<BlindPlayer>}) {
        Preferences::DeleteAll();
        answers.clear();
        (this->*use)();
        Helper::CheckIsSupported(Write());
        RunUntilAnswered();
        EXPECT_EQ(answers, "F");
        EXPECT_EQ(Preferences::GetInt(Key, 7), 0);
    }
}

TEST_F(VideoPlayerHelperTest, RemembersNothingWhenThePlayerFails) {
    const Log::Capture log;
    Helper::CheckIsSupported(Write());
    RunUntilAnswered();
    EXPECT_TRUE(log.Contains(LogLevel::Error, "VideoPlayerHelper.AddVideoPlayer: errorReceived: "));
    // RunUntilAnswered returns at once while an old answer is still there.
    answers.clear();
    Use<SleepyPlayer>();
    Helper::CheckIsSupported(Write());
    RunUntilAnswered();
    EXPECT_EQ(answers, "F");
    // A wrong picture is stored as 0, but a player that fails or stays silent says nothing
    // lasting, so the key must stay absent.
    EXPECT_FALSE(Preferences::HasKey(Key));
}

TEST(VideoPlayerHelper, ComparesColoursRoughly) {
    // Differences of 0.19 pass and one of 0.25 in a single channel does not. Alpha is 0 against 1
    // here, so it does not count.
    EXPECT_TRUE(Helper::InexactEqual({0.19f, 0.81f, 0.5f, 0}, {0, 1, 0.5f, 1}));
    EXPECT_FALSE(Helper::InexactEqual({0, 0, 0.25f}, {0, 0, 0}));
}
