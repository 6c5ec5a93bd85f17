/*
 * Common part of the two satellite surfaces: it attaches the node to its parent and, on each
 * frame, computes a projection matrix for the materials. UpdateTransformation reads the node's
 * world matrix, so derived classes place the node first and call this version last.
 */
#include "sky/render/bodies/SatelliteSurface.h"

#include "engine/scene/Node.h"
#include "sky/model/IViewer.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/satellites/SatelliteSolarObject.h"
#include "sky/render/trajectories/OrbitTrajectoryObject.h"

ENGINE_REGISTER(Corvane::Sky::SatelliteSurface, "Corvane.Sky.SatelliteSurface")

namespace Corvane::Sky {

using MathLib::Vector3D;

void SatelliteSurface::Describe(Engine::ClassBuilder<SatelliteSurface>& c) {
    c.Field("meshRenderer", &SatelliteSurface::meshRenderer);
}

void SatelliteSurface::Init(SatelliteSolarObject& satellite, Engine::Node& parent) {
    satelliteObject = &satellite;
    GetNode()->SetParent(&parent, false);
}

void SatelliteSurface::OnFrame() {
    UpdateTransformation();
}

void SatelliteSurface::ForEachMaterial(const std::function<void(Engine::Material&)>& action) const {
    for (Engine::MeshRenderer* renderer : GetNode()->GetAllInChildren<Engine::MeshRenderer>(true))
        action(*renderer->OwnMaterial());
}

void SatelliteSurface::UpdateColor(const Engine::Color& color) {
    if (meshRenderer)
        meshRenderer->OwnMaterial()->SetColor("_Color", color);
}

void SatelliteSurface::UpdateTransformation() {
    // Without high quality projection the materials keep the mvp1 that they had.
    if (!satelliteObject || !SkyCoreBase::ProjectionHighQuality())
        return;
    constexpr double Space = 5e-4;  // around the satellite, in Earth radii
    IViewer& viewer = *SkyCoreBase::Viewer();
    const Vector3D place(GetNode()->Position());
    // The node's place is in floats and the satellite's in doubles. Moving the viewer back by the
    // difference restores the true offset: with satellite 2.03, node 2.02 and viewer 2, the viewer
    // becomes 1.99, and 2.02 - 1.99 = 0.03 = 2.03 - 2.
    const Vector3D delta = satelliteObject->position - place;
    double near, farMNear;
    OrbitTrajectoryObject::GetLocalNearFar(place, viewer, Space, near, farMNear);
    SkyCoreBase::UpdateMatrix(mvp1, viewer.Position() - delta, GetNode()->LocalToWorld(), near,
                              farMNear);
    ForEachMaterial([this](Engine::Material& material) { material.SetMatrix("mvp1", mvp1); });
}

}  // namespace Corvane::Sky
