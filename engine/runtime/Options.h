#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/culture/DateTime.h"
#include "engine/runtime/DeviceProfile.h"
#include "engine/runtime/Launch.h"

namespace Engine {

enum class DisplayMode {
    Window,
    Offscreen,  // pictures without a window
    None        // no drawing at all, for tests of the logic
};

/// How one run of the program differs from the usual one. `./run --help` lists the same.
struct Options {
    std::string scene;
    DisplayMode display = DisplayMode::None;

    // Facts of the device profile; without a value the machine's own holds.
    std::string profile;
    std::optional<std::pair<int, int>> size;
    std::optional<float> dpi;
    std::optional<DeviceProfile::Border> safeArea;
    std::string model;
    std::string locale;
    std::string timeZone;
    std::optional<bool> clock24;
    std::optional<int> quality;

    /// The clock starts there.
    std::optional<DateTime> now;
    /// Every frame takes exactly these seconds, and none waits for the real clock.
    std::optional<double> frameTime;
    /// No request reaches the network.
    bool offline = false;
    /// Sounds take their time, but aren't heard.
    bool silent = false;
    std::string script;
    /// Draws also the frames of a script that nobody sees, see `SeenFrames`.
    bool everyFrame = false;
    std::optional<int> seed;
    std::vector<std::pair<std::string, std::string>> settings;
    Launch launch;
    /// Nothing else was said, by options or by variables "KELVARA2_…": so start people and
    /// desktops.
    bool isUsual = false;
    bool windowed = false;
    /// Prints what frames cost, every so many frames.
    std::optional<int> frameLine;

    /// Arguments without the program's name. An ArgumentError says what is allowed.
    static Options Parse(const std::vector<std::string>& arguments);
    static std::string Help();
};

/// For main(): answers --help and --version, and ends the program with 2 after a bad option.
Options ParseOptions(int argc, char** argv);

}  // namespace Engine
