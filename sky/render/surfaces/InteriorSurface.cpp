/*
 * Shows a body cut open, with two half models in place of the globe: o1 stays put and o2 swings
 * about the vertical axis. Show and Hide start rotAnim, OnFrame applies it to o2, and
 * UpdateOpening reads the angle back from o2 to tell the shaders which wedge is open. Two meshes
 * and a picture arrive through Accept in any order, with countLoaded and loads_ telling which
 * answers still matter. Init has to come first, since it looks up the renderers of the halves.
 */
#include "sky/render/surfaces/InteriorSurface.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/core/Log.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/IViewer.h"
#include "sky/model/PathManager.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/SolarObject.h"
#include "sky/render/lines/LineStrip.h"
#include "sky/render/surfaces/ModelPaths.h"

ENGINE_REGISTER(Corvane::Sky::InteriorSurface, "Corvane.Sky.InteriorSurface")

namespace Corvane::Sky {

using Engine::Material;
using Engine::MeshRenderer;
using Engine::Node;
using Engine::Quaternion;
using Engine::Vector3;
using MathLib::Vector3D;
namespace MathEx = MathLib::MathEx;

namespace {

constexpr const char* StencilComparison = "_StencilInteriorComp";
constexpr int Equal = 3, NotEqual = 6;  // comparisons of the engine

// The slots of a half's materials
enum Slot { Skin, Face, Ball };

// Bearings run from +z towards +x; the opening begins at this one.
constexpr float CutBearing = 130;

// Radii, with all rings and glows.
constexpr float WidestReach = 4;

// Light for the cut faces, from the upper left before the opening.
constexpr Vector3 Lamp{-0.52f, 0.46f, -0.72f};

/// In the plane of the equator, into the half that begins at this bearing.
Vector3 IntoHalfFrom(float bearing) {
    const float beta = bearing * Engine::Math::DegToRad;
    // A bearing b itself points to (sin b, cos b) in x and z, so this is the direction a quarter
    // turn further on: bearing 0 gives +x, and 130 gives the direction of bearing 220.
    return {std::cos(beta), 0, -std::sin(beta)};
}

void ForEachMaterial(const MeshRenderer* renderer, const std::function<void(Material&)>& action) {
    if (!renderer)
        return;
    for (const auto& material : const_cast<MeshRenderer*>(renderer)->OwnMaterials())
        if (material)
            action(*material);
}

}  // namespace

void InteriorSurface::Describe(Engine::ClassBuilder<InteriorSurface>& c) {
    c.Field("angle", &InteriorSurface::angle)
        .Field("animationTime", &InteriorSurface::animationTime)
        .Field("o1", &InteriorSurface::o1)
        .Field("o2", &InteriorSurface::o2)
        .Field("mask", &InteriorSurface::mask)
        .Field("gap", &InteriorSurface::gap)
        .Field("unmask", &InteriorSurface::unmask);
}

void InteriorSurface::Init(BaseBody* body) {
    BaseSurface::Init(body);
    o1Renderer = o1->Get<MeshRenderer>();
    o2Renderer = o2->Get<MeshRenderer>();
}

// --- Opening and closing ---

void InteriorSurface::Show() {
    // Missing files or a body that is already open leave nothing to animate, but the end is still
    // reported, so that nobody waits for it.
    if (failed_ || (GetNode()->ActiveSelf() && !rotAnim.Processing())) {
        OnShowDone();
        return;
    }
    // Has to precede UpdateMaterial below, which does nothing while the node is inactive.
    GetNode()->SetActive(true);
    shown = true;
    rotAnim.OnFinish = [this] { OnShowDone(); };
    // Starts from where o2 stands now, so a closing cut short turns back without a jump.
    rotAnim.StartAnimation(Quaternion::AngleAxis(angle, Vector3::Up), o2->LocalRotation(),
                           MathLib::Curve::NonLinear, animationTime);
    UpdateTransformation();
    UpdateMaterial();
}

void InteriorSurface::Hide() {
    // Even with nothing to close, FinishHide runs, which gives the globe its stencil comparison
    // back.
    if (!GetNode()->ActiveSelf() && !rotAnim.Processing()) {
        FinishHide();
        return;
    }
    shown = false;
    rotAnim.OnFinish = [this] { FinishHide(); };
    rotAnim.StartAnimation({}, o2->LocalRotation(), MathLib::Curve::NonLinear, animationTime);
}

void InteriorSurface::FinishHide() {
    // The globe comes back before anybody hears of it: the layer may be destroyed then.
    Utils::UpdateSharedMaterialRecursively(baseBody->GetNode(), [](Material& material) {
        material.SetInt(StencilComparison, NotEqual);
    });
    OnHideDone();
}

void InteriorSurface::OnFrame() {
    // The rotation goes first, because UpdateOpening derives the wedge from it.
    o2->SetLocalRotation(rotAnim.Update(Engine::Time::Delta()));
    UpdateMaterial();
}

void InteriorSurface::UpdateMaterial() {
    // Also while it closes: the globe may load finer maps, and with them new materials.
    if (!GetNode()->ActiveSelf())
        return;
    Utils::UpdateMaterialRecursively(baseBody->GetNode(), [this](Material& material) {
        material.SetInt(StencilComparison, Equal);
        material.SetFloat("_Opacity", opacity);
    });
    UpdateOpening();
}

/// Tells shaders which wedge is open, and where the light comes from.
void InteriorSurface::UpdateOpening() {
    const Vector3 turned = o2->LocalRotation() * Vector3::Forward;
    // If o2 has turned its forward axis to +x, this gives 90. The result of atan2 ends at 180, so
    // a wider opening would come out negative.
    const float opened = std::atan2(turned.x, turned.z) * Engine::Math::RadToDeg;
    const Vector3 fixedFace = IntoHalfFrom(CutBearing),
                  turningFace = IntoHalfFrom(CutBearing + opened);
    // Both directions point into the wedge, the second one being negated for that. With 90 degrees
    // open it runs from bearing 130 to 220 and the directions have bearings 220 and 130; its
    // middle, 175, is 45 degrees from both. When closed they are opposite, and no point lies on
    // the inner side of both.
    const Engine::Vector4 opening{fixedFace.x, fixedFace.z, -turningFace.x, -turningFace.z};
    const auto light = [&](const Node& half) {
        // The lamp is fixed relative to the parent of the halves. Undoing the half's own rotation
        // keeps the light from swinging round with o2.
        const Vector3 lamp = half.LocalRotation().Inverse() * Lamp;
        return Engine::Vector4{lamp.x, lamp.y, lamp.z, 0};
    };
    ForEachMaterial(o1Renderer.Get(), [&](Material& material) {
        material.SetVector("_Opening", opening);
        material.SetVector("_Lamp", light(*o1));
    });
    ForEachMaterial(o2Renderer.Get(),
                    [&](Material& material) { material.SetVector("_Lamp", light(*o2)); });

    bool hasAir = false, hasRing = false;
    // The layers are recognised by parts of their names, so renaming one can change the gap and
    // the allowance for air.
    for (const auto& [name, surface] : baseBody->surfaces) {
        hasAir = hasAir || name.find("Atmo") != std::string::npos;
        hasRing = hasRing || name.find("Ring") != std::string::npos;
    }
    // The ring goes on where one looks past the body.
    gap->SetEnabled(hasRing);
    for (const auto& renderer : {mask, gap, unmask}) {
        ForEachMaterial(renderer.Get(), [&](Material& material) {
            material.SetFloat("_Reach", renderer == gap ? 1.01f : WidestReach);
            material.SetFloat("_Air", hasAir ? 1.1f : 1.0f);
            material.SetVector("_HalfAxes", {halfAxes_.x, halfAxes_.y, halfAxes_.z, 0});
        });
    }
    ForEachMaterial(mask.Get(),
                    [&](Material& material) { material.SetVector("_Opening", opening); });
    // A closed body has no rim, and a small one only a thin one.
    constexpr float RimAppears = 5;  // degrees
    // A body of 200 pixels gets a width of 1; below 80 it stays at 0.4 and above 360 at 1.8.
    const float width = std::clamp(baseBody->bodyObject->PixelSize() / 200, 0.4f, 1.8f);
    for (const auto& half : {o1, o2})
        if (const Node* rim = half->Find("Rim"))
            ForEachMaterial(rim->Get<MeshRenderer>(), [&](Material& material) {
                // Two degrees open give 0.4, and from five on the rim has its full strength.
                material.SetFloat("_Strength", std::min(1.0f, opened / RimAppears));
                material.SetFloat("_LineWidth", width);
            });
}

/// All of it is drawn between what lies behind the body and the body's own layers, but for the rim
/// and the end of the marks.
void InteriorSurface::SortMaterials(int order) {
    // Orders are ten queue numbers apart and the offsets below run from -4 to 5, which just fills
    // one step. For order 3 that is 2026 to 2035; an offset outside this range would mix with the
    // neighbouring order.
    const int first = 10 * order + 2000;
    const auto set = [&](const MeshRenderer* renderer, std::initializer_list<int> offsets) {
        auto offset = offsets.begin();
        ForEachMaterial(renderer, [&](Material& material) {
            // Offsets go to the materials in slot order, and materials beyond the list keep their
            // queue.
            if (offset != offsets.end())
                material.SetRenderQueue(first + *offset++);
        });
    };
    set(mask.Get(), {-4});
    set(o1Renderer.Get(), {-4, -3, -2});
    set(o2Renderer.Get(), {-4, -3});
    for (const auto& half : {o1, o2})
        if (const Node* rim = half->Find("Rim"))
            set(rim->Get<MeshRenderer>(), {4});
    set(gap.Get(), {2});
    set(unmask.Get(), {5});
}

void InteriorSurface::OnEnable() {
    if (baseBody) {
        sorted_ = baseBody->eventTransparentSort.Add(
            [this](const BaseBody::TransparentOrderInfo& info) { SortMaterials(info.order); });
    }
}

void InteriorSurface::OnDisable() {
    sorted_.Reset();
}

// --- Resources ---

void InteriorSurface::LoadResources() {
    // A value of -1 means that nothing has been asked for; from 0 on it counts the answers.
    // Further calls do nothing until UnloadResources sets it back.
    if (countLoaded >= 0)
        return;
    countLoaded = 0;
    failed_ = false;
    // The callbacks carry a copy of this number. After an unload and a new load, answers to the
    // earlier requests no longer match and are dropped.
    const int load = ++loads_;
    const std::string prefix = PathManager::Current().InteriorSurfacePathPrefix
                                   ? PathManager::Current().InteriorSurfacePathPrefix()
                                   : "";
    const std::string folder = ModelPaths::Join(prefix, "Interiors"), tag = solarObject()->tag();
    const ResourceSourceType source = ModelPaths::BundleSource();
    LodResourceLoader& loader = LodResourceLoader::MainLoader();

    // What is known at once isn't called back.
    const auto finish = [](const auto& work, const auto& loaded) {
        if (work->IsCompleted())
            loaded(work->LoadedResource());
    };
    // The reference to the layer is tested before loads_ is read, since an answer may come when
    // the layer is gone.
    const auto isLate = [self = Engine::Ref(this), load] { return !self || self->loads_ != load; };
    const auto half = [=, this](Engine::Ref<Node> node, MeshHandle InteriorSurface::*slot) {
        return [=, this](const MeshHandle& mesh) {
            if (isLate())
                return;
            Accept(mesh, [&] {
                this->*slot = mesh;
                ShowHalf(*node, mesh);
            });
        };
    };
    const auto first = half(o1, &InteriorSurface::mesh1),
               second = half(o2, &InteriorSurface::mesh2);
    const auto picture = [=, this](const TextureHandle& texture) {
        if (isLate())
            return;
        Accept(texture, [&] {
            tex1 = texture;
            ShowPicture(*o1Renderer);
            ShowPicture(*o2Renderer);
        });
    };
    // For a tag X the halves are X0 and X1 in the folder, and the picture is X in its Textures
    // folder.
    finish(loader.EnqueueLoadMeshAsync(folder + "/" + tag + "0", {}, first, source), first);
    finish(loader.EnqueueLoadMeshAsync(folder + "/" + tag + "1", {}, second, source), second);
    finish(loader.LoadTextureAsync(folder + "/Textures/" + tag, {}, picture, source), picture);
}

void InteriorSurface::Accept(const std::shared_ptr<LodResourceBase>& resource,
                             const std::function<void()>& show) {
    // Catches answers that come after an unload with no new load since: loads_ still matches then,
    // but nothing should be put on the halves.
    if (countLoaded < 0)
        return;
    if (resource) {
        show();
    } else if (!failed_) {
        // One missing file is enough for Show to skip the opening, and the flag keeps the log to
        // one message for each load.
        failed_ = true;
        Engine::Log::Error("The inside of " + solarObject()->tag() +
                           " can't be shown: files are missing");
    }
    // A missing resource counts as an answer too.
    ++countLoaded;
}

void InteriorSurface::ShowHalf(Node& half, const MeshHandle& mesh) {
    half.Get<Engine::MeshFilter>()->SetSharedMesh(mesh->Asset());
    // The cut face reaches the poles. The mean radius is 1, also where a fast spin has flattened
    // the globe.
    const float pole = mesh->Asset()->Bounds().extents.y, equator = 1 / std::sqrt(pole);
    halfAxes_ = {equator, pole, equator};
    // Comes after halfAxes_, from which the rim takes its shape.
    MakeRim(half);
}

void InteriorSurface::ShowPicture(MeshRenderer& renderer) {
    const auto& materials = renderer.OwnMaterials();
    // Skin keeps the texture it has. A half without a ball has fewer materials, hence the test of
    // the size.
    for (const size_t slot : {Face, Ball})
        if (slot < materials.size() && materials[slot])
            materials[slot]->SetMainTexture(tex1->Asset());
}

/// Along the outer edge of the half's cut face.
void InteriorSurface::MakeRim(Node& half) {
    const Node* rim = half.Find("Rim");
    if (!rim)
        return;
    constexpr int Points = 73;
    // IntoHalfFrom adds a quarter turn, so taking 90 off leads to the bearing of the cut itself.
    const Vector3 towardsFace = IntoHalfFrom(CutBearing - 90);
    LineStrip line;
    line.MakeRoom(Points);
    for (int i = 0; i < Points; ++i) {
        // The 73 points lie 2.5 degrees apart from the upper pole to the lower one; point 36 is on
        // the equator.
        const float fromPole = float(i) / (Points - 1) * std::numbers::pi_v<float>;
        const Vector3 place = towardsFace * std::sin(fromPole) + Vector3::Up * std::cos(fromPole);
        line.SetPoint(i, {place.x * halfAxes_.x, place.y * halfAxes_.y, place.z * halfAxes_.z});
    }
    line.Connect(Points, false);
    line.SetMark(Points - 1, -1);
    const auto mesh = Engine::Make<Engine::Mesh>();
    line.GiveTo(*mesh, Points);
    rim->Get<Engine::MeshFilter>()->SetOwnMesh(mesh);
}

void InteriorSurface::UnloadResources() {
    // The filters let go of the meshes before the handles do, so that they don't keep showing
    // something already released.
    for (const auto& half : {o1, o2})
        half->Get<Engine::MeshFilter>()->SetSharedMesh(nullptr);
    mesh1.reset();
    mesh2.reset();
    tex1.reset();
    countLoaded = -1;
}

// --- Places of labels ---

Vector3D InteriorSurface::TransformPoint(const Vector3& model) const {
    // The origin is the position of the body object and not that of the node, while rotation and
    // scale are the node's. InverseTransformPoint has to use the same three, or the two would no
    // longer undo each other.
    return MathEx::TransformPoint(static_cast<Vector3D>(model), baseBody->bodyObject->Position(),
                                  static_cast<MathLib::QuaternionD>(GetNode()->Rotation()),
                                  static_cast<Vector3D>(GetNode()->LossyScale()));
}

Vector3 InteriorSurface::InverseTransformPoint(const Vector3D& scene) const {
    return static_cast<Vector3>(
        MathEx::InverseTransformPoint(scene, baseBody->bodyObject->Position(),
                                      static_cast<MathLib::QuaternionD>(GetNode()->Rotation()),
                                      static_cast<Vector3D>(GetNode()->LossyScale())));
}

Engine::Vector2 InteriorSurface::LocalPointToScreenCentered(const Vector3& model) const {
    IViewer& viewer = *SkyCoreBase::Viewer();
    // The viewer's position is subtracted in double precision, and the cast to float waits for the
    // small screen coordinates.
    const Vector3D place = MathEx::WorldToScreenCenteredPoint(
        TransformPoint(model) - viewer.Position(), viewer.Rotation(), viewer.Tan());
    return {float(place.x), float(place.y)};
}

}  // namespace Corvane::Sky
