#include "app/core/scene/EventViewParts.h"

#include <algorithm>

#include "app/core/camera/CameraLimits.h"
#include "app/core/camera/ViewRotation.h"
#include "app/core/scene/IMainScreen.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"

namespace Corvane::Kelvara2::EventViews {

using MathLib::QuaternionD;
using MathLib::Vector3D;
using Sky::Objects;
using Sky::SkyObject;
using Sky::SolarObject;

bool IsAny(IShownEvent& event, std::initializer_list<EventType> kinds) {
    return std::any_of(kinds.begin(), kinds.end(),
                       [&](EventType kind) { return event.IsOfType(kind); });
}

Vector3D PositionOf(SkyObject* object, double jd) {
    auto* body = dynamic_cast<SolarObject*>(object);
    return body ? body->baseObject->GetHeliocentricEclipticPosition(jd, false) : Vector3D::zero;
}

Vector3D Direction(SkyObject* from, SkyObject* to, double jd) {
    return (PositionOf(to, jd) - PositionOf(from, jd)).normalized();
}

double Fill(double radius, double share) {
    return CameraLimits::Fill(radius, share);
}

void SetOrreryMode(bool on) {
    if (IMainScreen* screen = IMainScreen::Current())
        screen->SetOrreryMode(on, true);
}

void Select(SkyObject* object) {
    SkyCore::selection->SetSelectedObject(object);
    SkyCore::skyViewer->ResetFollowStack();
}

void GoOutwards() {
    SkyCore::skyViewer->UpdateFollowedObject(1);
}

QuaternionD FromDaySide(SkyObject* object, double jd, double asideDegrees) {
    const Vector3D fromSun = Direction(Objects::sun(), object, jd);
    return ViewRotation(
        QuaternionD::AngleAxis(asideDegrees * MathLib::MathEx::Deg2Rad, Vector3D::up) * fromSun,
        Vector3D::up);
}

View ViewOfBody(SkyObject* object, double jd) {
    SetOrreryMode(false);
    // It turns as one watches, but the clock stays on the event's day.
    constexpr double TenMinutes = 10 / 1440.0;
    View view{.distance = Fill(SkyCore::skyViewer->SurfaceRadius(*object), 0.5),
              .speed = TenMinutes};
    if (object != Objects::sun() && dynamic_cast<SolarObject*>(object))
        view.rotation = FromDaySide(object, jd);
    return view;
}

}  // namespace Corvane::Kelvara2::EventViews
