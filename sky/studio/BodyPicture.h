#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/math/Vector2.h"
#include "engine/render/Camera.h"
#include "engine/render/Texture2D.h"
#include "sky/render/bodies/SolarSceneObject.h"
#include "sky/studio/BodyViewer.h"
#include "sky/studio/Standpoint.h"

namespace Corvane::Sky {

class StarsScript;

/// A scene with one body of the solar system, what stands near it, and a camera. Needs a running
/// layer and a filled catalogue.
class BodyPicture {
public:
    BodyPicture(SolarObject& body, double JD);
    ~BodyPicture();

    BodyViewer& Viewer() { return viewer_; }
    Engine::Camera& Camera() { return *camera_; }
    /// Null without a Milky Way.
    Engine::Camera* GalaxyCamera() { return galaxyCamera_.Get(); }
    SolarSceneObject& BodyNode() { return *nodes_.front(); }
    double JD() const { return JD_; }

    /// Looks at the body's centre from this direction, `distance` scene units away. Without a roll
    /// the body's north is up.
    /// `aim` is the picture's centre, in radii of the body right and up of its own.
    void LookFrom(const MathLib::Vector3D& direction, double distance, double rollDegrees = 0,
                  const Engine::Vector2& aim = {});
    /// The same with this direction upwards.
    void LookFrom(const MathLib::Vector3D& direction, double distance, const MathLib::Vector3D& up,
                  const Engine::Vector2& aim = {});
    /// Looks away from the body, out of its centre, and leaves it out. Hours and degrees; the
    /// celestial north is up.
    void LookAtSky(double ra, double dec);
    /// Looks somewhere else from anywhere, and leaves the body out.
    void StandAt(const MathLib::Vector3D& place, const MathLib::QuaternionD& rotation);
    /// Shows this template in place of the body.
    void LookAtTemplate(const std::string& path, const MathLib::Vector3D& direction,
                        double distance);
    /// Shows this one, too. Asteroids and comets aren't there unless somebody asks.
    void AddBody(SolarObject& other) { others_.push_back(&other); }
    /// Puts these parts of the sky behind everything.
    void ShowStars();
    /// `turn` is that of the scene's node "Gala".
    void ShowMilkyWay(const Engine::Quaternion& turn);
    /// For whatever is infinitely far away and belongs to the layer "Gala".
    void AddGalaxyCamera();
    void ShowBelt() { ShowTemplate("Templates/Sky/Belt"); }
    void ShowTemplate(const std::string& path);
    /// Those of planets and moons that are large enough, and the body's own.
    void ShowOrbits();
    /// Null without stars.
    StarsScript* Stars() const { return stars_.Get(); }
    /// How far away the disc takes this share of the picture's height.
    double DistanceToFill(double share);

    /// Runs frames until all that is in the picture is shown; answers how many it took. None when
    /// something is still missing after so many frames.
    std::optional<int> Prepare(int mostFrames = 600);
    /// At that many days a second; the camera stays with the body.
    void LetTimeRun(double speed, int frames);
    /// Object and layer.
    std::string WhatIsMissing() const;
    /// Opens the body so far, from 0 to 1, and shows what is inside. After `Prepare`. False when it
    /// has no model of its inside.
    bool Open(double share);
    /// Shows the body as people see it from near: its ground made of tiles, with the names on it.
    /// After `Prepare`. False when tiles are still missing after so many frames.
    bool ShowGround(int mostFrames = 3000);
    /// One more frame, at that second of clouds and currents.
    Engine::Ref<Engine::Texture2D> Take(double cloudSeconds = 0);

    /// From the picture's upper left corner; none for what the body hides.
    std::optional<Engine::Vector2> PixelOf(const Standpoint::LonLat& place);

private:
    /// Some spacecraft are far smaller than their bodies.
    double ShownRadius();
    void TurnCamera(double near);
    void RunFrame();
    void ShowOrbit(SolarObject& body);
    void AddNeighbours();
    SolarSceneObject* AddNode(SolarObject& object);

    double JD_;
    BodyViewer viewer_;
    Engine::Ref<Engine::Node> root_;
    Engine::Ref<Engine::Camera> camera_, galaxyCamera_;
    Engine::Ref<StarsScript> stars_;
    std::vector<Engine::Ref<SolarSceneObject>> nodes_;
    std::vector<SolarObject*> others_;
    bool hasNeighbours_ = false;
    bool hasOrbits_ = false;
};

}  // namespace Corvane::Sky
