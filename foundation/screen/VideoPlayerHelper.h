#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/math/Color.h"
#include "engine/runtime/Routine.h"
#include "engine/video/VideoPlayer.h"

/// Finds out once for each installation whether films can be played: shows a test film and looks at
/// its colours. Nothing in this program asks it. Main thread; needs the Dispatcher.
namespace Corvane::VideoPlayerHelper {

/// `isAsync` is false when the answer was remembered, and comes inside the call then.
using Completion = std::function<void(bool isSupported, bool isAsync)>;

/// While a check runs, everybody who asks gets its answer. Without an answer from the player
/// nothing is remembered.
void CheckIsSupported(Completion completion);

/// None until a check has answered in this run.
std::optional<bool> IsSupported();
void SetIsSupported(std::optional<bool> isSupported);

/// A film of four quarters in the packaged folder "Video": blue lower left, white upper left, green
/// lower right, red upper right.
std::string TestMovieFileName();
void SetTestMovieFileName(std::string name);

/// Adds a player for the test film.
Engine::VideoPlayer* AddVideoPlayer(Engine::Node& go);
/// Looks at the player's picture every half second, and answers false after four seconds.
Engine::Routine SampleRoutine(Engine::Ref<Engine::VideoPlayer> vp,
                              std::function<void(bool)> completion);
/// Red, green and blue each closer than 0.2.
bool InexactEqual(const Engine::Color& l, const Engine::Color& r);

}  // namespace Corvane::VideoPlayerHelper
