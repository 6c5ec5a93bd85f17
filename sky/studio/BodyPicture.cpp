/*
 * Builds a scene around one body of the solar system, runs engine frames until its parts are
 * shown, and copies the screen into a texture. The viewer holds the pose; the functions that look
 * somewhere change it and then carry it over to the cameras. `Prepare` collects the neighbours
 * once, so orbits, extra bodies and the viewpoint have to be set before it. `Open` and
 * `ShowGround` work on the first node, which exists after `Prepare` unless the body was left out.
 * Advancing the date goes through the viewer, which moves the objects before the next frame.
 */
#include "sky/studio/BodyPicture.h"

#include <algorithm>
#include <cmath>

#include "engine/assets/Resources.h"
#include "engine/assets/Template.h"
#include "engine/render/Light.h"
#include "engine/render/RenderTarget.h"
#include "engine/render/SeenFrames.h"
#include "engine/runtime/Runtime.h"
#include "engine/runtime/Screen.h"
#include "engine/runtime/Time.h"
#include "engine/runtime/TimeState.h"
#include "foundation/numbers/MathEx.h"
#include "foundation/threads/Dispatcher.h"
#include "resources/loader/BaseResourceLoaderObject.h"
#include "sky/model/Objects.h"
#include "sky/model/SkyUtils.h"
#include "sky/model/TimeManager.h"
#include "sky/model/VisualState.h"
#include "sky/render/atlas/AtlasProvider.h"
#include "sky/render/atlas/AtlasSurface.h"
#include "sky/render/bodies/AutoLightDir.h"
#include "sky/render/bodies/BaseSurface.h"
#include "sky/render/bodies/SurfaceActionQueue.h"
#include "sky/render/hires/HDSurface.h"
#include "sky/render/stars/StarsScript.h"
#include "sky/render/surfaces/InteriorSurface.h"
#include "sky/render/trajectories/TrajectoryManager.h"

