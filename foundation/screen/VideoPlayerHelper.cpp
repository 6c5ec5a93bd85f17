/*
 * Finds out whether films play from the first source that can tell: the answer saved in the
 * preferences, the Android SDK number, or a test film whose picture is sampled. Callers queue in
 * the shared state; the first one starts the check, and Answer stores the result and empties the
 * queue. PlayTestMovie runs on the Dispatcher over many frames and removes its node before it
 * answers. Another test film has to be named before the check creates its player.
 */
#include "foundation/screen/VideoPlayerHelper.h"

#include <cmath>
#include <utility>
#include <vector>

#include "engine/core/Log.h"
#include "engine/render/Texture2D.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Preferences.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/device/Device.h"
#include "foundation/device/LaterServices.h"
#include "foundation/screen/ActiveRenderTexture.h"
#include "foundation/threads/Dispatcher.h"

namespace Corvane::VideoPlayerHelper {

using Engine::Color;
using Engine::Ref;
using Engine::VideoPlayer;

namespace {

constexpr const char* IsSupportedKey = "Corvane.VideoPlayerHelper.IsSupported";
// Up to and including this SDK number the answer is false without a test.
constexpr int NewestSdkWithoutFilms = 20;
constexpr float PrepareSeconds = 10;

struct State {
    /// Those who wait for the running check.
    std::vector<Completion> completions;
    std::optional<bool> isSupported;
    std::string testMovieFileName = "Test_Color.mp4";
};

State& Shared() {
    static auto& state = Engine::Application::PerRun<State>();
    return state;
}

// Once the key exists, later checks take its value and skip the test, whether it is 1 or 0.
void Remember(bool isSupported) {
    Engine::Preferences::SetInt(IsSupportedKey, isSupported ? 1 : 0);
    Engine::Preferences::Save();
}

// The result is stored before the callbacks run, so they already see it in IsSupported. Emptying
// the list also marks the check as finished: a callback that asks again starts a new one.
void Answer(bool isSupported, bool isAsync) {
    Shared().isSupported = isSupported;
    // Taken first: whoever gets the answer may ask again.
    for (const Completion& completion : std::exchange(Shared().completions, {})) {
        LaterServices::Current().LogEvent("Settings", "EngineVideoPlayerSupported",
                                          isSupported ? "True" : "False", true);
        if (completion)
            completion(isSupported, isAsync);
    }
}

void LogResult(bool isSupported) {
    Engine::Log::Info(std::string("VideoPlayerHelper.CheckIsSupported: RESULT: ") +
                      (isSupported ? "True" : "False"));
}

enum class Preparation { Waiting, Ready, Failed };

Engine::Routine PlayTestMovie() {
    const Ref<VideoPlayer> player =
        AddVideoPlayer(*Engine::Node::Create("VideoPlayerHelper_CheckIsSupported"));
    Preparation preparation = Preparation::Waiting;
    // The callbacks write to a local by reference. The coroutine's frame keeps it alive across the
    // waits, and the loop below sees the change.
    const auto prepared = player->Prepared.Add([&] { preparation = Preparation::Ready; });
    const auto failed =
        player->ErrorReceived.Add([&](const std::string&) { preparation = Preparation::Failed; });
    player->Prepare();
    // Ends at the first event or after ten seconds of frame time. A timeout leaves the state at
    // Waiting, which counts as not ready.
    for (float waited = 0; preparation == Preparation::Waiting && waited < PrepareSeconds;
         waited += Engine::Time::Delta())
        co_await Engine::NextFrame();

    bool isSupported = false;
    // The player is tested too, since it may have been destroyed during the wait.
    const bool isReady = preparation == Preparation::Ready && player;
    if (isReady) {
        player->Play();
        co_await SampleRoutine(player, [&](bool matches) { isSupported = matches; });
    }
    if (player)
        Engine::Destroy(player->GetNode());
    LogResult(isSupported);
    // A failure or timeout is answered with false but leaves no key, so the next check tests
    // again.
    if (isReady)
        Remember(isSupported);
    Answer(isSupported, true);
}

/// One pixel from the middle of each quarter of the player's picture.
bool ShowsTestPicture(VideoPlayer& player) {
    // A player without a picture yet counts as no match; SampleRoutine looks again at its next
    // step.
    const Ref<Engine::RenderTarget> picture = player.Texture();
    if (!picture)
        return false;
    const int w = picture->Width(), h = picture->Height();
    const Ref<Engine::Texture2D> copy(
        new Engine::Texture2D(w, h, Engine::TextureFormat::RGB24, false));
    // ReadPixels copies from the active render texture, so the player's picture has to be active
    // during the copy.
    ActiveRenderTexture::Set(picture.Get());
    copy->ReadPixels({0, 0, static_cast<float>(w), static_cast<float>(h)}, 0, 0);
    ActiveRenderTexture::Reset();
    // In a picture of 640 x 360 these are (160, 90), (160, 270), (480, 90) and (480, 270), with y
    // counted from the bottom.
    return InexactEqual(copy->GetPixel(w / 4, h / 4), {0, 0, 1}) &&
           InexactEqual(copy->GetPixel(w / 4, 3 * h / 4), {1, 1, 1}) &&
           InexactEqual(copy->GetPixel(3 * w / 4, h / 4), {0, 1, 0}) &&
           InexactEqual(copy->GetPixel(3 * w / 4, 3 * h / 4), {1, 0, 0});
}

}  // namespace

void CheckIsSupported(Completion completion) {
    // A list with entries means that a check is running. That is why an empty callback is queued
    // as well, and skipped only in Answer.
    const bool isRunning = !Shared().completions.empty();
    Shared().completions.push_back(std::move(completion));
    if (isRunning)
        return;
    if (Engine::Preferences::HasKey(IsSupportedKey)) {
        const bool isSupported = Engine::Preferences::GetInt(IsSupportedKey) != 0;
        LogResult(isSupported);
        Answer(isSupported, false);
        return;
    }
    // Without an SDK number the test film decides.
    const std::optional<int> sdk = Device::GetAndroidSDKInt();
    if (sdk && *sdk <= NewestSdkWithoutFilms) {
        Remember(false);
        Answer(false, true);
        return;
    }
    Dispatcher::Instance()->StartRoutine(PlayTestMovie());
}

std::optional<bool> IsSupported() {
    return Shared().isSupported;
}

void SetIsSupported(std::optional<bool> isSupported) {
    // Changes the value for this run only. The saved answer stays, and CheckIsSupported doesn't
    // look at this one.
    Shared().isSupported = isSupported;
}

std::string TestMovieFileName() {
    return Shared().testMovieFileName;
}

void SetTestMovieFileName(std::string name) {
    Shared().testMovieFileName = std::move(name);
}

VideoPlayer* AddVideoPlayer(Engine::Node& go) {
    VideoPlayer* player = VideoPlayer::AddTo(go);
    player->Url =
        (Engine::Application::PackagedDataPath() / "Video" / TestMovieFileName()).string();
    // This handler only logs; PlayTestMovie adds its own to learn of the failure.
    player->ErrorReceived.Set([](const std::string& message) {
        Engine::Log::Error("VideoPlayerHelper.AddVideoPlayer: errorReceived: " + message);
    });
    return player;
}

// The parameters come by value because the coroutine's frame keeps copies of them, while
// references could dangle after the first wait.
Engine::Routine SampleRoutine(Ref<VideoPlayer> vp, std::function<void(bool)> completion) {
    constexpr float Step = 0.5f, AllTime = 4;  // seconds
    if (!completion)
        co_return;
    // Eight looks, the first after half a second and the last after four. The first match ends the
    // routine early.
    for (float time = 0; time < AllTime; time += Step) {
        co_await Engine::Seconds(Step);
        if (vp && ShowsTestPicture(*vp)) {
            completion(true);
            co_return;
        }
    }
    completion(false);
}

// Alpha is ignored. A channel of 0.85 matches 1, one of 0.75 doesn't.
bool InexactEqual(const Color& l, const Color& r) {
    constexpr float Tolerance = 0.2f;
    return std::abs(l.r - r.r) < Tolerance && std::abs(l.g - r.g) < Tolerance &&
           std::abs(l.b - r.b) < Tolerance;
}

}  // namespace Corvane::VideoPlayerHelper
