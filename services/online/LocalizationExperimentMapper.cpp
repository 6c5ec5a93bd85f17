/*
 * Swaps texts of the program for experimental wordings and keeps an installation on the variant it
 * drew. A JSON list, first the copy on disk and then a download, is parsed into one cell for each
 * valid experiment; a new list replaces the old one whole and raises an event. Lookups go through
 * the cells in order. The first text asked of a cell settles its variant, which the preferences
 * keep.
 */
#include "services/online/LocalizationExperimentMapper.h"

#include <algorithm>
#include <stdexcept>

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/math/Random.h"
#include "foundation/device/LaterServices.h"
#include "foundation/device/Paths.h"
#include "foundation/device/PlayerPrefsEx.h"
#include "foundation/texts/JsonMembers.h"
#include "resources/net/Document.h"
#include "services/engagement/Identifiers.h"
#include "ui/texts/Localization.h"

namespace Corvane::Service {

namespace {

using Cell = LocalizationExperimentCell;

Cell::Variant ParseVariant(const Json& texts) {
    if (!texts.is_object())
        throw std::invalid_argument("a variant is an object of texts");
    Cell::Variant variant;
    for (const auto& [language, text] : texts.items())
        if (text.is_string())
            variant[language] = text.get<std::string>();
    return variant;
}

// Throws at the first wrong part, so one bad variant costs the whole experiment; Parse catches
// that and goes on with the next.
Cell::Tags ParseTags(const Json& experiment) {
    const Json* object = MemberOf(experiment, "tags");
    if (!object || !object->is_object())
        throw std::invalid_argument("an experiment has an object \"tags\"");
    Cell::Tags tags;
    for (const auto& [key, list] : object->items()) {
        if (!list.is_array())
            throw std::invalid_argument(key + " has no list of variants");
        std::vector<Cell::Variant> variants;
        for (const Json& variant : list)
            variants.push_back(ParseVariant(variant));
        tags.emplace_back(key, std::move(variants));
    }
    return tags;
}

// One index serves all keys of a cell, so a drawn 2 must exist in each list.
bool HaveSameSize(const Cell::Tags& tags) {
    return !tags.empty() && std::ranges::all_of(tags, [&](const auto& tag) {
        return tag.second.size() == tags.front().second.size();
    });
}

}  // namespace

LocalizationExperimentCell::LocalizationExperimentCell(std::string experiment, Tags tags)
    : Experiment(std::move(experiment)), tags(std::move(tags)) {}

// Settles the variant for the whole cell, whichever key asks first, so that the texts of one
// wording appear together. The event goes out only then, once for each cell. The list must not be
// empty; GetValue sees to that.
int LocalizationExperimentCell::Index(const std::vector<Variant>& variants) {
    if (index_)
        return *index_;
    const std::string preference = "TextExperiment" + Experiment;
    int index = PlayerPrefsEx::GetInt(preference, -1);
    // -1 means that nothing is kept yet. A kept 3 no longer fits when a new list has three
    // variants (0 to 2), so it is drawn again.
    if (index < 0 || index >= int(variants.size())) {
        index = Engine::Random::Range(0, int(variants.size()));
        PlayerPrefsEx::SetInt(preference, index);
        PlayerPrefsEx::Save();
    }
    index_ = index;
    const auto name = variants[index].find("identifier");
    LaterServices::Current().LogEvent(
        "TextExperiment", Experiment,
        name != variants[index].end() ? name->second : std::to_string(index), false);
    return index;
}

std::optional<std::string> LocalizationExperimentCell::GetValue(const std::string& key) {
    const auto tag = std::ranges::find(tags, key, &Tags::value_type::first);
    if (tag == tags.end() || tag->second.empty())
        return std::nullopt;
    const Variant& chosen = tag->second[Index(tag->second)];
    for (const std::string& language : {Localization::activeLanguage(), std::string("en")})
        if (const auto text = chosen.find(language); text != chosen.end())
            return text->second;
    return std::nullopt;
}

LocalizationExperimentMapper::LocalizationExperimentMapper(const std::string& url)
    : self_(std::make_shared<LocalizationExperimentMapper*>(this)) {
    // The copy on disk comes first, so its wordings are there before the download ends, or without
    // one.
    if (auto kept = Network::ReadDocument(LocalFilePath(), Parse))
        Take(std::move(*kept));
    if (url.empty())
        return;
    // The answer may come after the mapper is gone, so it holds only a weak pointer to `self_`,
    // which dies with the mapper. An answer without cells leaves the kept wordings in place.
    Network::LoadDocument(url, LocalFilePath(), Parse,
                          [self = std::weak_ptr(self_)](auto, std::optional<Cells> cells) {
                              if (const auto mapper = self.lock(); mapper && cells)
                                  (*mapper)->Take(std::move(*cells));
                          });
}

void LocalizationExperimentMapper::Install() {
    const std::string host = Paths::ServiceURL("ContentHostURL");
    const std::string address = host.empty() ? ""
                                             : host + "/TextExperiments/" +
                                                   AppIdentifier::ApplicationIdentifier() + ".json";
    Localization::SetLocalizationMapper(std::make_shared<LocalizationExperimentMapper>(address));
}

std::string LocalizationExperimentMapper::LocalFilePath() {
    return Paths::PersistentDataPath() + "/text-experiment.json";
}

LocalizationExperimentMapper::Cells LocalizationExperimentMapper::Parse(const std::string& text) {
    const Json document = Engine::ParseJson(text);
    if (!document.is_array())
        throw std::invalid_argument("LocalizationExperimentMapper: error parsing json file");
    Cells cells;
    for (const Json& experiment : document) {
        const std::string name = TextOrEmpty(experiment, "experiment");
        try {
            Cell::Tags tags = ParseTags(experiment);
            // An experiment without tags is turned away here too. One without a name is dropped
            // silently, since the name is part of the preference key.
            if (!HaveSameSize(tags))
                Engine::Log::Error("LocalizationExperimentCell error: all tags for experiment " +
                                   name + "  must have same options list size!");
            else if (!name.empty())
                cells.emplace_back(name, std::move(tags));
        } catch (const std::invalid_argument& reason) {
            Engine::Log::Info("LocalizationExperimentMapper: " + name + ": " + reason.what());
        }
    }
    return cells;
}

// The cells change before the event, so handlers that ask at once get the new texts. New cells
// have no index yet and look for it in the preferences.
void LocalizationExperimentMapper::Take(Cells cells) {
    cells_ = std::move(cells);
    mappingUpdated_.Raise();
}

// Asking for the values also settles and reports the variants. A key without a text stays in the
// list with an empty one.
std::vector<std::pair<std::string, std::string>> LocalizationExperimentMapper::AllKeys() {
    std::vector<std::pair<std::string, std::string>> texts;
    for (Cell& cell : cells_)
        for (const auto& [key, variants] : cell.tags)
            texts.emplace_back(key, cell.GetValue(key).value_or(""));
    return texts;
}

// The first cell with the tag decides, even when it has no text: then the result is false and
// `mappedString` is emptied. A tag that no cell has leaves it untouched.
bool LocalizationExperimentMapper::MapTag(const std::string& tag, std::string& mappedString) {
    for (Cell& cell : cells_) {
        if (std::ranges::find(cell.tags, tag, &Cell::Tags::value_type::first) == cell.tags.end())
            continue;
        const auto text = cell.GetValue(tag);
        mappedString = text.value_or("");
        return text.has_value();
    }
    return false;
}

Engine::Subscription LocalizationExperimentMapper::OnMappingUpdated(std::function<void()> handler) {
    return mappingUpdated_.Add(std::move(handler));
}

}  // namespace Corvane::Service
