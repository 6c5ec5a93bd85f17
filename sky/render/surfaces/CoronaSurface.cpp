/*
 * Paints a picture of rays into a texture and shows it on many crossed planes. OnEnable makes the
 * two materials and, if no corona has yet, the shared planes; OnWillRender then draws the picture
 * with coronaMaterial and gives it to planesMaterial, which the planes are drawn with. The texture
 * lives from the first such render until OnDisable, the materials until OnDestroy.
 */
#include "sky/render/surfaces/CoronaSurface.h"

#include "engine/math/Random.h"
#include "engine/render/Immediate.h"
#include "engine/runtime/Application.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "foundation/screen/ActiveRenderTexture.h"
#include "sky/model/VisualState.h"
#include "sky/render/helpers/Helper.h"
#include "sky/render/helpers/ProceduralMesh.h"
#include "sky/render/surfaces/CameraView.h"

ENGINE_REGISTER(Corvane::Sky::CoronaSurface, "Corvane.Sky.CoronaSurface")

namespace Corvane::Sky {

using Engine::RenderFormat;
using Engine::Vector3;
namespace Immediate = Engine::Immediate;
namespace ProceduralMesh = EngineLib::ProceduralMesh;

void CoronaSurface::Describe(Engine::ClassBuilder<CoronaSurface>& c) {
    using This = CoronaSurface;
    c.Field("Seed", &This::Seed)
        .Field("PlaneCount", &This::PlaneCount)
        .Field("Radius", &This::Radius)
        .Field("FadePower", &This::FadePower)
        .Field("ClipPower", &This::ClipPower)
        .Field("ringMesh", &This::ringMesh)
        .Field("noiseTexture", &This::noiseTexture)
        .Field("maskTexture", &This::maskTexture);
}

// One mesh for all coronas, so only the Seed and Radius of the one that makes it have an effect.
// OnDestroy leaves it alone because others may still use it.
Engine::Ref<Engine::Mesh>& CoronaSurface::planeMesh() {
    static auto& mesh = Engine::Application::PerRun<Engine::Ref<Engine::Mesh>>();
    return mesh;
}

void CoronaSurface::CreateMesh() {
    const auto& hiEarth = VisualState::Current().SupportHiEarth;
    // Replaces whatever count the template gave.
    PlaneCount = hiEarth && hiEarth() ? 20 : 10;
    ProceduralMesh::Clear();
    // Seeding makes the directions the same on each run. It must be paired with EndRandomSeed, or
    // later random numbers would follow this seed too.
    Helper::BeginRandomSeed(Seed);
    for (int i = 0; i < PlaneCount; ++i) {
        const Engine::Quaternion q = Engine::Random::Rotation();
        const Vector3 right = q * (Vector3::Right * Radius), up = q * (Vector3::Up * Radius);
        // Corners go top left, top right, bottom left, bottom right, and the coordinates below
        // keep that order. With a Radius of 1 a side is 2 long.
        ProceduralMesh::PushPosition(up - right);
        ProceduralMesh::PushPosition(up + right);
        ProceduralMesh::PushPosition(-up - right);
        ProceduralMesh::PushPosition(right - up);
        ProceduralMesh::PushNormal(q * Vector3::Forward, 4);
        ProceduralMesh::PushCoord1(0, 1);
        ProceduralMesh::PushCoord1(1, 1);
        ProceduralMesh::PushCoord1(0, 0);
        ProceduralMesh::PushCoord1(1, 0);
    }
    Helper::EndRandomSeed();
    ProceduralMesh::SplitQuads(Helper::NotSaved);
    planeMesh() = ProceduralMesh::Pop();
    ProceduralMesh::Discard(true);
    planeMesh()->RecalculateBounds();
}

void CoronaSurface::MakeMaterials() {
    if (!planesMaterial)
        planesMaterial = Helper::CreateTempMaterial("Corvane/CoronaPlanes");
    // A repeated enable ends here and keeps the renderer set up before. If the generator couldn't
    // be made, the next enable tries again.
    if (coronaMaterial)
        return;
    coronaMaterial = Helper::CreateTempMaterial("Corvane/CoronaGenerator");
    if (coronaMaterial) {
        coronaMaterial->SetTexture("_MainTex", noiseTexture);
        coronaMaterial->SetTexture("_MaskTex", maskTexture);
    }
    meshRenderer = Helper::GetOrAddComponent<Engine::MeshRenderer>(GetNode());
    meshRenderer->SetSharedMaterial(planesMaterial);
}

void CoronaSurface::RenderCorona() {
    if (!coronaMaterial)
        return;
    coronaMaterial->SetMainColor(mainColor);
    // Taken once and kept, so a changed resolution counts only after the layer was disabled.
    if (!coronaTexture) {
        const auto& resolution = VisualState::Current().StarCoronaResolution;
        const int size = resolution ? resolution() : 512;
        // Half floats are only for pictures of 512 and up: a size of 256 gets the default format
        // even where they are supported.
        const bool half = size >= 512 && Utils::SupportsRenderTextureFormat(RenderFormat::ARGBHalf);
        coronaTexture = Engine::RenderTarget::Temporary(
            size, size, 0, half ? RenderFormat::ARGBHalf : RenderFormat::Default);
    }
    ActiveRenderTexture::Set(coronaTexture.Get());
    if (coronaMaterial->SetPass(0)) {
        Immediate::PushMatrix();
        Immediate::LoadIdentity();
        Immediate::LoadOrtho();
        Immediate::Clear(false, true, {0, 0, 0, 0});
        // Fits a mesh reaching from -1 to 1 into the 0 to 1 of the orthographic view: -1 * 0.5 +
        // 0.5 is 0, and 1 * 0.5 + 0.5 is 1.
        Immediate::DrawMesh(*ringMesh,
                            Engine::Matrix4x4::TRS({0.5f, 0.5f, 0}, {}, {0.5f, 0.5f, 0.5f}));
        Immediate::PopMatrix();
    }
    // Also reached when the pass can't be set, so the target never stays active.
    ActiveRenderTexture::Reset();
}

void CoronaSurface::UpdateMaterial() {
    // Stepped before the check, so the fade advances even without a material.
    const float fade = opacity * StepFade();
    if (!planesMaterial)
        return;
    const Vector3 position = GetNode()->Position();
    // The fade scales the colour as well as alpha: at 0.5 a white corona gets 0.5 in all four.
    planesMaterial->SetColor(
        "_Color", {mainColor.r * fade, mainColor.g * fade, mainColor.b * fade, mainColor.a * fade});
    planesMaterial->SetVector("_WorldPosition", {position.x, position.y, position.z, 0});
    planesMaterial->SetFloat("_FadePower", FadePower);
    planesMaterial->SetFloat("_ClipPower", ClipPower);
    Helper::SetKeywords(planesMaterial.Get(), keywordsOn, keywordsOff);
}

void CoronaSurface::UpdateFadeColor(const Engine::Color& color) {
    if (planesMaterial)
        planesMaterial->SetColor("_FadeColor", color);
}

void CoronaSurface::OnMainSurfaceWillRender(const BaseBody::WillRenderInfo& info) {
    // May change the keyword lists, which UpdateMaterial applies again later.
    UpdateFakeDistance(*this, info, planesMaterial.Get());
    UpdateCoarseness(*meshRenderer, info);
}

void CoronaSurface::OnWillRender(Engine::Camera& camera) {
    FadingSurface::OnWillRender(camera);
    // Most of the time the star is a point out of view.
    RenderCorona();
    // Must follow RenderCorona, which makes the texture at first use and anew after a disable.
    if (planesMaterial)
        planesMaterial->SetTexture("_MainTex", coronaTexture);
}

void CoronaSurface::OnTransparentSorted(const BaseBody::TransparentOrderInfo& info) {
    // One above the coma's place for the same order: 2 gives 2021.
    if (planesMaterial)
        planesMaterial->SetRenderQueue(info.order * 10 + 2001);
}

void CoronaSurface::OnEnable() {
    FadingSurface::OnEnable();
    MakeMaterials();
    if (!planeMesh())
        CreateMesh();
    meshFilter = Helper::GetOrAddComponent<Engine::MeshFilter>(GetNode());
    meshFilter->SetSharedMesh(planeMesh());
    // Without a body the material waits for a later update.
    if (baseBody)
        UpdateMaterial();
}

void CoronaSurface::OnDisable() {
    FadingSurface::OnDisable();
    Engine::RenderTarget::Release(coronaTexture);
    // Cleared so that the next RenderCorona takes a new target instead of drawing into a released
    // one.
    coronaTexture = nullptr;
}

void CoronaSurface::OnDestroy() {
    planesMaterial = Helper::Destroy(planesMaterial);
    coronaMaterial = Helper::Destroy(coronaMaterial);
}

}  // namespace Corvane::Sky
