/*
 * Computes the Moon's position from a large trigonometric series stored as bytecode. For a sample
 * time, the arguments of the theory are expanded into a table of cosines and sines of their
 * multiples; the interpreter multiplies these together and adds the terms to nine accumulators,
 * which are the coefficients of polynomials in time. Since this is costly, computePosition goes
 * through an interpolator that keeps up to three neighbouring samples in the object and moves them
 * along with the requested time. The interpolated coordinates are then rotated from the ecliptic
 * of date to that of J2000.
 */
#include "astronomy/theories/LunarElp82Orbit.h"

#include <cmath>
#include <stdexcept>

#include "astronomy/frames/AstroConstants.h"
#include "astronomy/theories/tables/Elp82bTables.h"

namespace Corvane::Astronomy::Planets::Theories {

using MathLib::Vector3D;

namespace {

constexpr double delta_t = 1.1407711613050422e-06;  // one hour in Julian centuries
constexpr double ArcSecond = 4.84813681109536e-6;   // radians

// The mean ecliptic of date against that of J2000, coefficients of t to t⁵.
constexpr double p1 = 1.0180391e-05, p2 = 4.7020439e-07, p3 = -5.417367e-10, p4 = -2.507948e-12,
                 p5 = 4.63486e-15;
constexpr double q1 = -0.000113469002, q2 = 1.2372674e-07, q3 = 1.265417e-09, q4 = -1.371808e-12,
                 q5 = -3.20334e-15;

// Arguments of the theory, radians per Julian century and its powers. Their constant parts are
// folded into the coefficients.
constexpr double del[4][4] = {
    // D, l′, l, F
    {7771.377146811759, 628.301955168488, 8328.691426955555, 8433.46615813054},
    {-2.8449351621188683e-05, -2.680534842854624e-06, 0.00015702775761561094,
     -5.93921000043237e-05},
    {3.1973462269173895e-08, 7.126761112310178e-10, 2.504111144298864e-07, -4.949947684128363e-09},
    {-1.5436467606527627e-10, 7.272205216643039e-13, -1.1863390776750345e-09,
     2.021673050226763e-11},
};
constexpr double zeta = 8399.709113522269;
constexpr double p[8] = {2608.7903141574106, 1021.3285546211089, 628.3075849621554,
                         334.06124314922965, 52.96909650947205,  21.329909543800007,
                         7.4781598567143535, 3.8133035637584562};

// Mean longitude of the Moon, arcseconds.
constexpr double w[5] = {785939.95571, 1732559343.73604, -5.8883, 0.006604, -3.169e-05};

constexpr double a0_div_ath_times_au = 6.684587122159438e-09;  // AU per km of the theory

constexpr int Arguments = 17;
// In the order of ArgumentsAt. These counts fix where each argument's multiples start in the
// table, and so the pair numbers within the instructions; changing one shifts all that follow.
constexpr int elp82b_max_lambda_factor[Arguments] = {10, 6,  8,  6,  2,  8,  4, 6, 5,
                                                     17, 61, 65, 71, 14, 12, 4, 4};
constexpr int Multiples = 303;  // the sum of these
// Index = coordinate + 3 * power of t, with the coordinates longitude, latitude (arcseconds) and
// distance (km). The sum for the distance therefore starts from 385,000.56 km at index 2.
constexpr std::array<double, 9> elp82b_constants = {
    0, 0, 385000.55844680336, -0.00011, 0, 0.00206, 0, 0, 0};

// Entries 0 to 3 are the full polynomials of D, l′, l and F, 4 is zeta, 5 to 8 repeat the first
// four with their linear part alone, and 9 to 16 come from p.
std::array<double, Arguments> ArgumentsAt(double t) {
    std::array<double, Arguments> lambda;
    for (int i = 0; i < 4; ++i) {
        lambda[i] = t * (del[0][i] + t * (del[1][i] + t * (del[2][i] + t * del[3][i])));
        lambda[5 + i] = del[0][i] * t;
    }
    lambda[4] = zeta * t;
    for (int i = 0; i < 8; ++i)
        lambda[9 + i] = p[i] * t;
    return lambda;
}

/// Whether the program ends within its length and takes exactly all coefficients. The interpreter
/// trusts it after that.
bool IsSound(std::span<const uint8_t> instructions, std::span<const double> coefficients) {
    // Counts one term per accumulator byte; each takes two coefficients.
    size_t terms = 0;
    int depth = 0;
    for (size_t at = 0; at < instructions.size();) {
        const int a = instructions[at];
        if (a == 255)
            return at + 1 == instructions.size() && 2 * terms == coefficients.size() && depth == 0;
        if (a == 254) {
            --depth;
            ++at;
            continue;
        }
        // The starting angle occupies one of the 17 levels, which leaves room for 16 pushes.
        if (++depth >= 17)
            return false;
        // Skips the operands, so a 254 or 255 among them isn't read as an instruction. With a = 35
        // there are 35 / 16 = 2 terms and the step is 4 bytes.
        at += 2 + a / 16;
        terms += a / 16;
    }
    return false;
}

}  // namespace

void LunarElp82Orbit::PrepareElp82bLambdaArray(std::span<const int> max_lambda_factor,
                                               std::span<const double> lambda,
                                               std::span<double> cos_sin_lambda) {
    double* multiples = cos_sin_lambda.data();
    for (size_t i = 0; i < lambda.size(); ++i) {
        const auto set = [&](int k, double c, double s) {
            // Four numbers per multiple: the pair for +k, then the pair for -k, whose cosine is
            // the same.
            double* entry = multiples + 4 * (k - 1);
            entry[0] = entry[2] = c;
            entry[1] = s;
            entry[3] = -s;
        };
        set(1, std::cos(lambda[i]), std::sin(lambda[i]));
        for (int k = 2; k <= max_lambda_factor[i]; ++k) {
            // The angle k is the sum of two halves already in the table, 5 = 2 + 3 for example, so
            // each argument needs just one call of cos and sin.
            const double* a = multiples + 4 * (k / 2 - 1);
            const double* b = multiples + 4 * ((k + 1) / 2 - 1);
            set(k, a[0] * b[0] - a[1] * b[1], a[0] * b[1] + a[1] * b[0]);
        }
        multiples += 4 * max_lambda_factor[i];
    }
}

void LunarElp82Orbit::AccumulateElp82bTerms(std::span<const uint8_t> instructions,
                                            std::span<const double> coefficients,
                                            std::span<const double> cos_sin_lambda,
                                            std::span<double> accu, std::span<double> sp) {
    const uint8_t* next = instructions.data();
    const double* coefficient = coefficients.data();
    double* top = sp.data();
    // Cosine and sine of the angle 0, which leave the first factor unchanged.
    top[0] = 1;
    top[1] = 0;
    for (;;) {
        const int a = *next++;
        if (a >= 254) {
            if (a == 255)
                return;
            // Goes back to the parent angle; the coefficients keep running forward.
            top -= 2;
            continue;
        }
        // With a = 18 and a next byte of 5, the pair is 2 * 256 + 5 = 517, at the numbers 1034 and
        // 1035, and one term follows.
        const double* pair = &cos_sin_lambda[2 * ((a & 15) << 8 | *next++)];
        // Cosine and sine of the sum of both angles, by the addition theorems.
        const double c = top[0] * pair[0] - top[1] * pair[1];
        const double s = top[0] * pair[1] + top[1] * pair[0];
        top += 2;
        top[0] = c;
        top[1] = s;
        for (int terms = a >> 4; terms > 0; --terms, coefficient += 2)
            accu[*next++] += coefficient[0] * c + coefficient[1] * s;
    }
}

LunarElp82Orbit::Spherical LunarElp82Orbit::GetElp82bSphericalCoor(double t) {
    // The check runs once per process, at the first call; if it fails, each call throws.
    static const bool sound = IsSound(Elp82bInstructions(), Elp82bCoefficients());
    if (!sound)
        throw std::runtime_error("LunarElp82Orbit: the tables of the theory don't fit together");

    std::array<double, 4 * Multiples> cos_sin_lambda;
    PrepareElp82bLambdaArray(elp82b_max_lambda_factor, ArgumentsAt(t), cos_sin_lambda);
    std::array<double, 9> accu = elp82b_constants;
    std::array<double, 2 * 17> stack;
    AccumulateElp82bTerms(Elp82bInstructions(), Elp82bCoefficients(), cos_sin_lambda, accu, stack);

    // Equal powers of t from the mean longitude and from the series are joined before the sum is
    // nested.
    const double V =
        accu[0] + w[0] + t * (accu[3] + w[1] + t * (accu[6] + w[2] + t * (w[3] + w[4] * t)));
    const double U = accu[1] + t * (accu[4] + t * accu[7]);
    const double R = accu[2] + t * (accu[5] + t * accu[8]);
    // The longitude isn't reduced to one turn. CalcInterpolatedElements relies on this, as a jump
    // of 2π between two samples would spoil the linear blend.
    return {V * ArcSecond, U * ArcSecond, R * a0_div_ath_times_au};
}

LunarElp82Orbit::Spherical LunarElp82Orbit::CalcInterpolatedElements(double t) {
    const auto compute = [](Sample& sample, double time) {
        sample = {time, GetElp82bSphericalCoor(time)};
    };
    // Written as a negation so that the NaN time of a fresh object also lands here. After a jump
    // of more than two hours the old neighbours no longer fit and are dropped.
    if (!(std::abs(t - middle_.t) <= 2 * delta_t)) {
        before_ = after_ = {};
        compute(middle_, t);
        return middle_.r;
    }
    // The sample on the other side of t; step is the way to it.
    const double step = t <= middle_.t ? -delta_t : delta_t;
    Sample& outer = step < 0 ? before_ : after_;
    Sample& inner = step < 0 ? after_ : before_;
    if (!outer.IsComputed())
        compute(outer, middle_.t + step);
    // With the middle at 0 h and t at 1.5 h, the samples move on to 0, 1 and 2 h. A call within
    // two hours thus costs at most two evaluations.
    if (std::abs(t - middle_.t) > delta_t) {
        inner = middle_;
        middle_ = outer;
        compute(outer, middle_.t + step);
    }
    // Both differences have the same sign, so the share runs from 0 at the middle to 1 at the
    // outer sample in either direction.
    const double share = (t - middle_.t) / step;
    Spherical r;
    for (size_t i = 0; i < r.size(); ++i)
        r[i] = (1 - share) * middle_.r[i] + share * outer.r[i];
    return r;
}

Vector3D LunarElp82Orbit::computePosition(double jd) {
    const double t = (jd - AstroConstants::J2000) / 36525;
    const auto [V, U, R] = CalcInterpolatedElements(t);
    const double x = R * std::cos(U) * std::cos(V), y = R * std::cos(U) * std::sin(V),
                 z = R * std::sin(U);

    // From the ecliptic of date to that of J2000.
    const double P = t * (p1 + t * (p2 + t * (p3 + t * (p4 + t * p5))));
    const double Q = t * (q1 + t * (q2 + t * (q3 + t * (q4 + t * q5))));
    const double rest = 1 - P * P - Q * Q;
    // Far from J2000 the polynomials can grow until the rest is negative; 0 then keeps the root
    // from giving NaN.
    const double s = rest > 0 ? 2 * std::sqrt(rest) : 0;
    const double X = (1 - 2 * P * P) * x + 2 * P * Q * y + P * s * z;
    const double Y = 2 * P * Q * x + (1 - 2 * Q * Q) * y - Q * s * z;
    const double Z = -P * s * x + Q * s * y + (1 - 2 * P * P - 2 * Q * Q) * z;
    // Swaps the axes so that y points to the pole of the ecliptic, and turns AU into km.
    return Vector3D(X, Z, -Y) * AstroConstants::KmPerAu;
}

}  // namespace Corvane::Astronomy::Planets::Theories
