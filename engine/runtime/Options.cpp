#include "engine/runtime/Options.h"

#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <set>

#include "engine/core/Errors.h"
#include "engine/culture/Culture.h"
#include "engine/culture/TimeZone.h"
#include "engine/runtime/Application.h"

namespace Engine {

namespace {

struct OptionRow {
    const char* name;
    const char* value;  // Null: a flag.
    const char* help;
    void (*set)(Options& options, const std::string& value);
};

template <class T>
T ParseNumber(std::string_view text) {
    T number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size())
        throw FormatError("no number");
    return number;
}

template <class T>
T ParsePositive(std::string_view text) {
    const T number = ParseNumber<T>(text);
    if (!(number > 0 && number <= T(1e9)))
        throw FormatError("out of range");
    return number;
}

std::vector<int> ParseNumbers(std::string_view text, char separator, std::size_t count) {
    std::vector<int> numbers;
    for (std::size_t at = 0; at <= text.size();) {
        const std::size_t end = std::min(text.find(separator, at), text.size());
        numbers.push_back(ParseNumber<int>(text.substr(at, end - at)));
        if (numbers.back() < 0)
            throw FormatError("below zero");
        at = end + 1;
    }
    if (numbers.size() != count)
        throw FormatError("wrong count");
    return numbers;
}

void SetScene(Options& options, const std::string& value) {
    std::set<std::string> names;
    std::error_code error;  // Without the folder there is no scene at all.
    for (const auto& entry :
         std::filesystem::directory_iterator(Application::DataPath() / "scenes", error))
        names.insert(entry.path().stem());
    if (!names.contains(value))
        throw ArgumentError(fmt::format("one of {}", fmt::join(names, ", ")));
    options.scene = value;
}

void SetDisplay(Options& options, const std::string& value) {
    if (value == "window")
        options.display = DisplayMode::Window;
    else if (value == "offscreen")
        options.display = DisplayMode::Offscreen;
    else if (value == "none")
        options.display = DisplayMode::None;
    else
        throw FormatError("unknown");
}

void SetProfile(Options& options, const std::string& value) {
    if (!DeviceProfile().UseScreenOf(value))
        throw FormatError("unknown");
    options.profile = value;
}

void SetSize(Options& options, const std::string& value) {
    const std::vector<int> size = ParseNumbers(value, 'x', 2);
    if (size[0] == 0 || size[1] == 0 || size[0] > 32768 || size[1] > 32768)
        throw FormatError("out of range");
    options.size = {size[0], size[1]};
}

void SetSafeArea(Options& options, const std::string& value) {
    const std::vector<int> border = ParseNumbers(value, ',', 4);
    options.safeArea = {border[0], border[1], border[2], border[3]};
}

void SetLocale(Options& options, const std::string& value) {
    DeviceProfile device;
    device.SetLocale(value);
    try {
        Culture::Named(device.language);
    } catch (const ArgumentError&) {
        throw FormatError("unknown language");
    }
    options.locale = value;
}

void SetTimeZone(Options& options, const std::string& value) {
    if (!TimeZone::Find(value))
        throw FormatError("unknown");
    options.timeZone = value;
}

void SetClock(Options& options, const std::string& value) {
    if (value != "12" && value != "24")
        throw FormatError("unknown");
    options.clock24 = value == "24";
}

void SetAudio(Options& options, const std::string& value) {
    if (value != "on" && value != "silent")
        throw FormatError("unknown");
    options.silent = value == "silent";
}

void SetNow(Options& options, const std::string& value) {
    options.now = DateTime::Parse(value);
    if (!options.now)
        throw FormatError("no date");
}

void AddSetting(Options& options, const std::string& value) {
    const std::size_t equals = value.find('=');
    if (equals == std::string::npos || equals == 0)
        throw FormatError("no name");
    options.settings.emplace_back(value.substr(0, equals), value.substr(equals + 1));
}

constexpr OptionRow Rows[] = {
    {"scene", "NAME", "the scene to begin with (default: the setting StartScene)", SetScene},
    {"display", "window|offscreen|none", "where pictures go", SetDisplay},
    {"profile", "phone|phone-landscape|tablet|desktop", "the screen of such a device", SetProfile},
    {"size", "WxH", "size of the picture in pixels", SetSize},
    {"dpi", "N", "pixels an inch",
     [](Options& o, const std::string& v) { o.dpi = ParsePositive<float>(v); }},
    {"safe-area", "L,T,R,B", "pixels that notches and round corners take from each side",
     SetSafeArea},
    {"model", "TEXT", "name of the device", [](Options& o, const std::string& v) { o.model = v; }},
    {"locale", "de_DE", "language and country", SetLocale},
    {"time-zone", "NAME", "such as Europe/Berlin", SetTimeZone},
    {"clock", "12|24", "hours of the clock", SetClock},
    {"quality", "0…10", "holds the quality level",
     [](Options& o, const std::string& v) {
         o.quality = ParseNumber<int>(v);
         if (*o.quality < 0 || *o.quality > 10)
             throw FormatError("out of range");
     }},
    {"now", "2026-03-01T12:00:00Z", "what the clock shows at the start", SetNow},
    {"frame-time", "SECONDS", "every frame takes exactly this long; nothing waits for real time",
     [](Options& o, const std::string& v) { o.frameTime = ParsePositive<double>(v); }},
    {"audio", "on|silent", "whether sounds are heard", SetAudio},
    {"offline", nullptr, "behaves as without any network",
     [](Options& o, const std::string&) { o.offline = true; }},
    {"script", "FILE", "drives the program, see tests/README.md",
     [](Options& o, const std::string& v) {
         if (!std::filesystem::exists(v))
             throw ArgumentError("a file that exists");
         o.script = v;
     }},
    {"every-frame", nullptr, "draws also what a script takes no picture of",
     [](Options& o, const std::string&) { o.everyFrame = true; }},
    {"seed", "N", "start of the random numbers",
     [](Options& o, const std::string& v) { o.seed = ParseNumber<int>(v); }},
    {"set", "NAME=VALUE", "a setting; may stand several times", AddSetting},
    {"link", "URL", "the link that opened the program",
     [](Options& o, const std::string& v) { o.launch.SetLink(v); }},
    {"shortcut", "NAME", "the entry of the desktop's menu that opened it",
     [](Options& o, const std::string& v) { o.launch.SetShortcut(v); }},
    {"notification", "JSON", "what the notice carried that opened it",
     [](Options& o, const std::string& v) { o.launch.SetNotification(v); }},
    {"frame-line", "N", "prints every N frames what they cost",
     [](Options& o, const std::string& v) { o.frameLine = ParsePositive<int>(v); }},
    {"windowed", nullptr, "begins in a window, whatever was chosen",
     [](Options& o, const std::string&) { o.windowed = true; }},
};

void Set(Options& options, const OptionRow& row, const std::string& shownName,
         const std::string& value) {
    try {
        row.set(options, value);
    } catch (const ArgumentError& error) {  // Says itself what is allowed.
        throw ArgumentError(
            fmt::format("{}: expected {}, got \"{}\"", shownName, error.what(), value));
    } catch (const std::runtime_error&) {
        throw ArgumentError(
            fmt::format("{}: expected {}, got \"{}\"", shownName, row.value, value));
    }
}

/// "frame-time" → "KELVARA2_FRAME_TIME"
std::string EnvironmentName(std::string_view option) {
    std::string name = "KELVARA2_";
    for (const char c : option)
        name += c == '-' ? '_' : char(std::toupper(static_cast<unsigned char>(c)));
    return name;
}

/// Tells how the program was opened, not how this run differs.
bool IsLaunch(const OptionRow& row) {
    return std::ranges::count(std::array<std::string_view, 3>{"link", "shortcut", "notification"},
                              row.name);
}

bool HasEnvironment() {
    for (char** variable = environ; *variable; ++variable)
        if (std::string_view(*variable).starts_with("KELVARA2_"))
            return true;
    return false;
}

void ReadEnvironment(Options& options) {
    options.isUsual = !HasEnvironment();
    for (const OptionRow& row : Rows) {
        const std::string name = EnvironmentName(row.name);
        const char* value = std::getenv(name.c_str());
        if (!value || !*value)
            continue;
        if (row.value || std::string_view(value) != "0")
            Set(options, row, name, value);
    }
}

}  // namespace

