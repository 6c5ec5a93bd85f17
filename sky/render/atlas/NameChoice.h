#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/math/Matrix4x4.h"
#include "engine/math/Vector2.h"
#include "engine/math/Vector3.h"
#include "sky/render/atlas/FeatureData.h"

namespace Corvane::Sky {

/// Chooses the names that can be read on a globe: of places that are large enough on the screen and
/// face the camera, the larger ones first, and none that would lie over another.
class NameChoice {
public:
    /// A camera as it sees the globe. Places are those of the globe's own frame, in which its
    /// radius is 1.
    struct View {
        Engine::Vector3 eye;
        float focalLength = 0;  // pixels that a length of 1 covers at a distance of 1
        Engine::Vector2 screen;
        float point = 1;  // pixels
        /// Pixels from the middle; none for what lies behind.
        std::function<std::optional<Engine::Vector2>(const Engine::Vector3&)> project;
    };
    struct Name {
        int feature;
        /// Brings the label from where it was made, `MadeAt`, to where it is shown.
        Engine::Matrix4x4 placement;
    };

    /// Answers the width of a feature's name in ems.
    using Measure = std::function<float(const FeatureData&)>;

    NameChoice(std::vector<FeatureData> features, const std::vector<Category>& categories,
               Measure measure);

    const std::vector<FeatureData>& Features() const { return features_; }

    /// The largest place first. A name that was chosen last time stays a little longer, so that
    /// none flickers at a limit.
    const std::vector<Name>& Choose(const View& view);
    /// A name near a pole would run round it. Its label is therefore made for the same place on the
    /// equator, and turned.
    static FeatureData MadeAt(const FeatureData& feature);
    /// Of any feature, whether it is chosen or not.
    Engine::Matrix4x4 PlacementOf(int feature, const View& view) const;

private:
    struct Disc {
        Engine::Vector2 middle;
        float radius;
    };

    bool IsWanted(int feature, const View& view) const;
    float LettersOf(int feature, const View& view) const;
    float GrowthOf(int feature, const View& view) const;
    bool FindRoom(int feature, const View& view, float gap);

    std::vector<FeatureData> features_;
    Measure measure_;
    std::vector<float> sizes_;           // in radii, from side to side
    std::vector<int> order_;             // the largest first
    mutable std::vector<float> widths_;  // in ems; 0: not measured yet
    std::vector<bool> wasChosen_;
    std::vector<Name> chosen_;
    std::vector<Disc> taken_, wanted_;  // what names cover on the screen
};

}  // namespace Corvane::Sky
