/*
 * Draws a satellite as a dot that keeps its size on the screen. Each frame turns the node along
 * the line of sight, scales it with distance, and lets the base class renew the matrix. It has
 * nothing to load, so it is ready from its start.
 */
#include "sky/render/bodies/SatellitePointSurface.h"

#include "engine/runtime/Screen.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "sky/model/IViewer.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/SkyUtils.h"
#include "sky/model/satellites/SatelliteSolarObject.h"

ENGINE_REGISTER(Corvane::Sky::SatellitePointSurface, "Corvane.Sky.SatellitePointSurface")

namespace Corvane::Sky {

using MathLib::QuaternionD;
using MathLib::Vector3D;

void SatellitePointSurface::Describe(Engine::ClassBuilder<SatellitePointSurface>&) {}

void SatellitePointSurface::OnStart() {
    SetIsReady(true);
}

void SatellitePointSurface::OnFrame() {
    UpdateTransformation();
    if (meshRenderer)
        meshRenderer->SharedMaterial()->SetFloat(
            "_Scale", Utils::PixelScale() * PixelSize / float(Engine::Screen::Height()));
}

void SatellitePointSurface::UpdateTransformation() {
    if (!satelliteObject)
        return;
    IViewer& viewer = *SkyCoreBase::Viewer();
    GetNode()->SetLocalRotation(Engine::Quaternion(
        QuaternionD::LookRotation(satelliteObject->GetDirection(viewer), Vector3D::up)));
    const double distance = Vector3D::Distance(satelliteObject->position, viewer.Position());
    // While the dot is shown the satellite's PixelSize is 8, so this asks for the radius that
    // matches 32 pixels at this distance.
    Size = SkyUtils::RadiusByPixelSize(viewer.Height(), viewer.Tan(), distance,
                                       4 * satelliteObject->PixelSize);
    // Must precede the base call, which builds mvp1 from the node's matrix.
    GetNode()->SetLocalScale(Engine::Vector3::One * Size);
    SatelliteSurface::UpdateTransformation();
}

}  // namespace Corvane::Sky
