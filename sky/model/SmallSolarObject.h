#pragma once

#include <limits>
#include <memory>

#include "sky/model/SolarObject.h"

namespace Corvane::Sky {

struct EllipticalObject;

/// A body whose orbit comes from a row of elements.
class SmallSolarObject : public SolarObject {
public:
    SmallSolarObject(const EllipticalObject& row, std::shared_ptr<BaseSolarObject> base);
    std::optional<std::string> GetFiguresKind() override { return "sso"; }
};

class AsteroidSolarObject : public SmallSolarObject {
public:
    using SmallSolarObject::SmallSolarObject;
    std::optional<std::string> TypeIdentifier() override { return "Asteroids"; }
    Engine::Ref<Engine::Texture2D> Icon() override;
    std::string IconName() override { return "Asteroids/" + tag(); }
    std::string DefaultIconName() override { return "Asteroids/Asteroid"; }
};

class CometSolarObject : public SmallSolarObject {
public:
    using SmallSolarObject::SmallSolarObject;
    std::optional<std::string> TypeIdentifier() override { return "Comets"; }
    /// Unknown: the haze outshines the core by far, and each time anew.
    float GetMagnitude(SkyObject&, double, INavigator&) override {
        return std::numeric_limits<float>::infinity();
    }
    Engine::Ref<Engine::Texture2D> Icon() override;
    std::string IconName() override { return "Comets/" + tag(); }
    std::string DefaultIconName() override { return "Other/Comet"; }
};

class DwarfSolarObject : public SmallSolarObject {
public:
    using SmallSolarObject::SmallSolarObject;
    std::optional<std::string> TypeIdentifier() override { return "Dwarfs"; }
    Engine::Ref<Engine::Texture2D> Icon() override;
    std::string IconName() override { return "Dwarfs/" + baseObject->Name; }
    std::string DefaultIconName() override { return "Dwarfs/Dwarf"; }
};

}  // namespace Corvane::Sky
