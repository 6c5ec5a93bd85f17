/*
 * Holds the active days, speed and rating of a meteor shower with the streaks drawn for it, and
 * overrides the answers in which a shower differs from other static objects.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "engine/math/Vector3.h"
#include "sky/model/StaticObject.h"

namespace Corvane::Sky {

/// A meteor shower, at the point from which it seems to come.
class Meteor : public StaticObject {
public:
    float speed = 0;  // km/s
    // `GetValueForKey` appends this to "MeteorRating" to form a text key, so 3 looks up
    // "MeteorRating3". A new value needs a text under its own key.
    int32_t rating = 0;
    // Days after 1 January
    int32_t startDay = 0, finishDay = 0, peakDay = 0;

    /// One drawn streak; the renderer's.
    struct Light {
        Engine::Vector3 tailPosition, headPosition, startPosition, finishPosition,
            headToTargetDelta, tailToTargetDelta;
        float alpha = 0, time = 0, speed = 0;
    };
    bool visible = false;
    std::vector<Light> lights;

    SkyObjectType type() const override { return SkyObjectType::MeteorShower; }
    double targetFov() override { return 45; }
    std::optional<std::string> Comment() override;
    std::vector<std::string> Search() override;
    Engine::Ref<Engine::Texture2D> Icon() override;
    std::string IconName() override { return "Other/MeteorShower"; }
    bool Allowed3D() override { return false; }
    // The shower's own tag comes first, then the identifier that showers share.
    std::vector<std::string> GetFactsIdentifiers() override { return {tag(), "Meteors"}; }
    std::optional<std::string> GetFiguresKind() override { return "meteor"; }
    std::optional<std::string> GetValueForKey(const std::string& key, double JD, SkyObject& sun,
                                              INavigator& navigator) override;
};

}  // namespace Corvane::Sky
