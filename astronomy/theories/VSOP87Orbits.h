#pragma once

#include <memory>
#include <string_view>

#include "astronomy/orbits/CachingOrbit.h"
#include "astronomy/theories/tables/VSOP87Tables.h"

namespace Corvane::Astronomy::Planets::Theories {

/// A planet by VSOP87 B: heliocentric longitude, latitude and distance, J2000 ecliptic.
class VSOP87Orbit : public CachingOrbit {
public:
    /// Days and km.
    VSOP87Orbit(VSOPSeriesList vsL, VSOPSeriesList vsB, VSOPSeriesList vsR, double period,
                double boundingRadius)
        : vsL_(vsL), vsB_(vsB), vsR_(vsR), period_(period), boundingRadius_(boundingRadius) {}

    double getPeriod() const override { return period_; }
    double getBoundingRadius() const override { return boundingRadius_; }

protected:
    MathLib::Vector3D computePosition(double jd) override;

private:
    VSOPSeriesList vsL_, vsB_, vsR_;
    double period_, boundingRadius_;
};

/// A body by VSOP87 E: barycentric rectangular coordinates.
class VSOP87OrbitRect : public CachingOrbit {
public:
    VSOP87OrbitRect(VSOPSeriesList vsX, VSOPSeriesList vsY, VSOPSeriesList vsZ, double period,
                    double boundingRadius)
        : vsX_(vsX), vsY_(vsY), vsZ_(vsZ), period_(period), boundingRadius_(boundingRadius) {}

    double getPeriod() const override { return period_; }
    double getBoundingRadius() const override { return boundingRadius_; }
    bool isPeriodic() const override { return period_ != 0; }

protected:
    MathLib::Vector3D computePosition(double jd) override;

private:
    VSOPSeriesList vsX_, vsY_, vsZ_;
    double period_, boundingRadius_;
};

namespace VSOP87Orbits {

/// "vsop87-mercury" to "vsop87-neptune", exactly so; null for any other name, also for
/// "vsop87-sun", whose table isn't there. Within the years −4000 to 4000 the orbit follows the
/// theory, beyond them the ellipses that fit it at both ends.
std::unique_ptr<Orbit> CreateVSOP87Orbit(std::string_view name);

/// t in Julian millennia. One or two numbers behind the last full term don't count.
double SumSeries(const VSOPSeries& series, double t);

}  // namespace VSOP87Orbits

}  // namespace Corvane::Astronomy::Planets::Theories
