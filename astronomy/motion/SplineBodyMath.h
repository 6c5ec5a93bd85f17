#pragma once

#include <string>
#include <vector>

#include "astronomy/motion/BaseBodyMath.h"
#include "astronomy/motion/MotionMath.h"

namespace Corvane::Astronomy {

/// A flight as a table of cubic arcs, made outside the program.
///
/// A table holds little-endian doubles: for each arc its first Julian date, the orbit period to
/// report there (days), then the cubic, quadratic and linear coefficients and the position, each as
/// x, y, z with z as pole (Earth radii and days). Two doubles follow the last arc: the whole angle
/// of the flight and its size in Earth radii.
class SplineBodyMath : public BaseBodyMath {
public:
    /// ".bin": a file in the packaged data folder, else a built-in resource.
    /// Throws when it is missing or cut.
    explicit SplineBodyMath(const std::string& path);
    /// The same curve through two or more states of the scene's frame, with rising dates.
    SplineBodyMath(std::vector<MathLib::Vector3D> positions, std::vector<MathLib::Vector3D> speeds,
                   std::vector<double> JDs);

    MathLib::Vector3D GetPosition(double jd) override;
    double OrbitPeriod(double jd) override;

    /// The arc for a date; the first one before all, the last one after them.
    int FindJDInList(double jd) const;
    double FirstJD() const { return JD_.front(); }
    double LastJD() const { return JD_.back(); }

    // These bend an end of the flight onto its neighbour: the whole gap is closed at `JD`, nothing
    // changes farther away than `duration` days. They need the model's own cache.
    void StartCorrection(const MathLib::Vector3D& realPos, double JD, double duration);
    void StartCorrection(IBodyMath& from, double JD, double duration);
    void FinishCorrection(const MathLib::Vector3D& realPos, double JD, double duration);
    void FinishCorrection(IBodyMath& next, double JD, double duration);

private:
    void Decode(const std::string& bytes, const std::string& path);
    MathLib::Vector3D GapTo(const MathLib::Vector3D& realPos, double JD);

    std::vector<double> JD_;
    std::vector<double> periods_;
    std::vector<MotionMath::Cubic> arcs_;

    MathLib::Vector3D finishCorrection_;
    double finishCorrectionStartJD_ = Infinity;
    double finishCorrectionDuration_ = 0;
    MathLib::Vector3D startCorrection_;
    double startCorrectionFinishJD_ = -Infinity;
    double startCorrectionDuration_ = 0;
};

}  // namespace Corvane::Astronomy
