#pragma once

#include <string>
#include <string_view>

namespace Corvane {

/// Message and type of the exception that is being handled, for log lines.
std::string CurrentExceptionText(std::string_view between);

}  // namespace Corvane
