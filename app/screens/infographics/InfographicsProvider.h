#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "app/screens/infographics/InfographicsItemInfo.h"
#include "engine/render/Texture2D.h"

namespace Corvane::Sky {
class IInfoObject;
}

namespace Corvane::Kelvara2 {

/// Says which figures an object shows at a glance, and brings their pictures: those of the package,
/// or newer ones that a server has, which stay in the cache. Main thread.
class InfographicsProvider {
public:
    /// By the items' names.
    using Pictures = std::map<std::string, Engine::Ref<Engine::Texture2D>>;
    /// None when there are no pictures at all; some may be missing.
    using Completion = std::function<void(const std::optional<Pictures>&)>;

    /// In the person's language and units. None for an object that has no list of them.
    static std::optional<std::vector<InfographicsItemInfo>> GetInfographicsItems(
        Sky::IInfoObject* iObject);

    /// `objectName` is a tag, `pixelScale` that of the list. Answers once, in a later frame.
    static void GetImagesAsync(const std::string& objectName,
                               const std::vector<std::string>& magnitudeNames, float pixelScale,
                               Completion completion);

    /// What the object itself knows of a figure now, in the person's units.
    static std::optional<std::string> LiveValue(Sky::IInfoObject& object, const std::string& name);

    // Figures that depend on the person's units, by their names.
    static bool CanBeImperial(const std::string& name);
    static bool IsTemperature(const std::string& name);
};

}  // namespace Corvane::Kelvara2
