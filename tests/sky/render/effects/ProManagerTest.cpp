/*
 * Loads a star model from JSON and checks how its manager and emitters work together. On
 * instantiation the two emitters create loop items, which the manager collects and gives its own
 * material. The scale set on the manager goes to the emitters, even when it is set while the model
 * is still inactive, and the colour reaches the material by the time a frame has run.
 */
#include "sky/render/effects/ProManager.h"

#include <gtest/gtest.h>

#include <set>

#include "engine/assets/Resources.h"
#include "engine/assets/Template.h"
#include "engine/render/MeshFile.h"
#include "engine/render/MeshFilter.h"
#include "engine/render/MeshRenderer.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "sky/render/effects/ProEmmiter.h"
#include "sky/render/effects/ProItem.h"
#include "tests/support/TemporaryContent.h"

using namespace Corvane::Sky;

TEST(ProManager, EmittersFillTheModelWithLoops) {
    // Both emitters name their manager by its path in the model and ask for 3 copies of Loop,
    // whose mesh is replaced by one carrying times in its second UV set.
    const TemporaryContent content{
        {"shaders/Test/Fire.glsl",
         R"(/*{ "properties": {"_Color": "color 1 1 1 1"}, "passes": [{}] }*/)"},
        {"resources/Fire.material.json", R"({ "shader": "Test/Fire" })"},
        {"resources/Loop.template.json", R"({ "components": [
            { "class": "MeshFilter", "mesh": "Arch" }, { "class": "MeshRenderer" } ] })"},
        {"resources/Arch.mesh", Engine::MeshFile::Write(*Engine::Mesh::Sphere(2))},
        {"resources/Model.template.json", R"({ "name": "Model", "components": [
            { "class": "Corvane.Sky.ProManager", "material": "Fire", "color": [1, 0.5, 0] } ],
            "children": [
            { "name": "A", "components": [ { "class": "Corvane.Sky.ProEmmiter", "count": 3,
              "itemTemplate": "Loop", "manager": "/Model" } ] },
            { "name": "B", "components": [ { "class": "Corvane.Sky.ProEmmiter", "count": 3,
              "itemTemplate": "Loop", "manager": "/Model" } ] } ] })"}};
    Engine::Runtime runtime;
    const auto original = Engine::Resources::Load<Engine::Template>("Model");
    auto& first = *Engine::Instantiate(original)->Get<ProManager>();
    auto& second = *Engine::Instantiate(original)->Get<ProManager>();
    // Two suns have colours of their own.
    EXPECT_NE(first.material, second.material);

    // Two emitters with 3 items each. The numbers in the names run on from one emitter to the
    // next, Flare0 to Flare5.
    ASSERT_EQ(first.items.size(), 6u);
    for (int i = 0; i < 6; ++i) {
        const ProItem& item = *first.items[i];
        EXPECT_EQ(item.Name(), "Flare" + std::to_string(i));
        EXPECT_EQ(item.GetNode()->Get<Engine::MeshRenderer>()->SharedMaterial(), first.material);
        std::set<float> delays;
        // In the second UV set, x is a delay from 6 to 10 and y the duration of the item, the same
        // for the whole mesh.
        for (const auto& times : item.GetNode()->Get<Engine::MeshFilter>()->SharedMesh()->Uv2()) {
            EXPECT_EQ(times.y, item.duration);
            EXPECT_TRUE(times.x >= 6 && times.x <= 10);
            delays.insert(times.x);
        }
        EXPECT_GT(delays.size(), 10u);
    }

    first.SetItemsScale(0.1f);
    EXPECT_EQ(first.emmiters[1]->GetNode()->LocalScale().x, 0.1f);
    // Items keep a local scale of 1, because the emitter above them already carries the 0.1;
    // scaling both would give 0.01.
    EXPECT_EQ(first.items[5]->GetNode()->LocalScale().x, 1);

    // A model that is loaded in advance sleeps until its star is seen.
    Engine::Node* asleep = Engine::Node::Create("Asleep");
    asleep->SetActive(false);
    auto& third = *Engine::Instantiate(original, asleep)->Get<ProManager>();
    // Set before the model wakes, so the value must be kept until the emitters are there to take
    // it.
    third.SetItemsScale(0.1f);
    asleep->SetActive(true);
    ASSERT_EQ(third.emmiters.size(), 2u);
    EXPECT_EQ(third.emmiters[0]->GetNode()->LocalScale().x, 0.1f);

    runtime.Step();
    // The green part of the model's colour, [1, 0.5, 0], has replaced the 1 that the shader
    // declares.
    EXPECT_EQ(first.material->GetColor("_Color").g, 0.5f);
}
