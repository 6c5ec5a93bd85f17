#pragma once

#include <vector>

#include "sky/render/effects/BeltAsteroid.h"
#include "sky/render/effects/BeltModel.h"

namespace Corvane::Sky::Vexa {

class Belt;

/// The asteroids of a belt whose pictures lie in the same textures.
class BeltGroup : public Engine::Component {
    ENGINE_CLASS(BeltGroup)
public:
    static BeltGroup* Create(Belt& belt);

    Engine::Ref<Belt> belt;
    Engine::Ref<Engine::Texture2D> mainTex, heightTex;
    Engine::Ref<Engine::Material> material;
    bool hasMaterial = false;  // the first frame makes it
    std::vector<BeltAsteroid> asteroids;
    std::vector<Engine::Ref<BeltModel>> models;

    void ManualUpdate();
};

}  // namespace Corvane::Sky::Vexa
