/*
 * Turns text keys into texts, from tables that are read at first use and kept in one shared state.
 * A lookup that misses the kept tables asks the sources in turn, each in the active language and
 * then in English, and lays the mapper's texts over the result before keeping it. The active
 * language is settled at the first question; a later change empties the kept tables, so pointers
 * into them end there. The lookups in English and across languages go round all this and read
 * built-in files alone.
 */
#include "ui/texts/Localization.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <optional>
#include <utility>

#include "engine/assets/Resources.h"
#include "engine/assets/TextAsset.h"
#include "engine/bridge/Bridge.h"
#include "engine/bridge/SystemInfo.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Clock.h"
#include "engine/runtime/Files.h"
#include "foundation/Utils.h"
#include "foundation/device/BuildConstants.h"
#include "foundation/device/LaterServices.h"
#include "foundation/device/Paths.h"
#include "foundation/device/PlayerPrefsEx.h"
#include "foundation/texts/ExceptionText.h"

namespace Corvane::Localization {

namespace {

constexpr const char* userSelectedLanguageKey = "UserSelectedLanguage";
constexpr const char* English = "en";

// An empty language, region or list hasn't been settled yet; the functions below fill each when it
// is first asked for.
struct State {
    std::string activeLanguage;
    std::string activeRegion;
    std::vector<std::string> supportedLanguages;
    std::optional<Engine::Culture> regionCulture;
    std::map<std::string, StringList> tables, englishTables;
    std::shared_ptr<ILocalizationMapper> mapper;
    Engine::Subscription mapping;
    bool useTags = false;
};

State& Shared() {
    static auto& state = Engine::Application::PerRun<State>();
    return state;
}

// "zh_TW" has its files under "zh", while "zh_CN" keeps its full name.
std::string PathOf(const std::string& language) {
    return language == "zh_TW" ? "zh" : language;
}

/// "Localization/de_name"
std::string FileStem(const std::string& language, const std::string& id) {
    return "Localization/" + PathOf(language) + (id.empty() ? "" : "_" + id);
}

using Read = std::optional<std::string> (*)(const std::string& stem);

std::optional<std::string> ReadBuiltIn(const std::string& stem) {
    const auto text = Engine::Resources::Load<Engine::TextAsset>(stem);
    return text ? std::optional(text->Text()) : std::nullopt;
}

std::optional<std::string> ReadPackaged(const std::string& stem) {
    const auto bytes = Utils::LoadBinaryFromStreamingAssets(Paths::StreamingAssetsPath() + "/" +
                                                            stem + ".strings");
    return bytes ? std::optional(Engine::TextAsset(*bytes).Text()) : std::nullopt;
}

std::optional<std::string> ReadPersistent(const std::string& stem) {
    const std::string path = Paths::PersistentDataPath() + "/" + stem + ".strings";
    if (!std::filesystem::exists(path))
        return std::nullopt;
    return Engine::TextAsset(Engine::Files::Read(path)).Text();
}

/// The table of one source, in the active language or in English. None when it has neither or when
/// the file is broken.
std::optional<StringList> LoadFrom(Read read, const std::string& id) {
    // A file that throws ends this source at once: its English file isn't tried, and LoadTable
    // goes on to the next source.
    try {
        if (const auto text = read(FileStem(activeLanguage(), id)))
            return StringList::Read(*text);
        const auto text = read(FileStem(English, id));
        if (!text)
            return std::nullopt;
        // A package whose language is incomplete goes on in English as a whole.
        if (read == ReadPackaged)
            SetDefaultLanguage();
        return StringList::Read(*text);
    } catch (...) {
        Engine::Log::Error("Localization: " + FileStem(activeLanguage(), id) + ": " +
                           CurrentExceptionText("\n"));
        return std::nullopt;
    }
}

std::optional<StringList> LoadTable(const std::string& id) {
    // The first source with a table wins, even with its English one: a built-in English table goes
    // before a packaged table in the active language.
    for (const Read read : {ReadBuiltIn, ReadPackaged, ReadPersistent})
        if (auto table = LoadFrom(read, id))
            return table;
    return std::nullopt;
}

void ApplyMapper(StringList& table) {
    if (Shared().mapper)
        for (const auto& [key, text] : Shared().mapper->AllKeys())
            table.Add(key, text);
}

std::optional<Engine::Culture> CultureOf(const std::string& name) {
    try {
        const Engine::Culture culture = Engine::Culture::Named(name);
        // Formatted inside the try, so a culture that throws here counts as unknown too.
        Engine::Log::Info("Localization.CultureTimeIs " +
                          culture.FormatDate(Engine::Clock::LocalNow(), "MMM d, yyyy"));
        return culture;
    } catch (const std::exception&) {
        return std::nullopt;
    }
}

}  // namespace

void Install() {
    LaterServices& services = LaterServices::Current();
    services.Localize = Localize;
    services.ActiveLanguage = activeLanguage;
    services.SystemLanguage = systemLanguage;
}

std::string Localize(const std::string& stringToLocalize, const std::string& translationsID) {
    if (UseTags())
        return stringToLocalize;
    // "main" is put in here because GetTranslations takes an empty id literally and would look for
    // "Localization/de".
    const StringList* table = GetTranslations(translationsID.empty() ? "main" : translationsID);
    std::string text;
    return table && table->TryGetValue(stringToLocalize, text) ? text : stringToLocalize;
}

std::optional<std::string> FindEnglish(const std::string& stringToLocalize,
                                       const std::string& translationsID) {
    // The entry is made before the file is read, so an id without a built-in file leaves an empty
    // table and isn't looked for again.
    const auto [table, isNew] = Shared().englishTables.try_emplace(translationsID);
    if (isNew)
        if (const auto text = ReadBuiltIn("Localization/en_" + translationsID))
            table->second = StringList::Read(*text);
    std::string text;
    return table->second.TryGetValue(stringToLocalize, text) ? std::optional(text) : std::nullopt;
}

std::map<std::string, std::string> FindInAllLanguages(const std::string& stringToLocalize,
                                                      const std::string& translationsID) {
    std::map<std::string, std::string> texts;
    // Reads and parses one file per language at each call and keeps nothing. Languages without the
    // file or the key are left out.
    for (const std::string& language : SupportedLanguages()) {
        const auto table = ReadBuiltIn(FileStem(language, translationsID));
        std::string text;
        if (table && StringList::Read(*table).TryGetValue(stringToLocalize, text))
            texts[language] = text;
    }
    return texts;
}

// The pointer survives the loading of further tables, as a map doesn't move its entries, but not a
// clearing of `tables`. Loading can itself fall back to English and clear them, so a pointer to
// one table may end with the first request for another.
const StringList* GetTranslations(const std::string& translationsID) {
    const auto known = Shared().tables.find(translationsID);
    if (known != Shared().tables.end())
        return &known->second;
    auto table = LoadTable(translationsID);
    if (!table) {
        // The second round helps where a broken file in the active language kept LoadFrom from
        // reaching the English one of the same source.
        SetDefaultLanguage();
        table = LoadTable(translationsID);
    }
    if (!table)
        return nullptr;
    ApplyMapper(*table);
    return &(Shared().tables[translationsID] = *std::move(table));
}

std::string activeLanguage() {
    std::string& active = Shared().activeLanguage;
    if (!active.empty())
        return active;
    const std::string wanted =
        FixLanguage(PlayerPrefsEx::GetString(userSelectedLanguageKey, systemLanguage()));
    const std::vector<std::string>& supported = SupportedLanguages();
    // A prefix is enough: "de_AT" finds "de". When several codes fit, the first in the list wins.
    const auto match = std::ranges::find_if(
        supported, [&](const std::string& code) { return wanted.starts_with(code); });
    if (match == supported.end())
        SetDefaultLanguage();
    else
        active = *match;
    return active;
}

// Takes the code as it stands, without FixLanguage or a look at the list, so it must be written as
// in SupportedLanguages.
void SetActiveLanguage(const std::string& language) {
    if (language == activeLanguage())
        return;
    Shared().activeLanguage = language;
    PlayerPrefsEx::SetString(userSelectedLanguageKey, language);
    Shared().tables.clear();
}

std::string ActiveLanguagePath() {
    return PathOf(activeLanguage());
}

std::string systemLanguage() {
    Engine::Android::SystemInfo& system = Engine::Bridge::Current().SystemInfo();
    return FixLanguage(system.Language() + "_" + system.Country());
}

void SetDefaultLanguage() {
    PlayerPrefsEx::DeleteKey(userSelectedLanguageKey);
    // Written directly, not through SetActiveLanguage: that asks activeLanguage, which comes here
    // while the language is still empty, and the calls would never end.
    Shared().activeLanguage = English;
    Shared().tables.clear();
}

std::string FormatLanguage(const std::string& language) {
    std::string text = language;
    std::ranges::replace(text, '_', '-');
    return text;
}

std::string FixLanguage(const std::string& language) {
    if (language == "zh" || language == "zh_HK" || language == "zh_MO")
        return "zh_TW";
    return language == "zh_SG" ? "zh_CN" : language;
}

const std::vector<std::string>& SupportedLanguages() {
    std::vector<std::string>& languages = Shared().supportedLanguages;
    if (!languages.empty())
        return languages;
    const auto* value = BuildConstants::Find("SupportedLanguages", "supportedLanguages");
    const auto* list = value ? std::get_if<std::vector<std::string>>(value) : nullptr;
    // The log tells which step failed: the class, the field in it, or its type. The list then
    // stays empty, so the next call looks and logs again, and activeLanguage settles on English.
    if (!list) {
        const char* what = value ? "array" : "field";
        if (!BuildConstants::HasClass("SupportedLanguages"))
            what = "type";
        Engine::Log::Error(std::string("Localization.SupportedLanguages: Wrong ") + what);
        return languages;
    }
    for (std::string code : *list) {
        // Hyphens go first, as FixLanguage compares with underscores: "zh-HK" becomes "zh_HK",
        // then "zh_TW".
        std::ranges::replace(code, '-', '_');
        languages.push_back(FixLanguage(code));
    }
    return languages;
}

std::string activeRegion() {
    std::string& region = Shared().activeRegion;
    if (region.empty())
        region = activeLanguage();
    return region;
}

const Engine::Culture& RegionCultureInfo() {
    std::optional<Engine::Culture>& culture = Shared().regionCulture;
    if (culture)
        return *culture;
    const std::string region = FormatLanguage(activeRegion());
    culture = CultureOf(region);
    // A region without a culture is tried by its country alone: "zh-TW" has 5 characters, so
    // `country` is 3, the hyphen stands at 2 and "TW" is left. Under two characters the
    // subtraction wraps round, so the size must be tested before the index is used.
    const size_t country = region.size() - 2;
    if (!culture && region.size() > 2 && region[country - 1] == '-')
        culture = CultureOf(region.substr(country));
    if (!culture)
        culture = CultureOf(English);
    return *culture;
}

const std::shared_ptr<ILocalizationMapper>& LocalizationMapper() {
    return Shared().mapper;
}

void SetLocalizationMapper(std::shared_ptr<ILocalizationMapper> mapper) {
    State& state = Shared();
    // The old subscription ends before its mapper is let go. A null mapper just takes the old one
    // away; texts already put into kept tables stay.
    state.mapping.Reset();
    state.mapper = std::move(mapper);
    if (state.mapper)
        state.mapping = state.mapper->OnMappingUpdated(ApplyAllLocalizationMapping);
}

void ApplyAllLocalizationMapping() {
    // Only the kept tables need this; others get the mapper's texts when GetTranslations reads
    // them.
    for (auto& [id, table] : Shared().tables)
        ApplyMapper(table);
}

bool UseTags() {
    return Shared().useTags;
}

void SetUseTags(bool use) {
    Shared().useTags = use;
}

}  // namespace Corvane::Localization
