/*
 * Exercises the tiles of a globe without looking at a picture of it: which tiles exist, which
 * cells they draw, whose texture they show, and how loading copes with bad files. Tests of the
 * fixture write small pictures for a made-up world, call Make, and then either ask a face for
 * tiles or set hasCamera and let the routine choose them by where the eye stands. Textures arrive
 * over several steps of the runtime, so StepUntil comes before a look at them. The last two tests
 * need no globe.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>

#include "engine/core/Log.h"
#include "engine/render/ImageCodec.h"
#include "engine/render/MeshFilter.h"
#include "engine/runtime/Files.h"
#include "engine/scene/Node.h"
#include "sky/render/hires/Obj6.h"
#include "sky/render/hires/Polygon.h"
#include "sky/render/hires/TileFiles.h"
#include "tests/sky/model/SkyInTest.h"
#include "tests/support/ContentFolder.h"
#include "tests/support/StepUntil.h"

namespace Corvane::Sky::HiRes {
namespace {

using MathLib::QuaternionD;
using MathLib::Vector3D;

constexpr const char* World = "Testworld";
constexpr int Xp = 1;  // the face around +x

/// Looks at a globe of radius 1 in the origin, from along an axis.
struct Eye : SkyStandIn {
    Vector3D place;

    using SkyStandIn::Position;
    Vector3D Position() override { return place; }
    // The place must not be the origin, as its direction is normalized, nor straight above or
    // below it, where up no longer settles how the eye is turned.
    void LookFrom(const Vector3D& from) {
        place = from;
        SetRotation(QuaternionD::LookRotation(-from.normalized(), Vector3D::up));
    }
};

class Tiles : public testing::Test {
protected:
    // Cleared before as well as after, so files left by a run that broke off do not count.
    Tiles() {
        std::filesystem::remove_all(TileFiles::FolderOf(World));
        eye_.LookFrom({3, 0, 0});
    }
    ~Tiles() override { std::filesystem::remove_all(TileFiles::FolderOf(World)); }

    /// A small picture of one colour.
    static void Write(const std::string& tile, int side = 4) {
        // The bytes are zero, so the picture is black. The tests tell pictures apart by level and
        // texture, not by colour.
        Engine::ImageCodec::Image image{side,
                                        side,
                                        Engine::TextureFormat::RGB24,
                                        std::vector<std::byte>(size_t(side) * side * 3),
                                        {}};
        Engine::Files::WriteAtomically(PathOf(tile), Engine::ImageCodec::EncodeJpg(image, 80));
    }
    static std::string PathOf(const std::string& tile) {
        return TileFiles::FolderOf(World) + "/" + tile + ".jpeg";
    }
    static void WriteWholeFaces() {
        for (const char* face : {"zm", "xp", "zp", "xm", "yp", "ym"})
            Write(std::string(face) + "/_MainTex/0_0_0");
    }

    // The whole face has 32 * 32 cells, which is five halvings down to one cell, and the finest
    // level is 4; the numbers in the tests rest on both. Face and CountOf follow globe_, so this
    // has to come before them.
    Obj6& Make() {
        globe_ = Engine::Node::Create("Globe")->Add<Obj6>();
        globe_->Init(World, 4, 5);
        globe_->AddLayer({"_MainTex"}, "Surface/PlanetBump", "MainSurface");
        return *globe_;
    }
    Obj& Face(int number = Xp) { return *globe_->layers[0]->objArray[number]; }

    /// Whole passes of the routine.
    void RunPasses(int count) {
        // A pass takes 22 steps. After the first 11 the tiles are known but not yet made, which
        // the test of the shrinking world uses.
        for (int i = 0; i < 22 * count; ++i)
            sky_.runtime.Step();
    }
    int CountOf(int level) {
        int count = 0;
        for (const Obj* face : globe_->layers[0]->objArray)
            count += int(std::ranges::count(face->tileList, level, &ObjTile::level));
        return count;
    }

    // Declared before the eye, so the runtime is there when the eye is built and outlives it.
    SkyInTest sky_{1 / 60.0};
    Eye eye_;
    Obj6* globe_ = nullptr;
};

TEST_F(Tiles, GrowWithTheirAncestorsAndDrawWhatNoChildCovers) {
    Make();
    Face().GetTile(0, 0, 0);
    // Ancestors come first, found by halving x and y: (5, 3) at level 3 needs (2, 1) at level 2
    // and (1, 0) at level 1. Level 0 is there already and is not made twice.
    Face().GetTile(5, 3, 3);
    std::vector<std::array<int, 3>> made;
    for (const ObjTile* tile : Face().tileList)
        made.push_back({tile->x, tile->y, tile->level});
    EXPECT_EQ(made, (std::vector<std::array<int, 3>>{{0, 0, 0}, {1, 0, 1}, {2, 1, 2}, {5, 3, 3}}));

    Face().FixUpdate();
    const Engine::Mesh& mesh = *Face().GetNode()->Get<Engine::MeshFilter>()->SharedMesh();
    // A cell is two triangles, hence six indices.
    const auto cells = [&](int part) { return int(mesh.Triangles(part).size()) / 6; };
    // A tile leaves out the quarter that its child draws: 1024 - 256 = 768, 256 - 64 = 192, 64 -
    // 16 = 48. The finest has no child and keeps its 16.
    EXPECT_EQ((std::array{cells(0), cells(1), cells(2), cells(3)}), (std::array{768, 192, 48, 16}));
    // All parts together are the face, without a cell twice.
    std::vector<int> corners;
    // The first index of a cell stands for the whole cell.
    for (int part = 0; part < mesh.SubMeshCount(); ++part)
        for (size_t i = 0; i < mesh.Triangles(part).size(); i += 6)
            corners.push_back(mesh.Triangles(part)[i]);
    // adjacent_find notices equal values only when they are side by side.
    std::ranges::sort(corners);
    EXPECT_EQ(corners.size(), 1024u);
    EXPECT_EQ(std::ranges::adjacent_find(corners), corners.end());

    Face().CleanData();
    EXPECT_EQ(Face().tileList.size(), 1u);
    // With its descendants gone the whole face draws its 1024 cells by itself again, 6 indices
    // each.
    EXPECT_EQ(mesh.Triangles(0).size(), 6144u);
    // What went waits with its material.
    const auto* pooled = Face().GetTile(1, 1, 1).mat.Get();
    EXPECT_TRUE(pooled);
    EXPECT_EQ(globe_->layers[0]->tileManager->Active().size(), 2u);
}

TEST_F(Tiles, AreAsFineAsTheViewerNeeds) {
    // One globe goes through the views in turn, so a view starts with the tiles of the one before.
    // The counts are upper limits, and a globe without tiles would keep to them; the check for the
    // finest level rules that out.
    Make().hasCamera = true;
    const struct {
        const char* name;
        Vector3D from;
        int level;
        std::array<int, 5> most;  // tiles of each level, at most
        int finest;
    } cases[] = {
        {"far away", {60, 0, 0}, 0, {6, 0, 0, 0, 0}, 0},
        {"the whole disc", {5, 0, 0}, 1, {6, 20, 0, 0, 0}, 1},
        {"close", {1.5, 0, 0}, 4, {6, 12, 30, 60, 90}, 4},
    };
    for (const auto& view : cases) {
        SCOPED_TRACE(view.name);
        eye_.LookFrom(view.from);
        globe_->SetCommonDrawLayer(view.level);
        RunPasses(2);
        for (int level = 0; level < 5; ++level)
            EXPECT_LE(CountOf(level), view.most[level]) << "level " << level;
        EXPECT_GT(CountOf(view.finest), 0);
        // Nothing but the whole face on the far side.
        EXPECT_EQ(Face(3).tileList.size(), 1u);
    }
}

TEST_F(Tiles, BecomeCoarserWhenTheWorldShrinksWhileTheyAreSought) {
    Make().hasCamera = true;
    eye_.LookFrom({1.5, 0, 0});
    globe_->SetCommonDrawLayer(3);
    for (int i = 0; i < 11; ++i)  // The faces' tiles are known now.
        sky_.runtime.Step();
    // Comes halfway through a pass. Tiles already found for level 3 must not be made in the second
    // half.
    globe_->SetCommonDrawLayer(1);
    for (int i = 0; i < 11; ++i)
        sky_.runtime.Step();
    EXPECT_GT(CountOf(1), 0);
    EXPECT_EQ(CountOf(2) + CountOf(3), 0);

    // A wish beyond the finest level ends at 4, and once the limit is set, at 2.
    globe_->SetCommonDrawLayer(9);
    EXPECT_EQ(globe_->CommonDrawLevel(), 4);
    globe_->SetDrawLevelLimit(2);
    globe_->SetCommonDrawLayer(9);
    EXPECT_EQ(globe_->CommonDrawLevel(), 2);
}

TEST_F(Tiles, ShowTheNearestAncestorsPictureUntilTheirOwnComes) {
    WriteWholeFaces();
    Write("xp/_MainTex/2_1_1");
    Make();
    ObjTile& whole = Face().GetTile(0, 0, 0);
    ObjTile& fine = Face().GetTile(1, 1, 2);  // 1_0_0 has no picture
    ASSERT_TRUE(StepUntil([&] { return fine.texList[0] && fine.texList[0]->level == 2; }));
    ASSERT_TRUE(fine.parentTile->texList[0]);
    EXPECT_EQ(fine.parentTile->texList[0]->tex, whole.texList[0]->tex);
    // The whole face and its child of level 1 share this picture. The fine tile has its own and no
    // longer counts.
    EXPECT_EQ(whole.texList[0]->counter, 2);
    // Texture coordinates run over the whole face. Column 1 of level 2 spans u from 0.25 to 0.5,
    // and u * 4 - 1 stretches that to 0 to 1. The parent shows the whole face's picture and keeps
    // a scale of 1.
    EXPECT_EQ(fine.mat->GetTextureScale("_MainTex").x, 4);
    EXPECT_EQ(fine.mat->GetTextureOffset("_MainTex").x, -1);
    EXPECT_EQ(fine.parentTile->mat->GetTextureScale("_MainTex").x, 1);

    // These references do not keep a texture alive. They turn false when it is destroyed, which
    // shows whether a tile still needed it.
    const Engine::Ref<Engine::Texture2D> shared = whole.texList[0]->tex;
    const Engine::Ref<Engine::Texture2D> own = fine.texList[0]->tex;
    Face().CleanData();
    EXPECT_TRUE(StepUntil([&] { return !own; }));
    EXPECT_TRUE(shared);
    EXPECT_TRUE(Face().ObjReady());
}

TEST_F(Tiles, GoOnLoadingAfterMissingAndBrokenFiles) {
    Write("xp/_MainTex/0_0_0");
    Engine::Files::WriteAtomically(PathOf("xp/_MainTex/1_0_0"), "no picture");
    Write("xp/_MainTex/1_0_1", 4096);  // too large
    Write("xp/_MainTex/1_1_1");
    Make();
    Engine::Log::Capture log;
    Face().GetTile(0, 0, 0);
    for (const auto& [x, y] : {std::pair(0, 0), {0, 1}, {1, 0}, {1, 1}})  // 1_1_0 is missing.
        Face().GetTile(x, y, 1);
    ASSERT_TRUE(StepUntil([&] { return globe_->layers[0]->textureManager->IsIdle(); }));
    EXPECT_EQ(Face().FindTile(1, 1, 1)->texList[0]->level, 1);
    for (const auto& [x, y] : {std::pair(0, 0), {0, 1}, {1, 0}})
        EXPECT_EQ(Face().FindTile(x, y, 1)->texList[0]->level, 0);
    // One for the file that is no picture and one for the picture that is too large. The missing
    // 1_1_0 is no error; its tile just stays with the whole face's picture.
    EXPECT_EQ(log.Texts(Engine::LogLevel::Error).size(), 2u);
    EXPECT_TRUE(log.Contains(Engine::LogLevel::Error, "1_0_0.jpeg"));
    EXPECT_TRUE(log.Contains(Engine::LogLevel::Error, "at most 2048 pixels"));
}

TEST_F(Tiles, OfATileThatComesBackGetItsPicture) {
    WriteWholeFaces();
    Write("xp/_MainTex/1_0_0");
    Make();
    Face().GetTile(0, 0, 0);
    ASSERT_TRUE(StepUntil([&] { return globe_->layers[0]->textureManager->IsIdle(); }));
    // It goes while its picture is on the way, and is wanted again at once.
    Face().RemoveTileImmediately(Face().GetTile(0, 0, 1));
    // Another tile, one without a file, is asked for before the first one returns.
    Face().GetTile(1, 0, 1);
    ObjTile& again = Face().GetTile(0, 0, 1);
    ASSERT_TRUE(StepUntil([&] { return globe_->layers[0]->textureManager->IsIdle(); }));
    // A level of 0 would mean that the tile is still borrowing the whole face's picture.
    EXPECT_EQ(again.texList[0]->level, 1);
}

TEST(TileFiles, TellOnceOfACutArchive) {
    const ContentFolder content({"data/HighRes"});
    // Begins like a zip entry and then breaks off. The space after the escape matters: a hex
    // escape swallows the hex digits behind it, and the c of "cut" is one.
    content.Write("data/HighRes/Testworld.zip", "PK\x03\x04 cut");
    const Engine::Runtime runtime;
    Engine::Log::Capture log;
    // Three questions for the level and three reads fail, and all six share one message.
    for (int i = 0; i < 3; ++i) {
        EXPECT_FALSE(TileFiles::FinestLevel(World));
        EXPECT_FALSE(TileFiles::Read(TileFiles::FolderOf(World) + "/xp/_MainTex/0_0_0.jpeg"));
    }
    EXPECT_EQ(log.Texts(Engine::LogLevel::Error).size(), 1u);
    EXPECT_TRUE(log.Contains(Engine::LogLevel::Error, "Testworld.zip"));
}

TEST(Polygon, MeetsTheScreen) {
    // The corners go row by row, not around the square. The screen reaches from 0 to 1 both ways.
    const auto square = [](float x, float y, float side) {
        Polygon polygon;
        polygon.Set({x, y, 1}, {x + side, y, 1}, {x, y + side, 1}, {x + side, y + side, 1});
        return polygon;
    };
    EXPECT_TRUE(square(0.2f, 0.2f, 0.1f).EQuadCollision());
    EXPECT_NEAR(square(0.2f, 0.2f, 0.1f).Square(), 0.01f, 1e-6f);
    // Reaches from -1 to 2 and holds the whole screen, so none of its corners lies on it.
    EXPECT_TRUE(square(-1, -1, 3).EQuadCollision());
    EXPECT_TRUE(square(-0.5f, 0, 0.5f).EQuadCollision());  // touches
    EXPECT_FALSE(square(-0.6f, 0, 0.5f).EQuadCollision());
    // Past the corner: neither beside nor above the screen.
    Polygon slanting;
    // The sums x + y are 2.2 and 3, beyond the 2 of the screen's corner. Yet x and y both range
    // from 0.8 to 1.8 and overlap the screen, so comparing ranges alone would give the wrong
    // answer.
    slanting.Set({0.8f, 1.4f, 1}, {1.4f, 0.8f, 1}, {1.2f, 1.8f, 1}, {1.8f, 1.2f, 1});
    EXPECT_FALSE(slanting.EQuadCollision());
}

}  // namespace
}  // namespace Corvane::Sky::HiRes
