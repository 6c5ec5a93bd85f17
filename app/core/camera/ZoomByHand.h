#pragma once

namespace Corvane::Kelvara2 {

class CameraControl;
class CameraLimits;

/// The distance from the followed object, as fingers and the wheel want it: it glides there,
/// stretches a little beyond the limits and springs back. A pull that begins at a limit leads to
/// the next stage, and so does the second notch of the wheel. Lengths are Earth radii.
class ZoomByHand {
public:
    double Distance = 0;
    double TargetDistance = 0;  // to which it glides

    /// The camera follows something else: no finger has touched that yet.
    void Begin() { screenTouched_ = false; }
    /// One frame outside of flights. Answers the wish for another stage: 1 outwards, -1 inwards.
    int Update(const CameraControl& control, const CameraLimits& limits);
    /// Glides to another distance without asking for the next stage, although the limits move.
    void ScaleTarget(double factor);

private:
    void Glide(const CameraControl& control, const CameraLimits& limits);
    void SpringBack(const CameraLimits& limits);
    int StageByPull(const CameraLimits& limits) const;
    int StageByWheel(double notches, const CameraLimits& limits);

    bool screenTouched_ = false;
    bool stageUpAvailable_ = true, stageDownAvailable_ = true;
    double timeAtLimit_ = 0;     // seconds
    double notchesAtLimit_ = 0;  // inwards positive
};

}  // namespace Corvane::Kelvara2
