#pragma once

#include <limits>
#include <map>
#include <memory>
#include <vector>

#include "engine/math/Vector2.h"
#include "engine/render/MeshRenderer.h"
#include "foundation/numbers/Graph.h"
#include "foundation/numbers/Vector3D.h"

namespace Corvane::Sky {

class Constellation;
class Star;

/// One constellation with depth: its stars stand behind the sphere of the figures, farther ones
/// farther away, and light up in waves from the middle along the figure's lines.
///
/// The node has the children "Vertices", "Lines" and "FakeStars". It belongs round a camera that
/// stands in the origin; an owner calls `UpdateParameters` in each frame.
class StarGraph : public Engine::Component {
    ENGINE_CLASS(StarGraph)
public:
    using StarRef = std::shared_ptr<Star>;
    using Figure = MathLib::Graph<StarRef>;
    using Vector3D = MathLib::Vector3D;

    Sky::Constellation* constellation = nullptr;
    Engine::Ref<Engine::MeshRenderer> verticesRenderer, linesRenderer, fakeStarsRenderer;

    // Of the stars: parsecs, and magnitudes with their sign turned, so that brighter is more
    double minParsecDistance = 0, maxParsecDistance = 0, medianParsecDistance = 0;
    double minMagnitude = 0, maxMagnitude = 0;
    double distanceCoef1 = 0, distanceCoef2 = 0;
    Vector3D constellationCenter, rotationCenter;
    double constellationRadius = 0;  // half the figure's depth

    // Seconds: of the whole reveal, and of a wave at most
    float AnimationTime = 1.5f, StepTime = 0.15f;
    float starBaseScale = 5, starSelectedScale = 20, starInfoScale = 24;
    // Points
    float lineBaseWidth = 1.5f, lineSelectedWidth = 3;
    float lineOffset = 4, lineFade = 40;
    float lineBaseAlpha = 0.4f, lineInfoAlpha = 0.2f;

    void Set(Sky::Constellation& shown);
    /// Where a star of that distance is drawn.
    double FakeDistance(double distance) const;
    /// `imageVisible`: the constellation's lines are shown, too. `magnitude` is the brightness
    /// parameter.
    void UpdateParameters(bool targetVisible, bool imageVisible, float magnitude);
    /// In the order in which they appear.
    const std::vector<StarRef>& GetStars() const { return graph.vertices; }
    Vector3D GetStarPos(const Star& star) const;
    int GetStarOrder(const Star& star) const { return starOrder.at(&star); }
    /// How far a camera on this ray from `rotationCenter` may go.
    double FunCameraDistance(const Vector3D& ray) const;

    /// How much of it is to be seen, 0 to 1.
    float Alpha() const { return alpha_; }
    int Depth() const { return depth_; }
    float StepInUse() const { return stepTime; }

    void OnFrame() override;

private:
    struct Clocks {
        float reveal, selection;  // seconds; 0 or less: not yet
    };

    Engine::MeshRenderer* FindChild(const char* name) const;
    void MeasureStars();
    void PlaceStars();
    void FindWaves();
    void MakeVertices();
    void MakeLines();
    void MakeFakeStars();
    float TimeOf(const Star& star) const { return stepTime * float(starOrder.at(&star) + 1); }

    Clocks StepClocks();
    void UpdateVertices(const Clocks& clocks, float fade, const Engine::Color& light);
    void UpdateLines(const Clocks& clocks, float fade, const Engine::Color& light);
    void PlaySounds(float selectionTime);
    /// Of everything on the screen.
    static float ScreenScale();

    Figure graph{0};
    std::map<const Star*, Engine::Vector3> starPos;
    std::map<const Star*, int32_t> starOrder;
    int depth_ = 0;  // waves but one
    float stepTime = 0;
    double visibilityAnimationTime = 0, selectionAnimationTime = 0;  // 0: not running
    int soundTrack = 0;  // waves that have had their sound
    float alpha_ = 0, delay = 0, magCoef = 1;
};

}  // namespace Corvane::Sky
