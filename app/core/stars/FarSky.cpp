/*
 * Decides in each frame which constellation figures, star graphs and deep-sky objects are drawn,
 * and where they stand. FindView comes first: it sets the view cone and the figures' fade, which
 * the later steps read. Objects are either tied to the camera in a fixed direction or, when
 * selected, followed or just left, stand at their real position less the floating origin; HasPlace
 * tells which. The frame also fills the lists of shown objects, and NearestTo searches the
 * deep-sky one, so its answers are as old as the last frame.
 */
#include "app/core/stars/FarSky.h"

#include <algorithm>
#include <cmath>

#include "app/core/camera/CameraManager.h"
#include "app/core/scene/SceneLinks.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/state/States.h"
#include "app/core/viewer/SkyObjectExtensions.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "engine/assets/Resources.h"
#include "engine/assets/Template.h"
#include "engine/core/Log.h"
#include "engine/runtime/Screen.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/Constellation.h"
#include "sky/model/DeepSpaceObject.h"
#include "sky/model/IViewer.h"
#include "sky/model/InfoState.h"
#include "sky/model/Objects.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/SkyUtils.h"
#include "sky/model/Star.h"
#include "sky/model/VisualState.h"
#include "sky/model/database/ObjectsDB.h"
#include "sky/render/stars/StarMesh.h"

ENGINE_REGISTER(Corvane::Kelvara2::FarSky, "Corvane.Kelvara2.FarSky")

