/*
 * Reads the colours of the "normal" mode from styles.json once, in the constructor, and answers
 * lookups from that map. The named colours are gathered first, because the entries of the mode may
 * refer to them. Entries that cannot be understood are left out, so that Find goes on to the
 * default key and at last to white.
 */
#include "sky/studio/StyleColors.h"

#include <optional>

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "foundation/Utils.h"

namespace Corvane::Sky {

using Engine::Color;
using Json = nlohmann::json;

namespace {

std::optional<Color> FromBytes(const Json& value) {
    if (!value.is_array() || value.size() != 4 || !value[0].is_number())
        return std::nullopt;
    // Bytes become parts of one: 255 gives 1 and 51 gives 0.2.
    const auto part = [&](int i) { return value[i].get<float>() / 255; };
    return Color{part(0), part(1), part(2), part(3)};
}

/// r, g, b, a; the name of a colour; or a name and the percentage of its alpha.
std::optional<Color> Read(const Json& value, const std::map<std::string, Color>& named) {
    if (const auto color = FromBytes(value))
        return color;
    const bool hasAlpha = value.is_array() && value.size() == 2 && value[1].is_number();
    const Json& name = hasAlpha ? value[0] : value;
    const auto found = name.is_string() ? named.find(name.get<std::string>()) : named.end();
    if (found == named.end())
        return std::nullopt;
    Color color = found->second;
    // The percentage scales the alpha that the named colour already has: 50 percent of 0.8 gives
    // 0.4.
    if (hasAlpha)
        color.a *= value[1].get<float>() / 100;
    return color;
}

}  // namespace

StyleColors::StyleColors() {
    const std::string path = Engine::Application::PackagedDataPath() / "styles.json";
    try {
        const Json file = Engine::ParseJson(Utils::LoadTextFromStreamingAssets(path).value_or(""));
        std::map<std::string, Color> named;
        // Only four numbers count here, so a named colour cannot refer to another name.
        for (const auto& [name, value] : file.at("colors").items()) {
            if (const auto color = FromBytes(value))
                named[name] = *color;
        }
        for (const auto& [key, value] : file.at("modes").at("normal").items()) {
            if (const auto color = Read(value, named))
                colors_[key] = *color;
        }
    } catch (const std::exception& error) {
        // A missing section throws too; the colours read before that stay.
        Engine::Log::Warning(path + ": " + error.what());
    }
}

Color StyleColors::Find(const std::string& key, const std::string& defaultKey) const {
    for (const std::string& name : {key, defaultKey}) {
        if (const auto found = colors_.find(name); found != colors_.end())
            return found->second;
    }
    return Color::White;
}

}  // namespace Corvane::Sky
