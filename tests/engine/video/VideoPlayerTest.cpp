/*
 * Checks the player that this build makes by default, which reports an error, and then a fake one
 * put in its place through SetMaker, whose picture is read back from a render target.
 */
#include "engine/video/VideoPlayer.h"

#include "tests/support/FakeVideoPlayer.h"
#include "tests/support/PictureTest.h"

using namespace Engine;

namespace {

using VideoPlayers = PictureTest;

}  // namespace

TEST_F(VideoPlayers, ThisBuildSaysThatItPlaysNothing) {
    VideoPlayer* player = VideoPlayer::AddTo(*Node::Create("film"));
    std::string error;
    const Subscription heard = player->ErrorReceived.Add([&](const std::string& e) { error = e; });
    player->Prepare();
    // The error comes with a later frame, not from within Prepare().
    EXPECT_EQ(error, "");
    RunFrames(2);
    EXPECT_EQ(error, "this build plays no video");
    EXPECT_FALSE(player->Texture());
}

TEST_F(VideoPlayers, TheFakeOneShowsFourQuarters) {
    VideoPlayer::SetMaker([](Node& node) { return node.Add<FakeVideoPlayer>(); });
    VideoPlayer* player = VideoPlayer::AddTo(*Node::Create("film"));
    // Playing starts from the Prepared event, so Prepare() is all the test has to call.
    const Subscription prepared = player->Prepared.Add([&] { player->Play(); });
    player->Prepare();
    RunFrames(2);
    const Ref<RenderTarget> picture = player->Texture();
    ASSERT_TRUE(picture);
    const int w = picture->Width(), h = picture->Height();
    Texture2D copy(w, h, TextureFormat::RGB24, false);
    // ReadPixels takes from the active target, hence the switch before and after.
    RenderTarget::SetActive(picture.Get());
    copy.ReadPixels({0, 0, float(w), float(h)}, 0, 0);
    RenderTarget::SetActive(nullptr);
    // Quarter points such as (w / 4, 3 * h / 4) are the middles of the quarters, far from their
    // borders.
    EXPECT_TRUE(IsColor(copy.GetPixel(w / 4, h / 4), {0, 0, 1, 1}));
    EXPECT_TRUE(IsColor(copy.GetPixel(w / 4, 3 * h / 4), {1, 1, 1, 1}));
    EXPECT_TRUE(IsColor(copy.GetPixel(3 * w / 4, h / 4), {0, 1, 0, 1}));
    EXPECT_TRUE(IsColor(copy.GetPixel(3 * w / 4, 3 * h / 4), {1, 0, 0, 1}));
}
