/*
 * Checks the mesh that a line makes of its points, first by the numbers in its vertices and then
 * by the pixels drawn. The vertices carry more than places: normals hold a neighbouring point and
 * the w of the tangents marks the ends.
 */
#include "app/core/trajectories/StaticLine.h"

#include "engine/scene/Node.h"
#include "tests/support/PictureTest.h"

namespace Corvane::Kelvara2 {

using Engine::Color;

TEST(StaticLine, JoinsItsPoints) {
    Engine::Runtime runtime;
    struct Case {
        int points;
        bool cyclic;
        // 1 and -1 mark the two ends of an open line; a closed one has none, so both are 0.
        float firstMark, lastMark;
        // A closed line takes its last point, 3 of 0 to 3. An open one has none before the first
        // and continues its first piece backwards: 0 - (1 - 0) = -1.
        Engine::Vector3 beforeFirst;
    };
    // Points on a line: 0, 1, 2 …
    for (const Case& c : {Case{2, false, 1, -1, {-1, 0, 0}}, Case{2, true, 0, 0, {1, 0, 0}},
                          Case{4, true, 0, 0, {3, 0, 0}}, Case{4, false, 1, -1, {-1, 0, 0}}}) {
        auto& line = *Engine::Node::Create("Line")->Add<StaticLine>();
        line.cyclic = c.cyclic;
        std::vector<Engine::Vector3> points;
        for (int i = 0; i < c.points; ++i)
            points.push_back({float(i), 0, 0});
        line.GenerateMesh(points);
        const Engine::Mesh& mesh = *line.meshFilter->SharedMesh();
        ASSERT_EQ(mesh.VertexCount(), 4 * c.points);
        EXPECT_EQ(mesh.Tangents().front().w, c.firstMark);
        EXPECT_EQ(mesh.Tangents().back().w, c.lastMark);
        EXPECT_EQ(mesh.Normals().front(), c.beforeFirst);
        EXPECT_EQ(mesh.Colors()[0], Color::White);
        // Four vertices go to a point, so index 4 is the first beyond the first four.
        EXPECT_EQ(mesh.Colors()[4], (Color{1, 0, 0, 1}));
        // An empty list leaves the former mesh as it was.
        line.GenerateMesh({});
        EXPECT_EQ(mesh.VertexCount(), 4 * c.points) << "nothing to draw anew";
    }
}

using StaticLineTest = PictureTest;

TEST_F(StaticLineTest, EachPieceHasTheColorOfItsFirstPoint) {
    AddCamera().SetFieldOfView(90);  // At this depth a unit is a pixel.
    // Made outside the scene so that the material and the colors are in place before Attach brings
    // the line into it.
    Engine::Node* node = Engine::Node::CreateDetached("Line");
    auto* line = node->Add<StaticLine>();
    line->material = Engine::Make<Engine::Material>(Engine::Shader::Find("Sky/StaticLine"));
    line->material->SetFloat("_LineWidth", 4);
    line->lineColors = {{1, 0, 0, 1}, {0, 1, 0, 1}, {0, 0, 1, 1}};
    Engine::Node::Attach({node}, *Engine::Node::Create("Top")->GetScene());
    line->GenerateMesh({{-60, -40, 90}, {60, -40, 90}, {60, 40, 90}});

    const auto picture = Draw();
    // (160, 90) is the middle of the picture, so the checks use the coordinates of the points
    // themselves.
    const auto at = [&](int x, int y) { return picture->GetPixel(160 + x, 90 + y); };
    // Red runs along the bottom, green up the right side, and blue closes the triangle from (60,
    // 40) to (-60, -40), through the middle. (30, -10) lies inside, far from all three.
    EXPECT_TRUE(IsColor(at(0, -40), {1, 0, 0, 1}));
    EXPECT_TRUE(IsColor(at(60, 0), {0, 1, 0, 1}));
    EXPECT_TRUE(IsColor(at(0, 0), {0, 0, 1, 1})) << "the way back to the first point";
    EXPECT_TRUE(IsColor(at(30, -10), Color::Black));
}

}  // namespace Corvane::Kelvara2
