#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "foundation/numbers/Vector3D.h"
#include "sky/model/ISearchObject.h"
#include "sky/model/ITrajectoryObject.h"

namespace Corvane::Sky {

class INavigator;
class IViewer;

/// Everything that people find, select, follow or read about.
///
/// Lengths are Earth radii, dates Julian dates (UTC), angles degrees unless a line says otherwise.
/// Objects live in `Objects` for the whole run, so plain pointers to them are safe to keep. Queries
/// remember answers: they aren't const and belong to the main thread.
class SkyObject : public ISearchObject {
public:
    SkyObject();
    ~SkyObject() override;
    SkyObject(const SkyObject&) = delete;
    SkyObject& operator=(const SkyObject&) = delete;

    /// Dense, from 0: a place in tables that hold something for each object. The numbers of
    /// destroyed objects are given out again.
    const int32_t number;
    int32_t id = 0;  // within its kind
    std::string name;
    MathLib::Vector3D realPosition;  // true scale, the Sun in the origin
    MathLib::Vector3D position;      // in the scene: display scale, from the floating origin
    /// Null for an object without a trajectory.
    std::unique_ptr<ITrajectoryObject> TrajectoryObject;

    // Identity

    /// Same number and kind.
    bool IsEqualTo(const SkyObject* other) const;
    static bool AreObjectsEqual(const SkyObject* a, const SkyObject* b);
    /// Asteroids, dwarf planets and comets: their elements come from rows that a server may renew.
    bool IsElliptical() const;

    // Directions and equatorial coordinates

    /// In the scene at another date; objects that don't move ignore the arguments.
    virtual MathLib::Vector3D GetPosition(double JD, const MathLib::Vector3D& zeroPoint);
    /// From a zero point that counts from the Sun: what an observer measures, whatever the display
    /// scale.
    virtual MathLib::Vector3D GetRealPosition(double JD, const MathLib::Vector3D& zeroPoint);
    virtual MathLib::Vector3D GetDirection(const MathLib::Vector3D& from);
    MathLib::Vector3D GetRealDirection(const MathLib::Vector3D& from) const;
    virtual MathLib::Vector3D GetDirection(IViewer& viewer);
    /// J2000, hours.
    virtual float GetRa(const MathLib::Vector3D& from);
    virtual float GetDec(const MathLib::Vector3D& from);
    /// The field of view that frames the object.
    virtual double TargetFov(const MathLib::Vector3D& from, double JD);

    // For an observer

    virtual double GetAzimuth(double JD, INavigator& navigator);
    virtual double GetAltitude(double JD, INavigator& navigator);
    /// Where the object stands in the zenith, on the observer's planet.
    virtual double GetLongitude(double JD, INavigator& navigator);
    virtual float GetMagnitude(SkyObject& sun, double JD, INavigator& navigator) = 0;
    /// Added to the altitude when the object rises and sets.
    virtual double RiseSetCorrection();

    // Phase, in radians

    /// Between the Sun and the observer, seen from the object. `observer` counts from the Sun.
    double UnsignedPhaseAngle(const MathLib::Vector3D& observer) const;
    static double IlluminatedFraction(double angle);
    double GetPhaseAngle(SkyObject& sun, double JD, INavigator& navigator, double latitudeSign);
    double GetPhaseAngleAtTransitTime(SkyObject& sun, double JD, INavigator& navigator);

    // Times of the local day; 0 when there is no such event. A search asks for some hundred
    // positions.

    double GetRiseTime(double JD, INavigator& navigator);
    /// The first set after the rise, which may be tomorrow's. Rise time 0: looked up.
    double GetSetTime(double JD, INavigator& navigator, double riseTime);
    /// The highest altitude of the day.
    double GetMaximalRise(double JD, INavigator& navigator);
    double GetTransitTime(INavigator& navigator, double observerLongitude, double fromJD,
                          double toJD);
    /// Of the highest altitude with sign 1, of the lowest one with -1.
    double GetMaximalRiseTime(INavigator& navigator, double fromJD, double toJD, int sign);
    /// When the altitude plus `angleSize` first passes 0: upwards with sign 1, downwards with -1.
    double GetCrossZeroTime(INavigator& navigator, int sign, double fromJD, double toJD,
                            double angleSize);

    struct AstronomicalEvent {
        enum Type { Rise, Set, MaxRise };
        double JD;
        Type type;
    };
    std::vector<AstronomicalEvent> GetAstronomicalEvents(INavigator& navigator, double fromJD,
                                                         double toJD);

    // Texts

    std::string tag() override { return name; }
    std::string Title() override;
    std::string ShortTitle() override;
    std::optional<std::string> Comment() override { return std::nullopt; }
    std::vector<std::string> Search() override;
    Engine::Ref<Engine::Texture2D> Icon() override;
    std::string IconName() override { return {}; }
    std::string DefaultIconName() override { return {}; }

protected:
    // Filled when first asked for
    std::optional<std::string> title_, shortTitle_, comment_;
    std::vector<std::string> search_;
};

}  // namespace Corvane::Sky
