/*
 * Stands in for icon badges on a platform without them: both functions log an error, and reading
 * gives 0.
 */
#include "foundation/device/ApplicationBadge.h"

#include "engine/core/Log.h"

namespace ApplicationBadge {

int GetApplicationBadgeNumber() {
    Engine::Log::Error("ApplicationBadge.GetApplicationBadgeNumber: Not implemented");
    return 0;
}

void SetApplicationBadgeNumber(int) {
    Engine::Log::Error("ApplicationBadge.SetApplicationBadgeNumber: Not implemented");
}

}  // namespace ApplicationBadge
