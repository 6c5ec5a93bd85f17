/*
 * Holds the settings of cameras, turns points between world, viewport and pixels, and starts the
 * drawing. Enabled cameras stand in one list, which the camera step of each frame goes through by
 * depth; the drawing itself is done by a CameraPass made for each call of Render. While a face of
 * a cube map is drawn, face_ takes the place of the camera's target, rotation, viewport and field
 * of view, so code here must ask the methods and not the fields.
 */
#include "engine/render/Camera.h"

#include <algorithm>

#include "engine/core/Errors.h"
#include "engine/render/CameraPass.h"
#include "engine/render/CardState.h"
#include "engine/render/Cubemap.h"
#include "engine/render/SeenFrames.h"
#include "engine/render/ViewTransform.h"
#include "engine/runtime/Runtime.h"
#include "engine/runtime/Screen.h"
#include "engine/scene/Layers.h"

namespace Engine {

ENGINE_REGISTER(Camera, "Camera")

void Camera::Describe(ClassBuilder<Camera>& c) {
    c.Field("depth", &Camera::depth_)
        .Field("clear", &Camera::clear_)
        .Field("background", &Camera::background_)
        .Field("cullingMask", &Camera::cullingMask_)
        .Field("layers", &Camera::SetLayers)
        .Field("orthographic", &Camera::orthographic_)
        .Field("orthographicSize", &Camera::orthographicSize_)
        .Field("fieldOfView", &Camera::fieldOfView_)
        .Field("near", &Camera::near_)
        .Field("far", &Camera::far_)
        .Field("viewport", &Camera::viewport_)
        .Field("isMain", &Camera::isMain_);
}

namespace {

std::vector<Camera*>& List() {
    static std::vector<Camera*>& list = *new std::vector<Camera*>;
    return list;
}

// SeenFrames::Begin comes first, as the passes ask SeenFrames whether to draw at all.
[[maybe_unused]] const bool Joined = Runtime::AtStep(FrameStep::Cameras, [] {
    SeenFrames::Begin();
    Camera::RenderEnabled();
});

}  // namespace

void Camera::OnEnable() {
    List().push_back(this);
}

void Camera::OnDisable() {
    std::erase(List(), this);
}

std::vector<Camera*> Camera::Enabled() {
    std::vector<Camera*> cameras = List();  // Hooks may change the list while these draw.
    // The id settles equal depths. Without it their order could change from frame to frame, as
    // this sort isn't stable.
    std::ranges::sort(cameras, [](const Camera* a, const Camera* b) {
        return a->depth_ != b->depth_ ? a->depth_ < b->depth_ : a->InstanceId() < b->InstanceId();
    });
    return cameras;
}

void Camera::RenderEnabled() {
    for (Camera* camera : Enabled()) {
        if (camera->IsActiveAndEnabled())  // Hooks of the ones before may have switched it off.
            camera->Render();
    }
}

Event<>& Camera::BeforeDrawing() {
    static Event<>& event = *new Event<>;  // Static objects of other files use it.
    return event;
}

Camera* Camera::Current() {
    return CameraPass::Current();
}

Camera* Camera::Main() {
    const auto& cameras = List();
    // The list is in the order of enabling, not of depth: a main camera that is switched off and
    // on again goes behind the others.
    const auto main = std::ranges::find_if(cameras, &Camera::isMain_);
    return main == cameras.end() ? nullptr : *main;
}

void Camera::SetLayers(std::vector<std::string> names) {
    // The names replace the mask and don't add to it; with no names the camera draws no layer.
    cullingMask_ = 0;
    for (const std::string& name : names) {
        if (!Layers::Mask(name))
            throw ArgumentError("there is no layer \"" + name + "\"");
        cullingMask_ |= Layers::Mask(name);
    }
}

void Camera::SetTarget(Ref<RenderTarget> target) {
    // This also drops a depth buffer that was borrowed from another target before.
    SetTargetBuffers(std::move(target), nullptr);
}

void Camera::SetTargetBuffers(Ref<RenderTarget> colourOf, Ref<RenderTarget> depthOf) {
    target_ = std::move(colourOf);
    depthOf_ = std::move(depthOf);
}

Vector2 Camera::TargetSize() const {
    const RenderTarget* target = face_ ? face_->target.Get() : target_.Get();
    if (target)
        return {static_cast<float>(target->Width()), static_cast<float>(target->Height())};
    return {static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())};
}

Rect Camera::Viewport() const {
    return face_ ? Rect{0, 0, 1, 1} : viewport_;
}

Rect Camera::PixelRect() const {
    // Edges lie on whole pixels, so that neighbours neither overlap nor leave a gap.
    const Vector2 size = TargetSize();
    const Rect part = Viewport();
    // On a target 101 wide, two halves meet at 50.5. Both round that edge to 50, so they are 50
    // and 51 wide. Rounding widths instead could leave a gap.
    return Rect::MinMax(std::nearbyint(part.xMin() * size.x), std::nearbyint(part.yMin() * size.y),
                        std::nearbyint(part.xMax() * size.x), std::nearbyint(part.yMax() * size.y));
}

void Camera::SetPixelRect(const Rect& pixels) {
    // Shares of the present target are stored, so a target must be set before this. When its size
    // changes later, the pixels change with it.
    const Vector2 size = TargetSize();
    viewport_ = {pixels.x / size.x, pixels.y / size.y, pixels.width / size.x,
                 pixels.height / size.y};
}

int Camera::PixelWidth() const {
    return static_cast<int>(PixelRect().width);
}

int Camera::PixelHeight() const {
    return static_cast<int>(PixelRect().height);
}

