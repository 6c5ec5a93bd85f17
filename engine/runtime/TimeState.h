#pragma once

#include <chrono>
#include <optional>

#include "engine/culture/DateTime.h"

namespace Engine {

/// What stands behind `Time` and `Clock`. The runtime moves it on; others only read.
class TimeState {
public:
    static TimeState& Current();

    /// `now`: what the clock shows at this moment; `frameTime`: fixed seconds for every frame.
    void Begin(std::optional<DateTime> now, std::optional<double> frameTime);
    void BeginFrame();
    /// The time until now belongs to no frame.
    void SkipPause();
    void SceneLoaded() { sceneLoad_ = now_; }

    /// Seconds since `Begin`; with a fixed frame time, the sum of these.
    double Real() const;
    DateTime UtcNow() const;
    bool IsFixed() const { return frameTime_.has_value(); }
    std::optional<double> FixedFrameTime() const { return frameTime_; }

    float scale = 1;
    int targetFrameRate = 60;

    int Frame() const { return frame_; }
    double Delta() const { return delta_; }
    double UnscaledDelta() const { return unscaledDelta_; }
    double Now() const { return now_; }
    double SinceSceneLoad() const { return now_ - sceneLoad_; }

private:
    using Steady = std::chrono::steady_clock;

    std::optional<double> frameTime_;
    Steady::time_point start_ = Steady::now();
    Steady::time_point lastFrame_ = start_;
    /// Empty: the clock is the machine's own, which goes on while the machine sleeps.
    std::optional<DateTime> clockStart_;

    int frame_ = 0;
    double delta_ = 0;
    double unscaledDelta_ = 0;
    double now_ = 0;
    double sceneLoad_ = 0;
};

}  // namespace Engine
