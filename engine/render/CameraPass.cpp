/*
 * Draws one camera once. Run notes the active target and the painter's surroundings, lets Draw
 * work and puts them back, so passes can nest. Draw finds the visible renderers, opens the target,
 * makes sorted items of them, draws these and hands the picture to the image hooks. Hooks run
 * between these steps and may change things, so later steps read meshes and materials afresh, and
 * UseTarget restores target_ after a hook.
 */
#include "engine/render/CameraPass.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/render/DrawCosts.h"
#include "engine/render/Graphics.h"
#include "engine/render/Immediate.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Painter.h"
#include "engine/render/RendererList.h"
#include "engine/render/SeenFrames.h"
#include "engine/runtime/FrameTimes.h"
#include "engine/scene/Life.h"

namespace Engine {

namespace {

// From the next queue on, order decides what covers what.
constexpr int LastUnsortedQueue = 2500;

// Depths that an orthographic camera tells apart, for one unit.
constexpr double DepthSteps = 1024;

// Bounds from here on hold everything.
constexpr float Endless = 1e37f;

// The edges of a pixel rectangle are whole numbers already, so the casts cut nothing off.
CardState::Area ToArea(const Rect& pixels) {
    return {static_cast<int>(pixels.x), static_cast<int>(pixels.y), static_cast<int>(pixels.width),
            static_cast<int>(pixels.height)};
}

// Areas that only touch don't overlap: one from 0 to 100 and one that begins at 100 share no
// pixel.
bool Overlap(const CardState::Area& a, const CardState::Area& b) {
    return a.width > 0 && a.height > 0 && a.x < b.x + b.width && b.x < a.x + a.width &&
           a.y < b.y + b.height && b.y < a.y + a.height;
}

}  // namespace

// Kept from pass to pass, so that a steady frame takes no memory.
std::vector<CameraPass::Lists>& CameraPass::SpareLists() {
    static std::vector<Lists>& spare = *new std::vector<Lists>;
    return spare;
}

CameraPass::CameraPass(Camera& camera) : camera_(camera) {
    // A pass within another finds the lists of the outer one gone and takes or makes its own.
    if (!SpareLists().empty()) {
        lists_ = std::move(SpareLists().back());
        SpareLists().pop_back();
    }
}

CameraPass::~CameraPass() {
    // Clearing keeps the memory of the vectors for the next pass, but no pointers to renderers or
    // materials of this one.
    lists_.visible.clear();
    lists_.items.clear();
    SpareLists().push_back(std::move(lists_));
}

void CameraPass::Run() {
    const ActiveTarget::State target = ActiveTarget::Get();
    const Painter::Surroundings surroundings = Painter::Current();
    // Current answers the inner camera until this pass ends, then the outer one again.
    outer_ = std::exchange(current_, this);
    Draw();
    current_ = outer_;
    Painter::Current() = surroundings;
    ActiveTarget::Set(target);
}

void CameraPass::Draw() {
    // These hooks come before the rectangle and the view are read, so they may still move or
    // change the camera.
    for (Component* component : Hooked(Hook::PreCull))
        Life::Guard(*component, "OnPreCull", [&] { component->OnPreCull(camera_); });
    Camera::BeforeDrawing().Raise();
    area_ = ToArea(camera_.PixelRect());
    // A camera wholly beside its target ends here: of its hooks only OnPreCull has run, and view_
    // stays empty.
    if (!Overlap(area_, ActiveTarget::WholeOf(TargetOfCamera().colour.Get())))
        return;
    view_.emplace(camera_.View());
    ++Graphics::FrameWork().cameras;

    {
        const FrameTimes::Scope time(FrameTimes::Culling);
        FindVisible();
        CallWillRender();
    }
    OpenTarget();
    // Lives to the end of Draw, and so also through the hooks after drawing.
    const Immediate::Matrices matrices(camera_.WorldToCamera(), camera_.ProjectionMatrix());
    CallPreRender();
    // Comes after the hooks, so that meshes and materials they changed count in this picture.
    // Renderers that they add wait for the next pass, as the visible ones are fixed by now.
    CollectItems();
    DrawItems();
    for (Component* component : Hooked(Hook::PostRender)) {
        Life::Guard(*component, "OnPostRender", [&] { component->OnPostRender(camera_); });
        UseTarget();
    }
    CallImageHooks();
}

std::vector<Component*> CameraPass::Hooked(Hook hook) const {
    // A list of its own, so that a hook may add or remove components while the caller goes through
    // it.
    std::vector<Component*> hooked;
    for (Component* component : camera_.GetNode()->Components()) {
        if (component->Overrides(hook) && component->IsActiveAndEnabled())
            hooked.push_back(component);
    }
    return hooked;
}

void CameraPass::FindVisible() {
    const uint32_t mask = camera_.CullingMask();
    for (MeshRenderer* renderer : RendererList::InTreeOrder()) {
        // The mask has one bit for each layer: layer 5 is drawn when bit 5 is set. This cheap test
        // spares the bounds of other layers.
        if (mask >> renderer->GetNode()->Layer() & 1 && Sees(*renderer))
            lists_.visible.push_back(renderer);
    }
}

bool CameraPass::Sees(const MeshRenderer& renderer) const {
    const Mesh* mesh = renderer.GetMesh();
    // NeverCull skips the test of the bounds, but without a mesh there is nothing to see in either
    // case.
    if (!mesh || renderer.NeverCull)
        return mesh;
    const Bounds bounds = mesh->Bounds();
    const Vector3& e = bounds.extents;
    // Written this way round, NaN is visible too.
    if (!(e.x < Endless && e.y < Endless && e.z < Endless))
        return true;
    const Node& node = *renderer.GetNode();
    const Matrix4x4 m = node.LocalToWorld();
    const Vector3 middle = m.TransformVector(bounds.center);
    // The way from the camera is taken in double from precise positions, and only the small offset
    // of the mesh's middle is added in float. Far from the origin, float positions would be too
    // coarse.
    std::array<double, 3> way = view_->FromCamera(node.PrecisePosition());
    way[0] += middle.x;
    way[1] += middle.y;
    way[2] += middle.z;
    // Half the size, along one world axis, of the box around the turned mesh box. Extents of 1
    // turned by 45° about z reach 0.71 + 0.71 = 1.41 along x. Absolute values keep the parts from
    // cancelling out.
    const auto reach = [&](double x, double y, double z) {
        return std::abs(x) * e.x + std::abs(y) * e.y + std::abs(z) * e.z;
    };
    return view_->Sees(
        way, {reach(m.m00, m.m01, m.m02), reach(m.m10, m.m11, m.m12), reach(m.m20, m.m21, m.m22)},
        camera_.Near(), camera_.Far());
}

void CameraPass::CallWillRender() {
    for (const MeshRenderer* renderer : lists_.visible) {
        // A hook may change this very list.
        const auto& components = renderer->GetNode()->Components();
        for (size_t i = 0; i < components.size(); ++i) {
            Component* component = components[i];
            if (component->Overrides(Hook::WillRender) && component->IsActiveAndEnabled())
                Life::Guard(*component, "OnWillRender", [&] { component->OnWillRender(camera_); });
        }
    }
}

void CameraPass::OpenTarget() {
    target_ = TargetOfCamera();
    // Image hooks need a picture to read, so the camera then draws into a temporary one of the
    // size of its rectangle instead of its target. CallImageHooks brings the result back.
    if (!Hooked(Hook::RenderImage).empty()) {
        const RenderFormat format =
            target_.colour ? target_.colour->Format() : RenderFormat::Default;
        image_ = RenderTarget::Temporary(area_.width, area_.height, 24, format);
        // What the camera doesn't wipe, it draws upon.
        if (camera_.Clear() != ClearMode::Color)
            ActiveTarget::Copy(target_, *image_);
        // The picture begins at 0, 0, wherever the camera's rectangle lies on the target.
        target_ = {image_, nullptr, ActiveTarget::WholeOf(image_.Get())};
    }
    UseTarget();
    if (!SeenFrames::Drawing() || camera_.Clear() == ClearMode::Nothing)
        return;
    const Color background = camera_.Background();
    // UseTarget only noted the target; the card must know it before the clearing.
    ActiveTarget::Bind();
    // Only the camera's own rectangle is wiped, so neighbours on the same target stay. Null leaves
    // the colours as they are.
    CardState::Current()->Clear(target_.viewport,
                                camera_.Clear() == ClearMode::Color ? &background : nullptr, true);
}

void CameraPass::UseTarget() {
    ActiveTarget::Set(target_);
    Painter::Surroundings& surroundings = Painter::Current();
    surroundings.worldToView = camera_.WorldToCamera();
    surroundings.cameraPosition = view_->Position();
    const Light* light = Light::First();
    // The −z of the light's node, against the way it faces. Without a light, white along the
    // world's −z stands in.
    surroundings.lightDirection =
        light ? light->GetNode()->Rotation() * Vector3{0, 0, -1} : Vector3{0, 0, -1};
    surroundings.lightColor = light ? light->Color * light->Intensity : Color::White;
}

ActiveTarget::State CameraPass::TargetOfCamera() const {
    // A face of a cube map goes before the camera's own target and uses the depth of its own
    // picture.
    if (camera_.face_)
        return {camera_.face_->target, nullptr, area_};
    return {camera_.target_, camera_.depthOf_, area_};
}

void CameraPass::CallPreRender() {
    for (Component* component : Hooked(Hook::PreRender)) {
        Life::Guard(*component, "OnPreRender", [&] { component->OnPreRender(camera_); });
        // A viewport that the hook chose for this target stays.
        const ActiveTarget::State& now = ActiveTarget::Get();
        // A viewport chosen for some other target says nothing about this one and is dropped.
        // UseTarget then sets a state without the mark, so each hook is judged by its own choice.
        if (now.viewportChosen && now.colour == target_.colour)
            target_.viewport = now.viewport;
        UseTarget();
    }
}

void CameraPass::CollectItems() {
    for (size_t place = 0; place < lists_.visible.size(); ++place) {
        const MeshRenderer& renderer = *lists_.visible[place];
        // Asked again, since a hook may have switched the renderer off or taken its mesh after it
        // was found visible.
        Mesh* mesh = renderer.IsActiveAndEnabled() ? renderer.GetMesh() : nullptr;
        if (!mesh || mesh->SubMeshCount() == 0)
            continue;
        const Node* node = renderer.GetNode();
        const auto way = view_->FromCamera(node->PrecisePosition());
        // Orthographic depths are rounded to 1/1024, so that 2 and 2.0001 both give 2048 and the
        // order in the tree decides, not a rounding error. For perspective the squared distance
        // will do, as it is only compared.
        const double depth = camera_.Orthographic()
                                 ? std::floor(view_->DepthOf(way) * DepthSteps + 0.5)
                                 : way[0] * way[0] + way[1] * way[1] + way[2] * way[2];
        const auto& materials = renderer.SharedMaterials();
        for (size_t slot = 0; slot < materials.size(); ++slot) {
            Material* material = materials[slot].Get();
            if (!material)
                continue;
            const int queue = material->QueueInUse();
            // Up to the last unsorted queue the depth is 0, which leaves the order to the tree.
            // Materials beyond the last part of the mesh draw that part again: three materials on
            // two parts draw parts 0, 1 and 1.
            lists_.items.push_back({queue, queue > LastUnsortedQueue ? depth : 0,
                                    static_cast<int>(place), static_cast<int>(slot),
                                    std::min(static_cast<int>(slot), mesh->SubMeshCount() - 1),
                                    renderer.Coarseness, mesh, material, node});
        }
    }
    // By queue, then from far to near, then by tree and slot. No two items share both place and
    // slot, so the result is the same each time.
    std::ranges::sort(lists_.items, [](const Item& a, const Item& b) {
        if (a.queue != b.queue)
            return a.queue < b.queue;
        if (a.depth != b.depth)
            return a.depth > b.depth;
        return a.place != b.place ? a.place < b.place : a.slot < b.slot;
    });
}

void CameraPass::DrawItems() {
    if (!SeenFrames::Drawing())
        return;
    // Goes by runs of neighbours with equal coarseness, so the sorted order holds. Items of 1, 1,
    // 2, 2, 1 make three runs, and the middle one shares a small picture.
    for (auto first = lists_.items.begin(); first != lists_.items.end();) {
        const auto next = std::find_if(first, lists_.items.end(), [&](const Item& item) {
            return item.coarseness != first->coarseness;
        });
        if (first->coarseness > 1)
            DrawCoarsely({first, next});
        else
            std::for_each(first, next, [this](const Item& item) { DrawItem(item); });
        first = next;
    }
}

void CameraPass::DrawItem(const Item& item) {
    const Matrix4x4 m = item.node->LocalToWorld();
    const Vector3 x{m.m00, m.m10, m.m20}, y{m.m01, m.m11, m.m21}, z{m.m02, m.m12, m.m22};
    // Negative when the node mirrors, such as with a scale of −1 along one axis, which turns the
    // winding of its triangles round. Set for each item, as the card keeps the value of the one
    // before.
    CardState::Current()->SetMirrored(Vector3::Dot(Vector3::Cross(x, y), z) < 0);
    const DrawCosts::Scope costs(*item.material, item.node->Name());
    Painter::Draw(*item.mesh, item.subMesh, *item.material,
                  {view_->ObjectToClip(*item.node), item.node});
}

void CameraPass::DrawCoarsely(std::span<const Item> items) {
    const int n = items.front().coarseness;
    // Rounded up, so that a thin viewport never gives a size of 0: 101 pixels at a coarseness of 2
    // make 51.
    const Ref<RenderTarget> small = RenderTarget::Temporary((target_.viewport.width + n - 1) / n,
                                                            (target_.viewport.height + n - 1) / n);
    ActiveTarget::Set({small, nullptr, ActiveTarget::WholeOf(small.Get())});
    ActiveTarget::Bind();
    CardState::Current()->Clear(ActiveTarget::Get().viewport, &Color::Clear, false);
    for (const Item& item : items)
        DrawItem(item);
    // Back to the pass's target before the small picture is laid over it.
    ActiveTarget::Set(target_);
    Material& copy = Painter::CopyMaterial();
    copy.SetMainTexture(small);
    Painter::DrawOverTarget(copy, Painter::AddingPass);
    // This material is shared, so it must not keep a picture that is released next.
    copy.SetMainTexture(nullptr);
    RenderTarget::Release(small);
}

void CameraPass::CallImageHooks() {
    // Set only when there were image hooks as the target was opened. Ones switched on since then
    // wait for the next pass.
    if (!image_)
        return;
    const ActiveTarget::State destination = TargetOfCamera();
    const std::vector<Component*> hooks = Hooked(Hook::RenderImage);
    // The picture still has to reach the target, though no hook is left to bring it there.
    if (hooks.empty()) {  // Switched off meanwhile
        const ActiveTarget::ImageArea area(destination.colour.Get(), area_);
        RenderTarget::Blit(image_.Get(), destination.colour.Get());
        RenderTarget::Release(image_);
    }
    // Each hook reads the result of the one before, and the last writes to the camera's target.
    // With two hooks the way is picture, temporary, target.
    for (size_t i = 0; i < hooks.size(); ++i) {
        const bool last = i + 1 == hooks.size();
        const Ref<RenderTarget> next =
            last ? destination.colour
                 : RenderTarget::Temporary(area_.width, area_.height, 0, image_->Format());
        ActiveTarget::Set(last ? destination : ActiveTarget::State{next, nullptr, area_});
        {
            // On the real target a blit must keep to the camera's rectangle; a temporary is
            // covered whole.
            const ActiveTarget::ImageArea area(next.Get(),
                                               last ? area_ : ActiveTarget::WholeOf(next.Get()));
            Life::Guard(*hooks[i], "OnRenderImage",
                        [&] { hooks[i]->OnRenderImage(image_.Get(), next.Get()); });
        }
        RenderTarget::Release(image_);
        // After the last hook this is the camera's own target, which is not released here.
        image_ = next;
    }
}

}  // namespace Engine
