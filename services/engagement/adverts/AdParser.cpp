/*
 * Reads the adverts out of a server's answer, unit by unit, into a map keyed by unit id. The
 * readers throw at the first member that is missing or too long, and nothing between them catches
 * it, so the exception rises to the loop in ParseAdUnits. One bad button therefore costs its whole
 * unit, but not the units beside it.
 */
#include "services/engagement/adverts/AdParser.h"

#include <stdexcept>

#include "engine/core/Log.h"
#include "foundation/texts/JsonMembers.h"

namespace Corvane::Service::AdCore::AdParser {

namespace {

constexpr size_t LongestText = 5'000;  // Bytes: more than a question on the screen has room for.

// An empty text counts as missing. The limit is in bytes: 5000 pass and 5001 throw, so a text in
// letters of two bytes each may have 2500 of them.
std::string Needed(const Json& object, const char* member, const char* missing) {
    std::string text = TextOrEmpty(object, member);
    if (text.size() > LongestText)
        throw std::invalid_argument(std::string(member) + " is too long");
    return text.empty() ? throw std::invalid_argument(missing) : text;
}

AdAction ParseAction(const Json& action) {
    return {Needed(action, "id", "Id is null"), Needed(action, "title", "Title is null"),
            TextOrEmpty(action, "targetUrl")};
}

/// What all kinds have.
template <class Kind>
std::shared_ptr<Kind> ParseBase(const Json& json) {
    // Not const yet, so that ParseAd can add the members of the kind. It becomes const when
    // ParseAd returns it.
    const auto ad = std::make_shared<Kind>();
    ad->Id = Needed(json, "id", "Id is null");
    ad->CampaignId = Needed(json, "campaignId", "CampaignId is null");
    ad->AdId = Needed(json, "adId", "AdId is null");
    const std::string expires = Needed(json, "expiresAt", "ExpiresAt is null");
    const auto date = Engine::DateTime::Parse(expires);
    ad->ExpiresAt = date ? *date : throw std::invalid_argument("ExpiresAt is no date: " + expires);
    const Json* actions = MemberOf(json, "actions");
    // An empty list passes and gives an advert without buttons; only a missing list, or something
    // that is no list, throws.
    if (!actions || !actions->is_array())
        throw std::invalid_argument("Actions is null");
    for (const Json& action : *actions)
        ad->Actions.push_back(ParseAction(action));
    return ad;
}

std::shared_ptr<const BaseAd> ParseAd(const Json& json) {
    const std::string type = TextOrEmpty(json, "__typename");
    if (type == "TextAd") {
        const auto ad = ParseBase<TextAd>(json);
        ad->Title = Needed(json, "title", "Title is null");
        ad->Text = Needed(json, "text", "Text is null");
        return ad;
    }
    if (type == "ImageAd") {
        const auto ad = ParseBase<ImageAd>(json);
        ad->ImageURL = Needed(json, "imageUrl", "ImageURL is null");
        return ad;
    }
    if (type == "VideoAd") {
        const auto ad = ParseBase<VideoAd>(json);
        ad->VideoURL = Needed(json, "videoUrl", "VideoURL is null");
        return ad;
    }
    throw std::invalid_argument("Unsupported type of ad");
}

AdUnit ParseUnit(const Json& unit) {
    const Json* ad = MemberOf(unit, "ad");
    // A unit without an advert is valid and stays, with a null Ad. One whose advert can't be read
    // throws instead and is left out.
    return {Needed(unit, "id", "Id is null"), ad && !ad->is_null() ? ParseAd(*ad) : nullptr};
}

}  // namespace

std::optional<AdUnits> ParseAdUnits(const Json& channel) {
    const Json* list = MemberOf(channel, "adUnits");
    // None differs from an empty map: a list with no readable unit still gives a map, with nothing
    // in it.
    if (!list || !list->is_array())
        return std::nullopt;
    AdUnits units;
    for (const Json& element : *list) {
        try {
            AdUnit unit = ParseUnit(element);
            // When an id comes twice, the later unit replaces the earlier. The key is copied
            // before the assignment moves the unit away.
            units[unit.Id] = std::move(unit);
        } catch (const std::exception& exception) {
            Engine::Log::Error(std::string("Can't parse FillAdUnits: ") + exception.what());
        }
    }
    return units;
}

}  // namespace Corvane::Service::AdCore::AdParser
