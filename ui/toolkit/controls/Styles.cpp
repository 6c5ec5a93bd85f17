/*
 * Reads the style file into tables of tags and, for each mode, into finished colours and sizes, so
 * that a lookup is one search in the current mode's map. Tags are read before modes because a
 * mode's keys may refer to them and are resolved while they are read. A bad entry is skipped, but
 * a missing main section ends the load and leaves the table unloaded. A mode can be selected only
 * after a load that reached its end.
 */
#include "ui/toolkit/controls/Styles.h"

#include <fmt/format.h>

#include <memory>

#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "foundation/Utils.h"

namespace {

constexpr Engine::Color StandardYellow{1, 235 / 255.0f, 4 / 255.0f, 1};
constexpr int StandardFontSize = 100;

// The message must be a constant: its placeholders are checked against the arguments during
// compilation.
template <class... A>
void ReportError(fmt::format_string<A...> message, A&&... arguments) {
    Engine::Log::Error("Styles Error: " + fmt::format(message, std::forward<A>(arguments)...));
}

/// Null when there is no such object.
const Json* FindObject(const Json& file, const char* name) {
    const auto found = file.find(name);
    return found != file.end() && found->is_object() ? &*found : nullptr;
}

// Takes numbers, and strings that are an integer to their last character: 12.7 is cut to 12, "100"
// gives 100, "100px" gives nothing.
std::optional<int> ToInteger(const Json& value) {
    if (value.is_number()) {
        const double number = value.get<double>();
        // Converting a double beyond the range of int would be undefined.
        return std::abs(number) <= std::numeric_limits<int>::max()
                   ? std::optional(static_cast<int>(number))
                   : std::nullopt;
    }
    if (!value.is_string())
        return std::nullopt;
    const auto& text = value.get_ref<const std::string&>();
    int number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number)
                                                                    : std::nullopt;
}

// A value that gives no integer is left out without an error line.
void ReadNumbers(const Json& members, std::map<std::string, int>& numbers) {
    for (const auto& [tag, value] : members.items()) {
        if (const auto number = ToInteger(value))
            numbers[tag] = *number;
    }
}

/// None unless it is a list of four integers, 0 to 255.
std::optional<Engine::Color> ReadColor(const Json& list) {
    if (!list.is_array() || list.size() != 4)
        return std::nullopt;
    float channels[4];
    for (size_t i = 0; i < 4; ++i) {
        if (!list[i].is_number_integer() || list[i] < 0 || list[i] > 255)
            return std::nullopt;
        channels[i] = list[i].get<float>() / 255;
    }
    return Engine::Color{channels[0], channels[1], channels[2], channels[3]};
}

template <class T>
const T* FindIn(const std::map<std::string, T>& values, const std::string& key) {
    const auto found = values.find(key);
    return found != values.end() ? &found->second : nullptr;
}

}  // namespace

Styles& Styles::Instance() {
    // The reference is bound once, but the table behind it is made whenever the pointer is found
    // empty.
    static auto& instance = Engine::Application::PerRun<std::unique_ptr<Styles>>();
    if (!instance) {
        instance = std::make_unique<Styles>();
        instance->Load("styles.json");
        instance->SetCurrentModeTag("normal");
    }
    return *instance;
}

void Styles::Load(const std::string& fileName) {
    // Becomes true only at the very end, so after any early return CurrentMode() is null and the
    // lookups give their fallback values.
    isLoaded_ = false;
    const auto path = Engine::Application::PackagedDataPath() / fileName;
    const std::string text = Utils::LoadTextFromStreamingAssets(path.string()).value_or("");
    if (text.empty())
        return ReportError("can't load");
    // Parses without exceptions: broken text gives a discarded value, which is no object.
    const Json file = Json::parse(text, nullptr, false);
    if (!file.is_object())
        return ReportError("can't parse");

    const Json* colors = FindObject(file, "colors");
    if (!colors)
        return ReportError("can't load color tags");
    ReadColorTags(*colors);
    // This section may be missing; only colours that name an alpha tag need it.
    if (const Json* alpha = FindObject(file, "alpha"))
        ReadNumbers(*alpha, alphaTags_);
    const Json* fontSizes = FindObject(file, "fontSizes");
    if (!fontSizes)
        return ReportError("can't load fontSize tags");
    ReadNumbers(*fontSizes, fontSizeTags_);
    const Json* modes = FindObject(file, "modes");
    if (!modes)
        return ReportError("can't load modes");
    ReadModes(*modes);
    isLoaded_ = true;
}

