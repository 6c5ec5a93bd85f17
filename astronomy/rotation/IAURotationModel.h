#pragma once

#include "astronomy/rotation/RotationModel.h"

namespace Corvane::Astronomy::Planets::Theories {

/// Poles and prime meridians as the IAU's working group on rotational elements publishes them.
class IAURotationModel : public RotationModel {
public:
    static constexpr double IauSecularTermValidCenturies = 50;

    /// Days.
    explicit IAURotationModel(double period) : period_(period) {}

    double Period() const override { return period_; }
    bool IsPeriodic() const { return true; }
    MathLib::QuaternionD ComputeSpin(double t) const override;
    MathLib::QuaternionD ComputeEquatorOrientation(double t) const override;

    /// For a body that turns backwards: its other pole is up, and about that one it turns
    /// eastwards.
    void SetFlipped(bool flipped) { flipped_ = flipped; }
    bool IsFlipped() const { return flipped_; }

    /// The pole's slow drift isn't carried on beyond these centuries.
    static void ClampCenturies(double& T);

protected:
    /// Degrees, d days after J2000.
    virtual void Pole(double d, double& ra, double& dec) const = 0;
    virtual double Meridian(double d) const = 0;

private:
    double period_;
    bool flipped_ = false;
};

/// A pole that drifts evenly.
class IAUPrecessingRotationModel : public IAURotationModel {
public:
    /// Degrees, degrees per century, degrees per day.
    IAUPrecessingRotationModel(double poleRa, double poleRaRate, double poleDec, double poleDecRate,
                               double meridianAtEpoch, double rotationRate);

    /// Negative where the pole that is up sees the body turn westwards.
    double Period() const override;

protected:
    void Pole(double d, double& ra, double& dec) const override;
    double Meridian(double d) const override;

private:
    double poleRa_, poleRaRate_, poleDec_, poleDecRate_, meridianAtEpoch_, rotationRate_;
};

namespace Rotation {

/// The Moon.
class IAULunarRotationModel : public IAURotationModel {
public:
    IAULunarRotationModel() : IAURotationModel(27.321661714242335) {}

protected:
    void Pole(double d, double& ra, double& dec) const override;
    double Meridian(double d) const override;
};

}  // namespace Rotation

}  // namespace Corvane::Astronomy::Planets::Theories
