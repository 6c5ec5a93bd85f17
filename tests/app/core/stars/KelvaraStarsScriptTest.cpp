/*
 * Checks the star field, whose stars lie as squares in a few chunk meshes, and the selected star
 * that is taken out of them. The fixture copies the texture coordinates of all meshes before a
 * star is selected, so a later difference shows which squares were changed. The tests set the
 * field's parameters, select stars or move the origin directly, then read the buffers, meshes or
 * star positions. The last one goes the whole way from a star through the camera to a tap on the
 * screen.
 */
#include "app/core/stars/KelvaraStarsScript.h"

#include <gtest/gtest.h>

#include "app/core/stars/StarSceneObject.h"
#include "engine/scene/Node.h"
#include "sky/model/Star.h"
#include "tests/app/core/SceneInTest.h"

namespace Corvane::Kelvara2 {

using Engine::Vector2;
using Sky::Star;

class KelvaraStarsScriptTest : public testing::Test {
public:
    KelvaraStarsScriptTest() {
        for (const auto& mesh : field.starMeshes)
            files.push_back(mesh->Uv2());
    }

    /// Stars whose squares differ from the file's.
    std::vector<Star*> Missing() {
        std::vector<Star*> missing;
        for (int chunk = 0; chunk < int(files.size()); ++chunk) {
            const std::vector<Vector2>& now = field.starMeshes[chunk]->Uv2();
            // A star has four vertices, and the first stands for all of them: vertex 160 belongs
            // to star 40. The result is ordered by chunk and then by star, which the expected
            // lists have to follow.
            for (size_t i = 0; i < now.size(); i += 4) {
                if (now[i] != files[chunk][i])
                    missing.push_back(field.GetStar(chunk, int(i / 4)));
            }
        }
        return missing;
    }

    SceneInTest scene;
    // Found while the members are initialised, so scene has to be declared before it and must
    // already hold the field. The constructor then reads the meshes through it.
    KelvaraStarsScript& field = *Engine::Node::FindFirst<KelvaraStarsScript>();
    std::vector<std::vector<Vector2>> files;
};

TEST_F(KelvaraStarsScriptTest, StarsAmongThePlanetsHaveTheirEverydaySize) {
    struct Case {
        float parameter;
        std::array<float, 4> radius, alpha;  // of the first chunks
    };
    // Each row gives the first four chunks. A chunk whose alpha reaches 0, such as the last one
    // for 1 and 2, has to be inactive as well.
    const Case cases[] = {{0.5f, {3.75f, 3.75f, 4, 4}, {1, 1, 0.625f, 0.3125f}},
                          {1, {4, 4, 4, 4}, {1, 1, 0.5f, 0}},
                          {2, {10, 10, 5, 4}, {1, 1, 1, 0}}};
    for (const auto& [parameter, radius, alpha] : cases) {
        field.SetStarParameters(parameter, 0);
        for (int chunk = 0; chunk < 4; ++chunk) {
            EXPECT_FLOAT_EQ(field.Buffer(chunk).scale, radius[chunk]) << parameter << ' ' << chunk;
            EXPECT_FLOAT_EQ(field.Buffer(chunk).alpha, alpha[chunk]) << parameter << ' ' << chunk;
            EXPECT_EQ(field.Buffer(chunk).active, alpha[chunk] > 0);
        }
    }
    scene.Open();
    // The loop left this chunk at 10, so opening the scene has set it anew, to the value of the
    // first row.
    EXPECT_FLOAT_EQ(field.Buffer(0).scale, 3.75f) << "at the Sun";
}

TEST_F(KelvaraStarsScriptTest, TheLastTwoSelectedStarsAreOutsideTheirChunks) {
    Star *a = field.GetStar(0, 3), *b = field.GetStar(0, 40), *c = field.GetStar(4, 100);
    ASSERT_TRUE(a && b && c);
    struct Step {
        Star* selected;
        std::vector<Star*> missing;
    };
    // Think of two places, the current selection and the one before. A new selection moves the
    // current one back, so a, b, c leaves b and c missing and a returns to its chunk. Selecting
    // nothing counts as a change too: b moves back and c returns. Selecting the same again moves
    // nothing.
    const Step steps[] = {{a, {a}},       {a, {a}},       {b, {a, b}}, {c, {b, c}},   {b, {b, c}},
                          {nullptr, {b}}, {nullptr, {b}}, {a, {a}},    {nullptr, {a}}};
    int number = 0;
    for (const auto& [selected, missing] : steps) {
        field.UpdateSelectedStar(selected);
        scene.Frames(1);
        EXPECT_EQ(Missing(), missing) << "step " << number++;
        EXPECT_EQ(field.selectedStar->star, selected);
    }
}

TEST_F(KelvaraStarsScriptTest, ASelectedStarKeepsItsPlaceWhenTheOriginMoves) {
    Star* star = field.GetStar(0, 0);
    field.UpdateSelectedStar(star);
    field.UpdateStarsPositions({1e6, 0, 0});
    // The place is worked out from realPosition, not from the last position, so repeated moves of
    // the origin don't add up.
    EXPECT_EQ(star->position.x, star->realPosition.x - 1e6);
}

TEST_F(KelvaraStarsScriptTest, AFingerFindsTheStarBelowIt) {
    scene.Open();
    SkyViewerScript& viewer = SceneInTest::Viewer();
    int tapped = 0;
    // Goes through the first chunk until three known stars have been tapped; the count at the end
    // makes sure that the loop didn't just skip them all.
    for (int i = 0; i < 2000 && tapped < 3; ++i) {
        const Star& star = *field.GetStar(0, i);
        if (!field.GetStar(0, i)->IsKnown())
            continue;
        SceneInTest::Camera().FixCamera(
            {}, MathLib::QuaternionD::LookRotation(star.direction, MathLib::Vector3D::up), true);
        // No frame runs between turning the camera and projecting, so values kept from the
        // previous direction have to be dropped here.
        viewer.InvalidateCaches();
        // The eye is taken back to the fixed origin, because the star's place from the field is
        // measured from there.
        const auto eye = viewer.Position() + viewer.ZeroPoint();
        const auto pixel =
            viewer.WorldToScreenCenteredPoint(MathLib::Vector3D(field.GetStarPosition(0, i)) - eye);
        const auto hit =
            SceneInTest::Selection().CalcNearestStarObject(static_cast<Vector2>(pixel));
        ASSERT_TRUE(hit && hit->Obj) << i;
        // A distance of 0 means that the tap counts as a direct hit, not as a near miss.
        EXPECT_EQ(hit->Distance, 0);
        ++tapped;
        // Of a close pair either may be meant.
        const auto* found = dynamic_cast<Star*>(hit->Obj);
        EXPECT_LT(MathLib::Vector3D::Angle(found->direction, star.direction), 0.02);
    }
    EXPECT_EQ(tapped, 3);
}

}  // namespace Corvane::Kelvara2
