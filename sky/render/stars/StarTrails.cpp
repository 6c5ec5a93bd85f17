/*
 * Smooths the angle of the star trails and passes it with their width to the shader. SetTailAngle
 * moves the angle in steps and switches the node on and off; the render and late-frame hooks write
 * the result to the shared material.
 */
#include "sky/render/stars/StarTrails.h"

#include <algorithm>
#include <cmath>

#include "astronomy/frames/AstroConstants.h"
#include "engine/render/Camera.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/IViewer.h"
#include "sky/model/SkyCoreBase.h"

ENGINE_REGISTER(Corvane::Sky::StarTrails, "Corvane.Sky.StarTrails")

namespace Corvane::Sky {

void StarTrails::Describe(Engine::ClassBuilder<StarTrails>& c) {
    c.Field("baseWidth", &StarTrails::baseWidth)
        .Field("transparency", &StarTrails::transparency)
        .Field("maxTailAngle", &StarTrails::maxTailAngle)
        .Field("meshRenderer", &StarTrails::meshRenderer);
}

void StarTrails::OnStart() {
    const auto turn = Astronomy::AstroConstants::J2000EquatorFrameRot;
    GetNode()->SetLocalRotation(turn.Inverse());
}

void StarTrails::SetTailAngle(float value) {
    constexpr float Settled = 0.0005f;
    const float target = std::clamp(value, -maxTailAngle, maxTailAngle);
    // Each call keeps 95% of the old angle: with a target of 4 it goes from 0 to -0.2, then to
    // -0.39.
    const float next = TailFilter * tailAngle - (1 - TailFilter) * target;
    // Ever smaller steps would keep the node on for long, so the last 0.0005 degrees are skipped.
    const bool isSettled = std::abs(target + next) < Settled;
    tailAngle = isSettled ? -target : next;
    if (target != 0)
        GetNode()->SetActive(true);
    else if (isSettled)
        GetNode()->SetActive(false);
}

void StarTrails::OnWillRender(Engine::Camera& camera) {
    // The width takes the sign of the angle.
    const float width = (tailAngle < 0 ? -baseWidth : baseWidth) * Utils::PixelScale();
    const double tan = SkyCoreBase::Viewer()->Tan();
    meshRenderer->SharedMaterial()->SetFloat("_TanCamera",
                                             float(tan * width / camera.PixelHeight()));
}

void StarTrails::OnLateFrame() {
    const auto material = meshRenderer->SharedMaterial();
    material->SetFloat("_Transparency", transparency);
    material->SetFloat("_Rotation", float(tailAngle * MathLib::MathEx::Deg2Rad));
}

}  // namespace Corvane::Sky
