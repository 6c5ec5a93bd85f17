#pragma once

#include <deque>

#include "engine/core/Classes.h"
#include "engine/scene/Component.h"

namespace Corvane::Kelvara2 {

/// Fits the device's quality to the frame rate: a level more or less after 20 steady frames, as
/// long as 60 frames a second are aimed at.
class DeviceFPSQuality : public Engine::Component {
    ENGINE_CLASS(DeviceFPSQuality)
public:
    /// 0: not known since the last change.
    double FPS() const { return fps_; }

    void OnStart() override;
    void OnFrame() override;

private:
    void Measure(double dt);
    void Adapt();

    double fps_ = 0;
    std::deque<double> dts_;  // seconds
    double prevdt_ = 0;
};

}  // namespace Corvane::Kelvara2
