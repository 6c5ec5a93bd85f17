#pragma once

#include <vector>

namespace Corvane::Astronomy {

/// Elements in the units of the propagator: radians, radians a minute.
struct MeanState {
    double meanMotion, eccentricity, inclination, node, perigee, meanAnomaly;
};

/// What the Sun and the Moon do to a satellite with a period of 225 minutes or more, and the
/// resonances of those that go round once or twice a day.
/// After Hoots and Roehrich, Spacetrack Report No. 3 (1980), as revised by Vallado, Crawford,
/// Hujsak and Kelso (2006); the letters are theirs. Times are minutes after the epoch.
class DeepSpace {
public:
    /// Secular rates of the node, the perigee and the mean anomaly from the Earth's shape.
    struct Rates {
        double node, perigee, meanAnomaly;
    };

    DeepSpace(const MeanState& epoch, const Rates& rates, double epochJD, double siderealTime);

    /// Adds the steady drift to elements that hold the Earth's own part at `time`.
    void AddSecular(MeanState& state, double time) const;
    /// Adds what swings with the places of Sun and Moon.
    void AddPeriodic(MeanState& state, double time) const;

private:
    /// Sun or Moon: how strongly each element swings, and the rate at which the body goes round.
    struct Perturber {
        double rate, eccentricity, meanAnomaly;
        double e2, e3, i2, i3, l2, l3, l4, g2, g3, g4, h2, h3;
        double eccentricityRate, inclinationRate, anomalyRate, perigeeRate, nodeRate;
    };
    struct Geometry;
    static Perturber MakePerturber(const MeanState& epoch, const Geometry& place);
    struct Swing;
    static Swing SwingOf(const Perturber& body, double time);

    /// amplitude · sin(perigeeMultiple·ω + longitudeMultiple·λ − phase)
    struct ResonanceTerm {
        double amplitude;
        int perigeeMultiple, longitudeMultiple;
        double phase;
    };
    enum class Resonance { None, Day, HalfDay };
    void FindDayTerms(double aonv, double siderealTime);
    void FindHalfDayTerms(double aonv, double siderealTime);
    void AddResonance(MeanState& state, double time, double theta) const;

    MeanState epoch_;
    Rates rates_;
    double siderealTime_;
    Perturber sun_, moon_;
    double eccentricityRate_, inclinationRate_, anomalyRate_, perigeeRate_, nodeRate_;

    Resonance resonance_ = Resonance::None;
    std::vector<ResonanceTerm> terms_;
    double longitudeAtEpoch_ = 0;
    double longitudeRate_ = 0;

    // The integration runs in whole steps from the epoch, so going on from the last one gives the
    // same figures as starting afresh. Not for two threads at once.
    struct Integrator {
        double time, longitude, meanMotion;
    };
    mutable Integrator last_{};
};

}  // namespace Corvane::Astronomy
