/*
 * Renders a mesh into a separate texture after its camera has finished, and raises isReady so that
 * the owner knows it may show the result. Material, mesh and texture are supplied from outside;
 * until the first two are set, nothing is drawn.
 */
#include "sky/render/deepsky/TomographyCamera.h"

#include "engine/render/Immediate.h"
#include "engine/scene/Node.h"
#include "foundation/screen/ActiveRenderTexture.h"

ENGINE_REGISTER(Corvane::Sky::TomographyCamera, "Corvane.Sky.TomographyCamera")

namespace Corvane::Sky {

namespace Immediate = Engine::Immediate;

void TomographyCamera::Describe(Engine::ClassBuilder<TomographyCamera>&) {}

void TomographyCamera::OnStart() {
    GetNode()->Get<Engine::Camera>()->SetAspect(1);
}

void TomographyCamera::OnPreCull(Engine::Camera&) {
    // Its node hangs below that of the nebula, which moves.
    GetNode()->SetPosition({0, 0, -2});
    // World position and rotation are set again before each culling, which cancels whatever the
    // parent did since.
    GetNode()->SetRotation(Engine::Quaternion::Identity);
}

void TomographyCamera::OnPostRender(Engine::Camera&) {
    if (!material || !mesh)
        return;
    isReady = true;
    ActiveRenderTexture::Set(renderTexture.Get());
    Immediate::Clear(false, true, Engine::Color::Clear);
    if (material->SetPass(0))
        Immediate::DrawMesh(*mesh, Engine::Matrix4x4::Identity);
    // Later drawing would otherwise still go into this texture.
    ActiveRenderTexture::Reset();
}

}  // namespace Corvane::Sky
