/*
 * Builds asteroid belts and inspects the meshes that come out. The fixture supplies two variants
 * that share a texture, and Make returns a belt whose fields can still be changed until
 * UpdateState turns them into groups of models. The tests cover how asteroids are spread over
 * meshes, that the seed alone decides their placing, and when a changed belt is built anew.
 */
#include "sky/render/effects/Belt.h"

#include <gtest/gtest.h>

#include "engine/math/Random.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"

namespace Corvane::Sky::Vexa {

class SeededBeltTest : public testing::Test {
public:
    SeededBeltTest() {
        const auto texture =
            Engine::Make<Engine::Texture2D>(8, 8, Engine::TextureFormat::RGB24, false);
        // The two sprites are the left and right halves of one 8 by 8 texture, so both variants
        // can share a mesh.
        for (const float x : {0.f, 4.f}) {
            const auto sprite = Engine::Make<Engine::Sprite>(texture, Engine::Rect{x, 0, 4, 8});
            variants.push_back({sprite, sprite});
        }
    }

    Belt& Make(int count = 1000) {
        auto* belt = Engine::Node::Create("Belt")->Add<Belt>();
        belt->AsteroidVariants = variants;
        belt->AsteroidCount = count;
        return *belt;
    }
    static std::vector<const Engine::Mesh*> MeshesOf(Belt& belt) {
        std::vector<const Engine::Mesh*> meshes;
        for (const auto& group : belt.groups) {
            for (const auto& model : group->models)
                meshes.push_back(model->mesh.Get());
        }
        return meshes;
    }

    Engine::Runtime runtime;
    std::vector<BeltAsteroidVariant> variants;
};

TEST_F(SeededBeltTest, PutsAsteroidsOfOneTextureIntoAsFewMeshesAsPossible) {
    struct Case {
        int count;
        std::vector<int> quads;  // the mesh built last comes first
    };
    // An asteroid is a quad of 4 vertices, and a full mesh takes 16250 of them, or 65000 vertices.
    // Of 20000, the remaining 3750 go into a second mesh.
    const Case cases[] = {{1000, {1000}}, {20000, {3750, 16250}}, {0, {}}};
    for (const auto& [count, quads] : cases) {
        Belt& belt = Make(count);
        belt.UpdateState();
        const auto meshes = MeshesOf(belt);
        ASSERT_EQ(meshes.size(), quads.size()) << count;
        for (size_t i = 0; i < quads.size(); ++i)
            EXPECT_EQ(meshes[i]->VertexCount(), 4 * quads[i]) << count;
    }
    Belt& empty = Make();
    empty.AsteroidVariants.clear();
    empty.UpdateState();
    EXPECT_TRUE(empty.groups.empty());
}

TEST_F(SeededBeltTest, SameSeedGivesTheSameBelt) {
    Engine::Random::Seed(5);
    const float expected = Engine::Random::Value();
    // Rewinds the global generator after peeking at its next number, so that any number drawn by
    // the belts would show up in the check below.
    Engine::Random::Seed(5);
    Belt &a = Make(), &b = Make(), &other = Make();
    other.Seed = 1;
    for (Belt* belt : {&a, &b, &other})
        belt->UpdateState();
    EXPECT_EQ(Engine::Random::Value(), expected) << "others' numbers go on as before";
    const Engine::Mesh& mesh = *MeshesOf(a)[0];
    EXPECT_EQ(MeshesOf(b)[0]->Vertices(), mesh.Vertices());
    EXPECT_NE(MeshesOf(other)[0]->Vertices(), mesh.Vertices());

    // The vertices hold orbits, not places: y is the radius and z the speed. A radius of 1.5 gives
    // 0.1 - 0.05 * 0.5 = 0.075.
    for (const Engine::Vector3& orbit : mesh.Vertices()) {
        // Radii from 1 to 2, speeds from 0.1 to 0.05
        EXPECT_NEAR(orbit.z, 0.1f - 0.05f * (orbit.y - 1), 1e-6);
    }
    float largest = 0;
    for (const Engine::Vector2& size : mesh.Uv2())
        largest = std::max(largest, size.x);
    // With no thickness of its own, the belt is as high as its largest asteroid, which reaches
    // size.x up and down: 0.1 would give 0.2.
    EXPECT_EQ(mesh.Bounds().Size().y, 2 * largest) << "a flat belt";
}

TEST_F(SeededBeltTest, IsMadeAgainOnlyWhenItMayBe) {
    Belt& belt = Make();
    belt.AutoRegenerate = false;
    belt.UpdateState();
    const Engine::Ref<BeltGroup> first = belt.groups[0];
    belt.AsteroidCount = 10;
    belt.MarkMeshAsDirty();
    belt.UpdateState();
    EXPECT_EQ(belt.groups[0], first);
    // The change marked earlier is still pending, so allowing it is enough: 10 asteroids give 40
    // vertices.
    belt.AutoRegenerate = true;
    belt.UpdateState();
    EXPECT_EQ(MeshesOf(belt)[0]->VertexCount(), 40);
}

}  // namespace Corvane::Sky::Vexa
