/*
 * Keeps the tree of tiles of one face and divides a fixed mesh among them. `GetTile` adds tiles
 * along with their ancestors, `RemoveTile` only notes what is to go, and `FixUpdate` carries out
 * the removals and gives each tile a submesh and a material. The vertices stay as `Init` made
 * them; only the triangle lists are divided anew. `tileList` is sorted by level, and other methods
 * rely on it: the whole face is found at the front, the finest tiles at the back.
 */
#include "sky/render/hires/Obj.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/render/MeshFilter.h"
#include "engine/scene/Node.h"
#include "sky/render/hires/CubeFace.h"
#include "sky/render/hires/Obj6.h"
#include "sky/render/hires/ObjUtils.h"

ENGINE_REGISTER(Corvane::Sky::HiRes::Obj, "Corvane.Sky.HiRes.Obj")

namespace Corvane::Sky::HiRes {

using Engine::Vector2;
using Engine::Vector3;

namespace {

/// What all faces of a mesh level share.
struct FaceGrid {
    std::vector<Vector2> uv;
    std::vector<int> triangles;  // two a cell, along the Morton curve
};

// Level 3 gives 8 cells a side, 9 × 9 = 81 points and 64 × 6 = 384 indices.
FaceGrid MakeGrid(int meshLevel) {
    const int side = 1 << meshLevel;
    FaceGrid grid;
    for (int row = 0; row <= side; ++row)
        for (int column = 0; column <= side; ++column)
            grid.uv.push_back({float(column) / side, float(row) / side});
    grid.triangles.resize(size_t(side) * side * 6);
    for (int x = 0; x < side; ++x) {
        for (int y = 0; y < side; ++y) {
            const auto [a, b, c, d] = ObjUtils::GetVerticesByXY(x, y, meshLevel);
            // Two triangles that share the edge between b and c.
            const int cell[] = {a, c, b, d, b, c};
            // On the curve the cells of a tile form one unbroken run, so `TrianglesOf` can copy a
            // range.
            std::ranges::copy(cell, grid.triangles.begin() + 6 * ObjUtils::XYToIndex(x, y));
        }
    }
    return grid;
}

// Made at first use, then shared by all faces of that level. Levels go from 0 to 7, and `at`
// throws for others. Even level 0 has four points, so an empty `uv` means not made yet.
const FaceGrid& GridOf(int meshLevel) {
    static std::array<FaceGrid, 8> grids;
    FaceGrid& grid = grids.at(meshLevel);
    if (grid.uv.empty())
        grid = MakeGrid(meshLevel);
    return grid;
}

}  // namespace

void Obj::Describe(Engine::ClassBuilder<Obj>&) {}

void Obj::Init(Obj6& tiles, int layer, int face, int meshLevel, float radius) {
    owner = &tiles;
    layer_ = layer;
    objIndex = face;
    face_ = &CubeFace::All()[face];
    // The layer must be on the owner's list by now; `AddLayer` puts it there before it calls this.
    texTypeList = tiles.layers[layer]->texType;
    maxLevel_ = meshLevel;
    maxVertex_ = (1 << meshLevel) + 1;
    GetNode()->SetName(face_->name);

    const FaceGrid& grid = GridOf(meshLevel);
    std::vector<Vector3> vertices, normals;
    for (const Vector2& place : grid.uv) {
        normals.push_back(face_->DirectionAt(place));
        vertices.push_back(radius * normals.back());
    }
    vertexTransformed_.resize(grid.uv.size());
    vertexObjNormalized_.resize(grid.uv.size());
    vertexScreen_.resize(grid.uv.size());

    mesh_ = Engine::Make<Engine::Mesh>();
    mesh_->SetVertices(std::move(vertices));
    mesh_->SetNormals(std::move(normals));
    mesh_->SetUv(grid.uv);
    GetNode()->Add<Engine::MeshFilter>()->SetOwnMesh(mesh_);
    renderer_ = GetNode()->Add<Engine::MeshRenderer>();
    // Stays off until `SetRendererActive` turns it on.
    renderer_->SetEnabled(false);
}

std::string Obj::FolderOfTiles() const {
    return owner->dirName + "/" + face_->name;
}

// The tree

ObjTile* Obj::FindTile(int x, int y, int level) const {
    const auto found = std::ranges::find_if(tileList, [&](const ObjTile* tile) {
        return tile->x == x && tile->y == y && tile->level == level;
    });
    return found == tileList.end() ? nullptr : *found;
}

// Climbs until it meets a known tile or the whole face: (5, 2) on level 3 asks for (2, 1) on 2,
// (1, 0) on 1 and (0, 0) on 0. A parent is thus on the list before its child.
ObjTile& Obj::GetTile(int x, int y, int level) {
    if (ObjTile* known = FindTile(x, y, level)) {
        known->Activate();
        return *known;
    }
    ObjTile* parent = level > 0 ? &GetTile(x / 2, y / 2, level - 1) : nullptr;
    ObjTile& tile = owner->GetTileForLayer(layer_);
    // The tile may bring along a material from earlier use, so the queue is set each time.
    tile.mat->SetRenderQueue(queue_);
    tile.Init(x, y, level, *this, parent);
    InsertTileToList(tile);
    return tile;
}

void Obj::InsertTileToList(ObjTile& tile) {
    // Goes behind the tiles of its own level: with levels 0, 1, 2 on the list, another 1 becomes
    // the third.
    const auto finer = std::ranges::find_if(
        tileList, [&](const ObjTile* other) { return other->level > tile.level; });
    tileList.insert(finer, &tile);
}

// Leaves `tileList` alone, so a caller may be walking through it. A tile noted twice is removed
// once, as `RemoveTiles` looks it up again.
void Obj::RemoveTile(ObjTile& tile) {
    if (std::ranges::find(tileList, &tile) == tileList.end())
        Engine::Log::Info("Removing removed tile");
    else
        removedTileList_.push_back(&tile);
}

void Obj::RemoveTiles() {
    // A tile that went with its parent is on the list, too.
    const std::vector<ObjTile*> removed = std::exchange(removedTileList_, {});
    for (ObjTile* tile : removed) {
        if (std::ranges::find(tileList, tile) != tileList.end())
            RemoveTileImmediately(*tile);
    }
}

void Obj::RemoveTileImmediately(ObjTile& tile) {
    if (std::erase(tileList, &tile) == 0) {
        Engine::Log::Info("RemoveTileImmediately error");
        return;
    }
    // The texture manager hears of every texture type before the tile is emptied and given back,
    // since the tile may then serve another place.
    for (int i = 0; i < int(texTypeList.size()); ++i)
        owner->layers[layer_]->textureManager->Skip(tile, i);
    tile.CleanData();
    owner->TileRemoved(tile, layer_);
}

void Obj::CleanData() {
    RemoveTiles();
    // From the back, so finer tiles go before the coarser ones that they lie on.
    while (tileList.size() > 1)
        RemoveTileImmediately(*tileList.back());
    FixUpdate();
}

void Obj::FixUpdate() {
    // Has to come first, as the submeshes are counted from the list.
    RemoveTiles();
    Engine::MeshRenderer::Materials materials;
    mesh_->SetSubMeshCount(int(tileList.size()));
    for (const ObjTile* tile : tileList) {
        // Submesh and material share a number. A tile that its children cover wholly gets no
        // triangles but keeps its number, or the later ones would shift.
        mesh_->SetTriangles(TrianglesOf(*tile), int(materials.size()));
        materials.push_back(tile->mat);
    }
    renderer_->SetSharedMaterials(std::move(materials));
}

/// Of the quarters that no child covers.
std::vector<int> Obj::TrianglesOf(const ObjTile& tile) const {
    const std::vector<int>& all = GridOf(maxLevel_).triangles;
    int first, cells;
    ObjUtils::GetArrayRange(tile.tileIndex, tile.level, maxLevel_, first, cells);
    const auto begin = all.begin() + 6 * first;
    if (tile.level == maxLevel_)
        return {begin, begin + 6 * cells};
    std::vector<int> triangles;
    for (int slot = 0; slot < 4; ++slot) {
        if (tile.childTileList[slot])
            continue;
        // Children and curve count the quarters differently: slots 0, 1, 2, 3 are quadrants 0, 2,
        // 1, 3. In a tile of 16 cells, a child in slot 1 leaves out cells 8 to 11, which are 24
        // indices.
        const int quadrant = slot / 2 + 2 * (slot % 2);
        const auto quarter = begin + 6 * (cells / 4) * quadrant;
        triangles.insert(triangles.end(), quarter, quarter + 6 * (cells / 4));
    }
    return triangles;
}

void Obj::RequestTexture(ObjTile& tile, int texType) {
    owner->layers[layer_]->textureManager->Load(tile, texType);
}

bool Obj::ObjReady() const {
    return !tileList.empty() && tileList.front()->level == 0 &&
           std::ranges::all_of(tileList.front()->texList,
                               [](const auto& texture) { return texture && texture->tex; });
}

void Obj::SetRenderQueue(int queue) {
    queue_ = queue;
    for (const ObjTile* tile : tileList)
        tile->mat->SetRenderQueue(queue);
}

void Obj::OnWillRender(Engine::Camera& camera) {
    if (owner->WillRender)
        owner->WillRender(camera);
}

// Unlike in `CleanData`, the whole face goes too. The owner, its layer and the layer's managers
// must still exist.
void Obj::OnDestroy() {
    while (!tileList.empty())
        RemoveTileImmediately(*tileList.back());
}

}  // namespace Corvane::Sky::HiRes
