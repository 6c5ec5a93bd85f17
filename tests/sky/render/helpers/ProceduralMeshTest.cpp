/*
 * Builds meshes through a static builder: vertices are pushed, a Split call turns them into
 * finished meshes, and Pop hands these out, the last one first. As that state outlives a test, the
 * fixture clears it before and discards leftovers after each one.
 */
#include "sky/render/helpers/ProceduralMesh.h"

#include <gtest/gtest.h>

#include "engine/core/Log.h"

using namespace Corvane::EngineLib;

class ProceduralMeshTest : public testing::Test {
protected:
    void SetUp() override { ProceduralMesh::Clear(); }
    void TearDown() override { ProceduralMesh::Discard(false); }
};

TEST_F(ProceduralMeshTest, BuildsWholeQuads) {
    ProceduralMesh::SplitQuads();
    EXPECT_FALSE(ProceduralMesh::Pop());

    // Ten vertices make two quads, and the two left over are dropped together with their colours.
    for (int i = 0; i < 10; ++i)
        ProceduralMesh::PushPosition(float(i), 0, 0);
    ProceduralMesh::PushColor({1, 0, 0, 1}, 10);
    // A negative count adds nothing, so the mesh ends up without normals.
    ProceduralMesh::PushNormal(0, 1, 0, -3);
    ProceduralMesh::SplitQuads();
    const auto mesh = ProceduralMesh::Pop();
    EXPECT_EQ(mesh->VertexCount(), 8);
    EXPECT_EQ(mesh->Triangles(), (std::vector<int>{0, 1, 2, 3, 2, 1, 4, 5, 6, 7, 6, 5}));
    EXPECT_EQ(mesh->Colors().size(), 8u);
    EXPECT_TRUE(mesh->Normals().empty());
}

TEST_F(ProceduralMeshTest, BuildsAStrip) {
    ProceduralMesh::PushPosition({}, 6);
    ProceduralMesh::SplitStrip();
    // Clear affects the vertices being collected, not the finished mesh, which can still be
    // popped.
    ProceduralMesh::Clear();
    ASSERT_EQ(ProceduralMesh::Count(), 1);
    EXPECT_EQ(ProceduralMesh::Pop()->Triangles(),
              (std::vector<int>{0, 1, 2, 3, 2, 1, 2, 3, 4, 5, 4, 3}));
}

TEST_F(ProceduralMeshTest, SplitsWhatIsTooMuchForOneMesh) {
    // 130001 vertices fill two meshes of 65000 and leave one, too few for a quad. That last mesh
    // is empty and popped first.
    ProceduralMesh::PushPosition({}, 65000);
    ProceduralMesh::PushPosition({1, 0, 0}, 65001);
    ProceduralMesh::SplitQuads();
    ASSERT_EQ(ProceduralMesh::Count(), 3);
    EXPECT_EQ(ProceduralMesh::Pop()->VertexCount(), 0);
    const auto second = ProceduralMesh::Pop();
    EXPECT_EQ(second->VertexCount(), 65000);
    EXPECT_EQ(second->Vertices()[0].x, 1);
    // Indices start again at 0 in each mesh.
    EXPECT_EQ(second->Triangles()[0], 0);

    Engine::Log::Capture log;
    // One mesh was never popped, which is what the warning is about.
    ProceduralMesh::Discard(true);
    EXPECT_EQ(ProceduralMesh::Count(), 0);
    EXPECT_TRUE(log.Contains(Engine::LogLevel::Warning, "too many meshes"));
}
