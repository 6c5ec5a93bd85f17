/*
 * Goes by the device's model to choose whether to call Vibrate; Haptic and Vibrate have empty
 * bodies, so nothing is felt here.
 */
#include "ui/menu/help/FeedbackEngine.h"

#include <algorithm>

#include "foundation/device/Device.h"

namespace Corvane::FeedbackEngine {

void Feedback() {
    if (!HapticAvailable())
        Vibrate();
}

bool HapticAvailable() {
    const std::string model = Device::Model();
    // "iPhone10,3" matches by its beginning.
    return std::ranges::any_of(
        std::initializer_list<const char*>{"iPhone9", "iPhone10", "iPhone11", "iPhone12"},
        [&](const char* begin) { return model.starts_with(begin); });
}

void Haptic() {}

void Vibrate() {}

void Prepare() {
    HapticAvailable();
}

}  // namespace Corvane::FeedbackEngine
