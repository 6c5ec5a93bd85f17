/*
 * Checks a set of static helpers for rendering: damping, guarded arithmetic, map projection, air
 * thickness, material and keyword edits, scattering values and nested random seeds. Most tests are
 * tables of inputs with results that can be worked out by hand. The helpers are independent of
 * each other, but those for materials share PlainMaterial, and the random ones work on the
 * engine's global generator.
 */
#include "sky/render/helpers/Helper.h"

#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/render/Shader.h"

using namespace Corvane::Sky;
using Engine::Make;
using Engine::Material;
using Engine::Ref;
using Engine::Vector3;
using Engine::Vector4;

namespace {

// The shader declares the two properties that the scattering test reads back; the name can be
// changed to get a material with another shader.
Ref<Material> PlainMaterial(const std::string& shader = "Test/HelperPlain") {
    static const char* const Text =
        R"(/*{ "properties": {"_Mie": "vector 0 0 0 0", "_Rayleigh": "float 0"}, "passes": [{}] }*/)";
    return Make<Material>(Engine::Shader::Add(shader, Text));
}

}  // namespace

TEST(Helper, DampsTowardsTheTargetAndNeverPastIt) {
    // The step is the larger of two: the share 1 - exp(-dampening * elapsed) of the way, and
    // minStep * elapsed. With 1 and 1 the share is 0.63212, or 6.3212 of 10. With a minimum of 3,
    // one second gives 3, and nine would give 27 but stop at 10.
    const struct {
        float dampening, elapsed, minStep, expected;
    } cases[] = {{1, 0, 0, 0}, {1000, 1, 0, 10}, {0, 1, 3, 3}, {0, 9, 3, 10}, {1, 1, 0, 6.3212f}};
    for (const auto& c : cases) {
        EXPECT_NEAR(Helper::Dampen(0, 10, c.dampening, c.elapsed, c.minStep), c.expected, 1e-3f);
        const Vector3 target{0, 6, 8};
        const Vector3 moved = Helper::Dampen3({}, target, c.dampening, c.elapsed, c.minStep);
        EXPECT_NEAR(moved.Length(), c.expected, 1e-3f);
        // The target is 10 long, so the dot product reaches length times 10 only if the movement
        // points straight at it.
        EXPECT_NEAR(Vector3::Dot(moved, target), moved.Length() * 10, 1e-3f);
        const auto turned =
            Helper::Dampen(Engine::Quaternion::Identity, Engine::Quaternion::Euler(0, 10, 0),
                           c.dampening, c.elapsed, c.minStep);
        EXPECT_NEAR(turned.EulerAngles().y, c.expected, 0.05f);
    }
}

TEST(Helper, AnswersZeroWhereThereIsNoResult) {
    EXPECT_EQ(Helper::Reciprocal(0), 0);
    EXPECT_EQ(Helper::Divide(1, 0), 0);
    // An argument just above 1, as rounding can produce, gives 0 and not NaN.
    EXPECT_EQ(Helper::Acos(1.01f), 0);
    EXPECT_EQ(Helper::DistanceToHorizon(1, 1), 0);
    // The line of sight touches the sphere at a right angle: the root of 5 * 5 - 3 * 3 is 4.
    EXPECT_FLOAT_EQ(Helper::DistanceToHorizon(3, 5), 4);
    EXPECT_EQ(Helper::CalculateSpriteUV(nullptr), Vector4{});
}

TEST(Helper, ProjectsDirectionsOntoAMap) {
    // Forward is the middle of the map, u falls towards +x and the seam lies behind. The last
    // direction has length 2, so the input needn't be normalized.
    const struct {
        Vector3 direction;
        float u, v;
    } cases[] = {{{0, 0, 1}, 0.5f, 0.5f},
                 {{1, 0, 0}, 0.25f, 0.5f},
                 {{-1, 0, 0}, 0.75f, 0.5f},
                 {{0, 0, -1}, 0, 0.5f},
                 {{0, 2, 0}, 0.5f, 1}};
    for (const auto& c : cases) {
        const Engine::Vector2 uv = Helper::CartesianToPolarUV(c.direction);
        EXPECT_NEAR(uv.x, c.u, 1e-6f);
        EXPECT_NEAR(uv.y, c.v, 1e-6f);
    }
}

// A sphere of 1 with air up to 1.25: a line that touches the ground has 0.75 of air on either side.
TEST(Helper, MeasuresTheAirOnTheWayToTheHorizon) {
    // At distance 1 the viewer stands on the ground, with 0.25 of air overhead and 0.75 towards
    // the horizon, the root of 1.25 * 1.25 - 1. From 1.25 outwards the line to the sky crosses
    // both halves, 1.5, however far away the viewer is.
    const struct {
        float distance, ground, sky;
    } cases[] = {{1, 0.25f, 0.75f}, {1.25f, 0.75f, 1.5f}, {10, 0.75f, 1.5f}};
    for (const auto& c : cases) {
        float ground = 0, sky = 0;
        Helper::CalculateAtmosphereThicknessAtHorizon(1, 1.25f, c.distance, ground, sky);
        EXPECT_NEAR(ground, c.ground, 1e-5f) << c.distance;
        EXPECT_NEAR(sky, c.sky, 1e-5f) << c.distance;
    }
}

