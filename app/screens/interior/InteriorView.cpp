/*
 * Builds the names of a planet's cut layers and keeps them in place. SetProvider subscribes to
 * surface changes; when an interior is shown and has its model, SurfaceChanged lets
 * CreateInterface make a marker, a line and a text for each layer in the database. After that
 * OnLateFrame projects the layers' points to the screen, stacks the names in a column and finds
 * where each name's line meets its layer. The first layer is the centre, and its line sets the
 * direction for all others. Without a surface or layers the frame's work is skipped.
 */
#include "app/screens/interior/InteriorView.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <limits>

#include "app/core/camera/CameraManager.h"
#include "app/core/scene/ICaptions.h"
#include "app/core/scene/SceneLinks.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "app/screens/info/InfoProvider.h"
#include "engine/render/Camera.h"
#include "engine/runtime/Screen.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/numbers/Mathfx.h"
#include "sky/model/IViewer.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/SolarObject.h"
#include "sky/model/database/ObjectsDB.h"
#include "sky/render/surfaces/InteriorSurface.h"
#include "ui/texts/Localization.h"
#include "ui/toolkit/controls/Styles.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Kelvara2 {

using Engine::Quaternion;
using Engine::Vector2;
using Engine::Vector3;
using Interface::UIUtils::MakeStyled;

namespace {

constexpr const char* InteriorMode = "MenuInterior";
constexpr int StepsOfFace = 20;
constexpr float TextDistance = 20;  // points between two names
constexpr float FadeTime = 0.3f;    // seconds
constexpr float WidestView = 0.8f;  // radians between the camera and the opening's middle

/// Radians between two directions; one without length counts as any.
float AngleBetween(const Vector3& a, const Vector3& b) {
    const float lengths = a.Length() * b.Length();
    // Rounding can take the quotient slightly past 1 or -1, where acos would give NaN.
    return lengths > 0 ? std::acos(std::clamp(Vector3::Dot(a, b) / lengths, -1.0f, 1.0f)) : 0;
}

}  // namespace

ENGINE_REGISTER(Corvane::Kelvara2::InteriorView, "InteriorView")
void InteriorView::Describe(Engine::ClassBuilder<InteriorView>& c) {
    c.Field("safeZoneControl", &InteriorView::safeZoneControl);
}

// --- When it exists ---

void InteriorView::SetProvider(InfoProvider& provider) {
    // Set before the subscriptions, because SurfaceChanged dereferences it. The old handlers are
    // dropped, so that a second call doesn't leave two sets.
    infoProvider_ = &provider;
    subscriptions_.clear();
    subscriptions_.push_back(Sky::BaseBody::OnSurfaceChanged().Add(
        [this](Sky::BaseBody* body, const std::string& surface) {
            SurfaceChanged(*body, surface);
        }));
    subscriptions_.push_back(SceneLinks::Current().InfoModeChanged.Add(
        [this](const std::string&, Sky::IInfoObject*) { DestroyInterface(); }));
    const auto readColor = [this] {
        lineColor_ = Styles::Instance().ColorByKey("objectInteriorLine");
    };
    readColor();
    subscriptions_.push_back(Styles::Instance().OnModeChanged.Add(readColor));
}

void InteriorView::SurfaceChanged(Sky::BaseBody& body, const std::string& surfaceName) {
    if (infoProvider_->InfoMode() != InteriorMode) {
        DestroyInterface();
        return;
    }
    if (surfaceName != "Interior" || !body.HasSurface(surfaceName))
        return;
    auto* surface = dynamic_cast<Sky::InteriorSurface*>(body.GetSurface(surfaceName));
    // The planet that was open before may just have closed.
    if (surface && !(surface->IsShown() && surface->HasModel()))
        return;
    // Also reached with null, when the surface is no InteriorSurface: the old names go and
    // InterfaceCreated is raised, but nothing new is built.
    DestroyInterface();
    interiorSurface = surface;
    if (surface)
        CreateInterface();
    InterfaceCreated.Raise();
}

