#pragma once

#include <cmath>
#include <vector>

#include "sky/model/BaseSolarObject.h"
#include "sky/model/missions/MissionData.h"

namespace Corvane::Sky {

class SolarObject;

/// Turns a record of the mission catalogue into the segments of a flight.
///
/// A builder has no state. Motion models that start from or end on another one read its absolute
/// position, so that one's segment must exist by then: the segment brings the cache. Dates are
/// Julian dates, lengths Earth radii, sites (east longitude, latitude, distance from the centre).
class OrbitBuilder {
public:
    using Orbit = BaseSolarObject::OrbitPtr;
    using Orbits = std::vector<Orbit>;
    using Body = SolarOrbit::BodyPtr;
    static constexpr double Infinity = std::numeric_limits<double>::infinity();

    /// Height of a place on the ground, in radii of the body.
    static constexpr double MagicStationaryLift = 1.01;
    /// Degrees; rockets from the site with this number climb into steep orbits.
    static constexpr int32_t SteepLaunchSite = 1;
    static constexpr double SteepInclination = 56.1;

    virtual ~OrbitBuilder() = default;

    /// In the order of time. `parent` is the body that the record names, or null. Throws when the
    /// record can't be built; some builders change the record's end.
    virtual Orbits CreateOrbits(SolarObject& object, MissionData& mission, SolarObject* parent) = 0;

    /// Whether an orbit is round enough for evenly spaced samples.
    static bool IsRegular(double eccentricity) { return std::abs(eccentricity) < 0.6; }

    // What the records say

    static MathLib::Vector3D LaunchLonLatAlt(const MissionData& mission);
    static double LaunchInclination(int32_t launchSiteID) {
        return launchSiteID == SteepLaunchSite ? SteepInclination : 0;
    }
    static MathLib::Vector3D StationaryLonLatAlt(const MissionData& mission, SolarObject& parent);

    // Segments that many flights have

    /// A point above the parent, for want of anything better.
    static Orbit CreateDefault(const MissionData& mission, SolarObject* parent);
    /// The orbit that the record tells.
    static Orbit CreateOrbiting(const MissionData& mission, SolarObject& parent,
                                std::shared_ptr<const Astronomy::ReferenceFrame> orbitFrame);
    /// Resting on the ground.
    static Orbit CreateStationary(const MissionData& mission, SolarObject& parent,
                                  double startJD = -Infinity, double finishJD = Infinity);
    static Orbit CreatePassing(const MissionData& mission, SolarObject& parent);
    /// From the ground onto `next`, which may be null.
    static Orbit CreateLaunch(const MissionData& mission, Body next, double finishJD);
    /// Into a parking orbit, tilted into the plane in which `target` moves.
    static Orbit CreateDirectLaunch(const MissionData& mission, double finishJD, double inclination,
                                    Astronomy::IBodyMath* target);

    /// What most segments have in common: an irregular orbit that is asked anew for every date.
    static Orbit Segment(std::string name, SolarObject& parent, SolarOrbit::OrbitType type,
                         Body body, double startJD, double finishJD = Infinity,
                         bool isRegular = false, double accuracy = 0);
    /// The motion model of a body's first segment.
    static const Body& ModelOf(SolarObject& body);
};

/// The declaration of a builder: its `CreateOrbits` is all there is.
#define ORBIT_BUILDER(Name)                                            \
    class Name : public OrbitBuilder {                                 \
    public:                                                            \
        Orbits CreateOrbits(SolarObject& object, MissionData& mission, \
                            SolarObject* parent) override;             \
    }

}  // namespace Corvane::Sky
