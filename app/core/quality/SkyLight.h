#pragma once

#include "engine/assets/Template.h"
#include "engine/core/Classes.h"
#include "engine/math/Color.h"
#include "engine/scene/Component.h"

namespace Corvane::Kelvara2 {

/// The faint light that comes from all around, for the shaders of spacecraft: from above, from the
/// side and from below.
class SkyLightColors : public Engine::Component {
    ENGINE_CLASS(SkyLightColors)
public:
    Engine::Color Up, Side, Down;
};

/// Hands the colours of its present sky to all shaders.
class SkyLight : public Engine::Component {
    ENGINE_CLASS(SkyLight)
public:
    Engine::Ref<SkyLightColors> GlobalSky() const { return globalSky_; }
    void SetGlobalSky(Engine::Ref<SkyLightColors> sky);

private:
    Engine::Ref<SkyLightColors> globalSky_;
};

/// Chooses one of two skies by the device's quality.
class AdjustImageLighting : public Engine::Component {
    ENGINE_CLASS(AdjustImageLighting)
public:
    void OnStart() override;

private:
    Engine::Ref<SkyLight> mng_;
    Engine::Ref<Engine::Template> lowSky_, hiSky_;
};

}  // namespace Corvane::Kelvara2
