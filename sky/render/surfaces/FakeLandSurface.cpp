/*
 * Chooses the ground model for a landed craft and fades it in with the camera's flight.
 * ConfigureLoader looks for a stationary orbit, remembers the craft's model tag in craft_ and
 * builds the loader's path from the name of the orbit's parent. LoadingComplete needs that tag for
 * the shadow texture, and UpdateMaterial turns FlyShift into alpha and sets the shadow's strength.
 */
#include "sky/render/surfaces/FakeLandSurface.h"

#include <algorithm>

#include "astronomy/motion/StationaryBodyMath.h"
#include "engine/assets/Resources.h"
#include "engine/render/Texture2D.h"
#include "sky/model/IViewer.h"
#include "sky/model/InfoState.h"
#include "sky/model/PathManager.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/SolarObject.h"
#include "sky/model/TimeManager.h"
#include "sky/model/database/ObjectsDB.h"
#include "sky/render/surfaces/ModelPaths.h"

ENGINE_REGISTER(Corvane::Sky::FakeLandSurface, "Corvane.Sky.FakeLandSurface")

namespace Corvane::Sky {

void FakeLandSurface::Describe(Engine::ClassBuilder<FakeLandSurface>&) {}

FakeLandSurface::FlyShiftDelegate& FakeLandSurface::FlyShiftFunction() {
    return SkyCoreBase::Instance().FlyShift;
}

float FakeLandSurface::FlyShift() const {
    if (const auto& answer = FlyShiftFunction())
        return answer(*solarObject());
    const InfoState& info = InfoState::Current();
    // The object flown to counts up while the one left counts down: at a progress of 0.3 they get
    // 0.3 and 0.7, and other objects get 0.
    return info.skyObject == solarObject()       ? info.FlyProgress
           : info.prevSkyObject == solarObject() ? 1 - info.FlyProgress
                                                 : 0;
}

void FakeLandSurface::ConfigureLoader() {
    templateLoader->LoadingComplete = [this](int lod) { LoadingComplete(lod); };
    const auto& flight = solarObject()->baseObject->orbits();
    const auto landed = std::find_if(flight.begin(), flight.end(), [](const auto& orbit) {
        return orbit->orbitType == SolarOrbit::Stationary;
    });
    // Without a landing the loader keeps its path and source type, and craft_ stays as it was.
    if (landed == flight.end())
        return;
    craft_ = ObjectsDB::MissionModelTag(solarObject()->id, **landed).value_or("");
    std::string ground = (*landed)->parent->Name;
    if (ground.starts_with("67"))
        StartShift = 0.7f;
    // A slash in the name would otherwise add a folder to the path.
    std::replace(ground.begin(), ground.end(), '/', '_');

    const auto& prefix = PathManager::Current().FakelandSurfacePathPrefix;
    std::string& path = templateLoader->sourcePath;
    // The loader's present path serves as the folder between prefix and ground. As the result
    // replaces it, a second call on the same loader would append the ground twice.
    path = ModelPaths::Join(prefix ? prefix(*solarObject()) : "", ModelPaths::Join(path, ground));
    templateLoader->sourceType = ModelPaths::BundleSource();
}

void FakeLandSurface::LoadingComplete(int lod) {
    TemplateSurface::LoadingComplete(lod);
    const auto shadow =
        Engine::Resources::Load<Engine::Texture2D>("Textures/Sky/Shadows/" + craft_);
    ForEachMaterial([&](Engine::Material& material) { material.SetTexture("_ShadowTex", shadow); });
}

void FakeLandSurface::UpdateMaterial() {
    UpdateLightDirection();
    // With a StartShift of 0.98, a flight at 0.99 gives 0.5. The clamp keeps alpha at 0 before the
    // start.
    const float shown = std::clamp((FlyShift() - StartShift) / (1 - StartShift), 0.f, 1.f);
    UpdateColors({mainColor.r, mainColor.g, mainColor.b, mainColor.a * shown * opacity});

    const double JD = ShownJD();
    BaseSolarObject& craft = *solarObject()->baseObject;
    const SolarOrbit& orbit = craft.OrbitByJD(JD);
    // The craft may be on another kind of orbit at the shown date, or have no parent then; it gets
    // the fixed intensity below.
    if (dynamic_cast<Astronomy::StationaryBodyMath*>(orbit.bodyMath.get()) && craft.Parent(JD)) {
        UpdateShadowIntensity(*craft.Parent(JD), SkyCoreBase::Viewer()->Position());
        return;
    }
    ForEachMaterial([](Engine::Material& material) {
        material.SetVector("_ShadowIntensity", {0.5f, 0.5f, 0, 0});
    });
}

}  // namespace Corvane::Sky