void InteriorView::DestroyInterface() {
    interiorSurface = nullptr;
    // The button needs no entry of its own: it was found below the text's node and goes with it.
    for (Layer& layer : layers)
        for (Engine::Component* part : std::initializer_list<Engine::Component*>{
                 layer.sprite.Get(), layer.line.Get(), layer.text.Get()})
            if (part)
                Engine::Destroy(part->GetNode());
    layers.clear();
}

void InteriorView::OnDestroy() {
    // The handlers hold a plain pointer to this view, so they mustn't outlive it.
    subscriptions_.clear();
}

void InteriorView::CreateInterface() {
    maxTextWidth = 0;
    Sky::SolarObject& body = *interiorSurface->solarObject();
    for (const Sky::InteriorObject& row : Sky::ObjectsDB::GetInteriorObjectsBySolarObject(body)) {
        // Two lookups: for layer 2 of a body named Mars, "interior_Mars_02" in the table "info"
        // gives a key, and that key in "main" gives the title.
        const std::string key =
            Localization::Localize(fmt::format("interior_{0}_0{1}", body.name, row.layer), "info");
        // The first row becomes the core, with a single point on its surface towards −z; later
        // rows get a whole outline. So the rows have to arrive with the core first.
        std::vector<Vector3> points = layers.empty()
                                          ? std::vector{Vector3{0, 0, -row.radius}}
                                          : GeneratePoints(row.radius, row.angle, StepsOfFace);
        layers.push_back(MakeLayer(Localization::Localize(key, "main"), std::move(points)));
        maxTextWidth = std::max(maxTextWidth, layers.back().textWidth);
    }
}

std::vector<Vector3> InteriorView::GeneratePoints(float r, float angle, int count) {
    const Vector3 top{0, r, 0}, side{-r, 0, 0};
    const float step = 180 / float(count);
    std::vector<Vector3> points;
    // The axis around which the pole is swung down the first face. The second face uses the same
    // axis turned the other way.
    const Vector3 down = Quaternion::AngleAxis(angle, Vector3::Up) * side;
    for (int i = 0; i <= count; ++i)
        points.push_back(Quaternion::AngleAxis(step * float(i), down) * top);
    const Vector3 up = Quaternion::AngleAxis(-angle, Vector3::Up) * side;
    // Starts at 1, since the first loop has already added the south pole. With 20 steps of 9
    // degrees that makes 21 + 20 = 41 points, and the last one closes the outline at the north
    // pole.
    for (int i = 1; i <= count; ++i)
        points.push_back(Quaternion::AngleAxis(180 - step * float(i), up) * top);
    return points;
}

InteriorView::Layer InteriorView::MakeLayer(const std::string& title, std::vector<Vector3> points) {
    Layer layer;
    layer.points = std::move(points);
    layer.sprite = MakeStyled<Interface::Sprite>("Templates/InteriorSprite");
    layer.sprite->GetNode()->SetParent(GetNode(), false);
    layer.line = MakeStyled<InteriorLine>("Templates/InteriorLine");
    layer.line->GetNode()->SetParent(GetNode(), false);

    layer.text = MakeStyled<Interface::SpriteText>("Templates/InteriorText");
    layer.button = layer.text->GetNode()->GetInChildren<Interface::Button>(true);
    // The owner's click has to be set before the layers are made: a button created without it gets
    // no handler later.
    if (OwnerButtonClick && layer.button)
        layer.button->OnButtonClick.Set(
            [this](Interface::Button&) { OwnerButtonClick(InteriorMode); });
    layer.text->GetNode()->SetParent(TextParent().GetNode(), false);
    layer.text->SetText(title);
    layer.textWidth = layer.text->GetTextWidth(title);

    layer.SetVisibility(false);
    // Writes the starting alpha at once; otherwise the parts would show with that of their
    // templates until the next late frame.
    layer.UpdateVisibility(lineColor_);
    return layer;
}

// --- Each frame ---

