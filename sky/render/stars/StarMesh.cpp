/*
 * Draws one chunk of stars and feeds its material. OnCreate gives the chunk its own material and
 * splits the mesh by regions of the sky. OnWillRender then shows the regions in view, and OnFrame
 * writes brightness, radii, colour and the twinkling clock.
 */
#include "sky/render/stars/StarMesh.h"

#include <cmath>
#include <utility>

#include "engine/render/Camera.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/VisualState.h"
#include "sky/render/helpers/Helper.h"
#include "sky/render/stars/SkyRegions.h"
#include "sky/render/stars/StarsScript.h"

ENGINE_REGISTER(Corvane::Sky::StarMesh, "Corvane.Sky.StarMesh")

namespace Corvane::Sky {

void StarMesh::Describe(Engine::ClassBuilder<StarMesh>& c) {
    c.FrameOrder(-490).Field("material", &StarMesh::material);
}

float& StarMesh::infoFade() {
    return SkyCoreBase::Instance().starInfoFade;
}

void StarMesh::SetAlpha(float value) {
    alpha = value;
    GetNode()->SetActive(value > 0);
}

void StarMesh::OnCreate() {
    meshRenderer = Helper::GetOrAddComponent<Engine::MeshRenderer>(GetNode());
    material = Engine::Make<Engine::Material>(*material);
    if (Engine::Mesh* field = meshRenderer->GetMesh())
        nearest_ = SkyRegions::Split(*field);
}

void StarMesh::OnWillRender(Engine::Camera& camera) {
    // The largest radius as a share of half the picture's height, so a star whose centre lies just
    // outside still counts: 32 pixels of 1024 give 0.0625.
    const float reach = 2 * StarsScript::MaxRadius() / float(camera.PixelHeight());
    const uint64_t seen = SkyRegions::SeenBy(camera, *GetNode(), nearest_, reach);
    // The exchange stores the new set and returns the old one, so the mesh is left alone while the
    // set stays the same.
    if (std::exchange(seen_, seen) != seen)
        SkyRegions::Show(*meshRenderer, material, seen);
}

void StarMesh::OnFrame() {
    material->SetFloat("_Alpha", alpha * infoFade());
    material->SetFloat("_Scale", scale);
    material->SetFloat("_MinRadius", StarsScript::MinRadius());
    material->SetFloat("_MaxRadius", StarsScript::MaxRadius());
    material->SetColor("_Color", VisualState::Current().GetColorByKey("object", ""));
    // To and fro, so that the twinkling never leaps.
    const double clock = std::abs(std::fmod(2 * Engine::Time::RealSinceStart(), 20) - 10) + 1;
    // The clock runs between 1 and 11: after 2.3 seconds it is 6.4, split into 6 and 0.4.
    const double whole = std::floor(clock);
    material->SetFloat("_IntTime", float(whole));
    material->SetFloat("_FracTime", float(clock - whole));
    if (SetAdditionalParams)
        SetAdditionalParams(*this);
}

}  // namespace Corvane::Sky
