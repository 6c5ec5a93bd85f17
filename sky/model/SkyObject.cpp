/*
 * Works out where an object stands for an observer, and from that when it rises, culminates and
 * sets. The times rest on GetRealPosition: GetAltitude and GetLongitude turn it into angles, and
 * the searches sample these in ever finer steps, so a class that overrides the position or an
 * angle changes the times too. GetCrossZeroTime falls back on GetMaximalRiseTime for brief events,
 * and GetAstronomicalEvents chains the two. Construction and destruction trade in reusable numbers
 * under a lock, while titles and search words are kept after the first request.
 */
#include "sky/model/SkyObject.h"

#include <cmath>
#include <limits>
#include <mutex>

#include "astronomy/time/TimeUtils.h"
#include "engine/render/Texture2D.h"
#include "foundation/device/LaterServices.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/INavigator.h"
#include "sky/model/IViewer.h"
#include "sky/model/SkyUtils.h"

namespace Corvane::Sky {

using MathLib::QuaternionD;
using MathLib::Vector3D;
namespace MathEx = MathLib::MathEx;

namespace {

// Also 0 for NaN, because both comparisons are false.
int Sign(double x) {
    return (x > 0) - (x < 0);
}

/// Searches sample a window four times, each time finer around what they found.
struct Steps {
    /// Days. A Julian date can't tell moments apart that are much closer.
    static constexpr double Shortest = 1e-9;

    // The cap of one day keeps the steps of a longer window just as fine: 28.8 minutes, then 3.6
    // minutes, 27 seconds and 3.4 seconds. An empty or reversed window gives a span of 0 or less,
    // which the searches test before they loop.
    explicit Steps(double fromJD, double toJD) : span(std::min(1.0, toJD - fromJD)) {}
    double operator[](int pass) const {
        constexpr double Parts[] = {50, 400, 3200, 25600};
        // Near 2451545 neighbouring doubles lie about 4.7e-10 apart. A much smaller step would be
        // rounded away in `t += step`, and the sampling loops would never end.
        return std::max(span / Parts[pass], Shortest);
    }
    static constexpr int Count = 4;
    double span;
};

/// Objects are also made by threads that load catalogues.
struct Numbers {
    // Guards both next and returned.
    std::mutex lock;
    int32_t next = 0;
    std::vector<int32_t> returned;

