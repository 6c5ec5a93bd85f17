/*
 * Shows a satellite as a loaded model. Init points the loader at the model's path and hooks its
 * completion; Load and Unload are left to the caller. When loading ends, the surface sets layer,
 * placement and materials at once. From then on each frame places the node first and writes light
 * and colour after it, because the light is expressed in the frame of the turned node.
 */
#include "sky/render/bodies/SatelliteModelSurface.h"

#include <cmath>

#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/IViewer.h"
#include "sky/model/PathManager.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/TimeManager.h"
#include "sky/model/database/ObjectsDB.h"
#include "sky/model/satellites/SatelliteSolarObject.h"
#include "sky/render/surfaces/ModelPaths.h"

ENGINE_REGISTER(Corvane::Sky::SatelliteModelSurface, "Corvane.Sky.SatelliteModelSurface")

namespace Corvane::Sky {

using MathLib::QuaternionD;
using MathLib::Vector3D;

void SatelliteModelSurface::Describe(Engine::ClassBuilder<SatelliteModelSurface>& c) {
    c.Field("templateLoader", &SatelliteModelSurface::templateLoader);
}

// Meant to run once for each loader, since the new sourcePath is built on the one that the loader
// already has. A satellite without a catalogue row, or with an empty modelTag, gets the tag
// "Default".
void SatelliteModelSurface::Init(SatelliteSolarObject& satellite, Engine::Node& parent) {
    SatelliteSurface::Init(satellite, parent);
    satelliteDBObject = ObjectsDB::GetSatellite(satellite.id);
    const bool hasModel = satelliteDBObject && !satelliteDBObject->modelTag.empty();
    const auto& prefix = PathManager::Current().SatelliteModelPathPrefix;
    templateLoader->LoadingComplete = [this](int lod) { LoadingComplete(lod); };
    templateLoader->NeededLOD = [] { return 0; };
    templateLoader->sourceType = ModelPaths::BundleSource();
    const std::string tag = hasModel ? satelliteDBObject->modelTag : "Default";
    // The loader adds folder and level: "Satellites/Template/25544_00".
    templateLoader->sourcePath = ModelPaths::Join(
        prefix ? prefix() : "", ModelPaths::Join(templateLoader->sourcePath, tag + "_"));
}

// The model's diameter on the screen. At distance 0.01, with a height of 1000 and a field of 90
// degrees, it is 1e-4 / 0.01 * 1000 / tan(45 degrees) = 10 pixels.
float SatelliteModelSurface::PixelSize() const {
    IViewer& viewer = *SkyCoreBase::Viewer();
    const double distance = Vector3D::Distance(viewer.Position(), satelliteObject->position);
    const double fov = viewer.TargetFov(*satelliteObject) * MathLib::MathEx::Deg2Rad;
    return float(Radius / distance * viewer.UniversalHeight() / std::tan(fov / 2));
}

void SatelliteModelSurface::Load() {
    templateLoader->LoadResources();
}

void SatelliteModelSurface::Unload() {
    templateLoader->UnloadResources();
}

bool SatelliteModelSurface::IsReady() const {
    return templateLoader && templateLoader->IsReady();
}

void SatelliteModelSurface::LoadingComplete(int) {
    Utils::SetLayerRecursively(templateLoader->LodSceneObject(), GetNode()->Layer());
    UpdateTransformation();
    UpdateMaterial();
}

void SatelliteModelSurface::OnFrame() {
    SatelliteSurface::OnFrame();
    if (IsReady())
        UpdateMaterial();
}

void SatelliteModelSurface::UpdateMaterial() {
    // realPosition counts from the Sun, so its negative points at the light. The inverse rotation
    // below turns that into the model's own frame.
    const Vector3D toSun = -satelliteObject->realPosition.normalized();
    const Engine::Vector3 light = GetNode()->Rotation().Inverse() * Engine::Vector3(toSun);
    ForEachMaterial([&](Engine::Material& material) {
        material.SetVector("_LightDir", {light.x, light.y, light.z, 0});
    });
    UpdateColor(color);
}

// Keeps the colour even while no model is ready, so that UpdateMaterial can apply it when loading
// ends.
void SatelliteModelSurface::UpdateColor(const Engine::Color& newColor) {
    color = newColor;
    if (IsReady())
        ForEachMaterial([this](Engine::Material& material) { material.SetColor("_Color", color); });
}

void SatelliteModelSurface::UpdateTransformation() {
    if (!satelliteObject)
        return;
    const double JD = ShownJD();
    // A thousandth of the period is enough to find the direction of flight: 5.4 seconds for an
    // orbit of 90 minutes.
    const double period = satelliteObject->baseObject->OrbitByJD(JD).orbit->OrbitPeriod(JD);
    // Both from the Sun: a satellite's own position is one from the Earth.
    const Vector3D ahead = satelliteObject->GetRealPosition(JD + period / 1000, Vector3D::zero) -
                           satelliteObject->realPosition;
    const Engine::Quaternion base =
        satelliteDBObject ? satelliteDBObject->baseRotation() : Engine::Quaternion::Identity;
    // Forward follows the flight and up points away from the Earth. The base rotation stands on
    // the right, so it acts first, in the model's own axes.
    GetNode()->SetLocalRotation(Engine::Quaternion(QuaternionD::LookRotation(
                                    ahead.normalized(), satelliteObject->position.normalized())) *
                                base);
    GetNode()->SetLocalScale(Engine::Vector3::One * float(Radius));
    SatelliteSurface::UpdateTransformation();
}

}  // namespace Corvane::Sky
