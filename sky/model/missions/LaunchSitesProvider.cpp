/*
 * Reads the packaged list of launch sites into a map by id, which then answers lookups by number
 * or by spacecraft. Loading happens in the constructor: a list that can't be loaded leaves the map
 * empty, and a malformed site is logged and passed over. The lookups give null for an unknown id,
 * which LonLatAlt turns into fixed coordinates, so motion models get a position in either case.
 */
#include "sky/model/missions/LaunchSitesProvider.h"

#include <fmt/format.h>

#include <memory>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "sky/model/missions/LenientJson.h"
#include "sky/model/missions/MissionSolarObject.h"

namespace Corvane::Sky {

LaunchSitesProvider& LaunchSitesProvider::Instance() {
    static auto& instance = Engine::Application::PerRun<std::unique_ptr<LaunchSitesProvider>>();
    if (!instance)
        instance = std::make_unique<LaunchSitesProvider>();
    return *instance;
}

LaunchSitesProvider::LaunchSitesProvider() {
    using namespace LenientJson;
    const auto list = PackagedList("launchsites.json", "LaunchSites", "LaunchSitesProvider");
    if (!list) {
        Engine::Log::Error("LaunchSites Error: can't load");
        return;
    }
    for (size_t i = 0; i < list->size(); ++i) {
        try {
            const Json& json = Expect(list->at(i), list->at(i).is_object(), "a site");
            const LaunchSite site{Integer(json, "id"), Text(json, "name"), Number(json, "lat"),
                                  Number(json, "lon")};
            // For a repeated id emplace keeps the site that came first in the file.
            sites_.emplace(site.ID, site);
        } catch (const Engine::FormatError& error) {
            Engine::Log::Error(fmt::format("launchsites.json: site {}: {}", i, error.what()));
        }
    }
}

const LaunchSitesProvider::LaunchSite* LaunchSitesProvider::GetLaunchSiteById(int32_t id) const {
    const auto found = sites_.find(id);
    return found == sites_.end() ? nullptr : &found->second;
}

// Anything but a MissionSolarObject, a null pointer included, fails the cast and gives null.
const LaunchSitesProvider::LaunchSite* LaunchSitesProvider::GetLaunchSite(SkyObject* object) const {
    const auto* mission = dynamic_cast<MissionSolarObject*>(object);
    return mission ? GetLaunchSiteById(mission->LaunchSiteID) : nullptr;
}

MathLib::Vector3D LaunchSitesProvider::LonLatAlt(int32_t id) {
    const LaunchSite* site = Instance().GetLaunchSiteById(id);
    // Longitude comes first here, while LaunchSite holds latitude first.
    return site ? MathLib::Vector3D{site->lon, site->lat, 1} : MathLib::Vector3D{-80.5, 28.5, 1};
}

}  // namespace Corvane::Sky
