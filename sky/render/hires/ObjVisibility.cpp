/*
 * Sorts the tiles of a face into those wholly on the screen and those partly on it, and puts them
 * into two lists of the owner. PrepareVertex first works out a normal, a viewport point and a
 * scene place for each mesh vertex. PrepareVisibilityLists then starts with the whole face, and
 * CheckTileVisibility goes down the tree, asking first whether a tile faces the viewer and then
 * where its outline lies. It reads what PrepareVertex stored, so that has to be up to date with
 * the camera and the node.
 */
#include <algorithm>

#include "engine/runtime/Screen.h"
#include "engine/scene/Node.h"
#include "sky/model/IViewer.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/render/hires/Obj.h"
#include "sky/render/hires/Obj6.h"
#include "sky/render/hires/ObjUtils.h"
#include "sky/render/hires/Polygon.h"

namespace Corvane::Sky::HiRes {

using Engine::Vector3;
using MathLib::Vector3D;

namespace {

constexpr float SmallestArea = 0.025f;  // share of the screen
// From here on a tile whose children are all out of sight is so, too.
constexpr int LevelOfCertainty = 3;

bool IsOnScreen(const Vector3& point) {
    return point.x >= 0 && point.x <= 1 && point.y >= 0 && point.y <= 1 && point.z >= 0;
}

std::array<SimpleTile, 4> ChildrenOf(const SimpleTile& tile) {
    const int x = 2 * tile.x, y = 2 * tile.y, level = tile.level + 1, face = tile.objIndex;
    return {{{x, y, level, face},
             {x + 1, y, level, face},
             {x, y + 1, level, face},
             {x + 1, y + 1, level, face}}};
}

}  // namespace

Vector3 Obj::WorldToViewportPoint(const Vector3D& place) {
    const Vector3D point = SkyCoreBase::Viewer()->WorldToScreenCenteredPoint(place);
    // The viewer counts from the middle of the screen: at a width of 1920, x = -960 becomes 0 and
    // x = 960 becomes 1.
    const int width = Engine::Screen::Width(), height = Engine::Screen::Height();
    return {float((point.x + width / 2) / width), float((point.y + height / 2) / height),
            float(point.z)};
}

void Obj::PrepareVertex() {
    const Engine::Quaternion rotation = GetNode()->Rotation();
    const float scale = GetNode()->LossyScale().x;
    const Vector3D& centre = owner->solarObjectPosition;
    const std::vector<Vector3>& vertices = mesh_->Vertices();
    for (size_t i = 0; i < vertices.size(); ++i) {
        // Normalizing puts the cube's vertices on a sphere, whose radius is the node's x scale
        // alone.
        const Vector3 normal = (rotation * vertices[i]).Normalized();
        const Vector3D place = static_cast<Vector3D>(normal * scale);
        vertexObjNormalized_[i] = normal;
        // The viewport point is worked out from a place relative to the camera, while the scene
        // place is kept for AnyPointFacesViewer, which subtracts it from camPos itself.
        vertexScreen_[i] = WorldToViewportPoint(place + (centre - owner->camPos));
        vertexTransformed_[i] = static_cast<Vector3>(place + centre);
    }
}

void Obj::PrepareVisibilityLists(int index, int commonDrawLevel) {
    if (!owner->hasCamera)
        return;
    objIndex = index;
    curDrawLevel_ = commonDrawLevel;
    CheckTileVisibility({0, 0, 0, index});
}

TileVisibility Obj::CheckTileVisibility(const SimpleTile& tile) {
    // Averages of vertex numbers give the middles: with maxLevel 3, tile (0, 0) of level 1 has
    // corners 0, 4, 36 and 40, so low is 2, high 38 and the centre 20.
    const auto [p0, p1, p2, p3] = ObjUtils::GetTileVertices(tile.x, tile.y, tile.level, maxLevel_);
    const int low = (p0 + p1) / 2, high = (p2 + p3) / 2;
    if (!AnyPointFacesViewer(
            {p0, p1, p2, p3, low, high, (p2 + p0) / 2, (p3 + p1) / 2, (low + high) / 2}))
        return TileVisibility::Invisible;

    const std::array<Vector3, 4> corners{vertexScreen_[p0], vertexScreen_[p1], vertexScreen_[p2],
                                         vertexScreen_[p3]};
    // Has to be worked out before the children are checked, as their calls overwrite
    // normalVisibility_. Its first four entries are the corners.
    const bool whole =
        std::all_of(normalVisibility_.begin(), normalVisibility_.begin() + 4, std::identity()) &&
        std::ranges::all_of(corners, IsOnScreen);
    Polygon outline;
    outline.Set(corners[0], corners[1], corners[2], corners[3]);
    if (!outline.EQuadCollision())
        return TileVisibility::Invisible;
    // Such a tile enters neither list, but its parent doesn't count it as hidden and so is still
    // listed as partly visible.
    if (outline.Square() < SmallestArea)
        return TileVisibility::SmallSquare;
    if (whole) {
        AddTotalVisibleTile(tile, curDrawLevel_, tile.level);
        return TileVisibility::TotalVisible;
    }
    if (tile.level < curDrawLevel_) {
        int hidden = 0;
        for (const SimpleTile& child : ChildrenOf(tile))
            hidden += CheckTileVisibility(child) == TileVisibility::Invisible;
        if (tile.level >= LevelOfCertainty && hidden == 4)
            return TileVisibility::Invisible;
    }
    // Descendants have been added by now, so in this list finer tiles come before the ones that
    // contain them.
    owner->partlyVisibleTiles.push_back(tile);
    return TileVisibility::PartlyVisible;
}

/// The middle points are asked only while no corner faces the viewer.
bool Obj::AnyPointFacesViewer(const std::array<int, TestPoints>& points) {
    const Vector3 forward = static_cast<Vector3>(owner->camForward);
    bool any = false;
    // The corners are all gone through even after one has passed, because the caller needs their
    // normalVisibility_. Once a middle point passes, the loop ends.
    for (int k = 0; k < (any ? 4 : TestPoints); ++k) {
        const Vector3& normal = vertexObjNormalized_[points[k]];
        const Vector3 toViewer = static_cast<Vector3>(
            owner->camPos - static_cast<Vector3D>(vertexTransformed_[points[k]]));
        // The cosine of the angle between the normal and the way to the viewer. A point that
        // reaches only the weak limit must also have a normal that runs little enough along the
        // camera's forward direction.
        const float towards = Vector3::Dot(normal, toViewer) / toViewer.Length();
        const float along = Vector3::Dot(normal, forward);
        any = any || towards >= NormalDotCamPntLimit ||
              (towards >= NormalDotCamPntLimitWeak && along < NormalDotCamFwdLimitStrong);
        normalVisibility_[k] = along < NormalDotCamFwdLimit;
    }
    return any;
}

void Obj::AddTotalVisibleTile(const SimpleTile& tile, int drawLevel, int selfLevel) {
    owner->totalVisibleTiles.push_back(tile);
    // Goes one level below the tile found and no further: with selfLevel 2 and drawLevel 4 it adds
    // that tile and its four children of level 3.
    if (tile.level >= drawLevel || tile.level > selfLevel)
        return;
    for (const SimpleTile& child : ChildrenOf(tile))
        AddTotalVisibleTile(child, drawLevel, selfLevel);
}

}  // namespace Corvane::Sky::HiRes
