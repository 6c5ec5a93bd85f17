/*
 * Runs the passes that fit the tiles to the view. `OnFrame` starts a pass when none is running;
 * for each layer in turn, `UpdateObjects` lets the faces find visible tiles, gathers them without
 * duplicates, creates and drops tiles, and has the meshes divided anew. It waits a frame between
 * steps, so settings such as the draw level can change in the middle of a pass. The lists of found
 * tiles are shared by all layers and name a face only by its number, so they must be empty before
 * the next layer's turn.
 */
#include "sky/render/hires/Obj6.h"

#include <algorithm>

#include "engine/render/Shader.h"
#include "engine/scene/Node.h"
#include "sky/model/IViewer.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/render/helpers/Helper.h"
#include "sky/render/hires/TileFiles.h"

ENGINE_REGISTER(Corvane::Sky::HiRes::Obj6, "Corvane.Sky.HiRes.Obj6")

namespace Corvane::Sky::HiRes {

using MathLib::Vector3D;

void Obj6::Describe(Engine::ClassBuilder<Obj6>&) {}

// Must come before `AddLayer`, which passes the mesh level on to the faces.
void Obj6::Init(const std::string& world, int maxTexLevel, int maxMeshLevel) {
    GetNode()->SetName("HiSurface");
    dirName = TileFiles::FolderOf(world);
    _maxTexLevel = commonDrawLevelLimiter = maxTexLevel;
    _maxMeshLevel = maxMeshLevel;
}

int Obj6::AddLayer(std::vector<std::string> textureTypes, const std::string& shaderName,
                   const std::string& layerName) {
    const int index = int(layers.size());
    auto* layer = Engine::Node::Create(layerName, GetNode())->Add<Obj6Layer>();
    layer->Init();
    layer->texType = std::move(textureTypes);
    layer->shaderString = shaderName;
    layer->tileManager->name = layerName;
    // Before the faces are set up, as they read their texture types from this list. No pass may be
    // running: its loop over `layers` spans many frames, and adding can invalidate it.
    layers.push_back(layer);
    // Clouds lie slightly above the ground, at 1.005 times its radius.
    const float radius = layerName.find("Clouds") == std::string::npos ? 1 : 1.005f;
    for (int face = 0; face < int(layer->objArray.size()); ++face)
        layer->objArray[face]->Init(*this, index, face, _maxMeshLevel, radius);
    return index;
}

// What the owner says each frame

void Obj6::SetShouldRender(bool on) {
    for (Obj6Layer* layer : layers)
        for (Obj* face : layer->objArray)
            face->SetRendererActive(on);
}

void Obj6::SetShadow(float shadow) {
    if (shadow == shadow_)
        return;
    shadow_ = shadow;
    // A shadow of 0.3 is sent as (0.3, 0.7, 0, 0).
    Engine::Shader::SetGlobalVector("_ShadowIntensityHD", {shadow, 1 - shadow, 0, 0});
}

void Obj6::SetAngleRotForLayer(float degrees, int layer) {
    if (layer >= 0 && layer < int(layers.size()))
        layers[layer]->SetAngleRot(degrees);
}

void Obj6::SetRenderQueue(int queue) {
    // Each layer gets a number of its own: from 2000 on, layer 1 gets 2001.
    for (size_t i = 0; i < layers.size(); ++i)
        for (Obj* face : layers[i]->objArray)
            face->SetRenderQueue(queue + int(i));
}

void Obj6::SetCommonDrawLayer(int level) {
    // Level 7 with a maximum of 6 and a limiter of 4 gives 4. A changed limiter takes effect only
    // with the next call.
    commonDrawLevel = std::min({level, _maxTexLevel, commonDrawLevelLimiter});
}

bool Obj6::IsReady() const {
    return std::ranges::all_of(layers, &Obj6Layer::IsLayerReady);
}

bool Obj6::IsSettled() const {
    return steadyPasses_ > 0 && std::ranges::all_of(layers, [](const Obj6Layer* layer) {
               return layer->textureManager->IsIdle();
           });
}

// Tiles

ObjTile& Obj6::GetTileForLayer(int layer) {
    ObjTile& tile = layers[layer]->tileManager->Activate();
    // The material stays with the tile when it is given back, so it is made only once.
    if (!tile.mat)
        tile.mat = Helper::CreateTempMaterial(layers[layer]->shaderString);
    // Makes the pass count as unsteady, so `IsSettled` is false until a later one needs no new
    // tile.
    changed_ = true;
    return tile;
}

void Obj6::TileRemoved(ObjTile& tile, int layer) {
    layers[layer]->tileManager->Deactivate(tile);
}

// The routine

void Obj6::OnFrame() {
    // One pass at a time, since passes share their lists.
    if (!hasCamera || objectsUpdating)
        return;
    objectsUpdating = true;
    StartRoutine(UpdateObjects());
}

Engine::Routine Obj6::UpdateObjects() {
    IViewer& viewer = *SkyCoreBase::Viewer();
    // Read once, so every face and layer of the pass is judged from the same place.
    camPos = viewer.Position();
    camForward = viewer.Rotation() * Vector3D::forward;
    changed_ = false;
    for (Obj6Layer* layer : layers) {
        totalVisibleTiles.clear();
        partlyVisibleTiles.clear();
        for (Obj* face : layer->objArray) {
            face->PrepareVertex();
            co_await Engine::NextFrame();
        }
        for (int i = 0; i < int(layer->objArray.size()); ++i) {
            layer->objArray[i]->PrepareVisibilityLists(i, commonDrawLevel);
            co_await Engine::NextFrame();
        }
        CollectDrawTiles();
        co_await Engine::NextFrame();
        MakeDrawTiles(*layer);
        co_await Engine::NextFrame();
        for (Obj* face : layer->objArray) {
            face->FixUpdate();
            co_await Engine::NextFrame();
        }
        // A layer takes 3n + 3 frames for n faces, so 21 for 6.
        co_await Engine::NextFrame();
    }
    steadyPasses_ = changed_ ? 0 : steadyPasses_ + 1;
    objectsUpdating = false;
}

/// The body may have shrunk on the screen since the tiles were found: too fine ones become their
/// ancestors.
void Obj6::CollectDrawTiles() {
    for (const auto* found : {&totalVisibleTiles, &partlyVisibleTiles}) {
        for (SimpleTile tile : *found) {
            // With a draw level of 3, a tile of level 5 goes up twice. Neighbours may end as the
            // same ancestor, which `AddDrawTile` then takes once.
            while (tile.level > commonDrawLevel)
                tile.LevelUp();
            AddDrawTile(tile);
        }
    }
}

void Obj6::AddDrawTile(const SimpleTile& tile) {
    if (drawn_.insert(tile).second)
        drawTiles.push_back(tile);
}

void Obj6::MakeDrawTiles(Obj6Layer& layer) {
    // The whole face is wanted even when nothing of it is seen: it is what shows until finer tiles
    // exist, and `ObjReady` asks for it.
    for (int face = 0; face < int(layer.objArray.size()); ++face)
        AddDrawTile({0, 0, 0, face});
    // All marks are taken off, `GetTile` sets them again for what is wanted, and whatever is left
    // unmarked goes. No wait may come in between.
    for (Obj* face : layer.objArray)
        for (ObjTile* tile : face->tileList)
            tile->active = false;
    for (const SimpleTile& tile : drawTiles)
        layer.objArray[tile.objIndex]->GetTile(tile.x, tile.y, tile.level);
    for (Obj* face : layer.objArray) {
        // Finer tiles are noted first. The list stays whole during the walk, as `RemoveTile` puts
        // removal off until `FixUpdate`.
        for (auto tile = face->tileList.rbegin(); tile != face->tileList.rend(); ++tile) {
            if (!(*tile)->active)
                face->RemoveTile(**tile);
        }
    }
    drawTiles.clear();
    drawn_.clear();
}

void Obj6::OnDisable() {
    // The pass may stop at any wait. Without the reset of the flag `OnFrame` would start no other,
    // and tiles already gathered would slip into the next pass's first layer.
    StopRoutines();
    objectsUpdating = false;
    steadyPasses_ = 0;
    drawTiles.clear();
    drawn_.clear();
    for (Obj6Layer* layer : layers)
        for (Obj* face : layer->objArray)
            face->CleanData();
}

}  // namespace Corvane::Sky::HiRes
