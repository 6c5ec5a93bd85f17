#pragma once

#include <functional>
#include <string>
#include <unordered_set>
#include <vector>

#include "engine/core/Classes.h"
#include "engine/runtime/Routine.h"
#include "engine/scene/Component.h"
#include "foundation/numbers/Vector3D.h"
#include "sky/render/hires/Obj6Layer.h"
#include "sky/render/hires/SimpleTile.h"

namespace Corvane::Sky::HiRes {

/// A globe of tiles. In pass after pass, a short step a frame, it finds out which tiles the viewer
/// sees and how fine they must be, makes those and lets the others go.
class Obj6 : public Engine::Component {
    ENGINE_CLASS(Obj6)
public:
    std::string dirName;     // the world's folder of tiles
    bool hasCamera = false;  // without one, nothing is looked for
    std::vector<Obj6Layer*> layers;
    /// In the coordinates of the viewer's place; the owner writes it each frame.
    MathLib::Vector3D solarObjectPosition;
    /// Before a camera draws, from each face that it sees.
    std::function<void(Engine::Camera&)> WillRender;

    // Of the present pass
    MathLib::Vector3D camPos, camForward;
    std::vector<SimpleTile> totalVisibleTiles, partlyVisibleTiles;

    void Init(const std::string& world, int maxTexLevel, int maxMeshLevel);
    /// Answers its number.
    int AddLayer(std::vector<std::string> textureTypes, const std::string& shaderName,
                 const std::string& layerName);

    void SetShouldRender(bool on);
    void SetShadow(float shadow);
    void SetAngleRotForLayer(float degrees, int layer);
    void SetRenderQueue(int queue);
    /// How fine tiles are to be; the limits hold.
    void SetCommonDrawLayer(int level);
    int CommonDrawLevel() const { return commonDrawLevel; }
    void SetDrawLevelLimit(int level) { commonDrawLevelLimiter = level; }
    void ResetDrawLevelLimit() { commonDrawLevelLimiter = _maxTexLevel; }
    bool IsReady() const;
    /// The last pass wanted no other tiles than the one before, and all their pictures have come.
    bool IsSettled() const;

    ObjTile& GetTileForLayer(int layer);
    void TileRemoved(ObjTile& tile, int layer);

    void OnFrame() override;
    void OnDisable() override;

private:
    Engine::Routine UpdateObjects();
    void CollectDrawTiles();
    void MakeDrawTiles(Obj6Layer& layer);
    void AddDrawTile(const SimpleTile& tile);

    int _maxMeshLevel = 0, _maxTexLevel = 0;
    int commonDrawLevel = 0, commonDrawLevelLimiter = 0;
    float shadow_ = 0;
    std::vector<SimpleTile> drawTiles;
    std::unordered_set<SimpleTile, SimpleTileComparer> drawn_;  // the same, to find them quickly
    bool objectsUpdating = false;
    bool changed_ = true;  // since the pass began
    int steadyPasses_ = 0;
};

}  // namespace Corvane::Sky::HiRes
