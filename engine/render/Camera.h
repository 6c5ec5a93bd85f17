#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Classes.h"
#include "engine/core/Event.h"
#include "engine/math/Color.h"
#include "engine/math/Matrix4x4.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Ray.h"
#include "engine/math/Rect.h"
#include "engine/render/RenderTarget.h"
#include "engine/scene/Component.h"

namespace Engine {

class Cubemap;
class ViewTransform;

/// What a camera wipes from its rectangle before it draws.
enum class ClearMode { Color, DepthOnly, Nothing };

/// Draws what lies before its node, along z, into a target or the screen. Enabled cameras draw each
/// frame by `Depth`, equal ones in creation order; README.md of this folder lists the steps.
///
/// Pixels count from the lower left corner of the target.
class Camera : public Component {
    ENGINE_CLASS(Camera)

public:
    /// Lower ones draw first.
    float Depth() const { return depth_; }
    void SetDepth(float depth) { depth_ = depth; }
    ClearMode Clear() const { return clear_; }
    void SetClear(ClearMode clear) { clear_ = clear; }
    Color Background() const { return background_; }
    void SetBackground(const Color& color) { background_ = color; }
    /// One bit for each layer that it draws, see `Layers`.
    uint32_t CullingMask() const { return cullingMask_; }
    void SetCullingMask(uint32_t mask) { cullingMask_ = mask; }
    /// The same by their names.
    void SetLayers(std::vector<std::string> names);

    bool Orthographic() const { return orthographic_; }
    void SetOrthographic(bool orthographic) { orthographic_ = orthographic; }
    /// Half the height that it shows, in world units.
    float OrthographicSize() const { return orthographicSize_; }
    void SetOrthographicSize(float size) { orthographicSize_ = size; }
    /// Vertical, in degrees.
    float FieldOfView() const { return fieldOfView_; }
    void SetFieldOfView(float degrees) { fieldOfView_ = degrees; }
    /// Distances in front of the camera; an orthographic one may begin behind itself.
    float Near() const { return near_; }
    void SetNear(float distance) { near_ = distance; }
    float Far() const { return far_; }
    void SetFar(float distance) { far_ = distance; }
    /// Width by height: that of the pixel rectangle until it is set.
    float Aspect() const;
    void SetAspect(float aspect) { aspect_ = aspect; }
    void ResetAspect() { aspect_.reset(); }

    /// Where on the target it draws, 0…1 or in pixels. Parts outside the target are cut off.
    Rect Viewport() const;
    void SetViewport(const Rect& viewport) { viewport_ = viewport; }
    Rect PixelRect() const;
    void SetPixelRect(const Rect& pixels);
    int PixelWidth() const;
    int PixelHeight() const;

    /// None is the screen.
    Ref<RenderTarget> Target() const { return target_; }
    void SetTarget(Ref<RenderTarget> target);
    /// Draws into the colours of one with the depth of another of the same size.
    void SetTargetBuffers(Ref<RenderTarget> colourOf, Ref<RenderTarget> depthOf);

    /// The one that `Main` answers.
    bool IsMain() const { return isMain_; }
    void SetIsMain(bool main) { isMain_ = main; }
    /// Kept for callers; without effect.
    bool Hdr() const { return hdr_; }
    void SetHdr(bool on) { hdr_ = on; }
    bool Msaa() const { return msaa_; }
    void SetMsaa(bool on) { msaa_ = on; }
    bool OcclusionCulling() const { return occlusionCulling_; }
    void SetOcclusionCulling(bool on) { occlusionCulling_ = on; }

    /// For clip depth −1…1. One that is set stays in force until the reset, whatever field of view
    /// or distances are set meanwhile; near and far then only decide what may be seen at all.
    Matrix4x4 ProjectionMatrix() const;
    void SetProjectionMatrix(const Matrix4x4& matrix) { projection_ = matrix; }
    void ResetProjection() { projection_.reset(); }
    /// In this matrix the camera looks along its own −z. The node's scale doesn't count.
    Matrix4x4 WorldToCamera() const;

    /// Pixels, and the distance in front of the camera as z.
    Vector3 WorldToScreenPoint(const Vector3& point) const;
    Vector3 ScreenToWorldPoint(const Vector3& point) const;
    /// 0…1 over the camera's rectangle.
    Vector3 WorldToViewportPoint(const Vector3& point) const;
    Vector3 ViewportToWorldPoint(const Vector3& point) const;
    Vector3 ScreenToViewportPoint(const Vector3& point) const;
    Vector3 ViewportToScreenPoint(const Vector3& point) const;
    /// Begins at the near distance.
    Ray ScreenPointToRay(const Vector3& point) const;

    /// Draws now, also when the camera is disabled, with all hooks. May be called inside a hook of
    /// another camera.
    void Render();
    /// All six faces: reading the cube map with a direction gives what lies there in the world. A
    /// projection that was set keeps its depth; all faces are 90° wide. Into each face the cameras
    /// of `before` draw first, such as one for the sky behind all.
    void RenderToCubemap(Cubemap& cubemap, std::vector<Camera*> before = {});

    /// Raised before any camera looks for what it sees. Whoever makes meshes late does it there.
    static Event<>& BeforeDrawing();

    /// The one that draws now; null outside a pass.
    static Camera* Current();
    /// The first enabled one marked as main; null when there is none.
    static Camera* Main();
    /// Those that draw by themselves, in their order.
    static std::vector<Camera*> Enabled();
    /// One after the other, as in each frame.
    static void RenderEnabled();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class CameraPass;

    // Stands for the camera's own values while it draws a face of a cube map.
    struct Face {
        Quaternion rotation;
        Ref<RenderTarget> target;
    };

    Vector2 TargetSize() const;
    Quaternion ViewRotation() const;
    ViewTransform View() const;

    float depth_ = 0;
    ClearMode clear_ = ClearMode::Color;
    Color background_ = Color::Black;
    uint32_t cullingMask_ = ~0u;
    bool orthographic_ = false;
    float orthographicSize_ = 5;
    float fieldOfView_ = 60;
    float near_ = 0.3f;
    float far_ = 1000;
    std::optional<float> aspect_;
    Rect viewport_{0, 0, 1, 1};
    Ref<RenderTarget> target_;
    Ref<RenderTarget> depthOf_;
    bool isMain_ = false;
    bool hdr_ = false;
    bool msaa_ = false;
    bool occlusionCulling_ = false;
    std::optional<Matrix4x4> projection_;
    std::optional<Face> face_;
};

}  // namespace Engine
