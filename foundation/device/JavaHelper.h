#pragma once

#include "engine/bridge/Bridge.h"

namespace Corvane::JavaHelper {

/// The running program as the device sees it; it also opens the device's settings page.
inline Engine::Android::Activity& CurrentActivity() {
    return Engine::Bridge::Current().Activity();
}

}  // namespace Corvane::JavaHelper
