#include "sky/model/SmallSolarObject.h"

#include "engine/render/Texture2D.h"
#include "sky/model/SearchIcon.h"
#include "sky/model/database/Rows.h"

namespace Corvane::Sky {

namespace {

Engine::Ref<Engine::Texture2D> IconOr(const std::string& name, const std::string& otherwise) {
    const auto icon = LoadSearchIcon(name);
    return icon ? icon : LoadSearchIcon(otherwise);
}

}  // namespace

SmallSolarObject::SmallSolarObject(const EllipticalObject& row,
                                   std::shared_ptr<BaseSolarObject> base)
    : SolarObject(row.id, row.type, row.name, std::move(base), false) {
    ObjectModelType = row.hasModel;
    Albedo = row.albedo;
    fakeRadiusScale_ = row.fakeRadiusScale == 0 ? 1 : row.fakeRadiusScale;
    leastSize_ = 8;
}

Engine::Ref<Engine::Texture2D> AsteroidSolarObject::Icon() {
    return IconOr("Asteroids/" + baseObject->Name, DefaultIconName());
}

Engine::Ref<Engine::Texture2D> CometSolarObject::Icon() {
    return LoadSearchIcon(DefaultIconName());
}

Engine::Ref<Engine::Texture2D> DwarfSolarObject::Icon() {
    return IconOr("Dwarfs/" + baseObject->Name, DefaultIconName());
}

}  // namespace Corvane::Sky
