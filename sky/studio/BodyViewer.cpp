/*
 * Answers the questions of renderers for an eye at a fixed place beside one body. The constructor
 * also fills hooks of shared singletons with fixed settings, which therefore apply to the whole
 * process. `Stand` stores the pose from which sizes, visibility and levels of detail are then
 * computed.
 */
#include "sky/studio/BodyViewer.h"

#include <algorithm>
#include <cmath>

#include "engine/runtime/DeviceProfile.h"
#include "engine/runtime/Screen.h"
#include "sky/model/PathManager.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/SkyUtils.h"
#include "sky/model/VisualState.h"
#include "sky/model/missions/MissionDataProvider.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "sky/studio/StyleColors.h"

namespace Corvane::Sky {

using MathLib::Vector3D;

namespace {

int Quality() {
    return Engine::DeviceProfile::Current().quality.value_or(10);
}

/// The finest maps that a device of this quality loads.
int FinestLevel(int quality) {
    // An unset quality counts as 10 and so gets level 5.
    return quality > 7 ? 5 : quality > 5 ? 4 : 3;
}

}  // namespace

BodyViewer::BodyViewer(SolarObject& body) : body_(body) {
    selected = &body;
    VisualState& state = VisualState::Current();
    // The colours are read once and kept inside the function. Like the other functions set here,
    // it doesn't refer to the viewer.
    state.GetColorByKey = [colors = StyleColors()](const std::string& key,
                                                   const std::string& defaultKey) {
        return colors.Find(key, defaultKey);
    };
    state.SupportHiEarth = [] { return Quality() > 4; };
    for (auto* feature : {&state.SupportStarTwinkle, &state.SupportStarTrails,
                          &state.SupportSunEffect, &state.SupportPreloadSelectedObject})
        *feature = [] { return true; };
    PathManager::SetUseStreamingAssets(true);
    PathManager::Current().InteriorSurfacePathPrefix = [] { return ""; };
    PathManager::Current().MissionSurfacePathPrefix = [](SolarObject& object) {
        return object.type() == SkyObjectType::Satellite ? "Satellites" : "";
    };
    SkyCoreBase::Instance().ModelTag = [](MissionSolarObject* mission) {
        return MissionDataProvider::Instance().GetModel(*mission).value_or("");
    };
    SkyCoreBase::Instance().FlyShift = [](SkyObject&) { return 1.f; };
}

void BodyViewer::Stand(const Vector3D& place, const MathLib::QuaternionD& rotation) {
    place_ = place;
    SetRotation(rotation);
}

Vector3D BodyViewer::Center(double JD) {
    return body_.baseObject->GetHeliocentricEclipticPosition(JD, true);
}

float BodyViewer::TruePixelSize(SolarObject& object) {
    return SkyUtils::PixelSizeByRadius(Height(), Tan(), SurfaceRadius(object) * object.modelRadius,
                                       Vector3D::Distance(object.position, place_));
}

float BodyViewer::PixelSize(SkyObject& object) {
    auto* body = dynamic_cast<SolarObject*>(&object);
    // The least allowed size is for drawing. `IsInPicture` asks for the true size, or tiny bodies
    // would pass its limit.
    return body ? std::max(TruePixelSize(*body), body->MinAllowablePixelSize())
                : SkyStandIn::PixelSize(object);
}

bool BodyViewer::IsInPicture(SolarObject& object, float pixels) {
    // Names the base class's test, because the override in this class says yes to everything.
    return TruePixelSize(object) >= pixels &&
           (SkyStandIn::IsVisible(object) || ReachesIntoPicture(object));
}

/// The horizon of a near body is seen while its middle lies far outside, even behind.
bool BodyViewer::ReachesIntoPicture(SolarObject& object) {
    const Vector3D way = object.position - place_;
    // The limit of 1 gives 90 degrees when the eye is at or below the surface, where the arcsine
    // would have no value.
    const double radius = std::asin(std::min(1.0, SurfaceRadius(object) / way.magnitude()));
    const double fromCentre =
        std::acos(Vector3D::Dot(way.normalized(), Rotation() * Vector3D::forward));
    const double aspect = double(Engine::Screen::Width()) / Engine::Screen::Height();
    // Compares with half the picture's diagonal. With 60 degrees at 16:9 that is about 49.7. A
    // body seen from 1.1 radii covers 65.4 degrees around its middle, so it counts even when that
    // middle is 110 degrees away.
    return fromCentre - radius < std::atan(Tan() * std::hypot(1, aspect));
}

int BodyViewer::LODNumber(SolarObject& object) {
    constexpr float Limits[] = {32, 64, 384, 768, 1536};
    const float size = PixelSize(object);
    // A size equal to a limit belongs to the next level: 31 pixels give 0, 64 give 2. At 2000 it
    // would be 5, but a device of quality 5 stops at 3.
    const auto level = std::upper_bound(std::begin(Limits), std::end(Limits), size);
    return std::min(int(level - std::begin(Limits)), FinestLevel(Quality()));
}

}  // namespace Corvane::Sky
