/*
 * Finds the parts of a model that hang free of its main body. FindLoosePieces takes the corners
 * three by three as triangles, gives each one a box, and joins two triangles in Sets when Touch
 * finds them closer than the gap. What ends up under one root is a piece; the piece with the most
 * triangles counts as the body and is dropped from the answer. Pairs go through the cheap tests
 * first, as their number grows with the square of the triangles.
 */
#include "tools/craft/Loose.h"

#include <algorithm>
#include <array>
#include <map>
#include <numeric>

namespace Corvane::Craft {

namespace {

using Triangle = std::array<Vector3, 3>;

struct Bounds {
    Vector3 low, high;

    explicit Bounds(const Triangle& t)
        : low{std::min({t[0].x, t[1].x, t[2].x}), std::min({t[0].y, t[1].y, t[2].y}),
              std::min({t[0].z, t[1].z, t[2].z})},
          high{std::max({t[0].x, t[1].x, t[2].x}), std::max({t[0].y, t[1].y, t[2].y}),
               std::max({t[0].z, t[1].z, t[2].z})} {}

    // Boxes farther apart than the gap on one axis can't hold triangles within it, so a no here is
    // final, while a yes still needs Touch.
    bool IsNear(const Bounds& other, float gap) const {
        return low.x <= other.high.x + gap && other.low.x <= high.x + gap &&
               low.y <= other.high.y + gap && other.low.y <= high.y + gap &&
               low.z <= other.high.z + gap && other.low.z <= high.z + gap;
    }
};

/// Of the nearest points of two segments, after Ericson, Real-Time Collision Detection, 5.1.9.
float SegmentDistance(const Vector3& p, const Vector3& p2, const Vector3& q, const Vector3& q2) {
    const Vector3 u = p2 - p, v = q2 - q, w = p - q;
    const float a = u.SqrLength(), e = v.SqrLength(), f = Vector3::Dot(v, w);
    const float b = Vector3::Dot(u, v), c = Vector3::Dot(u, w);
    const float slant = a * e - b * b;
    // Parallel segments make the divisor about zero; any start serves for them, so s stays 0 and t
    // follows from it.
    float s = slant > 1e-12f ? std::clamp((b * f - c * e) / slant, 0.f, 1.f) : 0;
    float t = e > 0 ? (b * s + f) / e : 0;
    // The nearest point of the endless line lies past an end: t goes to that end, and s must be
    // found anew for it.
    if (t < 0 || t > 1) {
        t = std::clamp(t, 0.f, 1.f);
        s = a > 0 ? std::clamp((b * t - c) / a, 0.f, 1.f) : 0;
    }
    return Vector3::Distance(p + u * s, q + v * t);
}

/// Whether the segment pierces the triangle or ends closer than `gap` above its inside.
bool Meets(const Vector3& from, const Vector3& to, const Triangle& t, float gap) {
    const Vector3 normal = Vector3::Cross(t[1] - t[0], t[2] - t[0]).Normalized();
    const float a = Vector3::Dot(from - t[0], normal), b = Vector3::Dot(to - t[0], normal);
    if (a * b > 0 && std::min(std::abs(a), std::abs(b)) > gap)
        return false;
    // With distances 2 and -1 the segment crosses the plane at 2 / 3 of its way. Without a
    // crossing the clamp picks the end nearer to the plane: 3 and 1 give 1.5, so 1.
    const float share = a == b ? 0 : std::clamp(a / (a - b), 0.f, 1.f);
    const Vector3 place = from + (to - from) * share;
    for (int i = 0; i < 3; ++i) {
        const Vector3 side = t[(i + 1) % 3] - t[i];
        if (Vector3::Dot(Vector3::Cross(side, place - t[i]), normal) < 0)
            return false;
    }
    return true;
}

bool Touch(const Triangle& a, const Triangle& b, float gap) {
    for (int i = 0; i < 3; ++i) {
        const Vector3 &a0 = a[i], &a1 = a[(i + 1) % 3], &b0 = b[i], &b1 = b[(i + 1) % 3];
        if (Meets(a0, a1, b, gap) || Meets(b0, b1, a, gap))
            return true;
        for (int j = 0; j < 3; ++j)
            if (SegmentDistance(a0, a1, b[j], b[(j + 1) % 3]) < gap)
                return true;
    }
    return false;
}

/// Sets that grow together, each named by one of its members.
class Sets {
public:
    explicit Sets(size_t count) : parent_(count) { std::iota(parent_.begin(), parent_.end(), 0); }

    size_t Of(size_t member) {
        // Each step hangs the member under its grandparent, which shortens the way for later
        // calls.
        while (parent_[member] != member)
            member = parent_[member] = parent_[parent_[member]];
        return member;
    }
    void Join(size_t a, size_t b) { parent_[Of(a)] = Of(b); }

private:
    std::vector<size_t> parent_;
};

}  // namespace

std::vector<LoosePiece> FindLoosePieces(const Solid& solid, float gap) {
    std::vector<Triangle> triangles;
    std::vector<Bounds> bounds;
    for (size_t i = 0; i + 2 < solid.corners.size(); i += 3) {
        triangles.push_back({solid.corners[i].position, solid.corners[i + 1].position,
                             solid.corners[i + 2].position});
        bounds.emplace_back(triangles.back());
    }
    Sets sets(triangles.size());
    for (size_t i = 0; i < triangles.size(); ++i)
        for (size_t j = 0; j < i; ++j)
            if (bounds[i].IsNear(bounds[j], gap) && sets.Of(i) != sets.Of(j) &&
                Touch(triangles[i], triangles[j], gap))
                sets.Join(i, j);

    std::map<size_t, LoosePiece> pieces;
    for (size_t i = 0; i < triangles.size(); ++i) {
        LoosePiece& piece = pieces[sets.Of(i)];
        ++piece.triangles;
        // The mean of the triangles' middles, each counting alike whatever its area.
        piece.centre += (triangles[i][0] + triangles[i][1] + triangles[i][2]) / 3;
    }
    std::vector<LoosePiece> loose;
    for (auto& [_, piece] : pieces) {
        piece.centre /= float(piece.triangles);
        loose.push_back(piece);
    }
    std::ranges::sort(loose, std::greater(), &LoosePiece::triangles);
    if (!loose.empty())
        loose.erase(loose.begin());
    return loose;
}

}  // namespace Corvane::Craft
