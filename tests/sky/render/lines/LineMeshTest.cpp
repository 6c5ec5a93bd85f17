/*
 * Checks the meshes that lines are drawn from. Add puts a line with a material into a scene,
 * Points supplies places on a parabola, and GenerateMesh builds the mesh, which is then read back
 * as raw streams or, through DrawnLine, as pieces with two ends. On a parabola the steps between
 * points differ, so a mix-up of neighbours shows.
 */
#include "sky/render/lines/LineMesh.h"

#include <gtest/gtest.h>

#include <random>

#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "sky/render/trajectories/PlainLineMesh.h"
#include "sky/studio/DrawnLine.h"

namespace Corvane::Sky {

using Engine::Vector3;
using MathLib::Vector3D;

class LineMeshTest : public testing::Test {
public:
    // The node is made detached and joins the scene last, so the line has its material by then.
    template <class T>
    static T& Add() {
        Engine::Node* node = Engine::Node::CreateDetached("Line");
        T* line = node->Add<T>();
        line->material = Engine::Make<Engine::Material>(Engine::Shader::Find("Sky/Line"));
        Engine::Node::Attach({node}, *Engine::Node::Create("Top")->GetScene());
        return *line;
    }
    /// On a parabola.
    static Vector3D Place(int index) { return {double(index), 0.1 * index * index, 5}; }
    // Point number n lies at Place(n) whatever the first index is, below zero too, so the tests
    // can work out a place from its number.
    static LineMesh::Points Points(int first, int count) {
        LineMesh::Points points;
        points.SetFirstIndex(first);
        for (int i = 0; i < count; ++i)
            points.AddLast(Place(first + i));
        return points;
    }

    Engine::Runtime runtime;
};

TEST_F(LineMeshTest, PutsEachPointIntoAQuadThatKnowsItsNeighbours) {
    LineMesh& line = Add<LineMesh>();
    const Vector3D current = Place(57);
    // The object stands on point 57, and places are stored relative to it: point 57 is zero, point
    // 58 is way. Corners carry the point before theirs in the normal, the point after in the
    // tangent, and their own number in w. Where a neighbour is lacking, the other one is mirrored:
    // -way before 57, 2 * way after 58.
    line.GenerateMesh(Points(57, 2), 57, 57, 58, current, Vector3D{1000, 0, 0});
    const Engine::Mesh& mesh = *line.meshFilter->SharedMesh();
    const Vector3 way(Place(58) - Place(57));
    EXPECT_EQ(mesh.VertexCount(), 8);
    for (size_t corner = 0; corner < 4; ++corner) {
        EXPECT_EQ(mesh.Vertices()[corner], Vector3::Zero);
        EXPECT_EQ(mesh.Normals()[corner], -way) << "mirrored";
        EXPECT_EQ(mesh.Tangents()[corner].XYZ(), way);
        EXPECT_EQ(mesh.Tangents()[corner].w, 57);
        EXPECT_EQ(mesh.Normals()[4 + corner], Vector3::Zero);
        EXPECT_EQ(mesh.Tangents()[4 + corner].XYZ(), way * 2) << "mirrored";
        EXPECT_EQ(mesh.Tangents()[4 + corner].w, 58);
    }
    EXPECT_EQ(mesh.Triangles(), (std::vector{0, 1, 2, 2, 1, 3, 4, 5, 6, 6, 5, 7}));
    EXPECT_EQ(line.GetNode()->Position(), Vector3(current + Vector3D{1000, 0, 0}));
}

TEST_F(LineMeshTest, KeepsItsStreamsWhenItShrinks) {
    LineMesh& line = Add<LineMesh>();
    const Engine::Mesh& mesh = *line.meshFilter->SharedMesh();
    struct Case {
        int points, vertices;
        size_t indices;
    };
    // A point takes 4 vertices and 6 indices. Going from 10 points to 5 keeps the 40 vertices and
    // uses 30 indices. A single point makes no line and empties the mesh, so 3 points then start
    // afresh with 12. The last index, 9, is beyond the end in the shorter cases and is cut to the
    // points there are.
    for (const Case& c : {Case{10, 40, 60}, Case{5, 40, 30}, Case{1, 0, 0}, Case{3, 12, 18}}) {
        line.GenerateMesh(Points(0, c.points), 0, 0, 9, Place(0), Vector3D::zero);
        EXPECT_EQ(mesh.VertexCount(), c.vertices) << c.points;
        EXPECT_EQ(mesh.SubMeshCount() ? mesh.Triangles().size() : 0, c.indices) << c.points;
    }
}

TEST_F(LineMeshTest, RingBuffersBecomeLines) {
    PlainLineMesh& line = Add<PlainLineMesh>();
    // The oldest entry is at 1, so the order is 1, 2, 0: Place(1), Place(2), Place(3).
    const std::map<int, Vector3D> ring{{0, Place(3)}, {1, Place(1)}, {2, Place(2)}};
    line.GenerateMesh(ring, 1, 3, Place(4));
    const DrawnLine drawn(line);
    ASSERT_EQ(drawn.pieces.size(), 3u);  // The last one has no length.
    // The second piece ends at the object, Place(4), and not at the newest entry, Place(3).
    for (int i = 0; i < 2; ++i) {
        EXPECT_LT(Vector3D::Distance(drawn.pieces[size_t(i)].from, Place(i + 1)), 1e-5);
        EXPECT_LT(Vector3D::Distance(drawn.pieces[size_t(i)].to, i ? Place(4) : Place(2)), 1e-5);
    }
    line.GenerateMesh({}, 0, 0, Place(0));
    EXPECT_EQ(line.meshFilter->SharedMesh()->VertexCount(), 12) << "nothing to draw anew";
}

// Whatever part is shown: the pieces join from end to end and meet at the object.
TEST_F(LineMeshTest, PiecesJoinAtTheObject) {
    LineMesh& line = Add<LineMesh>();
    // The seed is fixed, so a round that fails comes back with the same numbers.
    std::mt19937 random(1);
    const auto between = [&](int a, int b) { return std::uniform_int_distribution(a, b)(random); };
    for (int round = 0; round < 200; ++round) {
        const int begin = between(-300, 300), count = between(3, 40), end = begin + count - 1;
        // Keeps begin <= first <= from < last <= end, so the object lies between two points that
        // exist and are shown. With begin = 10 and count = 5, end is 14 and from at most 13.
        const int from = between(begin, end - 1);
        const int first = between(begin, from), last = between(from + 1, end);
        const Vector3D object = (Place(from) + Place(from + 1)) * 0.5;
        line.GenerateMesh(Points(begin, count), from, first, last, object, Vector3D::zero);
        const auto pieces = DrawnLine(line).pieces;
        // Four points have three gaps, and the object divides one of them, which makes four
        // pieces.
        ASSERT_EQ(int(pieces.size()), last - first + 1);
        EXPECT_LT(Vector3D::Distance(pieces.front().from, Place(first)), 1e-2);
        EXPECT_LT(Vector3D::Distance(pieces.back().to, Place(last)), 1e-2);
        for (size_t i = 0; i + 1 < pieces.size(); ++i) {
            EXPECT_LT(Vector3D::Distance(pieces[i].to, pieces[i + 1].from), 1e-2);
            // Where solid turns into dotted, the joint has to be the object itself.
            if (!pieces[i].isDotted && pieces[i + 1].isDotted) {
                EXPECT_LT(Vector3D::Distance(pieces[i].to, object), 1e-2);
            }
        }
    }
}

}  // namespace Corvane::Sky
