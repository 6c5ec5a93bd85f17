#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

/// The facts about the device that the program runs on. Set at start, readable at any time, and
/// changed by tests, scripts and the window. Main thread.
struct DeviceProfile {
    /// The window's, in pixels.
    int width = 1280;
    int height = 720;
    /// The monitor's, in pixels.
    int systemWidth = 1280;
    int systemHeight = 720;
    float dpi = 96;  // 0: unknown

    /// What notches and round corners take from each side, in pixels.
    struct Border {
        int left = 0;
        int top = 0;
        int right = 0;
        int bottom = 0;
        bool operator==(const Border&) const = default;
    };
    Border unsafeBorder;

    std::string model = "Linux PC";
    std::string operatingSystem = "Linux";

    std::string language = "en";  // ISO 639
    std::string country = "US";   // ISO 3166; may be empty
    std::string timeZone = "UTC";
    std::optional<bool> clock24;  // None: as the language and country have it.

    int systemMemory = 0;  // MB
    std::string processorType;
    int processorCount = 1;
    int graphicsMemory = 0;  // MB
    int graphicsDeviceId = 0;
    int graphicsVendorId = 0;
    std::string graphicsApi;
    int shaderLevel = 0;  // 45: version 4.5
    bool computeShaders = false;

    bool accelerometer = false;
    bool gyroscope = false;
    bool locationService = false;
    bool touchPressure = false;

    /// Holds the quality level, which otherwise follows the frame rate.
    std::optional<int> quality;

    static DeviceProfile& Current();

    /// The figures of this machine; `Current` is that until somebody changes it.
    static DeviceProfile ThisMachine();

    /// Gives this profile the screen of a ready-made one: "phone", "phone-landscape", "tablet",
    /// "desktop". False when there is none of that name.
    bool UseScreenOf(std::string_view name);
    static std::vector<std::string> Names();

    /// Takes "de_DE", "de-DE.UTF-8", "de" or "C", which is en_US.
    void SetLocale(std::string_view locale);
};

}  // namespace Engine