Options Options::Parse(const std::vector<std::string>& arguments) {
    Options options;
    options.display = DisplayMode::Window;
    ReadEnvironment(options);
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        std::string name = arguments[i];
        std::optional<std::string> value;
        if (const std::size_t equals = name.find('='); equals != std::string::npos) {
            value = name.substr(equals + 1);
            name.resize(equals);
        }
        const auto row = std::find_if(std::begin(Rows), std::end(Rows), [&](const OptionRow& r) {
            return name == std::string("--") + r.name;
        });
        if (row == std::end(Rows))
            throw ArgumentError(
                fmt::format("unknown option \"{}\"; --help lists those there are", arguments[i]));
        if (row->value && !value) {
            if (++i == arguments.size())
                throw ArgumentError(fmt::format("{}: expected {}, got nothing", name, row->value));
            value = arguments[i];
        } else if (!row->value && value) {
            throw ArgumentError(fmt::format("{} takes no value", name));
        }
        Set(options, *row, name, value.value_or(""));
        options.isUsual = options.isUsual && IsLaunch(*row);
    }
    return options;
}

std::string Options::Help() {
    std::string text = Application::ProductName() + "\n\n";
    const auto add = [&](const std::string& option, const char* help) {
        if (option.size() < 34)
            text += fmt::format("  {:<34}{}\n", option, help);
        else
            text += fmt::format("  {}\n  {:<34}{}\n", option, "", help);
    };
    for (const OptionRow& row : Rows)
        add(fmt::format("--{}{}{}", row.name, row.value ? " " : "", row.value ? row.value : ""),
            row.help);
    add("--version", "prints the version");
    add("--help", "prints this");
    text += "\nEach also from the environment: --frame-time as KELVARA2_FRAME_TIME.\n";
    return text;
}

Options ParseOptions(int argc, char** argv) {
    const std::vector<std::string> arguments(argv + 1, argv + argc);
    const auto has = [&](const char* name) {
        return std::find(arguments.begin(), arguments.end(), name) != arguments.end();
    };
    if (has("--help")) {
        std::fputs(Options::Help().c_str(), stdout);
        std::exit(0);
    }
    if (has("--version")) {
        std::puts((Application::ProductName() + " " + Application::Version()).c_str());
        std::exit(0);
    }
    try {
        return Options::Parse(arguments);
    } catch (const ArgumentError& error) {
        std::fprintf(stderr, "kelvara2: %s\n", error.what());
        std::exit(2);
    }
}

}  // namespace Engine