void InteriorView::OnLateFrame() {
    if (!interiorSurface || layers.empty())
        return;
    // At most a third of the screen, in points: 1200 pixels at a scale of 2 allow 200, even when
    // the longest name needs 260.
    const float width = std::min(float(Engine::Screen::Width()) / (3 * PixelScale()), maxTextWidth);
    Layer& first = layers.front();
    const Vector2 names = PlaceOfNames(width);
    for (Layer& layer : layers)
        layer.text->BorderMax.x = names.x;
    // Only the first name is placed from `names.y`; the others count upwards from it. Borders must
    // be set before PlaceText, which lays the name out with them.
    first.text->BorderMin.y = names.y;
    const Vector2 firstEnd = PlaceText(first, width);
    UpdateCenterPoint(first, firstEnd);
    // All lines run side by side.
    const Vector2 direction = (first.point - firstEnd) * 100;

    bool visible = !isCovered_ && IsInView();
    for (size_t i = 1; i < layers.size(); ++i) {
        layers[i].text->BorderMin.y = layers[i - 1].text->BorderMin.y + TextDistance;
        const Vector2 end = PlaceText(layers[i], width);
        // UpdatePoint stands before the `&&` so that it runs for every layer. The other way round,
        // the first miss would leave the markers of the later layers where they were. One miss
        // hides all names.
        visible = UpdatePoint(layers[i], end, end + direction) && visible;
    }
    for (Layer& layer : layers) {
        layer.SetVisibility(visible);
        layer.UpdateVisibility(lineColor_);
        if (visible && SkyCore::selection->captionsScript)
            SkyCore::selection->captionsScript->KeepClear(layer.text->position, layer.text->size);
    }
}

bool InteriorView::IsInView() const {
    const Vector3 eye =
        interiorSurface->InverseTransformPoint(Sky::SkyCoreBase::Viewer()->Position());
    const Vector3 front = layers.front().points.front();
    const float size = interiorSurface->baseBody->bodyObject->PixelSize();
    const Engine::Camera& camera = *SkyCore::skyViewer->cameraManager->lens.MainCamera;
    // The sideways angle ignores height and the vertical one ignores x, so each has its own limit
    // of 0.8, about 46 degrees. An eye 50 degrees to the side hides the names even at the right
    // height.
    return AngleBetween({eye.x, 0, eye.z}, {front.x, 0, front.z}) < WidestView &&
           AngleBetween({0, eye.y, eye.z}, {0, front.y, front.z}) < WidestView &&
           size < float(camera.PixelHeight()) && size < float(camera.PixelWidth());
}

/// How far the names stand from the side of the screen, and above its middle, in points: beside the
/// planet or, where there is no room, in the corner above it. For the size that a planet has when
/// it opens.
Vector2 InteriorView::PlaceOfNames(float width) const {
    constexpr float PlanetSize = 0.72f;  // of the screen's shorter side
    constexpr float Air = 10, Bar = 44;
    // What stands at that side: the panel's slider in landscape, the clock's control half way up.
    constexpr float Slider = 42, Control = 58;
    const Vector2 screen = Size(true);
    const float radius = PlanetSize / 2 * std::min(screen.x, screen.y);
    const float height = TextDistance * float(layers.size());
    const float slider = screen.x > screen.y ? Slider : 0;
    // In 800 by 400 points with names 120 wide, the radius is 0.36 * 400 = 144 and the room is 400
    // - 42 - 58 - 120 - 10 = 170, so the names stand beside the planet, centred on its middle.
    if (screen.x / 2 - slider - Control - width - Air > radius)
        return {slider + Control, -height / 2};
    const float side = slider + Air;
    // How far from the planet's middle the names end; the circle's height there is the least they
    // need. In 400 by 800 points with names 120 wide that is 200 - 10 - 120 - 10 = 60, and
    // sqrt(144² - 60²) + 10 gives about 141. The clamp keeps the root's argument from going below
    // 0.
    const float beside = std::clamp(screen.x / 2 - side - width - Air, 0.0f, radius);
    return {side, std::min(std::sqrt(radius * radius - beside * beside) + Air,
                           screen.y / 2 - Bar - Air - height)};
}

