/*
 * Keeps the satellite categories and fills them from a saved file, the packaged copy or the
 * server. LoadCategory tries the files in that order and may then send a request; lists from all
 * three go through LoadCategoryFromJSON, which updates satellites that Objects has and adds the
 * others. Searches use the same row loader without a category. All of this shares one State, while
 * reading and parsing a file may run on a pool thread. Listeners learn of progress through two
 * events that carry the category's name.
 */
#include "sky/model/satellites/SatellitesCollection.h"

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <set>
#include <utility>

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/ThreadPool.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/AsyncOperation.h"
#include "foundation/Utils.h"
#include "foundation/device/LaterServices.h"
#include "foundation/device/Paths.h"
#include "foundation/texts/JsonMembers.h"
#include "foundation/threads/Dispatcher.h"
#include "resources/net/Document.h"
#include "resources/net/DownloadFile.h"
#include "resources/net/UriHelper.h"
#include "sky/model/Objects.h"
#include "sky/model/satellites/SatelliteSolarObject.h"
#include "sky/model/satellites/SatellitesLoader.h"

namespace Corvane::Sky {

namespace fs = std::filesystem;
using Corvane::Network::DownloadFile::DownloadStatus;

std::string SatellitesCategory::Title() const {
    return LaterServices::Current().Localize(localizedName, "name");
}

namespace SatellitesCollection {

namespace {

constexpr const char* CategoriesFile = "/catalogs/satellites.json";
constexpr auto OldAge = std::chrono::days(3);  // more than two whole days
constexpr float StartSeconds = 0.25f;          // left to the start of the program

struct State {
    // Held by pointer, so a section stays in place when the vector grows. Satellites keep raw
    // pointers to categories, which are held the same way.
    std::vector<std::unique_ptr<SatellitesSection>> sections;
    Engine::Event<std::string> isLoading, refreshNeeded;
    std::function<bool(int32_t)> shouldAdd;
    // A multiset, because one category can have several requests under way. Each answer takes out
    // one entry, so IsRequestRunning stays true until the last has come.
    std::multiset<std::string> requests;
    bool isSearching = false, isSearchEnded = false;
    // How many results of the current search have been asked for and answered, counted in whole
    // pages.
    int currentSkip = 0;
};

SatellitesSection* FindSection(const State& state, const std::string& name) {
    for (const auto& section : state.sections)
        if (section->name == name)
            return section.get();
    return nullptr;
}

SatellitesSection& NeedSection(State& state, const std::string& name) {
    if (SatellitesSection* section = FindSection(state, name))
        return *section;
    state.sections.push_back(std::make_unique<SatellitesSection>());
    state.sections.back()->name = name;
    return *state.sections.back();
}

void AddCategory(SatellitesSection& section, const std::string& name,
                 const std::string& localizedName) {
    section.categories.push_back(std::make_unique<SatellitesCategory>());
    section.categories.back()->name = name;
    // Title looks up localizedName, so a category without one is looked up by its name.
    section.categories.back()->localizedName = localizedName.empty() ? name : localizedName;
}

void ReadCategories(State& state) {
    Paths::InitEngineApplicationPaths();
    const std::string file = Paths::StreamingAssetsPath() + CategoriesFile;
    const auto text = Utils::LoadTextFromStreamingAssets(file);
    if (!text)
        return;
    try {
        const Json json = Engine::ParseJson(*text);
        // Sections go first, because a category whose section isn't known by then is left out.
        for (const Json& section : json.at("sections"))
            NeedSection(state, section.get<std::string>());
        for (const Json& category : json.at("categories")) {
            const std::string name = TextOrEmpty(category, "name");
            SatellitesSection* section = FindSection(state, TextOrEmpty(category, "section"));
            if (!name.empty() && section)
                AddCategory(*section, name, TextOrEmpty(category, "localizedName"));
        }
    } catch (const std::exception& error) {
        // What was read before the error stays, so a damaged file can still give some of the
        // categories.
        Engine::Log::Error(file + ": " + error.what());
    }
}

State& Shared() {
    static auto& state = Engine::Application::PerRun<std::unique_ptr<State>>();
    // The static refers to the run's slot, not to the State in it, so an empty slot is filled on
    // the next use. A missing catalogue file leaves a State without sections.
    if (!state) {
        state = std::make_unique<State>();
        ReadCategories(*state);
    }
    return *state;
}

bool HasElements(const Json& row) {
    // For a row that isn't an object this is its end, and the test below stops before reading from
    // it.
    const auto doc = row.is_object() ? row.find("doc") : row.end();
    return doc != row.end() && !TextOrEmpty(*doc, "name").empty() &&
           !TextOrEmpty(*doc, "tle1").empty() && !TextOrEmpty(*doc, "tle2").empty();
}

/// A server's list. Throws for anything else, such as a list without satellites: it would take all
/// of them away. Any thread.
Json ReadList(const std::string& text) {
    Json answer = Engine::ParseJson(text);
    const auto rows = answer.is_object() ? answer.find("rows") : answer.end();
    // One usable row is enough here. The bad ones among them are dealt with singly in LoadRows.
    if (rows == answer.end() || std::none_of(rows->begin(), rows->end(), HasElements))
        throw Engine::FormatError("expected a list of satellites");
    return answer;
}

SatelliteSolarObject* FindSatellite(int32_t number) {
    for (SolarObject* satellite : Objects::Instance().satellitesObj)
        if (satellite->id == number)
            return static_cast<SatelliteSolarObject*>(satellite);
    return nullptr;
}

template <class T>
void AddOnce(std::vector<T>& list, T item) {
    // A satellite that comes twice in a list, or again with a later one, is linked only once. The
    // order of arrival is kept.
    if (std::find(list.begin(), list.end(), item) == list.end())
        list.push_back(item);
}

/// Null for a row without an element set and for a satellite that isn't admitted.
SatelliteSolarObject* LoadSatellite(const Json& row, SatellitesCategory* category) {
    if (!HasElements(row))
        return nullptr;
    const Json& doc = row.at("doc");
    const std::string name = TextOrEmpty(doc, "name"), tle1 = TextOrEmpty(doc, "tle1"),
                      tle2 = TextOrEmpty(doc, "tle2");
    const int32_t number = SatelliteSolarObject::GetNoradID(tle2);
    // An empty function admits every satellite. The test comes before the search in Objects, so a
    // refused satellite gets no new elements either, even if it is already there.
    if (const auto& shouldAdd = ShouldAddSatellite(); shouldAdd && !shouldAdd(number)) {
        Engine::Log::Error("Ignore satellite " + std::to_string(number));
        return nullptr;
    }
    SatelliteSolarObject* satellite = FindSatellite(number);
    // A known satellite is changed in place, which keeps pointers to it valid; a new one passes
    // into the ownership of Objects. If the elements make either path throw, the links to the
    // category below aren't made.
    if (satellite)
        satellite->UpdateData(name, tle1, tle2);
    else
        satellite = static_cast<SatelliteSolarObject*>(Objects::Instance().AddSatellite(
            std::make_unique<SatelliteSolarObject>(number, name, tle1, tle2)));
    if (category) {
        AddOnce(satellite->categories, category);
        AddOnce(category->satellites, satellite);
    }
    return satellite;
}

/// One bad row costs one satellite, not the rest of the list.
std::vector<SatelliteSolarObject*> LoadRows(const Json& rows, SatellitesCategory* category) {
    std::vector<SatelliteSolarObject*> satellites;
    for (const Json& row : rows) {
        try {
            // Null means that the row was passed over, which isn't an error here.
            if (SatelliteSolarObject* satellite = LoadSatellite(row, category))
                satellites.push_back(satellite);
        } catch (const std::exception& error) {
            Engine::Log::Error("SatellitesCollection: row left out of " +
                               (category ? category->name : "a search") + ": " + error.what());
        }
    }
    return satellites;
}

bool CopyCategoryFromBundle(const std::string& name) {
    const auto packaged =
        Utils::LoadTextFromStreamingAssets(Paths::StreamingAssetsPath() + "/catalogs/" + name);
    if (!packaged || packaged->empty())
        return false;
    const std::string path = GetCategoryPath(name);
    // An identical file isn't written again, so it keeps its time and its tag.
    if (Utils::ReadAllTextSafe(path) == packaged)
        return true;
    // The server's tag belongs to what the server sent.
    Corvane::Network::DownloadFile::SaveEtagToFile(path, "");
    return Utils::WriteAllTextSafe(path, *packaged);
}

bool LoadCategoryFromFile(const std::string& name) {
    const std::optional<Json> answer =
        Corvane::Network::ReadDocument(GetCategoryPath(name), ReadList);
    // Reading the file isn't enough: at least one of its satellites must load as well, or the
    // caller turns to the packaged copy.
    return answer && LoadCategoryFromJSON(name, *answer);
}

// The parameters are taken by value, since the routine goes on after its caller has returned.
Engine::Routine LoadCategoryFromFileAsync(std::string name, std::function<void(bool)> completion) {
    co_await Engine::Seconds(StartSeconds);
    const Engine::AsyncSource<std::optional<Json>> source;
    // Only reading and parsing go to the pool. The path is worked out before the hand-over, and
    // State and Objects are touched only after the wait below.
    Engine::ThreadPool::Run([source, path = GetCategoryPath(name)] {
        source.Finish(Corvane::Network::ReadDocument(path, ReadList));
    });
    const std::optional<Json> answer = co_await source.Operation();
    completion(answer && LoadCategoryFromJSON(name, *answer));
}

}  // namespace

const std::vector<std::unique_ptr<SatellitesSection>>& Sections() {
    return Shared().sections;
}

SatellitesCategory* FindCategory(const std::string& name) {
    // The first match wins, so a name should occur once across all sections. The pointer outlasts
    // later additions, as categories are held by pointer.
    for (const auto& section : Shared().sections)
        for (const auto& category : section->categories)
            if (category->name == name)
                return category.get();
    return nullptr;
}

SatellitesCategory* GetMainCategory() {
    return FindCategory(mainCategoryName);
}

std::vector<std::string> GetExcludedCategories() {
    std::vector<std::string> names;
    for (const auto& section : Shared().sections)
        for (const auto& category : section->categories)
            if (!category->satellites.empty())
                names.push_back(category->name);
    return names;
}

void LoadCategory(const std::string& name, bool withRequest, bool loadFileCacheAsync) {
    if (!FindCategory(name))
        return;
    // Called for its side effect: a saved file without a server's tag is replaced by the packaged
    // one before it is read below. The answer about its age isn't needed here.
    CheckCategoryLastUpdate(name);
    // Captures by value, because with loadFileCacheAsync it runs after this function has returned.
    const auto finish = [name, withRequest](bool isLoaded) {
        // A file that can't be read, such as a hotspot's login page, gives way to the packaged one.
        if (isLoaded || (CopyCategoryFromBundle(name) && LoadCategoryFromFile(name)))
            RefreshNeeded().Raise(name);
        // Sent after the files have had their turn, so saved satellites can show while the
        // download runs. It doesn't depend on whether a file could be read.
        if (withRequest)
            SendCategoryRequest(name);
    };
    if (loadFileCacheAsync)
        Dispatcher::Add(LoadCategoryFromFileAsync(name, finish));
    else
        finish(LoadCategoryFromFile(name));
}

void LoadCategoryForced(const std::string& name, bool withRequest, bool loadFileCacheAsync) {
    // LoadCategory ignores names that it doesn't know, so such a category is first made in a
    // section of its own. A second call finds it there and adds nothing.
    if (!FindCategory(name))
        AddCategory(NeedSection(Shared(), "---"), name, name);
    LoadCategory(name, withRequest, loadFileCacheAsync);
}

bool LoadCategoryFromJSON(const std::string& name, const Json& answer) {
    SatellitesCategory* category = FindCategory(name);
    const auto rows = answer.find("rows");
    if (!category || rows == answer.end() || !rows->is_array())
        return false;
    // The list is emptied first, so that it ends up with just the satellites of this answer, in
    // its order. With three former ones and an answer of two good rows and a bad one, two are
    // listed.
    const std::vector<SatelliteSolarObject*> former = std::exchange(category->satellites, {});
    if (!LoadRows(*rows, category).empty())
        return true;
    // Here no row has loaded, so nothing was added and the former list returns whole.
    category->satellites = former;
    return false;
}

void SendCategoryRequest(const std::string& name) {
    if (!FindCategory(name))
        return;
    // The name is encoded because it forms one part of the path, and a slash in it would split
    // that part.
    const std::string url = Paths::SatellitesCouchServerURL() + "/-/categories/" +
                            UriHelper::UrlEncoded(name) + "/satellites";
    Dispatcher::Instance()->Ensure();  // Downloads report through it.
    // Counted before the download starts, so that its answer finds an entry to take out.
    Shared().requests.insert(name);
    const auto take = [name](DownloadStatus status, const std::optional<Json>& answer) {
        std::multiset<std::string>& requests = Shared().requests;
        // Erases through the iterator, which removes one entry; erasing by name would also drop
        // the other requests for this category.
        if (const auto request = requests.find(name); request != requests.end())
            requests.erase(request);
        if (answer)
            LoadCategoryFromJSON(name, *answer);
        // The status decides, not the answer, so a failed download raises the event too. An
        // unchanged list leaves nothing to redraw.
        if (status != DownloadStatus::NotModified)
            RefreshNeeded().Raise(name);
    };
    Corvane::Network::LoadDocument(url, GetCategoryPath(name), ReadList, take);
    IsLoading().Raise(name);
}

bool IsRequestRunning(const std::string& name) {
    return Shared().requests.contains(name);
}

std::string GetCategoryPath(const std::string& name) {
    Paths::InitEngineApplicationPaths();
    std::string file = name;
    // Keeps the name a single file: "a/b" is stored as "a_b". Names that differ only in these
    // characters would share a file, so they must not occur.
    std::replace(file.begin(), file.end(), '/', '_');
    return Paths::PersistentDataPath() + "/satellites/" + file;
}

// Tells whether the category is due for an update. It may also replace the saved file on the way,
// so it isn't a mere query.
bool CheckCategoryLastUpdate(const std::string& name) {
    const std::string path = GetCategoryPath(name);
    // What has no server's tag is a copy of the packaged file, perhaps of an older version's.
    if (!Corvane::Network::DownloadFile::LoadEtagFromFile(path) && CopyCategoryFromBundle(name))
        return true;
    std::error_code missing;
    const auto written = fs::last_write_time(path, missing);
    // A file whose time can't be read counts as due, and its time isn't used. With a limit of
    // three days, 71 hours is still fresh and 72 isn't.
    return missing || fs::file_time_type::clock::now() - written >= OldAge;
}

Engine::Event<std::string>& IsLoading() {
    return Shared().isLoading;
}

Engine::Event<std::string>& RefreshNeeded() {
    return Shared().refreshNeeded;
}

std::function<bool(int32_t)>& ShouldAddSatellite() {
    return Shared().shouldAdd;
}

// Fetches the next page of results. The offset lives in State and isn't tied to the text, so call
// CancelSearch before searching for another text.
Engine::Routine FindMore(std::string searchText, FoundSatellites completion) {
    if (searchText.empty()) {
        completion({});
        co_return;
    }
    Shared().isSearching = true;
    const auto take = [completion](const Json* answer) {
        State& state = Shared();
        std::vector<SatelliteSolarObject*> found;
        // Without a usable answer the offset stays, so the next call asks for the same page again,
        // and the completion gets an empty list.
        if (answer && answer->contains("rows") && answer->at("rows").is_array()) {
            const Json& rows = answer->at("rows");
            // A page that isn't full is the last. With pages of 20 and 40 matches, the second page
            // is still full, and only the empty third one ends the search.
            state.isSearchEnded = rows.size() < SATELLITES_FIND_COUNT;
            state.currentSkip += SATELLITES_FIND_COUNT;
            // Without a category the satellites go into Objects but are listed nowhere else. Rows
            // that can't be used shorten this list, not the count above.
            found = LoadRows(rows, nullptr);
            Objects::Instance().UpdateSatellites();
        }
        state.isSearching = false;
        completion(found);
    };
    co_await Sky::Network::SatellitesLoader::FindSatellites(searchText, SATELLITES_FIND_COUNT,
                                                            Shared().currentSkip, take);
}

void CancelSearch() {
    State& state = Shared();
    // The next FindMore starts from the first page again. Satellites already found stay in
    // Objects.
    state.isSearching = state.isSearchEnded = false;
    state.currentSkip = 0;
}

bool IsSearchEnded() {
    return Shared().isSearchEnded;
}

bool IsSearching() {
    return Shared().isSearching;
}

}  // namespace SatellitesCollection

}  // namespace Corvane::Sky
