#pragma once

#include <string>

#include "sky/model/IInfoObject.h"
#include "sky/model/SkyObject.h"

namespace Corvane::Sky {

/// Something outside the solar system. It stands still on a huge sphere, so an observer's place
/// makes no difference.
class StaticObject : public SkyObject, public IInfoObject {
public:
    std::string constellation;    // its tag
    MathLib::Vector3D direction;  // of length 1, in the scene

    virtual float magnitude() const { return magnitude_; }
    virtual void SetMagnitude(float value) { magnitude_ = value; }

    float ra() const { return ra_; }              // hours, J2000
    float dec() const { return dec_; }            // degrees
    float distance() const { return distance_; }  // parsecs
    /// Puts the object there. Set the other fields first: a distance may depend on them.
    void Place(float ra, float dec, float distance);

    /// Of the drawn object, in scene units.
    virtual double fakeDistance() const { return 5e7; }
    virtual double targetFov() { return 1; }

    using SkyObject::GetDirection;
    float GetRa(const MathLib::Vector3D&) override { return ra_; }
    float GetDec(const MathLib::Vector3D&) override { return dec_; }
    double TargetFov(const MathLib::Vector3D&, double) override { return targetFov(); }
    double GetAzimuth(double JD, INavigator& navigator) override;
    double GetAltitude(double JD, INavigator& navigator) override;
    double GetLongitude(double JD, INavigator& navigator) override;
    float GetMagnitude(SkyObject&, double, INavigator&) override { return magnitude(); }

    std::string galleryTag() override { return tag(); }
    bool Allowed3D() override { return true; }
    std::optional<std::string> GetInfographicsKind() override { return std::nullopt; }
    bool AtlasAvailability() override { return false; }
    std::optional<std::vector<std::string>> Missions() override { return std::nullopt; }
    /// The figures that all kinds share.
    std::optional<std::string> GetValueForKey(const std::string& key, double JD, SkyObject& sun,
                                              INavigator& navigator) override;

protected:
    /// None for an object without one.
    std::optional<std::string> ConstellationName() const;

private:
    float magnitude_ = 0;
    float ra_ = 0, dec_ = 0, distance_ = 1;
};

}  // namespace Corvane::Sky