float Camera::Aspect() const {
    if (aspect_ && !face_)
        return *aspect_;
    const Rect pixels = PixelRect();
    // An empty rectangle gives 1, which keeps the projection free of a division by zero.
    return pixels.width > 0 && pixels.height > 0 ? pixels.width / pixels.height : 1;
}

Matrix4x4 Camera::ProjectionMatrix() const {
    if (face_) {
        // Square and 90° wide, with the depth that the camera has otherwise.
        Matrix4x4 matrix = projection_.value_or(Matrix4x4::Perspective(90, 1, near_, far_));
        // At 90° the scale is 1 / tan 45° = 1 both ways. Only the first two rows are replaced, so
        // the depth of a projection that was set, in the other two, stays.
        matrix.SetRow(0, {1, 0, 0, 0});
        matrix.SetRow(1, {0, 1, 0, 0});
        return matrix;
    }
    if (projection_)
        return *projection_;
    if (!orthographic_)
        return Matrix4x4::Perspective(fieldOfView_, Aspect(), near_, far_);
    // Half the width: a size of 5 at an aspect of 1.6 shows from −8 to 8.
    const float width = orthographicSize_ * Aspect();
    return Matrix4x4::Ortho(-width, width, -orthographicSize_, orthographicSize_, near_, far_);
}

Quaternion Camera::ViewRotation() const {
    return face_ ? face_->rotation : GetNode()->Rotation();
}

Matrix4x4 Camera::WorldToCamera() const {
    Matrix4x4 matrix =
        Matrix4x4::TRS(GetNode()->Position(), ViewRotation(), Vector3::One).Inverse();
    const Vector4 forward = matrix.Row(2);
    // The node looks along its +z, OpenGL along −z. A point 3 units ahead thus gets z = −3.
    matrix.SetRow(2, forward * -1);
    return matrix;
}

ViewTransform Camera::View() const {
    // Made anew for each call, so it can't lag behind the node. It starts from the precise
    // position, unlike WorldToCamera.
    return ViewTransform(GetNode()->PrecisePosition(), ViewRotation(), ProjectionMatrix());
}

Vector3 Camera::WorldToViewportPoint(const Vector3& point) const {
    return View().ToViewport({point.x, point.y, point.z});
}

Vector3 Camera::ViewportToWorldPoint(const Vector3& point) const {
    const DoubleVector world = View().FromViewport(point.x, point.y, point.z);
    return {static_cast<float>(world.x), static_cast<float>(world.y), static_cast<float>(world.z)};
}

Vector3 Camera::ScreenToViewportPoint(const Vector3& point) const {
    const Rect pixels = PixelRect();
    // In a rectangle that begins at 100 and is 200 wide, pixel 150 becomes 0.25. The distance in z
    // passes through unchanged.
    return {(point.x - pixels.x) / pixels.width, (point.y - pixels.y) / pixels.height, point.z};
}

Vector3 Camera::ViewportToScreenPoint(const Vector3& point) const {
    const Rect pixels = PixelRect();
    return {pixels.x + point.x * pixels.width, pixels.y + point.y * pixels.height, point.z};
}

Vector3 Camera::WorldToScreenPoint(const Vector3& point) const {
    return ViewportToScreenPoint(WorldToViewportPoint(point));
}

Vector3 Camera::ScreenToWorldPoint(const Vector3& point) const {
    return ViewportToWorldPoint(ScreenToViewportPoint(point));
}

Ray Camera::ScreenPointToRay(const Vector3& point) const {
    const Vector3 place = ScreenToViewportPoint(point);
    const ViewTransform view = View();
    const DoubleVector from = view.FromViewport(place.x, place.y, near_);
    // A second point one unit deeper gives the direction for perspective and orthographic cameras
    // alike. The difference is taken in double before it is narrowed, so that places far from the
    // origin don't spoil it.
    const DoubleVector to = view.FromViewport(place.x, place.y, near_ + 1.0);
    return {{static_cast<float>(from.x), static_cast<float>(from.y), static_cast<float>(from.z)},
            Vector3{static_cast<float>(to.x - from.x), static_cast<float>(to.y - from.y),
                    static_cast<float>(to.z - from.z)}
                .Normalized()};
}

void Camera::Render() {
    CameraPass(*this).Run();
}

void Camera::RenderToCubemap(Cubemap& cubemap, std::vector<Camera*> before) {
    // This camera comes last and so draws over what the others left in the same face.
    before.push_back(this);
    // Direction and upper edge of each face, in the order and position that OpenGL gives them.
    constexpr Vector3 Faces[][2] = {{{1, 0, 0}, {0, 1, 0}},  {{-1, 0, 0}, {0, 1, 0}},
                                    {{0, 1, 0}, {0, 0, -1}}, {{0, -1, 0}, {0, 0, 1}},
                                    {{0, 0, 1}, {0, 1, 0}},  {{0, 0, -1}, {0, 1, 0}}};
    // One picture serves all six faces, so TakeFace has to take each before the next is drawn.
    const Ref<RenderTarget> picture =
        RenderTarget::Temporary(cubemap.Width(), cubemap.Height(), 24, cubemap.TargetFormat());
    for (int i = 0; i < 6; ++i) {
        for (Camera* camera : before) {
            camera->face_ = Face{Quaternion::LookRotation(Faces[i][0], Faces[i][1]), picture};
            camera->Render();
            // Must follow each drawing, or the camera would go on drawing into this picture with
            // the rotation of the face.
            camera->face_.reset();
        }
        cubemap.TakeFace(i, *picture);
    }
    RenderTarget::Release(picture);
    cubemap.FacesChanged();
}

}  // namespace Engine
