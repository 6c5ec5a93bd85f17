/*
 * Draws one blended quad over the camera's finished picture, with an opacity worked out anew from
 * the time since the scene was loaded.
 */
#include "engine/demo/DemoFade.h"

#include "engine/render/Immediate.h"
#include "engine/runtime/Time.h"

namespace Engine {

ENGINE_REGISTER(DemoFade, "DemoFade")

void DemoFade::Describe(ClassBuilder<DemoFade>& c) {
    c.Field("color", &DemoFade::Color)
        .Field("seconds", &DemoFade::Seconds)
        .Field("once", &DemoFade::Once);
}

void DemoFade::OnCreate() {
    material_ = Make<Material>(Shader::Find("Engine/Color"));
}

void DemoFade::OnPostRender(Camera&) {
    const float periods = static_cast<float>(Time::SinceSceneLoad()) / Seconds;
    // With Once and 2 seconds, half a second gives a strength of 0.75; from 2 seconds on it stays
    // 0 and nothing is drawn.
    const float strength = Once ? 1 - Math::Clamp01(periods) : Math::PingPong(periods, 1);
    material_->SetMainColor(Color.WithAlpha(Color.a * strength));
    if (strength == 0 || !material_->SetPass(0))
        return;
    Immediate::PushMatrix();
    // The corners below run from 0 to 1 across the view. Push and pop keep this matrix from
    // whatever is drawn later.
    Immediate::LoadOrtho();
    Immediate::Begin(Immediate::Quads);
    Immediate::Vertex(0, 0, 0);
    Immediate::Vertex(1, 0, 0);
    Immediate::Vertex(1, 1, 0);
    Immediate::Vertex(0, 1, 0);
    Immediate::End();
    Immediate::PopMatrix();
}

}  // namespace Engine
