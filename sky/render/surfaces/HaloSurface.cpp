/*
 * Draws a quad that is turned to the camera before it is drawn. OnEnable makes what is still
 * lacking, a material for this halo and the mesh that halos share; UpdateMaterial then steps the
 * fade and writes colour and position, while the handlers of the body's events turn the quad and
 * set its place in the draw order. OnDestroy gives up the material but leaves the mesh to the
 * others.
 */
#include "sky/render/surfaces/HaloSurface.h"

#include "engine/runtime/Application.h"
#include "engine/scene/Node.h"
#include "sky/render/helpers/Helper.h"
#include "sky/render/helpers/ProceduralMesh.h"
#include "sky/render/surfaces/CameraView.h"

ENGINE_REGISTER(Corvane::Sky::HaloSurface, "Corvane.Sky.HaloSurface")

namespace Corvane::Sky {

namespace ProceduralMesh = EngineLib::ProceduralMesh;

void HaloSurface::Describe(Engine::ClassBuilder<HaloSurface>& c) {
    c.Field("texture", &HaloSurface::texture)
        .Field("color", &HaloSurface::color)
        .Field("Radius", &HaloSurface::Radius);
}

Engine::Ref<Engine::Mesh>& HaloSurface::planeMesh() {
    static auto& mesh = Engine::Application::PerRun<Engine::Ref<Engine::Mesh>>();
    return mesh;
}

void HaloSurface::CreateMesh() {
    ProceduralMesh::Clear();
    for (const float y : {1.0f, -1.0f}) {
        for (const float x : {-1.0f, 1.0f}) {
            // Radius goes into the corners themselves, so the shared quad has the size set in the
            // halo that made it. With a Radius of 2 the corners lie at -2 and 2, and their texture
            // coordinates at 0 and 1.
            ProceduralMesh::PushPosition(x * Radius, y * Radius, 0);
            ProceduralMesh::PushCoord1(x / 2 + 0.5f, y / 2 + 0.5f);
        }
    }
    ProceduralMesh::SplitQuads(Helper::NotSaved);
    planeMesh() = ProceduralMesh::Pop();
    ProceduralMesh::Discard(true);
    planeMesh()->RecalculateBounds();
}

void HaloSurface::UpdateMaterial() {
    // Stepped before the test for a material, so that a fade also runs to its end and reports when
    // there is none.
    const float fade = opacity * StepFade();
    if (!planesMaterial)
        return;
    const Engine::Vector3 position = GetNode()->Position();
    // Colour is scaled along with alpha: white at a fade of 0.5 becomes 0.5 in all four channels.
    planesMaterial->SetColor("_Color",
                             {color.r * fade, color.g * fade, color.b * fade, color.a * fade});
    planesMaterial->SetVector("_WorldPosition", {position.x, position.y, position.z, 0});
    Helper::SetKeywords(planesMaterial.Get(), keywordsOn, keywordsOff);
}

void HaloSurface::UpdateFadeColor(const Engine::Color& fadeColor) {
    if (planesMaterial)
        planesMaterial->SetColor("_FadeColor", fadeColor);
}

void HaloSurface::OnMainSurfaceWillRender(const BaseBody::WillRenderInfo& info) {
    UpdateFakeDistance(*this, info, planesMaterial.Get());
    UpdateCoarseness(*meshRenderer, info);
    GetNode()->LookAt(info.worldCameraPosition);
}

void HaloSurface::OnTransparentSorted(const BaseBody::TransparentOrderInfo& info) {
    // Order 3 gives 2029, one below the base from which InteriorSurface counts its own offsets for
    // the same order.
    if (planesMaterial)
        planesMaterial->SetRenderQueue(info.order * 10 + 1999);
}

void HaloSurface::OnEnable() {
    FadingSurface::OnEnable();
    // If no material could be made, the next OnEnable tries again.
    if (!planesMaterial) {
        planesMaterial = Helper::CreateTempMaterial("Corvane/Halo");
        if (planesMaterial)
            planesMaterial->SetTexture("_MainTex", texture);
        meshRenderer = Helper::GetOrAddComponent<Engine::MeshRenderer>(GetNode());
        meshRenderer->SetSharedMaterial(planesMaterial);
    }
    if (!planeMesh())
        CreateMesh();
    meshFilter = Helper::GetOrAddComponent<Engine::MeshFilter>(GetNode());
    meshFilter->SetSharedMesh(planeMesh());
    if (baseBody)
        UpdateMaterial();
}

void HaloSurface::OnDestroy() {
    planesMaterial = Helper::Destroy(planesMaterial);
}

}  // namespace Corvane::Sky
