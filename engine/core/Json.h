#pragma once

#include <nlohmann/json.hpp>

/// Ordered, because many files rely on the order of their members.
using Json = nlohmann::ordered_json;
