/*
 * Answers a body's questions from its solar object, the viewer and the shown time. Nearly
 * everything is read afresh on each call, so the answers follow the clock; only the shift is
 * settled once, in the constructor. The object is held by plain pointer and must outlive the
 * provider.
 */
#include "sky/render/bodies/SolarBodyProvider.h"

#include "engine/scene/Node.h"
#include "sky/model/IViewer.h"
#include "sky/model/Objects.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/SolarObject.h"
#include "sky/model/TimeManager.h"
#include "sky/render/bodies/BaseBody.h"

namespace Corvane::Sky {

using MathLib::Vector3D;

SolarBodyProvider::SolarBodyProvider(SolarObject& object) : solarObject(&object) {
    const double JD = ShownJD();
    // The orbit is judged at the date shown during construction; a later change of orbit leaves
    // the shift as it is.
    if (object.baseObject->OrbitByJD(JD).orbitType == SolarOrbit::Stationary)
        shift = Engine::Vector3::Up * 0.25f;
}

int SolarBodyProvider::LODNumber() {
    return SkyCoreBase::Viewer()->LODNumber(*solarObject);
}

void SolarBodyProvider::CalculateMatrix(Engine::Matrix4x4& mvp1, Engine::Node& transform) {
    if (!SkyCoreBase::ProjectionHighQuality())
        return;
    // The shift turns with the body and grows with its scale. The length of a uniform scale k is k
    // * sqrt(3), so 0.25 becomes a lift of about 0.43 k.
    const Engine::Vector3 s = transform.Rotation() * shift * transform.LocalScale().Length();
    BaseBody::CalculateMatrix(mvp1, *solarObject, transform, s, true);
}

Vector3D SolarBodyProvider::Position() {
    return solarObject->position;
}

MathLib::QuaternionD SolarBodyProvider::Rotation() {
    return solarObject->baseObject->GetLocalRotation(ShownJD());
}

Vector3D SolarBodyProvider::LightPosition() {
    return Objects::sun()->position;
}

Vector3D SolarBodyProvider::LightDirection() {
    return (LightPosition() - Position()).normalized();
}

float SolarBodyProvider::PixelSize() {
    return SkyCoreBase::Viewer()->PixelSize(*solarObject);
}

double SolarBodyProvider::SurfaceRadius() {
    return SkyCoreBase::Viewer()->SurfaceRadius(*solarObject);
}

double SolarBodyProvider::Radius() {
    return solarObject->baseObject->Radius;
}

float SolarBodyProvider::CurrentRadiusScale() {
    return solarObject->currentRadiusScale;
}

}  // namespace Corvane::Sky
