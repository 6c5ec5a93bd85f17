/*
 * Turns the JSON list of figures for an object's kind into items with names and values in the
 * person's language and units. GetInfographicsItems reads and parses the file, and
 * ParseInfographicsItemInfo makes an item of each entry or drops it. Values come from ValueOf,
 * which prefers a text from the tables and otherwise asks LiveValue. CanBeImperial and
 * IsTemperature also decide the names of picture files, so a change to them affects both texts and
 * pictures.
 */
#include "app/screens/infographics/InfographicsProvider.h"

#include <set>
#include <utility>

#include "app/core/navigator/Navigator.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/state/States.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "foundation/Utils.h"
#include "foundation/device/LaterServices.h"
#include "foundation/device/Paths.h"
#include "foundation/texts/JsonMembers.h"
#include "sky/model/FormatUtils.h"
#include "sky/model/IInfoObject.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"
#include "sky/model/TimeManager.h"

namespace Corvane::Kelvara2 {

using Engine::Log::Error;
using Sky::IInfoObject;

bool InfographicsProvider::CanBeImperial(const std::string& name) {
    // A name listed here takes "_IMP" in text keys and picture names. Temperature aside, one left
    // out takes "_IMPERIAL" in text keys and no suffix in picture names.
    static const std::set<std::string> names{"METEOR_SPEED",
                                             "DISTANCE_FROM_EARTH",
                                             "APPARENT_DIAMETER",
                                             "AVG_DISTANCE_FROM_EARTH",
                                             "RADIUS",
                                             "VOLUME",
                                             "DENSITY",
                                             "SURFACE",
                                             "GRAVITY",
                                             "DISTANCE_FROM_SUN",
                                             "ORBIT",
                                             "MASS"};
    return names.contains(name);
}

bool InfographicsProvider::IsTemperature(const std::string& name) {
    return name == "TEMPERATURE";
}

std::optional<std::string> InfographicsProvider::LiveValue(IInfoObject& object,
                                                           const std::string& name) {
    // The sun and the navigator are dereferenced, so both must exist before a value is asked for.
    return object.GetValueForKey(name, Sky::ShownJD(), *Sky::Objects::sun(), *SkyCore::navigator);
}

namespace {

std::optional<std::string> Text(const std::string& key, const std::string& table) {
    // A text equal to its key counts as missing, so callers can fall back instead of showing the
    // key.
    std::string text = LaterServices::Current().Localize(key, table);
    return text.empty() || text == key ? std::nullopt : std::optional(std::move(text));
}

/// The name under which a text for the person's units would stand.
std::string UnitKey(const std::string& name) {
    // Temperature goes first, as its unit has a switch of its own: "_F" or "_C" is added whatever
    // isImperial says. RADIUS becomes "RADIUS_IMP" in imperial units and stays "RADIUS" in metric
    // ones.
    if (InfographicsProvider::IsTemperature(name))
        return name + (States::isFahrenheit ? "_F" : "_C");
    if (!States::isImperial)
        return name;
    // Spacecraft share theirs with the plain tables.
    return name + (InfographicsProvider::CanBeImperial(name) ? "_IMP" : "_IMPERIAL");
}

std::string ValueOf(IInfoObject& object, const std::string& name) {
    // For RADIUS in imperial units the key is "RADIUS_IMP_TAG_VALUE_" followed by the object's
    // tag. A text written for one object thus wins over the live value; with neither the result is
    // empty.
    if (const auto text = Text(UnitKey(name) + "_TAG_VALUE_" + object.tag(), "info"))
        return *text;
    return InfographicsProvider::LiveValue(object, name).value_or("");
}

std::optional<InfographicsItemInfo> ParseInfographicsItemInfo(const Json& item,
                                                              IInfoObject& object) {
    // Gives up one entry and logs the reason; the caller goes on with the next.
    const auto skip = [](const std::string& reason) {
        Error("InfographicsProvider.ParseInfographicsItemInfo: " + reason);
        return std::nullopt;
    };
    if (!item.is_object())
        return skip("Info root is not a dictionary. ");
    const auto name = TextOf(item, "name");
    if (!name)
        return skip("No name. ");
    const auto type = TextOf(item, "type");
    if (!type)
        return skip("No type. ");
    if (*type != "text" && *type != "image")
        return skip("Wrong type value: " + *type);
    InfographicsItemInfo info;
    info.Name = *name;
    info.Type = *type == "image" ? InfographicsItemType::Image : InfographicsItemType::Text;
    info.LocalizedName = Text(*name + "_TAG_NAME", "infotags").value_or("");
    info.LocalizedValue = ValueOf(object, *name);
    // An unknown value becomes empty, so the test below leaves out its text row.
    if (Sky::FormatUtils::IsUnknown(info.LocalizedValue))
        info.LocalizedValue.clear();
    // Pictures stay even without words. Dropping one would also shift the pairs that
    // InfographicsList makes of neighbouring pictures.
    const bool isWhole = !info.LocalizedName.empty() && !info.LocalizedValue.empty();
    return isWhole || info.Type == InfographicsItemType::Image ? std::optional(info) : std::nullopt;
}

}  // namespace

std::optional<std::vector<InfographicsItemInfo>> InfographicsProvider::GetInfographicsItems(
    IInfoObject* iObject) {
    const auto kind = iObject ? iObject->GetInfographicsKind() : std::nullopt;
    if (!kind)
        return std::nullopt;
    const auto text = Utils::LoadTextFromStreamingAssets(Paths::StreamingAssetsPath() +
                                                         "/Info/Infographics/" + *kind + ".json");
    if (!text)
        return std::nullopt;
    Json root;
    try {
        root = Engine::ParseJson(*text);
    } catch (const std::exception& error) {
        Error(
            std::string("InfographicsProvider.GetInfographicsItems: failed to deserialize data. ") +
            error.what());
        return std::nullopt;
    }
    if (!root.is_array()) {
        Error("InfographicsProvider.GetInfographicsItems: Info root is not a list. ");
        return std::nullopt;
    }
    // A readable list whose entries were all dropped gives an empty vector, while nullopt means
    // that no list could be had.
    std::vector<InfographicsItemInfo> items;
    for (const Json& item : root)
        if (auto info = ParseInfographicsItemInfo(item, *iObject))
            items.push_back(std::move(*info));
    return items;
}

}  // namespace Corvane::Kelvara2
