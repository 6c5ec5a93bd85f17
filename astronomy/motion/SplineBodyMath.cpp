/*
 * Moves a body along a chain of cubic arcs, one for each date in a rising list, decoded from a
 * binary table or built from positions and speeds. GetPosition finds the arc for the date,
 * evaluates it and adds up to two offsets that fade out after the start or in before the finish.
 * These offsets tie the path to other bodies' absolute positions; setting one needs the model's
 * own cache, which is then rebuilt.
 */
#include "astronomy/motion/SplineBodyMath.h"

#include <fmt/format.h>

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>

#include "astronomy/motion/OrbitCache.h"
#include "engine/assets/Resources.h"
#include "engine/core/Errors.h"
#include "engine/runtime/Application.h"
#include "foundation/Utils.h"
#include "foundation/numbers/MathEx.h"

namespace Corvane::Astronomy {

using MathLib::Vector3D;

namespace {

// Doubles
constexpr size_t RecordLength = 14, TrailerLength = 2;

std::string LoadTable(const std::string& path) {
    // As the ending decides, a ".bin" that can't be loaded isn't sought among the resources.
    if (path.ends_with(".bin")) {
        const auto file = Engine::Application::PackagedDataPath() / path;
        if (auto bytes = Utils::LoadBinaryFromStreamingAssets(file.string()))
            return *std::move(bytes);
    } else if (const auto table = Engine::Resources::Load<Engine::TextAsset>(path)) {
        return table->Bytes();
    }
    throw Engine::IoError(fmt::format("{}: no such trajectory table", path));
}

}  // namespace

SplineBodyMath::SplineBodyMath(const std::string& path) {
    Decode(LoadTable(path), path);
}

void SplineBodyMath::Decode(const std::string& bytes, const std::string& path) {
    // The bytes are copied into doubles as they stand, so the machine's byte order must match the
    // table's.
    static_assert(std::endian::native == std::endian::little);
    std::vector<double> d(bytes.size() / sizeof(double));
    // Two records make 2 * 14 + 2 = 30 doubles, or 240 bytes. The test for whole doubles also
    // protects the copy below, which would otherwise write past the vector; the minimum length
    // rules out a trailer without records.
    if (bytes.size() % sizeof(double) != 0 || d.size() < RecordLength ||
        d.size() % RecordLength != TrailerLength)
        throw Engine::FormatError(
            fmt::format("{}: expected whole records of 112 bytes and a trailer, got {} bytes", path,
                        bytes.size()));
    std::memcpy(d.data(), bytes.data(), bytes.size());
    if (!std::ranges::all_of(d, [](double value) { return std::isfinite(value); }))
        throw Engine::FormatError(fmt::format("{}: expected numbers only", path));

    // With 30 doubles the records start at 0 and 14; at 28 no whole record is left, and the
    // trailer stays out.
    for (size_t b = 0; b + RecordLength <= d.size(); b += RecordLength) {
        const auto vector = [&](size_t at) {
            // Stored (1, 2, 3) becomes (-1, 3, -2). The change of axes is linear, so applying it
            // to each coefficient gives the same as applying it to the finished position.
            return Vector3D{-d[b + at], d[b + at + 2], -d[b + at + 1]};
        };
        // FindJDInList halves the list and so relies on rising dates; an arc between equal dates
        // would cover no time.
        if (b > 0 && !(d[b] > JD_.back()))
            throw Engine::FormatError(
                fmt::format("{}: expected a date after {}, got {}", path, JD_.back(), d[b]));
        JD_.push_back(d[b]);
        periods_.push_back(d[b + 1]);
        // After date and period follow the cubic, square and linear coefficients and the start, in
        // the order of the fields of Cubic.
        arcs_.push_back({vector(2), vector(5), vector(8), vector(11)});
    }
    orbitSize_ = d.back();
    curvature_ = MotionMath::FineCurvature;
    minValidDate_ = JD_.front();
}

SplineBodyMath::SplineBodyMath(std::vector<Vector3D> X, std::vector<Vector3D> S,
                               std::vector<double> JDs)
    : JD_(std::move(JDs)) {
    if (JD_.size() < 2 || X.size() != JD_.size() || S.size() != JD_.size())
        throw Engine::ArgumentError(
            "SplineBodyMath: expected two or more states, each with a date");
    double wholeAngle = 0;
    for (size_t i = 0; i + 1 < JD_.size(); ++i) {
        // The caller must pass rising dates, because this length is a divisor in the cubic.
        const double h = JD_[i + 1] - JD_[i];
        arcs_.push_back(MotionMath::Cubic::Between(X[i], S[i], X[i + 1], S[i + 1], h));
        periods_.push_back(MotionMath::PeriodBetween(X[i], X[i + 1], h));
        wholeAngle += Vector3D::Angle(X[i], X[i + 1]);
    }
    // The last state gets an arc without bends, so the body flies straight on at its final speed.
    // It also keeps the arcs as many as the dates, so that every index found is good for both.
    arcs_.push_back({{}, {}, S.back(), X.back()});
    // The mean over the whole flight: 30 days for a quarter turn in all give 120 days.
    periods_.push_back((JD_.back() - JD_.front()) * MotionMath::TwoPi / wholeAngle);
    curvature_ = MotionMath::FineCurvature;
    minValidDate_ = JD_.front();
}

int SplineBodyMath::FindJDInList(double jd) const {
    const auto next = std::upper_bound(JD_.begin(), JD_.end(), jd);
    // A date before the first one gets arc 0, which GetPosition then follows backwards with a
    // negative time.
    return std::max(0, static_cast<int>(next - JD_.begin()) - 1);
}

Vector3D SplineBodyMath::GetPosition(double jd) {
    const int i = FindJDInList(jd);
    Vector3D position = arcs_[i].At(jd - JD_[i]);
    // With a start at 100 and a duration of 4, the offset counts in full up to 100, by about 0.854
    // at 101, by half at 102 and no more from 104 on.
    if (jd < startCorrectionFinishJD_)
        position +=
            startCorrection_ * MotionMath::Blend(MathLib::MathEx::clamp01(
                                   (startCorrectionFinishJD_ - jd) / startCorrectionDuration_));
    // The mirror image: for a finish at 200 and a duration of 10 it sets in at 190, reaches half
    // at 195 and stays whole after 200.
    if (jd > finishCorrectionStartJD_)
        position +=
            finishCorrection_ * MotionMath::Blend(MathLib::MathEx::clamp01(
                                    (jd - finishCorrectionStartJD_) / finishCorrectionDuration_));
    return position;
}

double SplineBodyMath::OrbitPeriod(double jd) {
    const size_t i = FindJDInList(jd);
    if (i + 1 >= JD_.size())
        return periods_[i];
    // Periods of 100 and 200 days give 125 a quarter of the way between their dates.
    const double share = (jd - JD_[i]) / (JD_[i + 1] - JD_[i]);
    return periods_[i] * (1 - share) + share * periods_[i + 1];
}

Vector3D SplineBodyMath::GapTo(const Vector3D& realPos, double JD) {
    if (!cache_)
        throw Engine::ArgumentError("SplineBodyMath: a correction needs the model's own cache");
    // Arcs are relative to the parent, while the target is absolute: target 105, parent 100 and
    // own place 3 leave a gap of 2.
    const Vector3D parent = cache_->GetParentPosition ? cache_->ParentPosition(JD) : Vector3D::zero;
    return realPos - parent - GetPosition(JD);
}

void SplineBodyMath::StartCorrection(const Vector3D& realPos, double JD, double duration) {
    // The gap is measured before the new dates are set, since GetPosition reads them. GapTo also
    // throws without a cache, so the call below can rely on one.
    startCorrection_ = GapTo(realPos, JD);
    startCorrectionFinishJD_ = JD + duration;
    startCorrectionDuration_ = duration;
    cache_->Recalculate();  // What it sampled before is no longer true.
}

void SplineBodyMath::StartCorrection(IBodyMath& from, double JD, double duration) {
    // The other body needs a cache of its own, too, or RealPosition throws.
    StartCorrection(MotionMath::RealPosition(from, JD), JD, duration);
}

void SplineBodyMath::FinishCorrection(const Vector3D& realPos, double JD, double duration) {
    finishCorrection_ = GapTo(realPos, JD);
    finishCorrectionStartJD_ = JD - duration;
    finishCorrectionDuration_ = duration;
    cache_->Recalculate();
}

void SplineBodyMath::FinishCorrection(IBodyMath& next, double JD, double duration) {
    FinishCorrection(MotionMath::RealPosition(next, JD), JD, duration);
}

}  // namespace Corvane::Astronomy
