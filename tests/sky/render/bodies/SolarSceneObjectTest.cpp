/*
 * Checks how the scene object of a solar body picks its surface template and how it swaps one body
 * for another. The first test runs a table of names and kinds through two static lookups, then
 * changes what the device check answers. The second calls ChangeState by hand with frames run in
 * between, since opacities move with the frames, and calls it again before it expects the old body
 * to be hidden.
 */
#include "sky/render/bodies/SolarSceneObject.h"

#include <gtest/gtest.h>

#include "sky/model/SkyCoreBase.h"
#include "sky/model/VisualState.h"
#include "tests/sky/model/SkyInTest.h"
#include "tests/sky/render/bodies/BodyInTest.h"

namespace Corvane::Sky {

struct NamedObject : SolarObject {
    NamedObject(const char* name, SkyObjectType type)
        : SolarObject(1, type, name, std::make_shared<BaseSolarObject>(name, 1), false) {}
    float GetMagnitude(SkyObject&, double, INavigator&) override { return 0; }
};

TEST(SolarSceneObject, ChoosesTemplatesByNameKindAndDevice) {
    using enum SkyObjectType;
    struct Case {
        const char* name;
        SkyObjectType type;
        const char* expected;
        const char* fallback;
    };
    // Kind counts as well as name: Ceres as an Asteroid gets the plain Asteroid template, but as a
    // Dwarf DefaultDwarfWithTemplate. The fallback follows from the kind alone in these rows.
    const Case cases[] = {
        {"Earth", Planet, "Earth", "PlanetBody"},
        {"Earthling", Planet, "Earthling", "PlanetBody"},
        {"Bennu", Asteroid, "AsteroidWithTemplate", "Asteroid"},
        {"Ceres", Asteroid, "Asteroid", "Asteroid"},
        {"Ceres", Dwarf, "DefaultDwarfWithTemplate", "Dwarf"},
        {"Pallas", Asteroid, "DefaultAsteroidWithTemplate", "Asteroid"},
        {"Quaoar", Dwarf, "DefaultDwarfWithTemplate", "Dwarf"},
        {"Haumea", Dwarf, "Haumea", "Dwarf"},
        {"67P_Churyumov", Comet, "CometWithTemplate", "Comet"},
        {"1P_Halley", Comet, "1P_Halley", "Comet"},
    };
    const Engine::Runtime runtime;
    bool isGoodDevice = true;
    // The lambda holds isGoodDevice by reference, so changing the local further down changes the
    // answer without a new callback.
    VisualState::Current().SupportHiEarth = [&] { return isGoodDevice; };
    for (const auto& [name, type, expected, fallback] : cases) {
        NamedObject object(name, type);
        EXPECT_EQ(SolarSceneObject::SurfaceTemplate(object), expected) << name;
        EXPECT_EQ(SolarSceneObject::FallbackTemplate(object), fallback) << name;
    }
    isGoodDevice = false;
    for (const std::string name : {"Earth", "Sun"}) {
        NamedObject object(name.c_str(), Planet);
        EXPECT_EQ(SolarSceneObject::SurfaceTemplate(object), name + "Low");
    }
}

TEST(SolarSceneObject, CrossFadesOverSeveralFrames) {
    BodyInTest test({"Earth"});
    SolarObject& object = *new NamedObject("Earth", SkyObjectType::Planet);  // never busy
    const std::unique_ptr<SolarObject> owner(&object);
    auto* node = Engine::Node::Create("Object")->Add<SolarSceneObject>();
    BaseBody& from = *test.body;
    auto& to = *Engine::Node::Create("To")->Add<BaseBody>();
    to.Init(nullptr, test.provider, nullptr);
    // Hidden at the start, so that its being shown later must come from ChangeState.
    to.GetNode()->SetActive(false);
    const auto shown = [](const BaseBody& body) { return body.GetNode()->ActiveSelf(); };
    SkyCoreBase::Instance().GetSelectedObject.Set([] { return nullptr; });

    node->ChangeState(nullptr, nullptr);
    node->ChangeState(&from, &to);
    EXPECT_TRUE(shown(from) && shown(to));
    EXPECT_EQ(to.opacity(), 0);
    // Three frames stop part of the way; the three after the repeated call must bring the new body
    // to exactly 1.
    test.RunFrames(3);
    node->ChangeState(&from, &to);  // on its way: nothing
    EXPECT_TRUE(shown(from) && shown(to));
    EXPECT_LT(from.opacity(), 1);
    test.RunFrames(3);
    EXPECT_EQ(to.opacity(), 1);
    node->ChangeState(&from, &to);
    EXPECT_FALSE(shown(from));

    // Back again, it fades in as before.
    node->ChangeState(&to, &from);
    EXPECT_EQ(from.opacity(), 0);
    test.RunFrames(7);
    node->ChangeState(&to, &from);
    EXPECT_FALSE(shown(to));
    EXPECT_EQ(from.opacity(), 1);

    // A null on either side takes effect at once: no frames run between these calls and their
    // checks.
    node->ChangeState(&from, nullptr);
    EXPECT_FALSE(shown(from));
    node->ChangeState(nullptr, &from);
    EXPECT_TRUE(shown(from));
}

}  // namespace Corvane::Sky
