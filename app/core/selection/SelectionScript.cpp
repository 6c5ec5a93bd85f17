/*
 * Keeps the selected object and a history of earlier ones, and turns the position of a finger into
 * the object that it means. A new choice ends in the SetSelectedObject that takes a Hit: it stores
 * the state first and then raises UpdateSelection, so subscribers read the new selection. Click
 * and LeadsSomewhere convert the position to one counted from the middle of the screen and share
 * FindHit, which asks captions first, then bodies and spacecraft, and last passed bodies, stars
 * and deep sky objects. The tests for bodies and spacecraft meet in SetIfNear, which compares the
 * candidates by pixels from the disc.
 */
#include "app/core/selection/SelectionScript.h"

#include "app/core/scene/ICaptions.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/stars/IFarSky.h"
#include "app/core/stars/IStarField.h"
#include "app/core/state/LockObjectManager.h"
#include "app/core/state/States.h"
#include "app/core/viewer/SkyObjectExtensions.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "engine/core/Log.h"
#include "engine/runtime/Screen.h"
#include "foundation/Utils.h"
#include "foundation/device/Audio.h"
#include "foundation/device/LaterServices.h"
#include "foundation/numbers/MathEx.h"
#include "foundation/screen/CameraExtensions.h"
#include "sky/model/Objects.h"
#include "sky/model/Star.h"
#include "sky/model/TimeManager.h"
#include "sky/model/satellites/SatelliteSolarObject.h"
#include "ui/toolkit/drawing/SpriteText.h"

ENGINE_REGISTER(Corvane::Kelvara2::SelectionScript, "SelectionScript")

