/*
 * Checks the asteroid belt by the numbers it hands to its materials and by the mesh it builds. Add
 * makes a belt on a detached node and then brings it into a scene; Value reads back what the belt
 * has written after a step of the runtime.
 */
#include "app/core/belt/Belt.h"

#include <cmath>
#include <numbers>

#include "astronomy/frames/AstroConstants.h"
#include "engine/core/Log.h"
#include "engine/scene/Node.h"
#include "tests/sky/model/SkyInTest.h"

namespace Corvane::Kelvara2 {

using Astronomy::AstroConstants::AU;
using Engine::Ref;

class BeltTest : public testing::Test {
public:
    Belt& Add(bool withMesh = false, const char* inner = "Mars") {
        Engine::Node* node = Engine::Node::CreateDetached("Belt");
        auto* renderer = node->Add<Engine::MeshRenderer>();
        materials = {Engine::Make<Engine::Material>(Engine::Shader::Find("Sky/BeltPoints")),
                     Engine::Make<Engine::Material>(Engine::Shader::Find("Sky/BeltStones"))};
        renderer->SetSharedMaterials({materials[0], materials[1]});
        if (withMesh)
            node->Add<Engine::MeshFilter>();
        // The planet's name is set while the node is still detached, so that the belt finds it
        // when attaching brings it to life.
        auto* belt = node->Add<Belt>();
        belt->smallName = inner;
        Engine::Node::Attach({node}, *Engine::Node::Create("Top")->GetScene());
        return *belt;
    }
    double Value(const char* name) const { return materials[1]->GetFloat(name); }

    Sky::SkyInTest sky{0.02};
    Sky::SkyStandIn viewer;
    std::array<Ref<Engine::Material>, 2> materials;
};

TEST_F(BeltTest, LiesBetweenItsPlanetsAlsoInTheOrrery) {
    // One Julian year after J2000, hence a _Year of 1. The belt reaches from 2.5 to 3.6 AU: 3.05
    // give or take 0.55.
    viewer.Show(2451545 + 365.25);
    Add();
    sky.runtime.Step();
    EXPECT_NEAR(Value("_MeanRadius"), 3.05 * AU, 1);
    EXPECT_NEAR(Value("_rVariance"), 0.55 * AU, 1);
    EXPECT_NEAR(Value("_yVariance"), 0.3 * AU, 1);
    EXPECT_NEAR(Value("_Year"), 1, 1e-6);

    Sky::BaseSolarObject& mars = *sky.Body("Mars").baseObject;
    Sky::BaseSolarObject& jupiter = *sky.Body("Jupiter").baseObject;
    // The global factor set through Mars holds for Jupiter, too: 1.5237 × 0.5 = 0.762 and 5.2043 ×
    // 0.5 × 0.5 = 1.301. The belt keeps its share of the way between them: (2.5 - 1.5237) /
    // (5.2043 - 1.5237) = 0.2653.
    mars.OrbitGlobalMultiplier = 0.5f;
    mars.OrbitLocalMultiplier = 1;
    jupiter.OrbitLocalMultiplier = 0.5f;
    sky.runtime.Step();
    // Orbits of 0.762 and 1.301; the edges lie at 0.2653 and 0.5641 of the way.
    const double inner = 0.7618395 + 0.265262 * 0.5392273, outer = 0.7618395 + 0.564128 * 0.5392273;
    EXPECT_NEAR(Value("_MeanRadius"), (inner + outer) / 2 * AU, 1);
    EXPECT_NEAR(Value("_rVariance"), (outer - inner) / 2 * AU, 1);
}

TEST_F(BeltTest, AsteroidsObeyKepler) {
    const Belt& belt = Add();
    const Engine::Mesh& mesh = *belt.GetNode()->Get<Engine::MeshFilter>()->SharedMesh();
    ASSERT_EQ(mesh.VertexCount(), 8000);
    double sum = 0;
    // An asteroid has four vertices, so 8000 make 2000 of them. The vertex's y runs across the
    // belt's width, the normal's y is the speed in radians a year: at 3.05 AU that is 2π /
    // 3.05^1.5 = 1.18.
    for (int i = 0; i < mesh.VertexCount(); i += 4) {
        const double axis = 3.05 + 0.55 * mesh.Vertices()[i].y;
        EXPECT_NEAR(mesh.Normals()[i].y * std::pow(axis, 1.5), 2 * std::numbers::pi, 1e-3);
        sum += mesh.Vertices()[i].y;
    }
    EXPECT_NEAR(sum / 2000, 0, 0.1);
}

TEST_F(BeltTest, WithoutItsPlanetsItKeepsTheRealRadii) {
    // Must listen before the belt is added. Three steps may bring one error in all, not one a
    // frame.
    Engine::Log::Capture log;
    Add(false, "Vulcan");
    for (int i = 0; i < 3; ++i)
        sky.runtime.Step();
    EXPECT_EQ(log.Texts(Engine::LogLevel::Error).size(), 1u);
    EXPECT_NEAR(Value("_MeanRadius"), 3.05 * AU, 1);
}

TEST_F(BeltTest, AMeshThatIsThereStays) {
    const Belt& belt = Add(true);
    sky.runtime.Step();
    // The filter was there beforehand, so it is left as it is, even without a mesh, while the
    // materials still get their values.
    EXPECT_EQ(belt.GetNode()->Get<Engine::MeshFilter>()->SharedMesh(), nullptr);
    EXPECT_GT(Value("_MeanRadius"), 1);
}

}  // namespace Corvane::Kelvara2
