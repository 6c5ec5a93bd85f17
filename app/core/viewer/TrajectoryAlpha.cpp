#include "app/core/viewer/TrajectoryAlpha.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "app/core/scene/SceneLinks.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/viewer/SkyObjectExtensions.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "engine/core/Log.h"
#include "engine/runtime/Screen.h"
#include "engine/runtime/Time.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/SkyUtils.h"
#include "sky/model/TimeManager.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "sky/render/lines/SolarTrajectoryObject.h"

namespace Corvane::Kelvara2 {

using MathLib::Vector3D;
using Sky::SolarObject;
namespace MathEx = MathLib::MathEx;

namespace {

constexpr float AlphaPerSecond = 5;

/// 0 at `from`, 1 at `to`.
double Share(double value, double from, double to) {
    return MathEx::clamp01((value - from) / (to - from));
}

double ByAngle(SkyViewerScript& viewer, Sky::ITrajectoryObject& source, double jd) {
    const double step = source.TrajectoryPeriod(jd) / 1000;
    Vector3D from = source.TrajectoryPosition(jd, true);
    const Vector3D to = source.TrajectoryPosition(jd + step, true);
    if (from == to)
        from = source.TrajectoryPosition(jd - step, true);
    const Vector3D pole = Vector3D::Cross(from, to - from).normalized();
    const double angle = std::acos(std::min(std::abs(Vector3D::Dot(viewer.Forward(), pole)), 1.0));
    return Share(angle, viewer.BIG_ORBIT_SCREEN_ANGLE, viewer.SMALL_ORBIT_SCREEN_ANGLE);
}

}  // namespace

float TrajectoryAlpha(SkyViewerScript& viewer, Sky::ITrajectoryObject& source) {
    const SkyCore* core = SkyCore::Instance.Get();
    if (core && core->TrajectoryAlphaOneForInspector)
        return 1;
    auto* solarSource = dynamic_cast<Sky::SolarTrajectoryObject*>(&source);
    SolarObject* body = solarSource ? solarSource->solar : nullptr;
    const bool isNatural = body && !dynamic_cast<Sky::MissionSolarObject*>(body);
    const auto pixelsOf = [&](double radius, const Vector3D& place) {
        return Sky::SkyUtils::PixelSizeByRadius(viewer.Height(), viewer.Tan(), radius,
                                                place.magnitude());
    };

    const double jd = Sky::ShownJD() + source.TrajectoryTimeShift();
    const Vector3D focus = source.TrajectoryFocus(jd, viewer, true) - viewer.Position();
    const double orbit = pixelsOf(source.TrajectorySize(jd, true), focus);
    const bool isOutside = isNatural && SkyObjectExtensions::IsBeyondPlanets(viewer.FollowObject());
    const double bySize =
        isOutside ? 0 : Share(orbit, viewer.SMALL_ORBIT_SIZE, viewer.BIG_ORBIT_SIZE);
    double byObject = 1, byAngle = 1, byScreen = 1;
    if (bySize > 0 && !(body && body->IsPoint()))
        byObject = Share(pixelsOf(source.TrajectoryObjectSize(true),
                                  source.TrajectoryPosition(jd, true) + focus),
                         viewer.BIG_OBJECT_SIZE, viewer.SMALL_OBJECT_SIZE);
    if (isNatural && bySize * byObject > 0)
        byAngle = ByAngle(viewer, source, jd);
    if (isNatural && bySize * byObject * byAngle > 0 && viewer.FollowObject() &&
        !(viewer.IsVisible(*body) && viewer.GetScreenVisibility(*body)))
        byScreen =
            1 - MathEx::RemapToRange(static_cast<double>(viewer.PixelSize(*viewer.FollowObject())) /
                                         Engine::Screen::Height(),
                                     0.1, 0.5, 0, 1);
    if (core && core->LogSelectedObjectTrajectoryAlphaForInspector && body &&
        body == SkyCore::selection->SelectedObject())
        Engine::Log::Info(
            fmt::format("Trajectory alpha {} {} {} {}", bySize, byObject, byAngle, byScreen));

    float alpha = SceneLinks::Current().LineAlpha(source);
    MathEx::go_to(alpha, static_cast<float>(bySize * byObject * byAngle * byScreen),
                  AlphaPerSecond * Engine::Time::Delta());
    return alpha;
}

}  // namespace Corvane::Kelvara2
