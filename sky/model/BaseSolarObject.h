#pragma once

#include <memory>
#include <string>
#include <vector>

#include "astronomy/frames/BodyMeanEquatorFrame.h"
#include "engine/core/Event.h"
#include "sky/model/SolarOrbit.h"

namespace Corvane::Sky {

/// A body's dynamics: its way as a chain of segments in the order of time. Every parent lives at
/// least as long as what goes round it.
///
/// Lengths are Earth radii, but constructors take the radius in km. A date in a gap between
/// segments belongs to the one that was found last or, at first, to the nearest; the body waits at
/// its end.
class BaseSolarObject {
public:
    using OrbitPtr = std::shared_ptr<SolarOrbit>;

    /// One segment around `parent`.
    BaseSolarObject(std::string name, SolarOrbit::BodyPtr body, BaseSolarObject* parent,
                    double radiusKm, bool isRegular, double accuracy);
    BaseSolarObject(std::string name, OrbitPtr orbit, double radiusKm);
    BaseSolarObject(std::string name, std::vector<OrbitPtr> orbits, double radiusKm);
    /// Without segments: give it some before it is asked for anything.
    BaseSolarObject(std::string name, double radiusKm);
    virtual ~BaseSolarObject() = default;
    BaseSolarObject(const BaseSolarObject&) = delete;
    BaseSolarObject& operator=(const BaseSolarObject&) = delete;

    std::string Name;
    double Radius;
    // Shrink or widen the way from the parent where positions are scaled for display
    float OrbitLocalMultiplier = 1;
    float OrbitGlobalMultiplier = 1;
    /// The chain was replaced by `ChangeBody`.
    Engine::Event<> OrbitsNeedToUpdate;

    const std::vector<OrbitPtr>& orbits() const { return orbits_; }
    void SetOrbits(std::vector<OrbitPtr> orbits);
    /// In front of the first one.
    void InsertOrbit(OrbitPtr orbit);
    /// One endless segment over another model, with the first one's name and parent.
    void ChangeBody(SolarOrbit::BodyPtr body);
    /// To be called when a segment's limits or model changed in place.
    void ForgetPosition();

    /// Throws an IndexError without segments.
    SolarOrbit& OrbitByJD(double JD);
    /// -1, with an error line, in a gap.
    int OrbitIndexByJD(double JD) const;
    /// Null for the Sun.
    BaseSolarObject* Parent(double JD) { return OrbitByJD(JD).parent; }
    std::string ParentName(double JD);
    /// Of every segment; nulls and repeats are kept.
    std::vector<BaseSolarObject*> AllParents() const;

    /// Days.
    virtual double Period(double JD);
    virtual double OrbitSize(double JD);
    /// That of the orbit when the model doesn't turn.
    double SpinPeriod(double JD);

    /// From the parent.
    virtual MathLib::Vector3D GetEclipticPosition(double JD);
    /// From the Sun; scaled for display when asked.
    MathLib::Vector3D GetHeliocentricEclipticPosition(double JD, bool scaled);
    /// In the scene whose origin is `zeroPoint`.
    MathLib::Vector3D GetPosition(double JD, const MathLib::Vector3D& zeroPoint);

    /// The body's own turn or, without one, a frame that follows its flight.
    virtual MathLib::QuaternionD GetLocalRotation(double JD);
    /// The same with the parents' turns.
    virtual MathLib::QuaternionD GetRotationEquatorialToVsop(double JD);
    std::shared_ptr<Astronomy::BodyMeanEquatorFrame> EquatorFrame();

private:
    /// Null in a gap.
    const SolarOrbit* FindOrbit(double JD) const;
    SolarOrbit& NearestOrbit(double JD) const;
    /// Near a change of the parent, turns the frame gradually into that of the other segment.
    MathLib::QuaternionD BlendAtEnds(const SolarOrbit& orbit, double JD,
                                     const MathLib::QuaternionD& rotation, double from, double to);

    std::vector<OrbitPtr> orbits_;
    SolarOrbit* currentOrbit_ = nullptr;  // found last
    // The last answer
    double lastPositionJD_;
    MathLib::Vector3D lastPosition_, lastLocalPosition_;
};

}  // namespace Corvane::Sky