TEST(Helper, EditsTheMaterialsOfARenderer) {
    Engine::Node* node = Engine::Node::CreateDetached("Renderer");
    auto* renderer = node->Add<Engine::MeshRenderer>();
    // The second material is built from the shader of the first, which is what ReplaceMaterial
    // goes by below.
    const Ref<Material> first = PlainMaterial(), second = Make<Material>(first->GetShader()),
                        other = PlainMaterial("Test/HelperOther");
    using List = Engine::MeshRenderer::Materials;

    renderer->SetSharedMaterials({first, nullptr});
    // A material that is already there is not added twice, and the empty slot stays as it is.
    Helper::AddMaterial(renderer, first);
    EXPECT_EQ(renderer->SharedMaterials(), (List{first, nullptr}));
    // Adding a new one does clear out the empty slot.
    Helper::AddMaterial(renderer, other);
    EXPECT_EQ(renderer->SharedMaterials(), (List{first, other}));
    // Removes first, which has the same shader, and puts second at the end, so the order changes.
    Helper::ReplaceMaterial(renderer, second);
    EXPECT_EQ(renderer->SharedMaterials(), (List{other, second}));
    Helper::RemoveMaterial(renderer, other);
    EXPECT_EQ(renderer->SharedMaterials(), List{second});
    Helper::AddMaterial(nullptr, first);
    // The node was created detached, so the test destroys it itself.
    Engine::DestroyNow(node);
}

TEST(Helper, SwitchesKeywords) {
    const Ref<Material> material = PlainMaterial();
    Helper::SetKeywords(material.Get(), {"A", "B"}, {"C"});
    // Turns on the first list and turns off the second. X was never on, which does no harm; B is
    // in neither list and stays.
    Helper::SetKeywords(material.Get(), {"C"}, {"A", "X"});
    EXPECT_EQ(material->Keywords(), (std::vector<std::string>{"B", "C"}));
    // With a single set, the keywords are replaced as a whole: B and C go although nothing names
    // them.
    Helper::SetKeywords(material.Get(), std::set<std::string>{"D"});
    EXPECT_EQ(material->Keywords(), std::vector<std::string>{"D"});

    // The same strings in another order count as different. Null equals null but not an array.
    const std::vector<std::string> array{"a", "b"}, turned{"b", "a"};
    EXPECT_TRUE(Helper::ArraysEqual(&array, &array));
    EXPECT_FALSE(Helper::ArraysEqual(&array, &turned));
    const std::vector<std::string>* none = nullptr;
    EXPECT_FALSE(Helper::ArraysEqual(&array, none));
    EXPECT_TRUE(Helper::ArraysEqual(none, none));
}

TEST(Helper, WritesHowAirScattersLight) {
    // The null in the middle must be skipped without ending the loop, so the third material is
    // checked too.
    const Ref<Material> materials[] = {PlainMaterial(), nullptr, PlainMaterial()};
    Helper::WriteMie(0, 1, materials);
    Helper::WriteRayleigh(0.5f, materials);
    for (const int i : {0, 2}) {
        const Vector4 mie = materials[i]->GetVector("_Mie");
        EXPECT_NEAR(mie.x, 0, 1e-6f);
        EXPECT_NEAR(mie.y, 1, 1e-6f);
        EXPECT_NEAR(mie.z, 1, 1e-6f);
        EXPECT_NEAR(mie.w, 0.75f, 1e-6f);
        EXPECT_EQ(materials[i]->GetFloat("_Rayleigh"), 0.5f);
    }
}

TEST(Helper, SaysWhichShaderIsMissing) {
    Engine::Log::Capture log;
    EXPECT_FALSE(Helper::CreateTempMaterial("Sky/NoSuchShader"));
    EXPECT_TRUE(log.Has(Engine::LogLevel::Error, "Failed to find shader: Sky/NoSuchShader"));
}

TEST(Helper, RandomSeedsNest) {
    Engine::Random::Seed(1);
    const float first = Engine::Random::Value(), second = Engine::Random::Value();

    Engine::Random::Seed(1);
    // Each Begin keeps the state of the generator and each End brings it back. The first End
    // returns to the stream of seed 2 after inner was drawn, so another number follows; the second
    // returns to the outer stream, which goes on as if nothing had been drawn.
    Helper::BeginRandomSeed(2);
    const float inner = Engine::Random::Value();
    Helper::BeginRandomSeed(1);
    EXPECT_EQ(Engine::Random::Value(), first);
    Helper::EndRandomSeed();
    EXPECT_NE(Engine::Random::Value(), inner);
    Helper::EndRandomSeed();
    EXPECT_EQ(Engine::Random::Value(), first);
    EXPECT_EQ(Engine::Random::Value(), second);
}
