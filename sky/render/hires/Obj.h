#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/core/Classes.h"
#include "engine/core/Ref.h"
#include "engine/math/Quaternion.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Component.h"
#include "foundation/numbers/Vector3D.h"
#include "sky/render/hires/ObjTile.h"
#include "sky/render/hires/SimpleTile.h"

namespace Corvane::Sky::HiRes {

class Obj6;
struct CubeFace;

/// How a tile appears to the viewer.
enum class TileVisibility { Undefined, TotalVisible, PartlyVisible, Invisible, SmallSquare };

/// One face of a globe of tiles: a mesh that stays, and a tree of tiles over it. Each tile is a
/// part of the mesh with its own material and draws what no child of it covers.
class Obj : public Engine::Component {
    ENGINE_CLASS(Obj)
public:
    Obj6* owner = nullptr;
    std::vector<std::string> texTypeList;
    std::vector<ObjTile*> tileList;  // by level; the whole face comes first
    int objIndex = 0;                // of the face in its layer

    // Visibility. A point of the globe counts as visible when the cosine between its normal and the
    // way to the viewer isn't below the first limit, or not below the second where it also looks
    // strongly against the view.
    static constexpr float NormalDotCamPntLimit = -0.1f, NormalDotCamPntLimitWeak = -0.25f;
    static constexpr float NormalDotCamFwdLimit = -0.1f, NormalDotCamFwdLimitStrong = -0.75f;

    /// Once. `meshLevel`: the face has 2^meshLevel cells a side; `radius`: of the layer.
    void Init(Obj6& owner, int layer, int face, int meshLevel, float radius);
    std::string FolderOfTiles() const;

    // The tree

    /// Null when there is none.
    ObjTile* FindTile(int x, int y, int level) const;
    /// Makes it, and whatever ancestors are missing. The present pass wants all of them.
    ObjTile& GetTile(int x, int y, int level);
    /// With the next `FixUpdate`.
    void RemoveTile(ObjTile& tile);
    void RemoveTileImmediately(ObjTile& tile);
    /// All but the whole face.
    void CleanData();
    /// Removes what was to go, and divides the mesh anew.
    void FixUpdate();
    void RequestTexture(ObjTile& tile, int texType);

    /// The whole face has all its pictures.
    bool ObjReady() const;
    void SetRendererActive(bool active) { renderer_->SetEnabled(active); }
    /// Of all tiles, also of later ones.
    void SetRenderQueue(int queue);

    // Visibility, once in each pass

    /// Where the grid's points lie for the viewer.
    void PrepareVertex();
    /// Sorts the face's tiles down to that level into the owner's lists.
    void PrepareVisibilityLists(int objIndex, int commonDrawLevel);
    TileVisibility CheckTileVisibility(const SimpleTile& tile);

    void OnWillRender(Engine::Camera& camera) override;
    void OnDestroy() override;

private:
    static constexpr int TestPoints = 9;  // four corners, four middles of sides, the centre

    void InsertTileToList(ObjTile& tile);
    void RemoveTiles();
    std::vector<int> TrianglesOf(const ObjTile& tile) const;
    void AddTotalVisibleTile(const SimpleTile& tile, int drawLevel, int selfLevel);
    bool AnyPointFacesViewer(const std::array<int, TestPoints>& points);
    /// Of a place relative to the viewer, from 0 to 1 on the screen; z is below 0 behind him.
    static Engine::Vector3 WorldToViewportPoint(const MathLib::Vector3D& place);

    int maxLevel_ = 0;   // of the mesh
    int maxVertex_ = 0;  // a side
    int layer_ = 0;
    const CubeFace* face_ = nullptr;
    int queue_ = -1;
    Engine::Ref<Engine::Mesh> mesh_;
    Engine::Ref<Engine::MeshRenderer> renderer_;
    std::vector<ObjTile*> removedTileList_;

    // Of the present pass, by vertex
    std::vector<Engine::Vector3> vertexTransformed_;    // in the viewer's coordinates
    std::vector<Engine::Vector3> vertexObjNormalized_;  // normals in the world
    std::vector<Engine::Vector3> vertexScreen_;
    std::array<bool, TestPoints> normalVisibility_{};
    int curDrawLevel_ = 100;
};

}  // namespace Corvane::Sky::HiRes
