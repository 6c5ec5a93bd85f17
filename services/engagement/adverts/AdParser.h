#pragma once

#include <optional>

#include "engine/core/JsonForward.h"
#include "services/engagement/adverts/Adverts.h"

namespace Corvane::Service::AdCore::AdParser {

/// The adverts in a server's answer. A unit that can't be read is left out, with a line in the log.
/// None when the answer has no list of them.
std::optional<AdUnits> ParseAdUnits(const Json& channel);

}  // namespace Corvane::Service::AdCore::AdParser
