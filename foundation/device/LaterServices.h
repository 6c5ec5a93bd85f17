#pragma once

#include <functional>
#include <string>

namespace Corvane {

/// What the foundation needs of areas that stand on it: texts and analytics.
/// Their owners install the real functions each time the layer starts, and its end brings these
/// defaults back. Main thread, but for CrashLog.
struct LaterServices {
    /// The text of `key` in a string table; the key itself where there is none.
    std::function<std::string(const std::string& key, const std::string& table)> Localize =
        [](const std::string& key, const std::string&) { return key; };
    /// Empty: none.
    std::function<std::string()> ActiveLanguage = [] { return std::string(); };
    std::function<std::string()> SystemLanguage = [] { return std::string(); };

    std::function<void(const std::string& category, const std::string& action,
                       const std::string& label, bool useScreen)>
        LogEvent = [](const std::string&, const std::string&, const std::string&, bool) {};
    std::function<void(const std::string& name)> LogScreen = [](const std::string&) {};
    /// Goes into the next crash report.
    std::function<void(const std::string& message)> CrashLog = LogLine;

    static LaterServices& Current();

private:
    static void LogLine(const std::string& message);
};

}  // namespace Corvane
