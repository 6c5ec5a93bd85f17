#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/core/JsonForward.h"
#include "engine/core/Ref.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Vector3.h"

namespace Engine {

class Node;

/// Where nodes are over a time. Files end in ".anim.json":
///
///     { "length": 2, "nodes": { "Arm/Hand": {
///         "position": [[0, 0, 1, 0], [2, 0, 3, 0]],
///         "rotation": [[0, 0, 0, 0], [1, 0, 90, 0]],
///         "scale": [[0, 1, 1, 1]] } } }
///
/// Each key is a time in seconds and three numbers, of a rotation Euler angles in degrees. Paths
/// begin below the animated node; an empty one is the node itself.
class AnimationClip : public Asset {
public:
    /// Throws a FormatError.
    explicit AnimationClip(const Json& json);

    float Length() const { return length_; }
    /// Moves what the clip moves below `root` to where it is at this time.
    void Apply(Node& root, float time) const;

private:
    template <class T>
    using Keys = std::vector<std::pair<float, T>>;  // Time and value
    struct Track {
        std::string path;
        Keys<Vector3> positions;
        Keys<Quaternion> rotations;
        Keys<Vector3> scales;
    };

    float length_ = 0;
    std::vector<Track> tracks_;
};

}  // namespace Engine
