#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/JsonForward.h"
#include "engine/runtime/Routine.h"

namespace Corvane::Sky {

class SatelliteSolarObject;

struct SatellitesCategory {
    std::string name;           // the server's key
    std::string localizedName;  // a key of the table "name"
    std::vector<SatelliteSolarObject*> satellites;

    std::string Title() const;
};

struct SatellitesSection {
    std::string name;
    std::vector<std::unique_ptr<SatellitesCategory>> categories;
};

/// Earth satellites by category. A category's element sets come with the program or from a server
/// and are kept in a file of the persistent folder; its satellites live in `Objects`, where newer
/// sets only refresh them. Main thread.
namespace SatellitesCollection {

constexpr const char* mainCategoryName = "Main_v1";
constexpr int SATELLITES_FIND_COUNT = 25;  // on a page of the search

/// Null for an unknown name.
SatellitesCategory* FindCategory(const std::string& name);
SatellitesCategory* GetMainCategory();
/// The names of those that hold satellites.
std::vector<std::string> GetExcludedCategories();
const std::vector<std::unique_ptr<SatellitesSection>>& Sections();

/// Reads the category's file, at once or on another thread, and then asks the server for a newer
/// one. An unknown name does nothing.
void LoadCategory(const std::string& name, bool withRequest, bool loadFileCacheAsync);
/// The same; makes a category of this name when there is none.
void LoadCategoryForced(const std::string& name, bool withRequest, bool loadFileCacheAsync);
void SendCategoryRequest(const std::string& name);
/// Until the answer's satellites are loaded, or there is none.
bool IsRequestRunning(const std::string& name);
/// Takes over an answer of the server. False when it has no satellite: nothing changes then. A row
/// that can't be used is logged and left out.
bool LoadCategoryFromJSON(const std::string& name, const Json& answer);

/// Puts the packaged file where no server's is. True when that is so, or when the server's is older
/// than two days.
bool CheckCategoryLastUpdate(const std::string& name);
std::string GetCategoryPath(const std::string& name);

/// With a category's name: its request went out; its satellites were loaded again.
Engine::Event<std::string>& IsLoading();
Engine::Event<std::string>& RefreshNeeded();
/// Which satellites are admitted; all while it is empty. The mission catalogue installs it.
std::function<bool(int32_t noradID)>& ShouldAddSatellite();

// The search on the server: each call brings the next page.

using FoundSatellites = std::function<void(const std::vector<SatelliteSolarObject*>&)>;
Engine::Routine FindMore(std::string searchText, FoundSatellites completion);
void CancelSearch();
bool IsSearchEnded();
bool IsSearching();

}  // namespace SatellitesCollection

}  // namespace Corvane::Sky
