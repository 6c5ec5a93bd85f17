#pragma once

#include <array>
#include <string>

#include "app/core/stars/IFarSky.h"
#include "engine/core/Event.h"
#include "engine/scene/Component.h"
#include "sky/render/stars/ConstellationSceneObject.h"
#include "sky/render/stars/DeepSpaceSceneObject.h"
#include "sky/render/stars/StarGraph.h"

namespace Corvane::Sky {
class IInfoObject;
class IViewer;
class StaticObject;
}  // namespace Corvane::Sky

namespace Corvane::Kelvara2 {

/// Owns the nodes of all constellations and deep-sky objects. They are drawn for a camera that
/// stands in the origin and only turns.
///
/// An object stands in its fixed direction, wherever the camera is, until it is selected: then it
/// has a place that one can fly to.
class FarSky : public Engine::Component, public IFarSky {
    ENGINE_CLASS(FarSky)
public:
    /// What decides whether figures are to be seen.
    struct Surroundings {
        bool isOn = true;  // the person's switch
        bool isOrrery = false;
        bool isOnGround = false;
        double followedSize = 0;  // of the screen's shorter side
        double fromSun = 0;       // Earth radii
    };
    /// 0 to 1.
    static float FiguresIn(const Surroundings& view);

    void UpdateSelected(Sky::SkyObject* selected) override;
    void UpdatePositions(const MathLib::Vector3D& zeroPoint) override;
    const std::vector<Sky::SkyObject*>& ShownConstellations() override { return shownFigures_; }
    const std::vector<Sky::SkyObject*>& ShownDeepSky() override { return shownDeepSky_; }
    Sky::SkyObject* LitConstellation() override;
    std::optional<Hit> NearestTo(const Engine::Vector2& tap, float margin) override;

    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    struct Figure {
        Engine::Ref<Sky::ConstellationSceneObject> node;
        Sky::Constellation* constellation;
        double radius;  // radians
    };
    struct DeepSky {
        Engine::Ref<Sky::DeepSpaceSceneObject> node;
        Sky::DeepSpaceObject* object;
    };
    /// The cone round the screen.
    struct View {
        MathLib::Vector3D forward;
        double halfAngle = 0;  // radians

        bool Has(const MathLib::Vector3D& direction, double radius) const;
    };

    void MakeFigures();
    void MakeGraphs();
    void MakeDeepSky();

    void FindView();
    bool HasPlace(const Sky::SkyObject& object) const;
    void PlaceObject(Sky::StaticObject& object) const;
    void ShowFigures();
    Figure* FigureInMiddle();
    void ChooseGraph();
    void ShowGraph(Sky::Constellation& constellation);
    void ShowDeepSky();
    void DimStars() const;
    void OnInfoModeChanged(const std::string& mode, Sky::IInfoObject* object);

    std::vector<Figure> figures_;
    std::vector<DeepSky> deepSky_;  // the brightest first
    std::array<Engine::Ref<Sky::StarGraph>, 2> graphs_;
    int current_ = 0;                             // of the graphs
    Sky::Constellation* nextInMiddle_ = nullptr;  // not long enough yet
    float inMiddleFor_ = 0;                       // seconds

    View view_;
    float figuresShown_ = 0;
    std::vector<Sky::SkyObject*> shownFigures_, shownDeepSky_;
    Sky::SkyObject* left_ = nullptr;  // the camera comes from there

    struct InfoBefore {
        bool isInfoMode;
        Sky::SkyObject* skyObject;
        float flyProgress;
    };
    std::optional<InfoBefore> infoBefore_;
    Engine::Subscription infoModeHandler_;
};

}  // namespace Corvane::Kelvara2
