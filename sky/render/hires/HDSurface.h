#pragma once

#include <utility>

#include "engine/render/Camera.h"
#include "sky/render/surfaces/CloudsSurface.h"

namespace Corvane::Sky {

namespace HiRes {
class Obj6;
}

/// The layer "HD": while a body is large on the screen and its tiles are there, they take the place
/// of its globe. The globe goes on computing light and colours, which the tiles share.
class HDSurface : public BaseSurface {
    ENGINE_CLASS(HDSurface)
public:
    using BaseSurface::UpdateTransformation;

    /// The name of the folder and archive with the tiles of a world.
    static std::string FolderOf(const SolarObject& world);

    /// How fine tiles may become at most, for slow devices.
    void SetDrawLevelLimit(int level);
    /// They are drawn now, in place of the globe.
    bool ShowsTiles() const { return showsTiles_; }
    /// Nothing finer will come for what is in view now.
    bool IsSettled() const;
    /// Null before the first frame.
    HiRes::Obj6* Tiles() const { return _hdSurfaceImpl.Get(); }

    void Init(BaseBody* body) override;
    bool IsReady() const override { return true; }
    void UpdateTransformation() override {}

    void OnStart() override;
    void OnFrame() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void LimitTiles();
    void ShowTiles(bool on);
    void ShowAir(bool on);
    void UpdateColors(const Engine::Color& color);
    void UpdateQueue();
    bool IsLarge() const;
    void OnTilesWillRender(const Engine::Camera& camera);
    void PublishGlobe() const;

    Engine::Ref<HiRes::Obj6> _hdSurfaceImpl;
    // The globe: the body's first main surface, and the same if it is of these kinds
    Engine::Ref<BaseSurface> owner;
    Engine::Ref<SolidSurface> ownerSolidSurface;
    Engine::Ref<CloudsSurface> ownerCloudsSurface;
    Engine::Ref<Engine::MeshRenderer> air_;  // what the globe's renderer draws over the ground
    int _cloudsLayer = 0;
    Engine::Color currentColor = Engine::Color::Black;  // the last one that was published
    int drawLevelLimit_ = 4;
    bool showsTiles_ = false;
    int queue_ = -1;
    Engine::Subscription sorted_;
    std::pair<int, int> lastView_{-1, -1};  // frame and camera
};

}  // namespace Corvane::Sky
