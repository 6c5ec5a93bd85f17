/*
 * Turns touches, drags and wheel notches into three results per frame: a turn around the followed
 * object, a turn of the view and a factor for the distance. The input handlers collect: drags go
 * into mainDrag_ and extDrag_, zoom is multiplied into totalDistanceCoef_, and notches wait in
 * notchesToGo_. OnFrame then uses up these stores, eases the turns and publishes what this frame
 * gets. OnBegin prepares what the moves of a touch rely on; OnEnd resets it, while pending turns
 * run on.
 */
#include "app/core/camera/CameraControl.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "app/core/scene/IMainScreen.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/viewer/SkyObjectExtensions.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "engine/input/Input.h"
#include "engine/runtime/Screen.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/SolarObject.h"

ENGINE_REGISTER(Corvane::Kelvara2::CameraControl, "CameraControl")

namespace Corvane::Kelvara2 {

using Engine::Vector2;
using MathLib::QuaternionD;
using MathLib::Vector3D;
namespace MathEx = MathLib::MathEx;

namespace {

// Turns ease out: a share of what is left in each frame, more of it when frames are long.
constexpr double RubberStep = 0.1, SlowestFullRate = 50;
// About 0.09 degrees. Taking shares of a rest never brings it to zero, so a rest this small is
// applied in one go.
constexpr double LeastEasedAngle = std::numbers::pi / 2000;

// The slope of a drag that counts as horizontal, and that which counts as vertical
constexpr float Flat = 0.5f, Steep = 2;
constexpr float AxisInUse = 0.8f;
constexpr float ZoomPerScreenHeight = 8;  // halvings of the distance
constexpr double HalvingsByNotch = 0.215, WheelStep = 0.1, LeastNotch = 0.02;

constexpr double TwistBegins = 0.95;  // cosine of the turn of two fingers' line
constexpr double SameWay = 10 * MathEx::Deg2Rad;
constexpr double ClickSensitivity = 10;

Vector3D ScreenCentre() {
    return {Engine::Screen::Width() / 2.0, Engine::Screen::Height() / 2.0, 0};
}

Vector3D Point(const Vector2& p, double z) {
    return {p.x, p.y, z};
}

}  // namespace

void CameraControl::Describe(Engine::ClassBuilder<CameraControl>& c) {
    c.FrameOrder(-890);
}

CameraControl* CameraControl::Init() {
    IMainScreen* screen = IMainScreen::Current();
    Engine::Node* node =
        Engine::Node::Create("CameraControl", screen ? screen->RootNode() : nullptr);
    node->SetLocalPosition({0, 0, 10});
    auto* control = node->Add<CameraControl>();
    // Asked each time: the main screen may be replaced.
    control->CameraOnBegin = [] {
        IMainScreen* current = IMainScreen::Current();
        return current && current->CloseAll();
    };
    control->CameraOnClick = [](const Vector2& position) {
        if (IMainScreen* current = IMainScreen::Current())
            current->OnClick(position);
    };
    return control;
}

void CameraControl::OnCreate() {
    Control::OnCreate();
    Anchor = {Interface::anchor::BOTH_SIDE, Interface::anchor::BOTH_SIDE};
    SetMoveSensitivity(ClickSensitivity);
    SetMouseControl(true);
}

// Fingers

void CameraControl::OnBegin(Vector2 pos) {
    // Only a touch with the stick pushed past AxisInUse leaves the choice between zooming and
    // turning open for OnMove. Otherwise it counts as made, and since OnEnd emptied zoomByMove_,
    // the drag turns the body.
    const bool byStick = Engine::Input::TouchCount() > 0 &&
                         std::abs(Engine::Input::RawAxis("Horizontal")) > AxisInUse;
    zoomOrMoveDefined_ = !byStick;
    // Read before BreakInitialFlight, so that a touch which interrupts the opening flight does not
    // become a click.
    canClick_ = !(SkyCore::Instance && SkyCore::Instance->InitialFlight());
    SkyCore::BreakInitialFlight();

    rotateAvailable_ = false;
    finger1_ = finger2_ = std::nullopt;
    touched = true;
    mainDrag_.position = Point(pos, 0);
    mainDrag_.delta = Vector3D::zero;
    mouseCoef_ = 1;
    Vector3D ignored;
    // When the touch misses the body, the scale that fits the whole screen onto its disc is kept
    // until the next OnBegin, so the drag is measured alike from start to end.
    if (!HitTestOnSphere(Point(pos, 0), ignored, 1))
        mouseCoef_ = TrackballScale();
    if (canClick_)
        canClick_ = !CameraOnBegin || !CameraOnBegin();
}

void CameraControl::OnEnd() {
    touched = false;
    mainDrag_.moved = extDrag_.moved = false;
    zoomOrMoveDefined_ = false;
    zoomByMove_ = std::nullopt;
}

void CameraControl::Release() {
    if (touched)
        OnEnd();
}

void CameraControl::OnClick(Vector2 pos) {
    if (canClick_ && CameraOnClick)
        CameraOnClick(pos);
}

bool CameraControl::AnswersClick(Vector2 pos) const {
    return SkyCore::selection && SkyCore::selection->LeadsSomewhere(pos);
}

void CameraControl::OnMove(Vector2 pos, Vector2 deltaPos) {
    // There is no body to grab, so people turn the sky.
    if (SkyObjectExtensions::IsConstellation(SkyCore::skyViewer->FollowObject())) {
        OnMoveRight(pos, deltaPos);
        return;
    }
    const bool byAxis =
        Engine::Input::TouchCount() == 0 && !Engine::Input::Button(0) && !Engine::Input::Button(1);
    Vector2 delta = byAxis ? -deltaPos : deltaPos;
    const float slope = delta.x != 0 ? std::abs(delta.y) / std::abs(delta.x) : 0;
    const bool isVertical = delta.x == 0 || slope > Steep;
    // Nearly flat drags are made exactly flat: (10, 4) has slope 0.4 and becomes (10, 0). Steep
    // ones lose their x further down, once zooming is ruled out.
    if (delta.x != 0 && slope < Flat)
        delta.y = 0;

    if (!zoomOrMoveDefined_) {
        if (!isVertical && slope >= Flat)
            return;
        zoomByMove_ = isVertical;
        zoomOrMoveDefined_ = true;
    }
    if (zoomByMove_.value_or(false)) {
        // On a screen 800 high, a delta.y of 100 gives 100 * 8 / 800 = 1 halving, so the distance
        // is halved.
        Zoom(delta.y * ZoomPerScreenHeight / static_cast<float>(Engine::Screen::Height()));
        return;
    }
    if (slope > Steep)
        delta.x = 0;
    mainDrag_ = {true, Point(pos, 1), Point(delta, 0)};
}

void CameraControl::OnMoveRight(Vector2 pos, Vector2 deltaPos) {
    extDrag_ = {true, Point(pos, 1), Point(deltaPos, 0)};
}

void CameraControl::OnMove2(const Interface::Fingers& pos, const Interface::Fingers& deltaPos) {
    const Interface::Fingers before = {pos[0] - deltaPos[0], pos[1] - deltaPos[1]};
    if (!finger1_)
        finger1_ = Point(pos[0], 0);
    if (!finger2_)
        finger2_ = Point(pos[1], 0);
    const Vector3D line = Point(pos[0] - pos[1], 0).normalized();
    // Once the line has turned about 18 degrees from where it began, rotateAvailable_ stays set
    // until the next OnBegin, so turning back does not stop the twist.
    if (Vector3D::Dot((*finger1_ - *finger2_).normalized(), line) < TwistBegins)
        rotateAvailable_ = true;

    const auto angle = [this](const Interface::Fingers& fingers) {
        const auto ray = [this](const Vector2& p) {
            return MathEx::ScreenToWorldPoint(Point(p, 0), QuaternionD::identity, Tan());
        };
        return Vector3D::Angle(ray(fingers[0]), ray(fingers[1]));
    };
    const double now = angle(pos), then = angle(before);
    // Squared, so that fingers spread from 10 to 20 degrees apart bring the distance to a quarter.
    // Zero angles are skipped, as they would divide by zero or make the whole factor zero.
    if (now > 0 && then > 0)
        totalDistanceCoef_ *= then / now * (then / now);

    if (rotateAvailable_) {
        const QuaternionD view = SkyCore::skyViewer->Rotation();
        const Vector3D lineBefore = Point(before[0] - before[1], 0).normalized();
        main_.pending = QuaternionD::FromToRotation(view * line, view * lineBefore) * main_.pending;
    }
    if (Vector3D::Angle(Point(deltaPos[0], 0), Point(deltaPos[1], 0)) < SameWay)
        OnMoveRight((pos[0] + pos[1]) / 2, (deltaPos[0] + deltaPos[1]) / 2);
}

void CameraControl::Zoom(double halvings) {
    totalDistanceCoef_ *= std::exp2(-halvings);
    onWheel_ = true;
}

// turned_ keeps the raw count for NewNotches, while notchesToGo_ is what still has to move the
// camera: with 3 left, a notch of -1 leaves -1, not 2.
void CameraControl::OnWheel(float notches) {
    SkyCore::BreakInitialFlight();
    turned_ += notches;
    // Turned back, it turns back at once.
    notchesToGo_ = (notchesToGo_ * notches < 0 ? 0 : notchesToGo_) + notches;
}

/// Notches run into one another, so that the camera glides while the wheel is turned.
void CameraControl::StepWheel(double longFrame) {
    newNotches_ = std::exchange(turned_, 0);
    if (notchesToGo_ == 0)
        return;
    // At full rate one notch gives 0.1 in the first frame, 0.09 in the next and so on. The parts
    // add up to the notches turned, however long the frames are.
    const double part = std::abs(notchesToGo_) > LeastNotch
                            ? notchesToGo_ * std::min(1.0, WheelStep * longFrame)
                            : notchesToGo_;
    notchesToGo_ -= part;
    Zoom(part * HalvingsByNotch);
}

// The grabbed body: the camera is in the origin and looks along +z at its centre

double CameraControl::Tan() const {
    return std::tan(SkyCore::skyViewer->FieldOfView() / 2 * MathEx::Deg2Rad);
}

// The disc's apparent radius relative to half the longer screen side, both as tangents. With a
// distance of twice the radius, a field of view of 90 degrees and a square screen it is tan(30°) /
// 1, about 0.58.
double CameraControl::TrackballScale() const {
    const double W = Engine::Screen::Width(), H = Engine::Screen::Height();
    const double sine = colliderRadius_ / CameraDistance();
    // Inside the body there is no disc to fit the screen to.
    if (!(sine < 1))
        return 1;
    return std::tan(std::asin(sine)) / (Tan() * std::max(W, H) / H);
}

bool CameraControl::HitTestOnSphere(const Vector3D& position, Vector3D& point, double scale) const {
    const double D = CameraDistance(), R = colliderRadius_;
    const Vector3D offset = (position - ScreenCentre()) * scale;
    const Vector3D w = MathEx::ScreenCenteredToWorldPoint(offset, QuaternionD::identity, Tan()) * D;
    // w lies in the plane through the centre; the ray t·w enters the sphere at the smaller root.
    const double c = w.x * w.x + w.y * w.y;
    // Straight ahead with D = 2 and R = 1, c is 0 and the discriminant 4, so t = (4 - 2) / 4 = 0.5
    // and the hit lies at z = 1, the near side.
    const double discriminant = R * R * (D * D + c) - c * D * D;
    point = w;
    if (!(discriminant >= 0))
        return false;
    point = w * ((D * D - std::sqrt(discriminant)) / (D * D + c));
    return true;
}

bool CameraControl::ScreenMoveToSphere(const Vector3D& position, const Vector3D& delta,
                                       Vector3D& current, Vector3D& previous) const {
    // On the line through the middle along the drag, so that the body turns without a roll.
    const Vector3D centre = ScreenCentre(), offset = position - centre;
    const Vector3D way = delta.normalized();
    // The finger is moved onto that line at its own distance from the middle: at (30, 40) from it,
    // a drag to the right is measured at (50, 0).
    const Vector3D to =
        centre + (way * Vector3D::Dot(way, offset)).normalized() * offset.magnitude();
    Vector3D now, before;
    const auto hits = [&](double scale) {
        return HitTestOnSphere(to, now, scale) && HitTestOnSphere(to - delta, before, scale);
    };
    // Both ends of the move must hit at the same scale. If the touch's own scale fails, the
    // trackball's is tried; if that fails too, current and previous keep the caller's equal
    // values, which give no turn.
    if (!hits(mouseCoef_) && !hits(TrackballScale()))
        return false;
    const Vector3D body{0, 0, CameraDistance()};
    current = (now - body).normalized();
    previous = (before - body).normalized();
    return true;
}

QuaternionD CameraControl::CalculateMainRotation() {
    if (!mainDrag_.moved || mainDrag_.delta == Vector3D::zero)
        return QuaternionD::identity;
    Vector3D current = Vector3D::back, previous = Vector3D::back;
    ScreenMoveToSphere(mainDrag_.position, mainDrag_.delta, current, previous);
    // Used up, because moved stays true while the finger rests, and the same delta would turn the
    // body again in the next frame.
    mainDrag_.delta = Vector3D::zero;
    const QuaternionD view = SkyCore::skyViewer->Rotation();
    // From now to before: the camera turns against the finger, and so the grabbed spot stays under
    // it.
    return QuaternionD::FromToRotation(view * current, view * previous);
}

QuaternionD CameraControl::CalculateExtRotation() {
    if (!extDrag_.moved)
        return QuaternionD::identity;
    const QuaternionD view = SkyCore::skyViewer->Rotation();
    const auto ray = [&](const Vector3D& p) {
        return MathEx::ScreenToWorldPoint(p, view, Tan()).normalized();
    };
    const Vector3D before = ray(extDrag_.position - extDrag_.delta), now = ray(extDrag_.position);
    extDrag_.delta = Vector3D::zero;
    return QuaternionD::FromToRotation(now, before);
}

// The frame

void CameraControl::EasedRotation::Step(const QuaternionD& input, double share) {
    pending = (input * pending).normalized();
    Vector3D axis;
    double angle = 0;
    pending.GetAxisAngleAbs(axis, angle);
    if (angle > LeastEasedAngle) {
        // With 10 degrees pending and a share of 0.1, this frame gets 1 degree and 9 remain.
        change = QuaternionD::AngleAxis(angle * share, axis);
        pending = QuaternionD::AngleAxis(angle * (1 - share), axis);
    } else {
        change = pending;
        pending = QuaternionD::identity;
    }
}

void CameraControl::UpdateColliderRadius() {
    Sky::SkyObject* followed = SkyCore::skyViewer->FollowObject();
    if (const auto* body = dynamic_cast<Sky::SolarObject*>(followed))
        colliderRadius_ = body->SurfaceRadiusAtMaximalZoom() * body->modelRadius;
    else if (followed)
        colliderRadius_ = SkyCore::skyViewer->SurfaceRadius(*followed);
}

void CameraControl::OnFrame() {
    if (!SkyCore::skyViewer)
        return;
    // This is 1 at 50 frames a second or more; a frame of 0.04 s gives 2, hence a share of 0.2
    // instead of 0.1.
    const double longFrame = std::max(1.0, SlowestFullRate * Engine::Time::Delta());
    // Comes first, because it calls Zoom, which sets the onWheel_ and totalDistanceCoef_ that are
    // handed over below.
    StepWheel(longFrame);
    isWheelFrame_ = std::exchange(onWheel_, false);
    UpdateColliderRadius();
    const double share = std::min(1.0, RubberStep * longFrame);
    main_.Step(CalculateMainRotation(), share);
    ext_.Step(CalculateExtRotation(), share);
    CurrentDistanceCoef = std::exchange(totalDistanceCoef_, 1);
}

}  // namespace Corvane::Kelvara2
