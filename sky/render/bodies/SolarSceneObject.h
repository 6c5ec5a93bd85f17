#pragma once

#include <string>

#include "engine/scene/Node.h"
#include "sky/render/bodies/BaseBody.h"
#include "sky/render/bodies/SkySceneObject.h"

namespace Corvane::Sky {

class SolarObject;

/// The node of a body of the solar system, a spacecraft or a satellite. It owns a surface body for
/// near and a point body for far, fades between them by the size on the screen, and decides when
/// the maps are loaded.
class SolarSceneObject : public SkySceneObject {
    ENGINE_CLASS(SolarSceneObject)
public:
    SolarObject* solarObject = nullptr;
    // Either may be missing.
    Engine::Ref<BaseBody> surfaceBody;
    Engine::Ref<BaseBody> pointBody;

    Sky::SkyObject* SkyObject() const override;
    BaseBody* BodyObject() const { return surfaceBody.Get(); }

    /// Once: makes both bodies.
    void Create(SolarObject* object);
    void ResetSolarObject(SolarObject* object);
    BaseBody* LoadSurface();
    BaseBody* LoadPoint();
    void InitSurfaceState();
    /// One step of the change from one body to the other; either may be null.
    void ChangeState(BaseBody* from, BaseBody* to);

    /// An inactive body out of the template "Templates/Solar/NAME"; null when that is missing or
    /// has no such component.
    template <class T>
    T* CreateBody(const std::string& name);

    /// The name of the template that shows this object near by.
    static std::string SurfaceTemplate(SolarObject& object);
    /// What takes its place when it is missing.
    static std::string FallbackTemplate(SolarObject& object);

    void OnEnable() override;
    void OnFrame() override;

private:
    Engine::Node* InstantiateBody(const std::string& name);
    void SetUpBody(BaseBody& body);
    void PreloadSurface();
};

template <class T>
T* SolarSceneObject::CreateBody(const std::string& name) {
    Engine::Node* node = InstantiateBody(name);
    T* body = node ? node->Get<T>() : nullptr;
    if (body)
        SetUpBody(*body);
    else
        Engine::Destroy(node);
    return body;
}

}  // namespace Corvane::Sky
