#pragma once

#include <functional>
#include <map>
#include <string>

namespace Engine::Android {

/// The online services that others of this file stand on. Not available here.
class CloudBackend {
public:
    static constexpr const char* Available = "available";
    /// The device has no such services; any other status is a failure of theirs.
    static constexpr const char* NotOffered = "not available";
    using Checked = std::function<void(std::string status)>;

    virtual ~CloudBackend() = default;

    /// The answer comes on another thread.
    virtual void CheckDependencies(Checked checked);
    virtual void SetUserProperty(const std::string& name, const std::string& value) {
        (void)name, (void)value;
    }
};

/// Reports of crashes. Nothing is reported here.
class CrashReports {
public:
    virtual ~CrashReports() = default;

    virtual void Log(const std::string& message) { (void)message; }
    virtual void Exception(const std::string& message) { (void)message; }
    virtual void SetKey(const std::string& name, const std::string& value) {
        (void)name, (void)value;
    }
};

/// Counts what is used. Nothing is counted here.
class AnalyticsSdk {
public:
    using Values = std::map<std::string, std::string>;

    virtual ~AnalyticsSdk() = default;

    virtual void SetVersion(const std::string& version) { (void)version; }
    virtual void Start(const std::string& key) { (void)key; }
    virtual void Event(const std::string& name, const Values& values) { (void)name, (void)values; }
    virtual void BeginTimed(const std::string& name, const Values& values) {
        (void)name, (void)values;
    }
    virtual void EndTimed(const std::string& name, const Values& values) {
        (void)name, (void)values;
    }
};

/// A social network. Not available here: `Init` never calls back.
class SocialSdk {
public:
    virtual ~SocialSdk() = default;

    virtual void Init(std::function<void()> ready) { (void)ready; }
    virtual void ActivateApp() {}
};

}  // namespace Engine::Android
