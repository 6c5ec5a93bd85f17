#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "foundation/numbers/Vector3D.h"

namespace Corvane::Sky {

class SkyObject;

/// The places that rockets start from: the packaged file launchsites.json, read at the first use.
class LaunchSitesProvider {
public:
    struct LaunchSite {
        int32_t ID = 0;
        std::string name;
        double lat = 0, lon = 0;  // degrees
    };

    static LaunchSitesProvider& Instance();

    LaunchSitesProvider();

    // Null where there is none

    const LaunchSite* GetLaunchSiteById(int32_t id) const;
    /// Of a spacecraft.
    const LaunchSite* GetLaunchSite(SkyObject* object) const;

    /// East longitude, latitude and distance from the Earth's centre for motion models; a site in
    /// Florida stands in for an unknown one.
    static MathLib::Vector3D LonLatAlt(int32_t id);

private:
    std::map<int32_t, LaunchSite> sites_;
};

}  // namespace Corvane::Sky
