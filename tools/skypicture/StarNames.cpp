/*
 * Reads the English star names from a JSON table on the first call and keeps the map for good.
 * Keys lose the five characters of their prefix: "name_hr127989" becomes "hr127989".
 */
#include "tools/skypicture/StarNames.h"

#include "engine/core/Json.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"

const std::map<std::string, std::string>& StarNames() {
    static const auto names = [] {
        const auto file = Engine::Application::DataPath() / "catalog" / "star-names.json";
        std::map<std::string, std::string> result;
        const auto table = Engine::ParseJson(Engine::Files::Read(file));
        for (const auto& [key, languages] : table.items())
            result[key.substr(std::string("name_").size())] = languages.value("en", key);
        return result;
    }();
    return names;
}
