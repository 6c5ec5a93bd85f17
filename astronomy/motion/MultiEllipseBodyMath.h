#pragma once

#include <functional>
#include <string>
#include <vector>

#include "astronomy/motion/BaseBodyMath.h"
#include "astronomy/motion/MotionMath.h"
#include "astronomy/orbits/EllipticalOrbit.h"

namespace Corvane::Astronomy {

/// A sequence of ellipses, each right at its epoch and from there blended into the next one.
class MultiEllipseBodyMath : public BaseBodyMath {
public:
    using EllipticalOrbit = Planets::Theories::EllipticalOrbit;

    /// Added to every position, when set.
    std::function<MathLib::Vector3D(double jd)> GetCorrection;

    /// An element table (see `ReadEllipseTable`): ".txt" in the packaged data folder, else a
    /// built-in resource. Throws when it is missing or damaged.
    explicit MultiEllipseBodyMath(const std::string& path);
    /// In rising order of epoch, at least one; the ellipses lie in the parent's equator of date.
    MultiEllipseBodyMath(std::vector<EllipticalOrbit> ellipses,
                         std::shared_ptr<const Planets::Theories::RotationModel> rotation,
                         std::shared_ptr<const ReferenceFrame> bodyFrame,
                         MotionMath::BodyPtr parentOfOrbitFrame);

    MathLib::Vector3D GetPosition(double jd) override;
    double OrbitPeriod(double jd) override { return orbits_[OrbitIndex(jd)].period; }
    double OrbitSize(double jd) override;

    /// The ellipse with the latest epoch that isn't after the date, or the first one.
    int OrbitIndex(double jd) const;
    double Eccentricity(double jd) const { return orbits_[OrbitIndex(jd)].eccentricity; }
    double MaxEccentricity() const { return maxEccentricity_; }
    double FirstJD() const { return orbits_.front().epoch; }
    double LastJD() const { return orbits_.back().epoch; }
    const EllipticalOrbit& FirstOrbit() const { return orbits_.front(); }
    const EllipticalOrbit& LastOrbit() const { return orbits_.back(); }

private:
    void FinishInit();

    std::vector<EllipticalOrbit> orbits_;
    std::vector<MathLib::QuaternionD> corrections_;  // From each ellipse to the next one's epoch
    double maxEccentricity_ = 0;
};

}  // namespace Corvane::Astronomy
