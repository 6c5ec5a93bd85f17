/*
 * Picks the model of a spacecraft or satellite by its tag, has the template loader fetch it, and
 * lights it by the time of day on the parent body. ConfigureLoader builds the path from ModelTag,
 * which asks the scene core's delegate first and, where none is set, the database. When a model
 * arrives, LoadingComplete asks for the tag again to see whether it needs a SantaSurface. A
 * satellite's database row serves both the tag and the base rotation.
 */
#include "sky/render/surfaces/MissionSurface.h"

#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "foundation/texts/StringExtensions.h"
#include "sky/model/IViewer.h"
#include "sky/model/PathManager.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/TimeManager.h"
#include "sky/model/database/ObjectsDB.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "sky/render/helpers/Helper.h"
#include "sky/render/surfaces/ModelPaths.h"
#include "sky/render/surfaces/SantaSurface.h"

ENGINE_REGISTER(Corvane::Sky::MissionSurface, "Corvane.Sky.MissionSurface")

namespace Corvane::Sky {

using Engine::Material;
using MathLib::Vector3D;

namespace {

constexpr const char* SantaTag = "Santa";

}  // namespace

void MissionSurface::Describe(Engine::ClassBuilder<MissionSurface>&) {}

MissionSurface::ModelTagDelegate& MissionSurface::ModelTagFunction() {
    return SkyCoreBase::Instance().ModelTag;
}

// The flag tells a row that was not found from one not yet looked up, so ObjectsDB is asked for it
// at most once per surface, and a missing row stays missing. The pointer refers to this surface's
// own copy.
const SatelliteObject* MissionSurface::SatelliteDBObject() {
    if (!isSatelliteKnown_ && solarObject()->type() == SkyObjectType::Satellite)
        _satelliteDBObject = ObjectsDB::GetSatellite(solarObject()->id);
    isSatelliteKnown_ = true;
    return _satelliteDBObject ? &*_satelliteDBObject : nullptr;
}

std::string MissionSurface::ModelTag() {
    if (const auto& answer = ModelTagFunction()) {
        // An object that isn't a MissionSolarObject reaches the delegate as null. An empty answer
        // falls back to the object's own tag, not to StoredModelTag.
        const std::string tag = answer(dynamic_cast<MissionSolarObject*>(solarObject()));
        return tag.empty() ? solarObject()->tag() : tag;
    }
    return StoredModelTag();
}

std::string MissionSurface::StoredModelTag() {
    SolarObject& object = *solarObject();
    if (object.type() == SkyObjectType::Satellite) {
        const SatelliteObject* row = SatelliteDBObject();
        return row && !row->modelTag.empty() ? row->modelTag : "Default";
    }
    const SolarOrbit& orbit = object.baseObject->OrbitByJD(ShownJD());
    return ObjectsDB::MissionModelTag(object.id, orbit).value_or(object.tag());
}

void MissionSurface::ConfigureLoader() {
    templateLoader->LoadingComplete = [this](int lod) { LoadingComplete(lod); };
    const auto& folder = PathManager::Current().MissionSurfacePathPrefix;
    const std::string prefix = folder ? folder(*solarObject()) : "", tag = ModelTag();
    std::string& path = templateLoader->sourcePath;
    if (solarObject()->type() == SkyObjectType::Satellite) {
        path = ModelPaths::Join(prefix, tag + "_");
        templateLoader->NeededLOD = [this] { return baseBody->LODNumber(); };
    } else {
        // The loader's present sourcePath serves as the folder in the middle: prefix "A", path "B"
        // and tag "C" give "A/B/C".
        path = ModelPaths::Join(prefix, ModelPaths::Join(path, tag));
        if (tag == SantaTag)
            StringExtensions::ReplaceAll(path, "Missions", SantaTag);
    }
    templateLoader->sourceType = ModelPaths::BundleSource();
}

void MissionSurface::LoadingComplete(int lod) {
    TemplateSurface::LoadingComplete(lod);
    if (ModelTag() == SantaTag)
        GetNode()->Add<SantaSurface>();
}

void MissionSurface::UpdateTransformation() {
    if (const SatelliteObject* satellite = SatelliteDBObject())
        GetNode()->SetLocalRotation(satellite->baseRotation());
    TemplateSurface::UpdateTransformation();
}

void MissionSurface::UpdateMaterial() {
    UpdateLightDirection();
    // Twilight is a blend: cosines up to −0.5 count as full night, those from 0.5 as full day. At
    // 0 the default pairs (0.5, 0.5) and (0.2, 0.8) mix to (0.35, 0.65).
    const float day = Engine::Math::Clamp01(SunOverParent() + 0.5f);
    const Engine::Vector2 shadow =
        shadowIntensityOnDarkSide + (shadowIntensityOnLightSide - shadowIntensityOnDarkSide) * day;
    ForEachMaterial([&](Material& material) {
        material.SetVector("_ShadowIntensity", {shadow.x, shadow.y, 0, 0});
        Helper::SetKeywords(&material, keywordsOn, keywordsOff);
    });
}

/// Cosine of the angle between the Sun and the zenith of what the craft circles: −1 at midnight.
float MissionSurface::SunOverParent() const {
    IBodyProvider& body = *baseBody->bodyObject;
    if (!body.IsInScene())
        return 1;
    const double JD = ShownJD();
    BaseSolarObject* parent = solarObject()->baseObject->Parent(JD);
    const Vector3D centre =
        parent ? parent->GetPosition(JD, SkyCoreBase::Viewer()->ZeroPoint()) : body.LightPosition();
    return float(Vector3D::Dot(body.LightDirection(), (body.Position() - centre).normalized()));
}

}  // namespace Corvane::Sky
