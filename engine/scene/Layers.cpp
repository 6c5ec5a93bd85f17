#include "engine/scene/Layers.h"

#include <array>

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"

namespace Engine::Layers {

namespace {

using Names = std::array<std::string, 32>;

/// -1 when it is no number of a layer.
int ToLayer(std::string_view text) {
    int layer = -1;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), layer);
    return error == std::errc() && end == text.data() + text.size() && layer < 32 ? layer : -1;
}

Names ReadNames() {
    Names names;
    const std::filesystem::path file = Application::DataPath() / "layers.json";
    try {
        const Json json = ParseJson(Files::Read(file));
        for (const auto& [number, name] : json.items()) {
            if (const int layer = ToLayer(number); layer >= 0 && name.is_string())
                names[layer] = name.get<std::string>();
            else
                Log::Error(fmt::format(
                    "{}: expected a number from 0 to 31 and the name of the layer, got {}: {}",
                    file.string(), number, name.dump()));
        }
    } catch (const std::exception& error) {
        Log::Exception(file.string(), error);
    }
    return names;
}

const Names& All() {
    static auto& names = Application::PerRun<std::optional<Names>>();
    if (!names)
        names = ReadNames();
    return *names;
}

}  // namespace

int Number(std::string_view name) {
    const Names& names = All();
    const auto found = std::find(names.begin(), names.end(), name);
    return name.empty() || found == names.end() ? -1 : int(found - names.begin());
}

std::string Name(int layer) {
    return layer >= 0 && layer < 32 ? All()[layer] : "";
}

std::uint32_t Mask(std::string_view name) {
    const int layer = Number(name);
    return layer < 0 ? 0 : std::uint32_t(1) << layer;
}

}  // namespace Engine::Layers
