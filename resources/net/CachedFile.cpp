#include "resources/net/CachedFile.h"

#include <filesystem>

#include "engine/runtime/Application.h"

namespace Corvane::Network {

std::optional<std::string> CachedFile(const std::string& name) {
    using namespace Engine::Application;
    for (const auto& folder : {TemporaryCachePath(), PackagedDataPath() / "Online"}) {
        std::error_code unreadable;  // Such a folder has nothing to offer.
        if (std::filesystem::exists(folder / name, unreadable))
            return folder / name;
    }
    return std::nullopt;
}

}  // namespace Corvane::Network