namespace Corvane::Sky {

using Engine::Node;
using MathLib::QuaternionD;
using MathLib::Vector3D;
namespace MathEx = MathLib::MathEx;

namespace {

// Smaller objects get a node only if they have a line, lie below the body or were asked for.
constexpr float SmallestNeighbour = 2;  // pixels
constexpr double SmallestOrbit = 40;    // pixels
// With orbits on, `Prepare` can't succeed before frame 63.
constexpr int LineFadeFrames = 62;
// Some 85,000 times the distance from the Earth to the sun, more than a light year, so no planet's
// place comes near it.
constexpr double SunAsStar = 2e9;  // Earth radii

// A loader that has stopped but isn't ready still counts as loading. A surface without a loader
// doesn't hold anything up.
bool IsLoading(const BaseBody& body) {
    return std::any_of(body.surfacesList.begin(), body.surfacesList.end(),
                       [](const Engine::Ref<BaseSurface>& surface) {
                           const auto* loader = surface->GetNode()->Get<BaseResourceLoaderObject>();
                           return loader && (loader->IsLoading() || !loader->IsReady());
                       });
}

/// Its surface or its point stands there, complete, and the other one is gone.
bool IsShown(const SolarSceneObject& object) {
    // Without a surface body the point has to do, even if the object itself doesn't ask to be one.
    const bool isPoint = object.solarObject->IsPoint() || !object.surfaceBody;
    const BaseBody* shown = (isPoint ? object.pointBody : object.surfaceBody).Get();
    const BaseBody* other = (isPoint ? object.surfaceBody : object.pointBody).Get();
    // An object with neither form counts as shown; otherwise it would keep `Prepare` waiting to
    // the end. While both forms are active, the change from one to the other isn't over.
    return !shown || (shown->GetNode()->ActiveSelf() && shown->IsReady() && !IsLoading(*shown) &&
                      (!other || !other->GetNode()->ActiveSelf()));
}

}  // namespace

BodyPicture::BodyPicture(SolarObject& body, double JD) : JD_(JD), viewer_(body) {
    Dispatcher::Instance();
    viewer_.Show(JD);
    // As in the live scene: it shines as a sun through the whole solar system.
    Objects::sun()->IsPointCustom = [this] {
        // Evaluated anew at each call, so the answer follows the viewer. It holds `this`, which is
        // why the destructor has to empty it.
        return Vector3D::Distance(Objects::sun()->position, viewer_.Position()) > SunAsStar;
    };
    root_ = Node::Create("Sky");
    Node* eye = Node::Create("Main Camera", root_.Get());
    camera_ = eye->Add<Engine::Camera>();
    camera_->SetIsMain(true);
    auto* sorter = eye->Add<TransparentSorter>();
    Node* sunlight = Node::Create("Sunlight", root_.Get());
    sunlight->Add<Engine::Light>();
    sunlight->Add<AutoLightDir>();
    SkySceneObject::getSorter() = [sorter = Engine::Ref(sorter)] { return sorter.Get(); };
    // Must come after the camera was made, because `LookFrom` ends in `TurnCamera`, which writes
    // to it.
    LookFrom(Vector3D::forward, DistanceToFill(0.8));
}

// The trajectory manager got a reference to the viewer in `ShowOrbit`, and the sun's function
// holds `this`. Both outlive the picture, so both have to let go of it here. The nodes hang below
// the root and go with it.
BodyPicture::~BodyPicture() {
    TrajectoryManager::Forget(static_cast<const IViewer&>(viewer_));
    Engine::DestroyNow(root_.Get());
    Objects::sun()->IsPointCustom = {};
}

// `direction` has to be of length 1, since it is multiplied by `distance`, while the near plane is
// computed from `distance` alone. The aim turns the camera but doesn't move it.
void BodyPicture::LookFrom(const Vector3D& direction, double distance, double rollDegrees,
                           const Engine::Vector2& aim) {
    const Vector3D north = viewer_.Body().baseObject->GetLocalRotation(JD_) * Vector3D::up;
    const QuaternionD towards = QuaternionD::LookRotation(-direction, north);
    const double radius = ShownRadius();
    // The aimed point lies in the plane through the body's centre. With a radius of 1, a distance
    // of 5 and an aim of (1, 0) it is (1, 0, 5) as the camera sees it, a turn of about 11.3
    // degrees to the right.
    const Vector3D centre = towards * Vector3D(aim.x * radius, aim.y * radius, distance);
    const QuaternionD upright = QuaternionD::LookRotation(centre.normalized(), north);
    const QuaternionD roll = QuaternionD::ZRotation(rollDegrees * MathEx::Deg2Rad);
    // The roll stands on the right, so it turns about the line of sight and leaves the aimed point
    // in the middle.
    viewer_.Stand(direction * distance, upright * roll);

    // The near plane follows the height above the surface: radius 1 and distance 5 give 4 * 0.05 =
    // 0.2. On or below the surface the height is zero or negative, and the small share of the
    // distance keeps the plane in front of the eye.
    const double height = distance - radius;
    TurnCamera(std::max(height, distance * 1e-4) * 0.05);
}

void BodyPicture::LookFrom(const Vector3D& direction, double distance, const Vector3D& up,
                           const Engine::Vector2& aim) {
    const Vector3D north = viewer_.Body().baseObject->GetLocalRotation(JD_) * Vector3D::up;
    const QuaternionD upright = QuaternionD::LookRotation(-direction, north);
    // Measures `up` against the unrolled picture; its part along the line of sight has no effect.
    // If `up` points to the picture's right, this is atan2(-1, 0), a roll of -90 degrees, which
    // turns the camera's top to that side.
    const double roll = std::atan2(-Vector3D::Dot(up, upright * Vector3D::right),
                                   Vector3D::Dot(up, upright * Vector3D::up));
    LookFrom(direction, distance, roll * MathEx::Rad2Deg, aim);
}

// Has to follow every change of the viewer's pose or field of view, as the cameras don't read them
// by themselves. The galaxy camera takes the rotation but not the place, so what it shows doesn't
// shift when the viewer moves.
void BodyPicture::TurnCamera(double near) {
    for (Engine::Camera* camera : {camera_.Get(), galaxyCamera_.Get()}) {
        if (!camera)
            continue;
        camera->GetNode()->SetRotation(Engine::Quaternion(viewer_.Rotation()));
        camera->SetFieldOfView(viewer_.FieldOfView());
    }
    camera_->GetNode()->SetPosition(Engine::Vector3(viewer_.Position()));
    camera_->SetNear(float(near));
    camera_->SetFar(1e12f);
}

void BodyPicture::LookAtSky(double ra, double dec) {
    // The viewer's hook for the selected object answers null from now on.
    viewer_.selected = nullptr;
    const Vector3D direction = SkyUtils::RaDecToWorld(float(ra), float(dec));
    StandAt(Vector3D::zero, QuaternionD::LookRotation(direction, SkyUtils::RaDecToWorld(0, 90)));
}

// The flag keeps `Prepare` from adding nodes, that of the body included. Then `nodes_` stays empty
// and `BodyNode` must not be called.
void BodyPicture::StandAt(const Vector3D& place, const QuaternionD& rotation) {
    hasNeighbours_ = true;  // None
    viewer_.Stand(place, rotation);
    TurnCamera(1);
}

void BodyPicture::LookAtTemplate(const std::string& path, const Vector3D& direction,
                                 double distance) {
    hasNeighbours_ = true;  // None
    Engine::Instantiate(Engine::Resources::Load<Engine::Template>(path), root_.Get());
    viewer_.Stand(direction * distance, QuaternionD::LookRotation(-direction, Vector3D::up));
    // No radius is known for a template, so the near plane is a hundredth of the distance.
    TurnCamera(distance * 0.01);
}

void BodyPicture::ShowStars() {
    const auto original = Engine::Resources::Load<Engine::Template>("Templates/Sky/Stars");
    stars_ = Engine::Instantiate(original, root_.Get())->Get<StarsScript>();
}

void BodyPicture::ShowTemplate(const std::string& path) {
    Engine::Instantiate(Engine::Resources::Load<Engine::Template>(path), root_.Get());
}

// Orbits are chosen by their size as seen from where the viewer stands now, so place it first. The
// flag makes `RunFrame` update the lines and `Prepare` wait until they have faded in.
void BodyPicture::ShowOrbits() {
    hasOrbits_ = true;
    Node::Create("Trajectories", root_.Get());
    ShowOrbit(viewer_.Body());
    for (SolarObject* body : Objects::Instance().solarObjects) {
        ITrajectoryObject* way = body->TrajectoryObject.get();
        if (!way || body == &viewer_.Body() || body->type() != SkyObjectType::Planet)
            continue;
        const double distance =
            Vector3D::Distance(way->TrajectoryFocus(JD_, viewer_, true), viewer_.Position());
        if (SkyUtils::PixelSizeByRadius(viewer_.Height(), viewer_.Tan(),
                                        way->TrajectorySize(JD_, true), distance) > SmallestOrbit)
            ShowOrbit(*body);
    }
}

void BodyPicture::ShowOrbit(SolarObject& body) {
    const Engine::Color color =
        VisualState::Current().GetColorByKey("objectColor" + body.name, "objectColorDefault");
    TrajectoryManager::Instance().ShowTrajectory(body.TrajectoryObject.get(), viewer_, body.name,
                                                 0.75f, color, color);
}

void BodyPicture::ShowMilkyWay(const Engine::Quaternion& turn) {
    const auto original = Engine::Resources::Load<Engine::Template>("Templates/Sky/Gala");
    Engine::Instantiate(original, root_.Get())->SetRotation(turn);
    AddGalaxyCamera();
}

// Two cameras share one picture. This one has the lower depth, so it draws first and paints the
// background black; the main one then clears depth alone and leaves the sky standing behind its
// objects. Separate layers keep either from drawing what belongs to the other. A second call
// changes nothing.
void BodyPicture::AddGalaxyCamera() {
    if (galaxyCamera_)
        return;
    galaxyCamera_ = Node::Create("GalaCamera", root_.Get())->Add<Engine::Camera>();
    galaxyCamera_->SetLayers({"Gala"});
    galaxyCamera_->SetDepth(camera_->Depth() - 1);
    galaxyCamera_->SetBackground(Engine::Color::Black);
    camera_->SetLayers({"World"});
    camera_->SetClear(Engine::ClearMode::DepthOnly);
    // Keeps the near plane and gives the new camera the current rotation and field of view.
    TurnCamera(camera_->Near());
}

// The edge of a sphere is seen along a tangent, so radius / distance is the sine of the angle, not
// its tangent. With a field of 60 degrees and a share of 0.8, the angle is atan(0.8 * 0.577) =
// 24.8 degrees and the distance 2.38 radii. The share must be above 0.
double BodyPicture::DistanceToFill(double share) {
    const double angle = std::atan(share * viewer_.Tan());
    return ShownRadius() / std::sin(angle);
}

double BodyPicture::ShownRadius() {
    return viewer_.SurfaceRadius(viewer_.Body()) * viewer_.Body().modelRadius;
}

SolarSceneObject* BodyPicture::AddNode(SolarObject& object) {
    Node* node = Node::Create(object.tag(), root_.Get());
    auto* scene = node->Add<SolarSceneObject>();
    scene->Create(&object);
    nodes_.emplace_back(scene);
    return scene;
}

void BodyPicture::AddNeighbours() {
    hasNeighbours_ = true;
    SolarObject& body = viewer_.Body();
    // The body goes first, because `BodyNode` answers the front of the list.
    AddNode(body);
    const BaseSolarObject* below =
        body.IsStationaryMission() ? body.baseObject->Parent(JD_) : nullptr;
    for (SolarObject* other : Objects::Instance().solarObjects) {
        // Asking for an object admits asteroids and comets, but it still has to be selectable.
        const bool isWanted = std::ranges::count(others_, other) > 0;
        if (other == &body || !other->IsSelectable || (other->IsElliptical() && !isWanted))
            continue;
        const bool hasLine =
            TrajectoryManager::Instance().GetTrajectory(other->TrajectoryObject.get(), &viewer_);
        // The ground and the sky of what stands there, even if its middle is far below.
        const bool isBelow = other->baseObject.get() == below;
        if (hasLine || isBelow || isWanted || viewer_.IsInPicture(*other, SmallestNeighbour))
            AddNode(*other);
    }
}

std::optional<int> BodyPicture::Prepare(int mostFrames) {
    if (!hasNeighbours_)
        AddNeighbours();
    // Frames count from 1, and at least one runs before the first check. With orbits, a limit of
    // 62 or less answers none.
    for (int frames = 1; frames <= mostFrames; ++frames) {
        RunFrame();
        const bool hasFaded = !hasOrbits_ || frames > LineFadeFrames;
        if (hasFaded && WhatIsMissing().empty())
            return frames;
    }
    return std::nullopt;
}

// The lines are brought up to date before the step that draws them.
void BodyPicture::RunFrame() {
    if (hasOrbits_)
        TrajectoryManager::Instance().Update(false);
    Engine::Runtime::Current()->Step();
}

// The viewer's place is relative to the body's centre, so the camera needs no new position while
// the objects move. Date and positions change before the frame that shows them.
void BodyPicture::LetTimeRun(double speed, int frames) {
    TimeManager::Instance().SetJDspeed(speed);
    for (int i = 0; i < frames; ++i) {
        JD_ += TimeManager::Instance().JDstep();
        viewer_.Show(JD_);
        RunFrame();
    }
}

// False, too, while the body is just a point.
bool BodyPicture::Open(double share) {
    BaseBody* body = BodyNode().surfaceBody.Get();
    if (!body || !body->GetNode()->ActiveSelf())
        return false;
    body->SetSurfaceMode("InteriorMode");
    auto* interior = dynamic_cast<InteriorSurface*>(body->GetSurface("Interior"));
    if (!interior)
        return false;
    interior->angle *= float(share);
    interior->animationTime = 0.1f;
    constexpr int MostFrames = 600;
    // Waits for both the surface and the queue, at most 600 frames. The answer tells whether there
    // is a model, not whether the wait ended early.
    for (int i = 0; i < MostFrames && !(interior->IsShown() && body->actionQueue->IsIdle()); ++i)
        RunFrame();
    return interior->HasModel();
}

bool BodyPicture::ShowGround(int mostFrames) {
    BaseBody* body = BodyNode().surfaceBody.Get();
    // A body shown as a point has no ground to wait for.
    if (!body || !body->GetNode()->ActiveSelf())
        return true;
    if (AtlasProvider::HasNames(viewer_.Body()))
        AtlasProvider::Instance().LoadAtlasFor(viewer_.Body());
    body->SetSurfaceMode("AtlasMode");
    for (int i = 0; i < mostFrames; ++i) {
        RunFrame();
        // Looked up again in every frame, since a surface may appear only after the mode has
        // changed. A missing one counts as unsettled.
        const auto* tiles = dynamic_cast<HDSurface*>(body->GetSurface("HD"));
        const auto* names = dynamic_cast<AtlasSurface*>(body->GetSurface("Atlas"));
        if (body->actionQueue->IsIdle() && tiles && tiles->IsSettled() && names &&
            names->IsSettled())
            return true;
    }
    return false;
}

// An empty text means that all is shown, and `Prepare` relies on that. The object's name is part
// of each entry, so an entry is never lost even if its body names no layer.
std::string BodyPicture::WhatIsMissing() const {
    std::string missing;
    for (const auto& node : nodes_) {
        if (!IsShown(*node))
            missing += (missing.empty() ? "" : "; ") + node->solarObject->name + ": " +
                       (node->surfaceBody ? node->surfaceBody->WhatIsMissing() : "its point");
    }
    return missing;
}

Engine::Ref<Engine::Texture2D> BodyPicture::Take(double cloudSeconds) {
    // All clouds repeat after a minute. One long frame leads to the wanted second of a later one.
    constexpr double Minute = 60;
    const double now = Engine::Time::Now();
    // At second 130 with 10 wanted, this is (2 + 2) * 60 + 10 = 250. At 60 frames a second the
    // scale becomes 120 * 60 = 7200. Going two minutes on keeps the jump forward and longer than a
    // minute.
    const double then = (std::floor(now / Minute) + 2) * Minute + cloudSeconds;
    const double frameTime = Engine::TimeState::Current().FixedFrameTime().value_or(1.0 / 60);
    Engine::Time::SetScale(float((then - now) / frameTime));
    Engine::SeenFrames::Show();
    Engine::Runtime::Current()->Step();
    // Otherwise the following frames would leap as far.
    Engine::Time::SetScale(1);

    const int width = Engine::Screen::Width(), height = Engine::Screen::Height();
    auto picture =
        Engine::Make<Engine::Texture2D>(width, height, Engine::TextureFormat::RGB24, false);
    Engine::RenderTarget::SetActive(nullptr);
    picture->ReadPixels({0, 0, float(width), float(height)}, 0, 0);
    return picture;
}

std::optional<Engine::Vector2> BodyPicture::PixelOf(const Standpoint::LonLat& place) {
    SolarObject& body = viewer_.Body();
    const Vector3D up = Standpoint::Above(body, JD_, place);
    const Vector3D point = up * viewer_.SurfaceRadius(body);
    // The eye must be above the plane that touches the ground there. From 2 radii away, a place 60
    // degrees round from the point below the eye gives 2 * 0.5 - 1 = 0, just on the horizon, and
    // counts as hidden. A place facing the eye may still lie outside the picture.
    if (Vector3D::Dot(viewer_.Position() - point, up) <= 0)
        return std::nullopt;
    const Engine::Vector3 pixel = camera_->WorldToScreenPoint(Engine::Vector3(point));
    // The camera counts from the bottom, the picture from the top.
    return Engine::Vector2{pixel.x, Engine::Screen::Height() - pixel.y};
}

}  // namespace Corvane::Sky
