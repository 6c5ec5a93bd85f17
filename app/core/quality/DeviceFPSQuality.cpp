#include "app/core/quality/DeviceFPSQuality.h"

#include <numeric>

#include "engine/runtime/Time.h"
#include "foundation/device/Device.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::DeviceFPSQuality, "Corvane.DeviceFPSQuality")

void DeviceFPSQuality::Describe(Engine::ClassBuilder<DeviceFPSQuality>&) {}

void DeviceFPSQuality::OnStart() {
    Device::SetDynamicQuality(6);
}

void DeviceFPSQuality::OnFrame() {
    Measure(Engine::Time::Delta());
    if (fps_ != 0 && Engine::Time::TargetFrameRate() == 60)
        Adapt();
}

void DeviceFPSQuality::Measure(double dt) {
    constexpr size_t Frames = 20;
    const double ratio = prevdt_ == 0 ? 0 : dt / prevdt_;
    prevdt_ = dt;
    // Loading makes single long frames, which say nothing about drawing.
    const bool isSteady = dt > 0 && dt < 50 && ratio > 0.6 && ratio < 1.6;
    if (!isSteady)
        return;
    dts_.push_back(dt);
    if (dts_.size() < Frames)
        return;
    fps_ = double(dts_.size()) / std::accumulate(dts_.begin(), dts_.end(), 0.0);
    dts_.pop_front();
}

void DeviceFPSQuality::Adapt() {
    const int quality = Device::DynamicQuality();
    const int wanted = fps_ > 55 && quality < 10  ? quality + 1
                       : fps_ < 15 && quality > 0 ? quality - 1
                                                  : quality;
    if (wanted == quality)
        return;
    Device::SetDynamicQuality(wanted);
    dts_.clear();
    fps_ = 0;
}

}  // namespace Corvane::Kelvara2
