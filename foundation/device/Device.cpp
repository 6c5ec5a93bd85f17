/*
 * Answers questions about the device from its profile, the screen and the bridge, and joins the
 * answers into descriptive texts. Some answers are kept in one shared State, where an empty
 * optional means not found out yet. Quality asks three sources in order: the profile, the dynamic
 * value, then the computed one. Setting a new dynamic value or computing the quality for the first
 * time raises the same event.
 */
#include "foundation/device/Device.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "engine/bridge/Bridge.h"
#include "engine/culture/Culture.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/DeviceProfile.h"
#include "engine/runtime/Screen.h"
#include "foundation/device/LaterServices.h"
#include "foundation/device/Versions.h"

namespace Corvane::Device {

using Engine::DeviceProfile;
namespace Screen = Engine::Screen;
namespace Display = Engine::Display;

namespace {

struct State {
    int dynamicQuality = QualityNotSet;
    std::optional<int> quality;
    std::optional<float> dpi;
    std::optional<bool> isTablet;
    std::map<std::string, int> customDpis;
    std::function<std::string()> additionalDescription;
    Engine::Event<> qualityChanged;
};

State& Shared() {
    static auto& state = Engine::Application::PerRun<State>();
    return state;
}

bool ModelStartsWith(std::string_view name) {
    return Model().starts_with(name);
}

const char* YesOrNo(bool value) {
    return value ? "Yes" : "No";
}

std::string Figure(float value) {
    return Engine::Culture::Current().FormatNumber(value);
}

}  // namespace

int Quality() {
    if (const auto held = DeviceProfile::Current().quality)
        return *held;
    State& state = Shared();
    if (state.dynamicQuality != QualityNotSet)
        return state.dynamicQuality;
    if (!state.quality) {
        state.quality = ComputeQuality();
        // Raised after the value is stored, so a handler that asks for Quality gets it and does
        // not end up here again.
        OnQualityChanged().Raise();
    }
    return *state.quality;
}

int DynamicQuality() {
    return Shared().dynamicQuality;
}

void SetDynamicQuality(int quality) {
    // The new value is in place before the event, and setting the same value again is silent.
    // QualityNotSet hands the choice back to the computed quality.
    if (std::exchange(Shared().dynamicQuality, quality) != quality)
        OnQualityChanged().Raise();
}

Engine::Event<>& OnQualityChanged() {
    return Shared().qualityChanged;
}

int ComputeQuality() {
    return ComputeAndroidQuality();
}

int ComputeAndroidQuality() {
    return 100;
}

// The first matching beginning wins. The comma in "iPad1," keeps "iPad11,3" from counting as level
// 3; it matches nothing and gets 100.
int ComputeIOSQuality() {
    constexpr std::pair<const char*, int> Levels[] = {
        {"iPhone6", 6}, {"iPad4", 6}, {"iPhone5", 5}, {"iPhone4", 4},
        {"iPad2", 4},   {"iPad3", 4}, {"iPod5", 4},   {"iPhone3", 3},
        {"iPad1,", 3},  {"iPod4", 3}, {"iPhone2", 2}, {"iPod3", 2}};
    for (const auto& [model, level] : Levels) {
        if (ModelStartsWith(model))
            return level;
    }
    return 100;
}

std::string Model() {
    return DeviceProfile::Current().model;
}

std::string Name() {
    return Model();
}

bool IsAtLeast(const std::string& model) {
    return Engine::Culture::Current().Compare(Model(), model) >= 0;
}

std::string PlatformName() {
    return "Android";
}

float dpi() {
    // An unknown 0 is kept as well, until ResetDPI. IsTablet keeps its own answer, which a reset
    // leaves as it was.
    std::optional<float>& known = Shared().dpi;
    if (!known)
        known = Screen::Dpi();
    return *known;
}

void ResetDPI() {
    Shared().dpi.reset();
}

std::map<std::string, int>& CustomIOSDPIs() {
    return Shared().customDpis;
}

// The map goes through its keys in sorted order, so "iPad3" is tried before "iPad3,1" and wins
// where both fit.
float ComputeIOSDPI() {
    for (const auto& [model, dpi] : CustomIOSDPIs()) {
        if (ModelStartsWith(model))
            return static_cast<float>(dpi);
    }
    return Screen::Dpi();
}

bool IsTablet() {
    constexpr float ShortSideOfTablets = 4.7f;  // inches
    std::optional<bool>& known = Shared().isTablet;
    if (!known) {
        const auto shorter = static_cast<float>(std::min(Screen::Width(), Screen::Height()));
        // The test for 0 avoids the division, and an unknown density counts as not a tablet. 1600
        // pixels at 320 dots per inch are 5 inches, a tablet; 1080 at 400 are 2.7, not one.
        known = dpi() != 0 && shorter / dpi() > ShortSideOfTablets;
    }
    return *known;
}

bool IsPortrait() {
    return Screen::Width() < Screen::Height();
}

// Both sizes are cast because a division of whole numbers would cut 1920 / 1080 down to 1.
float Aspect() {
    return static_cast<float>(Display::RenderingHeight()) /
           static_cast<float>(Display::RenderingWidth());
}

bool IsIpad() {
    return ModelStartsWith("iPad");
}

bool IsIpad3() {
    return ModelStartsWith("iPad3,1") || ModelStartsWith("iPad3,2") || ModelStartsWith("iPad3,3");
}

bool IsInSplitMode() {
    return false;
}

// An iPad is refused even when the profile reports touch pressure.
bool IsTouchPressureSupported() {
    return DeviceProfile::Current().touchPressure && !IsIpad();
}

bool Is12HourFormat() {
    return !Engine::Bridge::Current().SystemInfo().Is24HourFormat();
}

// A bridge call that throws a standard exception counts as an unknown level, not as an error.
std::optional<int> GetAndroidSDKInt() {
    try {
        return Engine::Bridge::Current().SystemInfo().SdkInt();
    } catch (const std::exception&) {
        return std::nullopt;
    }
}

std::string GetVersionString() {
    return fmt::format("{} {} {}", Versions::BundleId(), Versions::Version().ToString(),
                       Versions::GitHash());
}

std::string GetDeviceDescription() {
    const DeviceProfile& device = DeviceProfile::Current();
    const LaterServices& services = LaterServices::Current();
    std::string text;
    const auto add = [&](std::string_view label, const auto& value) {
        text += fmt::format("{}: {}\n", label, value);
    };
    add("OS", device.operatingSystem);
    add("Model", Model());
    add("Resolution", fmt::format("{}x{}", Screen::Width(), Screen::Height()));
    add("Display Resolution",
        fmt::format("{}x{}", Display::SystemWidth(), Display::SystemHeight()));
    add("DPI", Figure(Screen::Dpi()));
    // The line above asks the screen afresh, while this one shows the kept value, so the two can
    // differ.
    add("DeviceDPI", Figure(dpi()));
    add("Version ", GetVersionString());
    add("System Memory Size", device.systemMemory);
    add("Graphics Memory Size", device.graphicsMemory);
    add("Graphics Device ID", device.graphicsDeviceId);
    add("Graphics Device Vendor ID", device.graphicsVendorId);
    add("Graphics API Version", device.graphicsApi);
    add("Graphics ShaderLevel", device.shaderLevel);
    add("Graphics ComputeShaders", device.computeShaders ? "True" : "False");
    add("ProcessorType", device.processorType);
    add("ProcessorCount", device.processorCount);
    add("Accelerometer", YesOrNo(device.accelerometer));
    add("Gyroscope", YesOrNo(device.gyroscope));
    add("Location Service", YesOrNo(device.locationService));
    add("Is Tablet", YesOrNo(IsTablet()));
    add("Split Mode", YesOrNo(IsInSplitMode()));
    if (const std::string language = services.ActiveLanguage(); !language.empty())
        add("Active Language", language);
    if (const std::string language = services.SystemLanguage(); !language.empty())
        add("System Language", language);
    // Appended as it is, with no label or line break added.
    if (const auto more = GetDeviceAdditionalDescription())
        text += more();
    return text;
}

std::function<std::string()>& GetDeviceAdditionalDescription() {
    return Shared().additionalDescription;
}

// Asking for Quality here may compute it for the first time and so raise OnQualityChanged.
std::string ToString() {
    return fmt::format(
        "[Device:\nModel: {}\nName: {}\nQuality: {}\nIsTablet: {}\nAspect: {}\nDPI: {}]", Model(),
        Name(), Quality(), IsTablet() ? "True" : "False", Figure(Aspect()), Figure(dpi()));
}

}  // namespace Corvane::Device
