#pragma once

#include <string>

/// Lines that help to understand a crash. They stand in the log at once; the service for crash
/// reports gets them as soon as it is there, if this device has one. Any thread.
namespace Corvane::CrashReportHelper {

void Log(const std::string& message);
void LogException(const std::string& message);

}  // namespace Corvane::CrashReportHelper
