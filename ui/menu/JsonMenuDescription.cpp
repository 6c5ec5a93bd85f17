#include "ui/menu/JsonMenuDescription.h"

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "foundation/Utils.h"

namespace Corvane::Interface::Menu {

JsonMenuDescription::JsonMenuDescription(const std::string& path) {
    try {
        const auto text = Utils::LoadTextFromStreamingAssets(path);
        auto json = std::make_shared<const Json>(Json::parse(text.value_or("")));
        if (json->is_object())
            json_ = std::move(json);
        else
            Engine::Log::Error(path + ": expected an object with the menu's pages");
    } catch (const Json::exception& error) {
        Engine::Log::Error(path + ": " + error.what());
    }
}

}  // namespace Corvane::Interface::Menu