    static Numbers& All() {
        static Numbers& numbers = *new Numbers;  // outlives every object
        return numbers;
    }
    int32_t Take() {
        const std::lock_guard guard(lock);
        // Reuse comes before growth, which keeps the numbers dense: with 0, 1 and 2 given out and
        // 1 returned, the next object gets 1 and not 3.
        if (returned.empty())
            return next++;
        const int32_t number = returned.back();
        returned.pop_back();
        return number;
    }
    void Return(int32_t number) {
        const std::lock_guard guard(lock);
        returned.push_back(number);
    }
};

}  // namespace

SkyObject::SkyObject() : number(Numbers::All().Take()) {}

// From here on a new object may get this number, so an entry left under it in a table would pass
// to that object.
SkyObject::~SkyObject() {
    Numbers::All().Return(number);
}

bool SkyObject::IsEqualTo(const SkyObject* other) const {
    return other && other->id == id && other->type() == type();
}

// Two nulls are equal; a null and an object are not.
bool SkyObject::AreObjectsEqual(const SkyObject* a, const SkyObject* b) {
    return a == b || (a && a->IsEqualTo(b));
}

bool SkyObject::IsElliptical() const {
    const SkyObjectType kind = type();
    return kind == SkyObjectType::Asteroid || kind == SkyObjectType::Dwarf ||
           kind == SkyObjectType::Comet;
}

Vector3D SkyObject::GetPosition(double, const Vector3D&) {
    return position;
}

Vector3D SkyObject::GetRealPosition(double JD, const Vector3D& zeroPoint) {
    return GetPosition(JD, zeroPoint);
}

Vector3D SkyObject::GetDirection(const Vector3D& from) {
    return (position - from).normalized();
}

Vector3D SkyObject::GetRealDirection(const Vector3D& from) const {
    return (realPosition - from).normalized();
}

// Goes through the virtual overload, so a class that overrides only that one, as Santa does,
// changes both.
Vector3D SkyObject::GetDirection(IViewer& viewer) {
    return GetDirection(viewer.Position());
}

// Reads the stored realPosition and takes no date, so the answer holds for the moment that was
// last written there. `from` has to count from the Sun as well.
float SkyObject::GetRa(const Vector3D& from) {
    return SkyUtils::WorldToRaDec(GetRealDirection(from)).x;
}

float SkyObject::GetDec(const Vector3D& from) {
    return SkyUtils::WorldToRaDec(GetRealDirection(from)).y;
}

double SkyObject::TargetFov(const Vector3D&, double) {
    return 1;
}

double SkyObject::GetAzimuth(double JD, INavigator& navigator) {
    const Vector3D p = GetRealPosition(JD, navigator.Center(JD)) - navigator.Position(JD);
    return SkyUtils::Azimuth(p, navigator.LookRotation(JD));
}

double SkyObject::GetAltitude(double JD, INavigator& navigator) {
    // The centre serves as zero point for the object, and the observer's place is then taken off,
    // so the direction starts at the observer and not at the planet's centre.
    const Vector3D p = GetRealPosition(JD, navigator.Center(JD)) - navigator.Position(JD);
    return SkyUtils::Altitude(p, navigator.Up(JD));
}

double SkyObject::GetLongitude(double JD, INavigator& navigator) {
    // Measured from the planet's centre, without the observer's place: the point below the object
    // lies on the line to the centre.
    return SkyUtils::Longitude(GetRealPosition(JD, navigator.Center(JD)),
                               navigator.PlanetLocalRotation(JD));
}

double SkyObject::RiseSetCorrection() {
    return 0;
}

double SkyObject::UnsignedPhaseAngle(const Vector3D& observer) const {
    // The Sun is the origin, so -realPosition points from the object to the Sun.
    return Vector3D::Angle(-realPosition, observer - realPosition);
}

// Angle 0 gives 1, a fully lit disc; a right angle gives 0.5, and pi gives 0.
double SkyObject::IlluminatedFraction(double angle) {
    return (1 + std::cos(angle)) / 2;
}

double SkyObject::GetPhaseAngle(SkyObject& sun, double JD, INavigator& navigator,
                                double latitudeSign) {
    const Vector3D center = navigator.Center(JD);
    const Vector3D p = GetRealPosition(JD, center);
    const Vector3D toSun = (sun.GetRealPosition(JD, center) - p).normalized();
    const Vector3D toObserver = (navigator.Position(JD) - p).normalized();
    // The angle itself has no sign. The cross product points up or down depending on which side of
    // the Sun's direction the observer is, and latitudeSign flips that for the other hemisphere.
    const double side = Vector3D::Dot(Vector3D::Cross(toSun, toObserver), Vector3D::up);
    return Vector3D::Angle(toSun, toObserver) * Sign(side * latitudeSign);
}

double SkyObject::GetPhaseAngleAtTransitTime(SkyObject& sun, double JD, INavigator& navigator) {
    // In the planet's own frame the y of the zenith carries the sign of the latitude, and x and z
    // give the longitude: x = 0, z = 1 is 90 degrees.
    const Vector3D up = QuaternionD::Inverse(navigator.PlanetLocalRotation(JD)) * navigator.Up(JD);
    const double longitude = std::atan2(up.z, up.x) * MathEx::Rad2Deg;
    const double day = TimeUtils::StartOfDay(JD);
    double transit = GetTransitTime(navigator, longitude, day, day + 1);
    if (transit == 0)
        transit = GetMaximalRiseTime(navigator, day, day + 1, 1);
    return GetPhaseAngle(sun, transit, navigator, Sign(up.y));
}

double SkyObject::GetRiseTime(double JD, INavigator& navigator) {
    const double day = TimeUtils::StartOfDay(JD);
    return GetCrossZeroTime(navigator, 1, day, day + 1, RiseSetCorrection());
}

double SkyObject::GetSetTime(double JD, INavigator& navigator, double riseTime) {
    const double day = TimeUtils::StartOfDay(JD);
    if (riseTime == 0)
        riseTime = GetRiseTime(JD, navigator);
    if (riseTime != 0) {
        // The window reaches to the end of tomorrow, because an object that rises at day + 0.8 may
        // set at day + 1.3.
        const double set = GetCrossZeroTime(navigator, -1, riseTime, day + 2, RiseSetCorrection());
        if (set != 0)
            return set;
    }
    // Without a rise today the object may still go down today, having risen earlier.
    return GetCrossZeroTime(navigator, -1, day, day + 1, RiseSetCorrection());
}

double SkyObject::GetMaximalRise(double JD, INavigator& navigator) {
    const double day = TimeUtils::StartOfDay(JD);
    return GetAltitude(GetMaximalRiseTime(navigator, day, day + 1, 1), navigator);
}

double SkyObject::GetMaximalRiseTime(INavigator& navigator, double fromJD, double toJD, int sign) {
    const Steps steps(fromJD, toJD);
    double best = (fromJD + toJD) / 2;
    if (!(steps.span > 0))
        return best;
    double bestValue = std::numeric_limits<double>::lowest();
    for (int pass = 0; pass < Steps::Count; ++pass) {
        const double step = steps[pass];
        // Runs up to one step beyond the end and clamps the sample, so that toJD itself is looked
        // at even when the steps don't fit the window evenly.
        for (double t = fromJD; t < toJD + step; t += step) {
            // The sign turns the search for the lowest altitude into one for the highest. Of equal
            // values the earliest wins, since only a greater one replaces it.
            const double altitude = GetAltitude(std::min(t, toJD), navigator) * sign;
            if (altitude > bestValue) {
                best = t;
                bestValue = altitude;
            }
        }
        if (pass + 1 < Steps::Count) {
            // The samples one step away from best are known to be no better, so the next window
            // starts one finer step inside them. For a full day the first pass leaves 0.02 -
            // 0.0025 = 0.0175 on either side.
            const double around = step - steps[pass + 1];
            fromJD = std::max(fromJD, best - around);
            toJD = std::min(toJD, best + around);
        }
    }
    return best;
}

double SkyObject::GetCrossZeroTime(INavigator& navigator, int sign, double fromJD, double toJD,
                                   double angleSize) {
    const Steps steps(fromJD, toJD);
    if (!(steps.span > 0))
        return 0;
    // The side of the horizon after the correction: a positive angleSize makes the object rise
    // earlier and set later.
    const auto side = [&](double t) { return Sign(GetAltitude(t, navigator) + angleSize); };
    for (int pass = 0; pass < Steps::Count; ++pass) {
        const double step = steps[pass];
        bool isFound = false;
        std::optional<int> previous;
        for (double t = fromJD; t < toJD + step; t += step) {
            const int current = side(std::min(t, toJD));
            // Needs an earlier sample on another side, so an object that is up when the window
            // opens doesn't count as rising. An altitude of exactly 0 counts as not yet across.
            if (previous && current == sign && *previous != sign) {
                // The crossing lies between the last two samples, and the next pass searches only
                // there.
                fromJD = t - step;
                toJD = t;
                isFound = true;
                break;
            }
            previous = current;
        }
        if (isFound)
            continue;
        // The object may show itself between two samples.
        const double peak = GetMaximalRiseTime(navigator, fromJD, toJD, sign);
        // With 28.8 minutes between samples, an object that is up for ten minutes can slip
        // through, so the extreme of the window decides. A start already on the wanted side, or an
        // extreme that doesn't reach it, gives 0.
        if (side(fromJD) == sign || side(peak) != sign)
            return 0;
        // The extreme lies on the wanted side, so the window is narrowed to end there and holds
        // the way up to it, or down to it with sign -1.
        fromJD = std::max(peak - step, fromJD);
        toJD = std::min(peak, toJD);
    }
    // The middle of the last bracket. For a window of a day or more that is 3.4 seconds wide, so
    // the result is within about 1.7 seconds of the sampled change.
    return (fromJD + toJD) / 2;
}

double SkyObject::GetTransitTime(INavigator& navigator, double observerLongitude, double fromJD,
                                 double toJD) {
    const Steps steps(fromJD, toJD);
    double end = fromJD + 1;
    if (!(steps.span > 0))
        return (fromJD + end) / 2;
    for (int pass = 0; pass < Steps::Count; ++pass) {
        const double step = steps[pass];
        double best = fromJD;
        double bestAltitude = std::numeric_limits<double>::lowest();
        std::optional<int> previous;
        for (double t = fromJD; t < end + step; t += step) {
            const double u = std::min(t, end);
            const double fromMeridian = GetLongitude(u, navigator) - observerLongitude;
            // Folds the difference so that the side flips at the meridian and again opposite it:
            // 190 becomes 370, then 10, then -170, which is side -1.
            const int side = Sign(MathEx::Remainder(fromMeridian + 180, 360.0) - 180);
            // Both meridian and antimeridian count; the upper passage is the higher one.
            if (previous && side != *previous) {
                const double altitude = GetAltitude(u, navigator);
                if (altitude > bestAltitude) {
                    best = t;
                    bestAltitude = altitude;
                }
            }
            previous = side;
        }
        // The side changed between the sample before best and best itself, so the next pass looks
        // only at that one step.
        fromJD = best - step;
        end = best;
    }
    return (fromJD + end) / 2;
}

std::vector<SkyObject::AstronomicalEvent> SkyObject::GetAstronomicalEvents(INavigator& navigator,
                                                                           double fromJD,
                                                                           double toJD) {
    using Event = AstronomicalEvent;
    const double correction = RiseSetCorrection();
    std::vector<Event> events;
    // An object that is up at the start has no rise in the window to begin with, so its set comes
    // first. The list then runs in order of time: Set, Rise, MaxRise, Set and so on.
    if (GetAltitude(fromJD, navigator) > 0) {
        const double set = GetCrossZeroTime(navigator, -1, fromJD, toJD, correction);
        if (set == 0)
            return events;
        events.push_back({set, Event::Set});
        fromJD = set;
    }
    while (true) {
        const double rise = GetCrossZeroTime(navigator, 1, fromJD, toJD, correction);
        if (rise == 0)
            return events;
        events.push_back({rise, Event::Rise});
        const double set = GetCrossZeroTime(navigator, -1, rise, toJD, correction);
        // Without a set before toJD the list ends with the rise. The highest point is left out, as
        // it is only looked for between a rise and its set.
        if (set == 0)
            return events;
        events.push_back({GetMaximalRiseTime(navigator, rise, set, 1), Event::MaxRise});
        events.push_back({set, Event::Set});
        // Each round starts at the last set, which moves the window on until a search returns 0
        // and ends the loop.
        fromJD = set;
    }
}

std::string SkyObject::Title() {
    // Looked up once; while title_ is filled, a tag that changes later has no effect on it.
    if (!title_)
        title_ = LaterServices::Current().Localize("name_" + tag(), "name");
    return *title_;
}

std::string SkyObject::ShortTitle() {
    if (!shortTitle_) {
        const std::string key = "shortname_" + tag();
        const std::string text = LaterServices::Current().Localize(key, "name");
        // Getting the key itself back means that there is no short name, and the full title takes
        // its place.
        shortTitle_ = text == key ? Title() : text;
    }
    return *shortTitle_;
}

std::vector<std::string> SkyObject::Search() {
    // An empty list counts as not filled yet, so words that a derived class has put in stay
    // untouched.
    if (search_.empty())
        search_ = {Title()};
    return search_;
}

Engine::Ref<Engine::Texture2D> SkyObject::Icon() {
    return nullptr;
}

}  // namespace Corvane::Sky
