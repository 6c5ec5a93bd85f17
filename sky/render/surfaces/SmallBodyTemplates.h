#pragma once

#include "sky/render/surfaces/TemplateSurface.h"

namespace Corvane::Sky {

/// The model of a small body instead of a globe. It keeps its own colours and only follows the Sun.
class SmallBodyTemplateSurface : public TemplateSurface {
    ENGINE_CLASS(SmallBodyTemplateSurface)
public:
    void UpdateMaterial() override;

protected:
    /// Path and level of detail of the object's own model or, when it is named, of a common one.
    void Configure(const std::function<std::string()>& prefix, const char* commonModel = nullptr);
};

class CometTemplateSurface : public SmallBodyTemplateSurface {
    ENGINE_CLASS(CometTemplateSurface)
public:
    void ConfigureLoader() override;
};

class AsteroidTemplateSurface : public SmallBodyTemplateSurface {
    ENGINE_CLASS(AsteroidTemplateSurface)
public:
    void ConfigureLoader() override;
};

/// All asteroids without a model of their own look alike.
class DefaultAsteroidTemplateSurface : public SmallBodyTemplateSurface {
    ENGINE_CLASS(DefaultAsteroidTemplateSurface)
public:
    void ConfigureLoader() override;
};

/// And so do all such dwarf planets.
class DefaultDwarfTemplateSurface : public SmallBodyTemplateSurface {
    ENGINE_CLASS(DefaultDwarfTemplateSurface)
public:
    void ConfigureLoader() override;
};

}  // namespace Corvane::Sky
