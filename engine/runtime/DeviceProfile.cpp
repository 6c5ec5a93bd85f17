#include "engine/runtime/DeviceProfile.h"

#include <fmt/format.h>
#include <sys/utsname.h>
#include <unicode/timezone.h>
#include <unistd.h>

#include <array>
#include <cstdlib>
#include <memory>
#include <thread>

#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"

namespace Engine {

namespace {

struct NamedScreen {
    std::string_view name;
    int width;
    int height;
    float dpi;
    DeviceProfile::Border unsafeBorder;
};

constexpr std::array<NamedScreen, 4> Screens{{
    {"phone", 1080, 2340, 400, {0, 100, 0, 60}},
    {"phone-landscape", 2340, 1080, 400, {100, 0, 60, 0}},  // Turned anticlockwise.
    {"tablet", 2048, 1536, 264, {}},
    {"desktop", 1280, 720, 96, {}},
}};

std::string FirstLine(std::string_view text) {
    return std::string(text.substr(0, text.find('\n')));
}

std::string Model() {
    const std::string name =
        FirstLine(Files::TryRead("/sys/devices/virtual/dmi/id/product_name").value_or(""));
    // What makers of main boards leave there when nobody filled it in.
    const bool unset = name.empty() || name.starts_with("To Be Filled") ||
                       name == "System Product Name" || name == "Default string";
    return unset ? "Linux PC" : name;
}

std::string OperatingSystem() {
    utsname facts;
    if (uname(&facts) != 0)
        return "Linux";
    return fmt::format("{} {} {}", facts.sysname, facts.release, facts.machine);
}

std::string ProcessorType() {
    const std::string facts = Files::TryRead("/proc/cpuinfo").value_or("");
    const size_t at = facts.find("model name");
    const size_t colon = facts.find(": ", at);
    return at == std::string::npos || colon == std::string::npos
               ? "Unknown processor"
               : FirstLine(std::string_view(facts).substr(colon + 2));
}

std::string Locale() {
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* value = std::getenv(name);
        if (value && *value)
            return value;
    }
    return "C";
}

std::string TimeZone() {
    const std::unique_ptr<icu::TimeZone> zone(icu::TimeZone::detectHostTimeZone());
    icu::UnicodeString id;
    std::string name;
    zone->getID(id).toUTF8String(name);
    return name == "Etc/Unknown" ? "UTC" : name;
}

}  // namespace

DeviceProfile& DeviceProfile::Current() {
    static DeviceProfile current = ThisMachine();
    static const bool reset = (Application::OnReset([] { current = ThisMachine(); }), true);
    (void)reset;
    return current;
}

DeviceProfile DeviceProfile::ThisMachine() {
    DeviceProfile profile;
    profile.model = Model();
    profile.operatingSystem = OperatingSystem();
    profile.SetLocale(Locale());
    profile.timeZone = TimeZone();
    profile.systemMemory =
        static_cast<int>(int64_t{sysconf(_SC_PHYS_PAGES)} * sysconf(_SC_PAGESIZE) >> 20);
    profile.processorType = ProcessorType();
    profile.processorCount = static_cast<int>(std::thread::hardware_concurrency());
    return profile;
}

bool DeviceProfile::UseScreenOf(std::string_view name) {
    for (const NamedScreen& screen : Screens) {
        if (screen.name != name)
            continue;
        width = systemWidth = screen.width;
        height = systemHeight = screen.height;
        dpi = screen.dpi;
        unsafeBorder = screen.unsafeBorder;
        return true;
    }
    return false;
}

std::vector<std::string> DeviceProfile::Names() {
    std::vector<std::string> names;
    for (const NamedScreen& screen : Screens)
        names.emplace_back(screen.name);
    return names;
}

void DeviceProfile::SetLocale(std::string_view locale) {
    locale = locale.substr(0, locale.find_first_of(".@"));
    if (locale.empty() || locale == "C" || locale == "POSIX")
        locale = "en_US";
    const size_t separator = locale.find_first_of("_-");
    language = locale.substr(0, separator);
    country = separator == std::string_view::npos ? "" : locale.substr(separator + 1);
}

}  // namespace Engine