Vector2 InteriorView::PlaceText(Layer& layer, float width) {
    layer.text->DesignSize.x = width;
    // Laid out right away, as the position and size read below must be those of this frame.
    layer.text->Layout(&TextParent());
    const Control& label = layer.button ? static_cast<Control&>(*layer.button) : *layer.text;
    return label.position - Vector2{label.size.x / 2, 0};
}

void InteriorView::UpdateCenterPoint(Layer& layer, const Vector2& end) {
    layer.point = interiorSurface->LocalPointToScreenCentered(layer.points.front());
    PlaceMarker(layer, end);
}

bool InteriorView::UpdatePoint(Layer& layer, const Vector2& end, const Vector2& far) {
    float best = std::numeric_limits<float>::max();
    // Of unit length, so that the cross product below is a distance in pixels.
    const Vector2 way = (far - end).Normalized();
    // The lines may pass a small core on both sides: then its name points at the edge next to one.
    float aside = TextDistance * PixelScale();
    Vector2 edge, before = interiorSurface->LocalPointToScreenCentered(layer.points.front());
    for (size_t i = 1; i < layer.points.size(); ++i) {
        const Vector2 next = interiorSurface->LocalPointToScreenCentered(layer.points[i]);
        Vector2 crossing;
        if (MathLib::Mathfx::LineIntersection(before, next, end, far, crossing) &&
            (crossing - end).Length() < best) {
            // The line usually cuts an outline more than once; the crossing nearest to the name
            // wins.
            best = (crossing - end).Length();
            layer.point = crossing;
        }
        const Vector2 from = next - end;
        // Distance of the outline's point from the line: for a way of (1, 0) and a point at (50,
        // -7) from the end it is 7. Starting at index 1 skips nothing, because the outline's last
        // point equals its first.
        if (const float off = std::abs(way.x * from.y - way.y * from.x); off < aside) {
            aside = off;
            edge = next;
        }
        before = next;
    }
    const bool isBeside = aside < TextDistance * PixelScale();
    // A real crossing takes precedence; the edge serves only when there is none. With neither, the
    // point keeps its earlier value and the answer is false.
    if (best == std::numeric_limits<float>::max() && isBeside)
        layer.point = edge;
    PlaceMarker(layer, end);
    return isBeside || best < std::numeric_limits<float>::max();
}

void InteriorView::PlaceMarker(Layer& layer, const Vector2& end) {
    const Vector2 shift = (layer.point - position) / PixelScale();
    // Opposite borders move the marker without resizing it: a shift of 30 is 30 on one side and
    // -30 on the other.
    layer.sprite->BorderMin = shift;
    layer.sprite->BorderMax = -shift;
    layer.sprite->Layout(this);
    const Vector3 origin = layer.line->GetNode()->Position(),
                  from = layer.sprite->GetNode()->Position();
    // The line draws in its own node's space, so that node's position is taken off both ends.
    layer.line->DrawLine({from.x - origin.x, from.y - origin.y, 0},
                         {end.x - origin.x, end.y - origin.y, 0});
}

// --- Fading ---

void InteriorView::Layer::SetVisibility(bool show) {
    const float target = show ? 1 : 0;
    // Nobody taps what can't be seen.
    if (button)
        button->SetMouseControl(show);
    // Called every frame, so an unconditional start would begin the fade anew each time and never
    // finish it. Starting from the current value avoids a jump when the direction changes halfway.
    if (visibilityAnimation.target != target)
        visibilityAnimation.StartAnimation(target, visibilityAnimation.Current(),
                                           MathLib::Curve::NonLinear, FadeTime);
}

void InteriorView::Layer::UpdateVisibility(const Engine::Color& lineColor) {
    const float value = visibilityAnimation.Update(Engine::Time::Delta());
    sprite->alpha = value;
    text->alpha = value;
    // Multiplied, so that the style's own transparency survives: an alpha of 0.5 at half the fade
    // gives 0.25.
    line->LineMaterial().SetMainColor(lineColor.WithAlpha(lineColor.a * value));
}

}  // namespace Corvane::Kelvara2