namespace Corvane::Kelvara2 {

using Engine::Vector2;
using MathLib::Vector3D;
using Sky::Objects;
using Sky::SkyObject;
using Sky::SkyObjectType;
using Sky::SolarObject;

namespace {

// How far a finger may miss, in points
constexpr float CaptionMargin = 5, BodyMargin = 10, PassedBodyMargin = 16;
constexpr float StarMargin = 10, FaintStarMargin = 5;
constexpr double Reaction = 0.3;  // seconds from seeing to pressing
constexpr float LeastCaptionAlpha = 0.1f;
constexpr float Farthest = std::numeric_limits<float>::max();
constexpr double HorizonSine = 0.02;  // what lies lower is hidden by the ground

// The value of the type is the index, without a check of the range. A type added to the enum needs
// its name at the same place here.
std::string TypeName(SkyObjectType type) {
    constexpr const char* Names[] = {"None",      "Star",         "Planet",    "Constellation",
                                     "DeepSpace", "MeteorShower", "Satellite", "Asteroid",
                                     "Dwarf",     "Comet",        "Mission",   "UFO"};
    return Names[static_cast<size_t>(type)];
}

bool IsPlanet(const SelectionScript::Hit& hit) {
    return hit && hit->Obj->type() == SkyObjectType::Planet;
}

/// A spacecraft is chosen instead of a body when it is nearer in either way.
void TakeNearer(SelectionScript::Hit& best, const SelectionScript::Hit& other) {
    // One smaller value is enough: a spacecraft 4 pixels from the finger at depth 1 replaces a
    // body at distance 0 and depth 9. Two candidates can thus beat each other, so the order of the
    // calls in FindHit matters.
    if (other && (!best || best->Distance > other->Distance || best->Depth > other->Depth))
        best = other;
}

/// People who tap what looks like empty sky don't want to land at "HIP 8173" or "M65". The names of
/// faint ones can be tapped, where they are shown.
bool IsMeant(SkyObject& object) {
    // Smaller magnitudes are brighter. A star of 2.9 without a proper name passes, one of 3.0 does
    // not.
    constexpr float FaintStar = 3, FaintCloud = 6;  // magnitudes
    auto* star = dynamic_cast<Sky::Star*>(&object);
    if (star && star->HasProperName())
        return true;
    // A cast to a reference throws std::bad_cast when it fails, so callers must pass objects that
    // derive from StaticObject.
    const auto& shown = dynamic_cast<Sky::StaticObject&>(object);
    return shown.magnitude() < (star ? FaintStar : FaintCloud);
}

/// How far a body has moved in the scene while somebody made up his mind.
Vector3D RecentWay(const SkyObject& object) {
    const double now = Sky::ShownJD();
    // At a clock speed of 10 days per second the earlier moment lies 0.3 * 10 = 3 days back. When
    // the clock stands still, both moments are the same and the way is zero.
    const double then = now - Reaction * Sky::TimeManager::Instance().JDspeed();
    const auto way = [&](const SkyObject* of) {
        const auto* body = dynamic_cast<const SolarObject*>(of);
        return body ? body->baseObject->GetHeliocentricEclipticPosition(now, true) -
                          body->baseObject->GetHeliocentricEclipticPosition(then, true)
                    : Vector3D::zero;
    };
    // The way is taken relative to the followed body, so that body itself gets zero. If nothing is
    // followed, the cast of null gives null and nothing is subtracted.
    return way(&object) - way(SkyCore::skyViewer->FollowObject());
}

}  // namespace

void SelectionScript::Describe(Engine::ClassBuilder<SelectionScript>& c) {
    c.Field("hudCamera", &SelectionScript::hudCamera);
    c.Field("skyViewer", &SelectionScript::skyViewer);
    c.Field("starsScript", &SelectionScript::starsScript);
    c.Field("captionsScript", &SelectionScript::captionsScript);
}

// The selection

void SelectionScript::SetSelectedObject(SkyObject* object) {
    // This includes null when nothing is selected. Only the event is raised: no sound, no entry in
    // the history.
    if (object == SelectedObject())
        UpdateSelection.Raise();
    else if (object)
        SetSelectedObject(SearchSelectionObject{object}, true);
    else
        SetSelectedObject(std::nullopt, false);
}

void SelectionScript::SetSelectedObject(const Hit& object, bool addToHistory) {
    // Going from A to B makes A the previous object and, if asked for, the last entry of the
    // history. Selecting A again leaves both as they are.
    if (selected_ && (!object || object->Obj != selected_->Obj)) {
        previousSelected_ = selected_->Obj;
        if (addToHistory)
            history_.push_back(*selected_);
    }
    selected_ = object;
    // The sound waits for a previous object, so the very first selection is silent.
    if (object && previousSelected_)
        Audio::PlayOneOfCategory(GetSoundCategory(*object->Obj));
    UpdateSelection.Raise();
}

SkyObjectType SelectionScript::SelectedObjectType() const {
    return selected_ ? selected_->Obj->type() : SkyObjectType::None;
}

int SelectionScript::SelectedId() const {
    return selected_ ? selected_->Obj->id : 0;
}

void SelectionScript::SelectPrevious() {
    if (history_.empty())
        return;
    // This must be a copy, because pop_back() ends the life of the entry that back() refers to.
    const SearchSelectionObject last = history_.back();
    history_.pop_back();
    // With [A, B] in the history and C selected, this selects B and leaves [A]. If C were added
    // here, the next step back would lead to C again instead of A.
    SetSelectedObject(last, false);
}

void SelectionScript::SelectCurrent() {
    // Announces the selection again through the full path, with its sound if there is a previous
    // object. The object is the same, so the history doesn't grow.
    if (selected_)
        SetSelectedObject(Hit(selected_), false);
}

void SelectionScript::RemoveFromHistory(const SkyObject* object) {
    // Drops all entries of the object, which may have been selected several times. The selected
    // and the previous object keep their pointers.
    std::erase_if(history_,
                  [=](const SearchSelectionObject& entry) { return entry.Obj == object; });
}

void SelectionScript::SelectObjectFromSearch(SkyObject* object, const SelectTime& time) {
    // No fade is needed when the clock already shows the wanted moment. In both branches the time
    // is applied before the object, so subscribers of UpdateSelection run after time.Select().
    if (time.TargetJD(object) == Sky::ShownJD()) {
        time.Select(object);
        SetSelectedObject(object);
        return;
    }
    // The lambda holds its own copy of the time, so it may run after this call has returned. The
    // object is held as a bare pointer and must still exist then.
    skyViewer->JumpBehindFade([=, this] {
        time.Select(object);
        SetSelectedObject(object);
    });
}

std::string SelectionScript::GetSoundCategory(SkyObject& object) {
    constexpr int ISS = 25544, Tiangong = 37820;
    switch (object.type()) {
        case SkyObjectType::Planet:
            return "Planets";
        case SkyObjectType::Constellation:
            return "Constellations";
        case SkyObjectType::DeepSpace:
            return "DSO";
        case SkyObjectType::Satellite:
            return object.id == ISS ? "ISS" : object.id == Tiangong ? "Tiangong" : "Satellites";
        case SkyObjectType::Star:
        case SkyObjectType::MeteorShower:
        case SkyObjectType::Asteroid:
        case SkyObjectType::Dwarf:
        case SkyObjectType::Comet:
            return "Stars";
        default:
            return {};
    }
}

// What lies under a finger

bool SelectionScript::Click(const Vector2& position) {
    const Hit hit = FindHit(CameraExtensions::ScreenToScreenCenteredPoint(*hudCamera, position));
    if (!hit)
        return false;
    // An object that isn't available still uses up the click: nothing is selected, but the result
    // is true.
    if (LockObjectManager::IsObjectAvailable(hit->Obj)) {
        // The flag is up just during the call, in which the subscribers of UpdateSelection run and
        // can ask SelectedByClick().
        selectedByClick_ = true;
        SetSelectedObject(hit, true);
        selectedByClick_ = false;
        LaterServices::Current().LogEvent(
            "SelectObject", "Click", TypeName(hit->Obj->type()) + "-" + hit->Obj->tag(), false);
    }
    return true;
}

bool SelectionScript::LeadsSomewhere(const Vector2& position) {
    const Hit hit = FindHit(CameraExtensions::ScreenToScreenCenteredPoint(*hudCamera, position));
    return hit && hit->Obj != SelectedObject() && LockObjectManager::IsObjectAvailable(hit->Obj);
}

SelectionScript::Hit SelectionScript::FindHit(const Vector2& tap) {
    // A caption beats whatever lies below it, even a body hit at its centre.
    if (const Hit caption = CalcNearestCaption(tap))
        return caption;
    Hit best = CalcNearestSolarObject(tap);
    // In the orrery spacecraft, stars and deep sky objects aren't asked at all, and the nearest
    // body counts if it is a planet.
    if (States::isOrreryMode)
        return IsPlanet(best) ? best : std::nullopt;
    TakeNearer(best, CalcNearestMissionObject(tap));
    TakeNearer(best, CalcNearestSatelliteObject(tap));
    if (best)
        return best;
    // There is some star nearly everywhere; whoever aims at a moving moon doesn't mean it.
    Hit nearest = CalcPassedSolarObject(tap);
    // Only the distance decides here: a star 4 pixels away beats a passed moon at 6. On a tie the
    // earlier candidate stays, so the moon comes before the star.
    for (const Hit& other : {CalcNearestStarObject(tap), CalcNearestDeepSkyObject(tap)})
        if (other && (!nearest || other->Distance < nearest->Distance))
            nearest = other;
    return nearest;
}

SelectionScript::Hit SelectionScript::CalcNearestCaption(const Vector2& tap) {
    Hit hit;
    if (!captionsScript)
        return hit;
    for (const auto& [object, caption] : captionsScript->Labels()) {
        const auto* body = dynamic_cast<SolarObject*>(object);
        if (!caption || caption->alpha <= LeastCaptionAlpha || (body && !body->IsSelectable) ||
            (States::isOrreryMode && object->type() != SkyObjectType::Planet))
            continue;
        // With a pixel scale of 2 the margin is 10 pixels, so a caption of 40 by 10 reaches 30 to
        // each side and 15 up and down. The upper bounds are excluded: an offset of 29 hits, 30
        // doesn't.
        const float margin = CaptionMargin * caption->PixelScale();
        const Vector2 reach = caption->Size(false) / 2 + Vector2{margin, margin};
        const Vector2 offset = tap - caption->position;
        if (offset.x >= -reach.x && offset.x < reach.x && offset.y >= -reach.y &&
            offset.y < reach.y) {
            // The loop goes on, so where captions overlap the last one in Labels() wins. Distance
            // and Depth stay 0.
            hit = SearchSelectionObject{object};
        }
    }
    return hit;
}

SelectionScript::Hit SelectionScript::CalcNearestSolarObject(const Vector2& tap) {
    Hit nearest;
    for (SolarObject* body : Objects::Instance().solarObjects)
        if (body->IsSelectable)
            SetIfNear(nearest, *body, tap, BodyMargin);
    return nearest;
}

SelectionScript::Hit SelectionScript::CalcPassedSolarObject(const Vector2& tap) {
    Hit nearest;
    for (SolarObject* body : Objects::Instance().solarObjects)
        if (body->IsSelectable && skyViewer->IsVisible(*body))
            SetIfNear(nearest, *body, tap, PassedBodyMargin, RecentWay(*body));
    return nearest;
}

SelectionScript::Hit SelectionScript::CalcNearestMissionObject(const Vector2& tap) {
    Hit nearest;
    for (Sky::MissionSolarObject* mission : Objects::Instance().missionObjects)
        SetIfNear(nearest, *mission, tap, BodyMargin);
    return nearest;
}

SelectionScript::Hit SelectionScript::CalcNearestSatelliteObject(const Vector2& tap) {
    Hit nearest;
    for (SolarObject* object : Objects::Instance().satellitesObj) {
        auto* satellite = dynamic_cast<Sky::SatelliteSolarObject*>(object);
        // A satellite can't be hit while IsValidTime() denies it for the shown time.
        if (satellite && satellite->IsValidTime())
            SetIfNear(nearest, *satellite, tap, BodyMargin);
    }
    return nearest;
}

void SelectionScript::SetIfNear(Hit& nearest, SkyObject& object, const Vector2& tap, float margin,
                                const Vector3D& way) {
    if (!skyViewer->IsVisible(object) || HiddenByFakeLand(object.position))
        return;
    // The projection takes places relative to the camera, so its position is subtracted first.
    const Vector3D offset = object.position - skyViewer->Position();
    const Vector3D screen = skyViewer->WorldToScreenCenteredPoint(offset);
    // What lies behind the camera has no place on the screen, though the projection still yields x
    // and y.
    if (screen.z <= 0)
        return;
    const auto depth = static_cast<float>(offset.sqrMagnitude());
    const Vector3D before = skyViewer->WorldToScreenCenteredPoint(offset - way);
    // The finger is measured against the path from the earlier place to the present one. If the
    // earlier place was behind the camera, the path shrinks to the present point, as it does when
    // `way` is zero.
    const double toCentre =
        Vector3D::DistanceToSegment({tap.x, tap.y, 1}, screen, before.z > 0 ? before : screen);
    // Counts from the edge of the disc: 30 pixels from the centre of a disc 40 wide leave 10, and
    // anywhere inside it is 0.
    const float distance =
        std::max(0.f, static_cast<float>(toCentre) - skyViewer->PixelSize(object) * 0.5f);
    if (distance > margin * Utils::PixelScale())
        return;
    // A disc below the finger beats what is only near; of two such discs the front one wins.
    const bool isNearer = !nearest || distance < nearest->Distance ||
                          (distance == 0 && nearest->Distance == 0 && depth < nearest->Depth);
    if (isNearer)
        nearest = SearchSelectionObject{&object, distance, depth};
}

SelectionScript::Hit SelectionScript::CalcNearestStarObject(const Vector2& tap) {
    if (!starsScript || !starsScript->IsActive() || !States::isStarsSelectable)
        return {};
    using MathLib::MathEx::Deg2Rad;
    SkyViewerScript& viewer = *skyViewer;
    // The positions of the stars need ZeroPoint() added to that of the camera, unlike those of the
    // bodies in SetIfNear.
    const Vector3D eye = viewer.Position() + viewer.ZeroPoint();
    const float margin = StarMargin * Utils::PixelScale();
    const Vector3D ray =
        MathLib::MathEx::ScreenCenteredToWorldPoint(Vector3D(tap), viewer.Rotation(), viewer.Tan())
            .normalized();
    // The margin as an angle: with a field of view of 60 degrees, a height of 1200 and a margin of
    // 20 it is 1 degree, whose cosine is about 0.99985.
    const double cosine =
        std::cos(viewer.FieldOfView() * Deg2Rad * margin / viewer.UniversalHeight());
    const double halfWidth = Engine::Screen::Width() / 2.0;
    const double halfHeight = Engine::Screen::Height() / 2.0;

    Hit nearest;
    for (int b = 0; b < starsScript->BufferCount(); ++b) {
        const IStarField::StarBuffer buffer = starsScript->Buffer(b);
        // This ends the whole search, not just the turn of one buffer. The first two buffers are
        // exempt from the limit on size.
        if (!buffer.active || (b >= 2 && buffer.scale * buffer.alpha < starsScript->MinRadius()))
            break;
        for (int i = 0; i < buffer.count; ++i) {
            const Vector3D offset = Vector3D(starsScript->GetStarPosition(b, i)) - eye;
            const double along = Vector3D::Dot(offset, ray);
            // Drops stars outside a narrow cone around the finger before the costlier projection.
            // Comparing squares saves a root but loses the sign, so stars behind the camera are
            // sorted out first.
            if (along < 0 || along * along < cosine * cosine * offset.sqrMagnitude())
                continue;
            const Vector3D screen = viewer.WorldToScreenCenteredPoint(offset);
            if (screen.z <= 0 || std::abs(screen.x) >= halfWidth ||
                std::abs(screen.y) >= halfHeight || HiddenByFakeLand(offset))
                continue;
            // Were faint ones as easy to hit, hardly a place of the sky would be free of them.
            const float radius = starsScript->GetStarRadius(b, i);
            // With a pixel scale of 2 a radius of 3 gives a reach of 10, 15 stays 15, and 40 is
            // cut to 20.
            const float reach = std::clamp(radius, FaintStarMargin * Utils::PixelScale(), margin);
            const float toCentre = Vector2::Distance(static_cast<Vector2>(screen), tap);
            const float distance = std::max(0.f, toCentre - radius);
            if (toCentre > reach || (nearest && distance >= nearest->Distance))
                continue;
            // Stars that aren't meant leave `nearest` alone, so they don't block a bright one
            // farther from the finger. The depth puts a star behind any body.
            if (Sky::Star* star = starsScript->GetStar(b, i); star && IsMeant(*star))
                nearest = SearchSelectionObject{star, distance, Farthest};
        }
    }
    return nearest;
}

SelectionScript::Hit SelectionScript::CalcNearestDeepSkyObject(const Vector2& tap) {
    if (!SkyCore::farSky || !States::isStarsSelectable)
        return {};
    const auto hit = SkyCore::farSky->NearestTo(tap, FaintStarMargin * Utils::PixelScale());
    // An object that is faint or below the horizon gives no hit, even right under the finger.
    if (!hit || !IsMeant(*hit->object) || HiddenByFakeLand(hit->object->position))
        return {};
    return SearchSelectionObject{hit->object, hit->distance, Farthest};
}

bool SelectionScript::HiddenByFakeLand(const Vector3D& position) {
    SkyObject* followed = skyViewer->FollowObject();
    // The ground counts while the camera follows a stationary place that is more than one pixel
    // large on the screen.
    if (!SkyObjectExtensions::IsStationar(followed) || skyViewer->PixelSize(*followed) <= 1)
        return false;
    const double jd = Sky::ShownJD();
    const Vector3D up = SkyObjectExtensions::GetLocalRotation(followed, jd) * Vector3D::up;
    // The product of two unit vectors is the sine of the height above the horizon. At 1 degree it
    // is 0.017 and the object is hidden, at 2 degrees it is 0.035 and it is not.
    return Vector3D::Dot(position.normalized(), up) < HorizonSine;
}

}  // namespace Corvane::Kelvara2
