#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "foundation/numbers/Vector3D.h"

namespace Corvane::MathLib {

/// Whether the curve from a node to the next one is near enough to the function.
enum class NodeQuality { Unknown, Good, Bad };

struct SplinePointD {
    Vector3D val;
    Vector3D dir;  // change per unit of time; zero: not computed yet
    NodeQuality quality = NodeQuality::Unknown;
};

/// A node's number on its level of refinement. Its time is IJd times the level's step.
struct SplineKey {
    int64_t IJd = 0;
    int32_t StepLevel = 1;

    bool operator==(const SplineKey&) const = default;

    struct Hash {
        size_t operator()(const SplineKey& key) const {
            return (static_cast<uint64_t>(key.IJd) << 5) ^ static_cast<uint64_t>(key.StepLevel);
        }
    };
};

/// Nodes by key. It keeps its room when it is emptied, so that a running clock soon needs no new
/// memory.
class SplineNodes {
public:
    size_t Size() const { return size_; }
    void Clear();
    /// Null when there is no such node.
    SplinePointD* Find(const SplineKey& key);
    void Set(const SplineKey& key, const SplinePointD& node);

private:
    struct Slot {
        SplineKey key{0, Free};
        SplinePointD node;
    };
    static constexpr int32_t Free = 0;  // levels begin with 1

    /// Where the key is or belongs.
    Slot& SlotOf(const SplineKey& key);
    void Grow();

    std::vector<Slot> slots_;  // a power of 2 or none, at most half of them taken
    size_t size_ = 0;
};

/// Makes an expensive function of time cheap: cubic curves between remembered samples, with steps
/// halved where the curve misses the function.
///
/// Set `CalcVal`, `Regular`, `Step`, the accuracy and then the node limit; ask `GetValue` after
/// that. One thread at a time.
class SplineD {
public:
    std::function<Vector3D(double)> CalcVal;
    std::function<std::string()> GetName;

    double Step() const { return step_; }
    /// 0 gives the function's value at time 0 for ever, infinity asks the function each time.
    void SetStep(double step);

    /// Of the error, relative to each component.
    void SetEpsilon(double value) { epsilon_ = value; }

    /// Drops all nodes. 0 keeps the limit as it is.
    void SetHashLimit(int32_t limit);

    /// A smooth closed function is sampled at the base step only, and never checked.
    bool Regular() const { return isRegular_; }
    void SetRegular(bool regular);

    /// Not a number for a time that is none or lies beyond all node numbers.
    Vector3D GetValue(double jd);

    void SetNodeQuality(int64_t ijd, NodeQuality quality);
    void UpdateNode(int64_t ijd, const SplinePointD& newValue);
    void UpdateNodeByKey(const SplineKey& key, const SplinePointD& newValue);

    /// t runs over 0…1 from t0 to t1, which lie dt apart.
    static Vector3D GetHermiteInternal(const SplinePointD& t0, const SplinePointD& t1, double t,
                                       double dt);
    /// A copy, since a later call may empty the table.
    SplinePointD FindSplinePoint(int64_t ijd);

private:
    void LoadInterval(int64_t i);
    bool TestInterval(int64_t i);

    double step_ = 0;
    double lastStep_ = 0;
    int32_t stepLevel_ = 1;
    SplineNodes hashPositions_;
    SplinePointD lastSplineT0_;
    SplinePointD lastSplineT1_;
    int64_t lastSplineN_ = -1;
    bool firstCall_ = true;
    int32_t maxStepLevel_ = 5;
    double maxStep_ = 0.01;
    int32_t hashLimit_ = 3000;
    double epsilon_ = 0.001;
    bool isRegular_ = false;
};

}  // namespace Corvane::MathLib
