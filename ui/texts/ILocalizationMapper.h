#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/Event.h"

namespace Corvane {

/// Puts texts of its own over those of the string tables.
class ILocalizationMapper {
public:
    virtual ~ILocalizationMapper() = default;

    /// The text of one key; false when it has none.
    virtual bool MapTag(const std::string& tag, std::string& mappedString) = 0;
    /// An empty text changes nothing that is there already.
    virtual std::vector<std::pair<std::string, std::string>> AllKeys() = 0;
    virtual Engine::Subscription OnMappingUpdated(std::function<void()> handler) = 0;
};

}  // namespace Corvane
