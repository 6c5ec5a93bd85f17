#pragma once

#include <string>
#include <string_view>

#include "engine/math/Color.h"

/// The log of services that mark their lines with a tag. Any thread, but for RegisterTagColor.
namespace Corvane::NativeLog {

void Log(std::string_view str);
void LogError(std::string_view str);
/// The tag is not written.
void Log(std::string_view tag, std::string_view str);

/// Kept for readers of logs that colour their lines. A tag that has a colour is an ArgumentError.
void RegisterTagColor(const std::string& tag, const Engine::Color& color);

}  // namespace Corvane::NativeLog
