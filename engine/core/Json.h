#pragma once

#include <nlohmann/json.hpp>

#include "engine/core/JsonForward.h"
