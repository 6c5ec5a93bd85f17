#pragma once

#include <functional>
#include <string>

#include "engine/core/JsonForward.h"
#include "resources/net/BaseConnectionPool.h"

namespace Corvane::Sky::Network {

/// Asks the search server for satellites whose names begin with a text.
class SatellitesLoader : public BaseConnectionPool {
public:
    /// Null when there was no usable answer.
    using Answer = std::function<void(const Json* answer)>;
    /// `findText` isn't empty. The answer comes once.
    static Engine::Routine FindSatellites(const std::string& findText, int limit, int skip,
                                          Answer completion);
    static std::string SearchUrl(const std::string& findText, int limit, int skip);
};

}  // namespace Corvane::Sky::Network
