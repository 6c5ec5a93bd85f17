/*
 * Finds a star by its tag or English name and shows it in a picture's scene. FindStar hands over a
 * star that the caller then owns, and LookAtStar puts such a star on the body of the star template
 * and runs frames until that body is ready.
 */
#include "tools/skypicture/StarShot.h"

#include <strings.h>

#include "app/core/stars/StarBody.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "sky/model/database/ObjectsDB.h"
#include "sky/render/stars/BaseStarSize.h"
#include "tools/skypicture/StarNames.h"

using namespace Corvane;
using namespace Corvane::Sky;

std::unique_ptr<Star> FindStar(const std::string& name) {
    for (auto& star : ObjectsDB::StarNamedObjects()) {
        const auto known = StarNames().find(star->tag());
        const bool isNamed =
            known != StarNames().end() && strcasecmp(known->second.c_str(), name.c_str()) == 0;
        // Tags must match exactly, names in any case of letters; the first match wins.
        if (star->tag() == name || isNamed)
            return std::move(star);
    }
    return nullptr;
}

bool LookAtStar(BodyPicture& scene, Star& star, const MathLib::Vector3D& direction, double distance,
                int mostFrames) {
    scene.LookAtTemplate("Templates/Solar/Star", direction, distance * BaseStarSize);
    auto& body = *Engine::Node::FindFirst<Kelvara2::StarBody>();
    body.Init(star, body.GetNode()->Parent(), SkySceneObject::transparentSorter());
    body.SetIsVisible(true);
    // The sorter only knows bodies that came to life with it.
    body.GetNode()->SetActive(false);
    body.GetNode()->SetActive(true);
    // Readiness is asked after each step, so 0 frames give false at once.
    for (int i = 0; i < mostFrames; ++i) {
        Engine::Runtime::Current()->Step();
        if (body.IsReady())
            return true;
    }
    return false;
}