void Styles::ReadColorTags(const Json& tags) {
    for (const auto& [tag, value] : tags.items()) {
        if (const auto color = ReadColor(value))
            colorTags_[tag] = *color;
        else
            ReportError("tag {} isn't color", tag);
    }
}

void Styles::ReadModes(const Json& modes) {
    for (const auto& [name, keys] : modes.items()) {
        if (!keys.is_object())
            continue;
        Mode& mode = modes_[name];
        for (const auto& [key, value] : keys.items())
            ReadKey(mode, key, value);
    }
}

// The order of the tests decides. A string such as "12" is a size and is never looked up as a tag,
// and a name that is both a font size tag and a colour tag gives the size. A list that makes no
// colour falls through to the first error line.
void Styles::ReadKey(Mode& mode, const std::string& key, const Json& value) const {
    if (const auto color = value.is_array() ? ReadColorList(value) : std::nullopt) {
        mode.colors[key] = *color;
    } else if (const auto size = ToInteger(value)) {
        mode.fontSize[key] = *size;
    } else if (!value.is_string()) {
        ReportError("color tag {} isn't tag or color", key);
    } else {
        const auto& tag = value.get_ref<const std::string&>();
        if (const int* fontSize = FindIn(fontSizeTags_, tag))
            mode.fontSize[key] = *fontSize;
        else if (const Engine::Color* colorTag = FindIn(colorTags_, tag))
            mode.colors[key] = *colorTag;
        else
            ReportError("there isn't tag {}", tag);
    }
}

/// [tag, percent], [tag, alpha tag] or four numbers.
std::optional<Engine::Color> Styles::ReadColorList(const Json& list) const {
    if (list.size() != 2 || !list[0].is_string())
        return ReadColor(list);
    const Engine::Color* color = FindIn(colorTags_, list[0].get<std::string>());
    const int* named =
        list[1].is_string() ? FindIn(alphaTags_, list[1].get<std::string>()) : nullptr;
    // A string is tried as an alpha tag first, then as a number. The percentage scales the alpha
    // of the tag's colour: 50 on an alpha of 0.8 gives 0.4.
    const auto percent = named ? std::optional(*named) : ToInteger(list[1]);
    if (!color || !percent)
        return std::nullopt;
    return color->WithAlpha(color->a * static_cast<float>(*percent) / 100);
}

// An unknown mode leaves the current one in place. The tag changes before the event is raised, so
// handlers already read the new mode's values.
void Styles::SetCurrentModeTag(const std::string& tag) {
    if (tag == currentModeTag_)
        return;
    if (!isLoaded_ || !modes_.contains(tag))
        return ReportError("mode {} not loaded", tag);
    currentModeTag_ = tag;
    OnModeChanged.Raise();
}

const Styles::Mode* Styles::CurrentMode() const {
    return isLoaded_ ? FindIn(modes_, currentModeTag_) : nullptr;
}

Engine::Color Styles::ColorByKey(const std::string& key) const {
    Engine::Color color;
    // Without a current mode nothing is logged, so a failed load doesn't add a line for each
    // lookup.
    if (!ColorByKey(key, color) && CurrentMode())
        ReportError("color tag {} not exist", key);
    return color;
}

bool Styles::ColorByKey(const std::string& key, Engine::Color& c) const {
    const Mode* mode = CurrentMode();
    const Engine::Color* found = mode ? FindIn(mode->colors, key) : nullptr;
    c = found ? *found : StandardYellow;
    return found != nullptr;
}

Engine::Color Styles::ColorByKey(const std::string& key, const std::string& defaultKey) const {
    Engine::Color color;
    // Each failed try sets yellow, so that is what remains after two. The error names the first
    // key, not the default one.
    if (!ColorByKey(key, color) && !ColorByKey(defaultKey, color) && CurrentMode())
        ReportError("color tag {} not exist", key);
    return color;
}

int Styles::FontSizeByKey(const std::string& key) const {
    const Mode* mode = CurrentMode();
    // As with colours, the error line is written only when there is a mode that lacks the key.
    if (const int* size = mode ? FindIn(mode->fontSize, key) : nullptr)
        return *size;
    if (mode)
        ReportError("font tag {} not exist", key);
    return StandardFontSize;
}
