/*
 * Draws one quad over the whole picture after the camera has rendered, in a colour that
 * OnPostRender passes to the material only when it has changed.
 */
#include "app/core/camera/CameraFadeScript.h"

#include "engine/render/Immediate.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::CameraFadeScript, "CameraFadeScript")

void CameraFadeScript::Describe(Engine::ClassBuilder<CameraFadeScript>& c) {
    c.Field("color", &CameraFadeScript::color).Field("_material", &CameraFadeScript::material_);
}

void CameraFadeScript::OnCreate() {
    if (!material_)
        return;
    // A material of its own, made from the assigned one, so that setting the colour leaves that
    // one alone.
    material_ = Engine::Make<Engine::Material>(*material_);
    lastColor_ = material_->MainColor();
}

void CameraFadeScript::OnPostRender(Engine::Camera&) {
    namespace Immediate = Engine::Immediate;
    if (!material_)
        return;
    if (color != lastColor_)
        material_->SetMainColor(lastColor_ = color);
    if (lastColor_ == Engine::Color::Clear || !material_->SetPass(0))
        return;
    Immediate::PushMatrix();
    Immediate::LoadOrtho();
    Immediate::Begin(Immediate::Quads);
    // Under LoadOrtho the screen runs from 0 to 1, so these corners cover it.
    for (const auto& [x, y] : {std::pair{0, 0}, {1, 0}, {1, 1}, {0, 1}})
        Immediate::Vertex(float(x), float(y), 0);
    Immediate::End();
    Immediate::PopMatrix();
}

}  // namespace Corvane::Kelvara2