namespace Corvane::Kelvara2 {

using Engine::Node;
using Engine::Vector2;
using MathLib::QuaternionD;
using MathLib::Vector3D;
using Sky::Constellation;
using Sky::DeepSpaceObject;
using Sky::Objects;
using Sky::SkyCoreBase;
using Sky::SkyObject;
using Sky::SkyObjectType;
namespace MathEx = MathLib::MathEx;

namespace {

/// From the Sun, at the edge of its system: there the camera looks at a constellation.
constexpr double LookoutDistance = 1e6;

// A share of the screen's shorter side. FiguresIn hides the figures beside anything larger, unless
// the camera is on the ground.
constexpr double LargestFollowed = 0.35;            // beside which figures are to be seen
constexpr double FigureFade = 2e6, NoFigure = 8e6;  // Earth radii from the Sun
constexpr float FigureOpacity = 0.25f;
constexpr float FadeSpeed = 2;  // a second

constexpr double LargestInMiddle = 15 * MathEx::Deg2Rad;
constexpr float MiddleTime = 0.5f;              // seconds after which a constellation lights up
// Widens the cone test, so that a node is already active shortly before its edge comes into view.
constexpr double Margin = 3 * MathEx::Deg2Rad;  // around the screen, where figures are ready

constexpr float DimmedStars = 0.15f;
constexpr float DimFrom = 0.2f, DimTo = 0.6f;  // sizes of a deep-sky object on the screen

/// Instantiates a template below `parent`; null, with an error line, when it lacks the component.
template <class T>
T* Make(const char* path, Node* parent) {
    Node* node = Engine::Instantiate(Engine::Resources::Load<Engine::Template>(path), parent);
    T* made = node ? node->Get<T>() : nullptr;
    if (!made)
        Engine::Log::Error(fmt::format("FarSky: no usable template {}", path));
    return made;
}

const char* TemplateOf(const DeepSpaceObject& object) {
    switch (object.infoType) {
        case DeepSpaceObject::Galaxy:
            return "Templates/Sky/Galaxy";
        case DeepSpaceObject::Globular:
            return "Templates/Sky/Globular";
        case DeepSpaceObject::Tomography:
            return "Templates/Sky/Nebula";
        default:
            return "Templates/Sky/DeepSpacePicture";
    }
}

/// From its centre to its farthest star, in radians.
double RadiusOf(const Constellation& constellation) {
    // The angle is taken from the constellation's own direction, not from the mean of its stars.
    // Without a figure in the database it stays 0.
    double radius = 0;
    if (const auto figure = Sky::ObjectsDB::GetStarsPairs(constellation))
        for (const auto& star : figure->vertices)
            radius = std::max(
                radius, Vector3D::Angle(constellation.direction,
                                        Sky::SkyUtils::RaDecToWorld(star->ra(), star->dec())));
    return radius;
}

float ShorterSide() {
    return float(std::min(Engine::Screen::Width(), Engine::Screen::Height()));
}

bool IsFar(const SkyObject* object) {
    return object && (object->type() == SkyObjectType::Constellation ||
                      object->type() == SkyObjectType::DeepSpace);
}

}  // namespace

void FarSky::Describe(Engine::ClassBuilder<FarSky>& c) {
    c.FrameOrder(-470);
}

// Set-up

void FarSky::OnStart() {
    MakeFigures();
    MakeGraphs();
    MakeDeepSky();
    infoModeHandler_ = SceneLinks::Current().InfoModeChanged.Add(
        [this](const std::string& mode, Sky::IInfoObject* object) {
            OnInfoModeChanged(mode, object);
        });
}

void FarSky::MakeFigures() {
    for (Constellation* constellation : Objects::Instance().constellations) {
        auto* node = Make<Sky::ConstellationSceneObject>("Templates/Sky/Constellation", GetNode());
        // All figures share one template, so the first failure ends the loop. MakeDeepSky goes on
        // instead, because its templates differ by object.
        if (!node)
            return;
        node->Create(*constellation);
        // A constellation has no distance of its own. This gives it a point to fly to, which the
        // code below treats like the real position of any other object.
        constellation->realPosition = constellation->direction * LookoutDistance;
        node->GetNode()->SetActive(false);
        figures_.push_back({node, constellation, RadiusOf(*constellation)});
    }
}

void FarSky::MakeGraphs() {
    // A graph whose template fails stays null, which is why the later users of graphs_ check for
    // it.
    for (auto& graph : graphs_)
        if ((graph = Make<Sky::StarGraph>("Templates/Sky/StarGraph", GetNode())))
            graph->GetNode()->SetActive(false);
}

void FarSky::MakeDeepSky() {
    for (DeepSpaceObject* object : Objects::Instance().deepSpaceObjects) {
        auto* node = Make<Sky::DeepSpaceSceneObject>(TemplateOf(*object), GetNode());
        if (!node)
            continue;
        node->dso = object;
        node->GetNode()->SetName(object->name);
        node->GetNode()->SetActive(false);
        deepSky_.push_back({node, object});
    }
    // A smaller magnitude is brighter. ShowDeepSky keeps this order in shownDeepSky_, and
    // NearestTo relies on it when two objects are equally near.
    std::ranges::stable_sort(deepSky_, [](const DeepSky& a, const DeepSky& b) {
        return a.object->magnitude() < b.object->magnitude();
    });
}

void FarSky::OnDestroy() {
    // The fade is shared by all star meshes and outlives this component, so dimming left by
    // DimStars has to be undone here.
    Sky::StarMesh::infoFade() = 1;
}

// Places

void FarSky::UpdateSelected(SkyObject* selected) {
    // The viewer may still follow the old object at this moment. It is remembered in left_ so that
    // it keeps its place during the flight, and doesn't jump back to its fixed direction as the
    // camera departs.
    SkyObject* followed = SkyCoreBase::Viewer()->TrackedObject();
    if (IsFar(followed) && followed != selected)
        left_ = followed;
    // Set at once, since PlaceObject would do it only in the next frame and the camera's way is
    // planned before that.
    if (IsFar(selected))
        selected->position = selected->realPosition - SkyCoreBase::Viewer()->ZeroPoint();
}

// Gives real places even to objects that shouldn't have one for now; PlaceObject puts those back
// in their fixed direction in the next frame.
void FarSky::UpdatePositions(const Vector3D& zeroPoint) {
    for (const SkyObjectType kind : {SkyObjectType::Constellation, SkyObjectType::DeepSpace})
        for (SkyObject* object : Objects::Instance().map[kind])
            object->position = object->realPosition - zeroPoint;
}

bool FarSky::HasPlace(const SkyObject& object) const {
    return &object == SkyCoreBase::SelectedObject() || &object == left_ ||
           &object == SkyCoreBase::Viewer()->TrackedObject();
}

// Positions count from the floating origin. An object without a place moves along with the camera,
// so its direction never changes however far the camera travels; one with a place stays put and
// can be approached.
void FarSky::PlaceObject(Sky::StaticObject& object) const {
    Sky::IViewer& viewer = *SkyCoreBase::Viewer();
    object.position = HasPlace(object)
                          ? object.realPosition - viewer.ZeroPoint()
                          : viewer.Position() + object.direction * object.fakeDistance();
}

// The frame

void FarSky::OnFrame() {
    // Has to come first: the steps below use view_ and figuresShown_ of this frame.
    FindView();
    ShowFigures();
    ChooseGraph();
    ShowDeepSky();
    DimStars();
}

void FarSky::FindView() {
    Sky::IViewer& viewer = *SkyCoreBase::Viewer();
    const double aspect = double(Engine::Screen::Width()) / Engine::Screen::Height();
    // The hypotenuse reaches from the middle of the screen to a corner, in half heights, so the
    // cone encloses the whole screen. With a Tan of 0.5 and an aspect of 2 it is atan(0.5 *
    // 2.236), about 48 degrees.
    view_ = {viewer.Forward(), std::atan(viewer.Tan() * std::hypot(1, aspect))};
    // The object left behind needs its place only during the flight. Without a viewer script
    // nothing counts as flying.
    if (left_ && !(SkyCore::skyViewer && SkyCore::skyViewer->cameraManager->Flying()))
        left_ = nullptr;

    SkyObject* followed = viewer.TrackedObject();
    // What is selected stays until people leave it.
    const bool isOn = States::isStarsSelectable ||
                      SkyObjectExtensions::IsConstellation(SkyCoreBase::SelectedObject());
    Surroundings now{isOn, States::isOrreryMode, SkyObjectExtensions::IsStationar(followed)};
    // With nothing followed the size is 0, which never hides the figures.
    now.followedSize = followed ? viewer.PixelSize(*followed) / ShorterSide() : 0;
    // The viewer's position counts from the floating origin; adding the zero point makes it count
    // from the Sun.
    now.fromSun = (viewer.Position() + viewer.ZeroPoint()).magnitude();
    // Moves towards the target in steps, so switching the figures on or off takes half a second
    // instead of happening at once.
    MathEx::go_to(figuresShown_, FiguresIn(now), FadeSpeed * Engine::Time::Delta());
}

float FarSky::FiguresIn(const Surroundings& view) {
    // On the ground the followed body may fill the screen, and the figures still belong in its
    // sky.
    const bool isUndisturbed = view.isOnGround || view.followedSize <= LargestFollowed;
    if (!view.isOn || view.isOrrery || !isUndisturbed)
        return 0;
    // Full up to FigureFade, gone from NoFigure on, and linear between: at 5e6 Earth radii it is
    // (8 - 5) / (8 - 2) = 0.5.
    return float(MathEx::clamp01((NoFigure - view.fromSun) / (NoFigure - FigureFade)));
}

bool FarSky::View::Has(const Vector3D& direction, double radius) const {
    // Compares cosines, so both vectors must have length 1. The angle is capped at 180 degrees
    // because the cosine rises again beyond it: 200 degrees would act like 160 and reject
    // directions that belong inside.
    return Vector3D::Dot(direction, forward) >
           std::cos(std::min(halfAngle + radius, MathEx::Deg2Rad * 180));
}

void FarSky::ShowFigures() {
    shownFigures_.clear();
    Engine::Color color =
        Sky::VisualState::Current().GetColorByKey("objectConstellationText", "FilterColor");
    // The fade is multiplied into the alpha that the visual style gives, so a translucent style
    // colour stays weaker in proportion.
    color.a *= FigureOpacity * figuresShown_;
    for (const Figure& figure : figures_) {
        PlaceObject(*figure.constellation);
        // A selected constellation stays on offer even when the person has switched the stars'
        // selection off.
        const bool isOffered =
            States::isStarsSelectable || figure.constellation == SkyCoreBase::SelectedObject();
        const bool isShown = isOffered && figuresShown_ > 0 &&
                             view_.Has(figure.constellation->direction, figure.radius + Margin);
        Node& node = *figure.node->GetNode();
        if (node.ActiveSelf() != isShown)
            node.SetActive(isShown);
        if (!isShown)
            continue;
        figure.node->UpdateParameters(true, color);
        // The list follows the drawing only from half the fade on, and leaves out constellations
        // that have a place: the selected one, the followed one and the one just left.
        if (figuresShown_ > 0.5f && !HasPlace(*figure.constellation))
            shownFigures_.push_back(figure.constellation);
    }
}

FarSky::Figure* FarSky::FigureInMiddle() {
    // The check for an empty list also protects the dereference of min_element's result below.
    if (figures_.empty() || figuresShown_ == 0)
        return nullptr;
    const auto distance = [this](const Figure& figure) {
        // A selected one is what the person looks at.
        if (figure.constellation == SkyCoreBase::SelectedObject())
            return 0.0;
        // Else Hydra would win wherever a part of it is near.
        const double radius = std::min(figure.radius, LargestInMiddle);
        // Measured in radii of the figure, so small ones can win against large ones. At 5 degrees
        // from a figure of radius 10 the result is 0.5; at 10 degrees from one of radius 50 it is
        // 10 / 15 = 0.67, where the uncapped radius would give 0.2 and win.
        return Vector3D::Angle(figure.constellation->direction, view_.forward) / radius;
    };
    return &*std::ranges::min_element(figures_, {}, distance);
}

void FarSky::ChooseGraph() {
    const Figure* middle = FigureInMiddle();
    Constellation* wanted = middle ? middle->constellation : nullptr;
    // The exchange stores the new candidate and returns the last one, so the time grows only while
    // the same constellation stays in the middle and starts at 0 with each change.
    inMiddleFor_ =
        wanted == std::exchange(nextInMiddle_, wanted) ? inMiddleFor_ + Engine::Time::Delta() : 0;
    // A selected constellation lights up without the wait.
    if (wanted && (inMiddleFor_ >= MiddleTime || wanted == SkyCoreBase::SelectedObject()))
        ShowGraph(*wanted);
    for (int i = 0; i < int(graphs_.size()); ++i) {
        Sky::StarGraph* graph = graphs_[i].Get();
        if (!graph || !graph->constellation)
            continue;
        const bool isCurrent = i == current_ && figuresShown_ > 0.5f;
        graph->UpdateParameters(isCurrent, true, States::magnitude);
        // The graph that is no longer current stays active until its alpha has reached 0;
        // otherwise it would vanish instead of fading out.
        graph->GetNode()->SetActive(isCurrent || graph->Alpha() > 0);
    }
}

// The two graphs take turns, so one can fade out while the other fades in. When the other is still
// fading the call does nothing, but ChooseGraph repeats it in each frame while the constellation
// is still wanted, so the change is only delayed.
void FarSky::ShowGraph(Constellation& constellation) {
    const Sky::StarGraph* shown = graphs_[current_].Get();
    if (!shown || shown->constellation == &constellation)
        return;
    const int other = 1 - current_;
    Sky::StarGraph* next = graphs_[other].Get();
    if (!next || next->Alpha() > 0)  // It is still going.
        return;
    next->Set(constellation);
    current_ = other;
}

void FarSky::ShowDeepSky() {
    shownDeepSky_.clear();
    Sky::IViewer& viewer = *SkyCoreBase::Viewer();
    for (const DeepSky& entry : deepSky_) {
        DeepSpaceObject& object = *entry.object;
        // Must come before the direction and distance are worked out, as both are taken from the
        // position it sets.
        PlaceObject(object);
        const bool hasPlace = HasPlace(object);
        const Vector3D way = object.position - viewer.Position();
        const double distance = way.magnitude();
        const Vector3D direction = way / distance;
        // The angular radius grows as the camera comes near, so a large object isn't dropped when
        // only its centre has left the screen.
        const double radius = std::atan(viewer.SurfaceRadius(object) / distance);
        const bool isShown =
            (States::isStarsSelectable || hasPlace) && view_.Has(direction, radius + Margin);
        Node& node = *entry.node->GetNode();
        if (node.ActiveSelf() != isShown)
            node.SetActive(isShown);
        if (!isShown) {
            entry.node->LetGo();
            continue;
        }
        // The node is drawn round the origin, so nearness is passed on as a ratio: 1 while the
        // object stands at its fakeDistance, 2 when the camera has come to half of that.
        entry.node->Place(direction, object.fakeDistance() / distance);
        // These nebulae are turned according to the direction they are seen from, with the
        // celestial pole, at declination 90, as the upward reference.
        if (object.infoType == DeepSpaceObject::Tomography)
            entry.node->Rotate(QuaternionD::Inverse(
                QuaternionD::LookRotation(direction, Sky::SkyUtils::RaDecToWorld(0, 90))));
        // An object with a place is drawn even when the stars can't be selected, but then it isn't
        // listed and NearestTo can't find it.
        if (States::isStarsSelectable)
            shownDeepSky_.push_back(&object);
    }
}

void FarSky::DimStars() const {
    SkyObject* followed = SkyCoreBase::Viewer()->TrackedObject();
    float dimmed = 0;
    if (followed && followed->type() == SkyObjectType::DeepSpace) {
        const float size = SkyCoreBase::Viewer()->PixelSize(*followed) / ShorterSide();
        // At a size of 0.4 this is (0.4 - 0.2) / 0.4 = 0.5, and the stars' fade becomes 1 - 0.5 *
        // 0.85 = 0.575.
        dimmed = std::clamp((size - DimFrom) / (DimTo - DimFrom), 0.f, 1.f);
    }
    // Written in each frame, also with no deep-sky object followed, so the stars get their full
    // brightness back.
    Sky::StarMesh::infoFade() = std::lerp(1.f, DimmedStars, dimmed);
}

// Questions

SkyObject* FarSky::LitConstellation() {
    const Sky::StarGraph* graph = graphs_[current_].Get();
    // Holds as soon as the graph begins to appear and until it has faded out completely, not just
    // at full brightness.
    return graph && graph->Alpha() > 0 ? graph->constellation : nullptr;
}

std::optional<IFarSky::Hit> FarSky::NearestTo(const Vector2& tap, float margin) {
    Sky::IViewer& viewer = *SkyCoreBase::Viewer();
    std::optional<Hit> nearest;
    for (SkyObject* object : shownDeepSky_) {
        const Vector3D screen =
            viewer.WorldToScreenCenteredPoint(object->position - viewer.Position());
        // Points behind the camera would otherwise be projected onto the screen as well.
        if (screen.z <= 0)
            continue;
        const float radius =
            static_cast<DeepSpaceObject&>(*object).DrawnPixelSize(viewer.PixelSize(*object)) / 2;
        // Counts from the object's edge, so a tap anywhere inside it gives 0.
        const float distance =
            std::max(0.f, Vector2::Distance(static_cast<Vector2>(screen), tap) - radius);
        // Strictly less, so among objects at the same distance, such as two that overlap under the
        // finger, the earlier and brighter one wins.
        if (distance <= margin && (!nearest || distance < nearest->distance))
            nearest = Hit{object, distance};
    }
    return nearest;
}

void FarSky::OnInfoModeChanged(const std::string& mode, Sky::IInfoObject* object) {
    Sky::InfoState& info = Sky::InfoState::Current();
    // An empty mode means that the info view is closed; then the state is only restored.
    auto* shown = mode.empty() ? nullptr : dynamic_cast<SkyObject*>(object);
    // Restoring comes before saving. Going straight from one far object to another would otherwise
    // save the values set below as if they were the state from before.
    if (infoBefore_) {
        info.isInfoMode = infoBefore_->isInfoMode;
        info.skyObject = infoBefore_->skyObject;
        info.FlyProgress = infoBefore_->flyProgress;
        infoBefore_.reset();
    }
    if (!IsFar(shown))
        return;
    infoBefore_ = InfoBefore{info.isInfoMode, info.skyObject, info.FlyProgress};
    info.isInfoMode = true;
    info.skyObject = shown;
    info.FlyProgress = 1;
}

}  // namespace Corvane::Kelvara2
