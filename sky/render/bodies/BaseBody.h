#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Classes.h"
#include "engine/core/Event.h"
#include "engine/math/Color.h"
#include "engine/math/Matrix4x4.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"
#include "foundation/motion/AnimatedEntity.h"
#include "sky/render/bodies/IBodyProvider.h"
#include "sky/render/bodies/TransparentSorter.h"

namespace Corvane::Sky {

class BaseSurface;
class SolarObject;
class SurfaceAction;
class SurfaceActionQueue;

/// Draws one object of the sky as a stack of named layers ("surfaces"), each a child node made from
/// the template of its name. It places itself, passes on matrix, opacity and colour, and opens and
/// closes layers one after another when the surface mode changes.
class BaseBody : public Engine::Component, public TransparentSorter::ISortHelperObject {
    ENGINE_CLASS(BaseBody)
public:
    /// How a camera that is about to draw sees the main surface. "Local" is the surface's own
    /// frame, in which the body's radius is 1.
    struct WillRenderInfo {
        int32_t cameraId = 0;
        float verticalScreenSize = 0;  // share of half the screen's height that one radius covers
        Engine::Vector3 localCameraPosition;
        Engine::Vector3 worldCameraPosition;
        float localDistance = 0;
        float cameraTan = 0;  // of half the vertical field of view
    };
    using TransparentOrderInfo = TransparentSorter::TransparentOrderInfo;

    BaseBody();
    ~BaseBody() override;

    // The main surface raises the first two, the sorter the third.
    Engine::Event<const WillRenderInfo&> eventMainSurfaceWillRender;
    Engine::Event<int, BaseSurface*> eventMainSurfaceLoadingComplete;
    Engine::Event<const TransparentOrderInfo&> eventTransparentSort;
    /// Then the globe has its place in the draw order, which others take theirs from.
    Engine::Event<> eventGlobeSorted;
    /// After each surface that was opened or closed by a change of mode.
    static Engine::Event<BaseBody*, const std::string&>& OnSurfaceChanged();

    SolarObject* solarObject = nullptr;
    std::shared_ptr<IBodyProvider> bodyObject;
    Engine::Matrix4x4 mvp1 = Engine::Matrix4x4::Identity;

    // Of the template. The first main surface is the globe.
    std::vector<std::string> surfaceNames;
    std::vector<std::string> mainSurfaceNames;
    bool transparentSort = false;

    std::map<std::string, Engine::Ref<BaseSurface>, std::less<>> surfaces;
    std::vector<Engine::Ref<BaseSurface>> surfacesList;  // in order of creation
    MathLib::AnimatedFloat animatedOpacity;
    std::unique_ptr<SurfaceActionQueue> actionQueue;
    Engine::Ref<TransparentSorter> transparentSorter;

    /// Once, by whoever makes the body: adds the main surfaces.
    virtual void Init(SolarObject* solarObject, std::shared_ptr<IBodyProvider> bodyObject,
                      TransparentSorter* sorter);
    /// Replaces the object only.
    void UpdateSolarObject(SolarObject* solarObject) { this->solarObject = solarObject; }

    // Surfaces

    bool HasSurface(const std::string& name) const { return GetSurface(name) != nullptr; }
    /// Null when there is none.
    BaseSurface* GetSurface(const std::string& name) const;
    bool SurfaceEnabled(const std::string& name) const;
    /// True for "Interior" as well.
    bool IsMainSurface(const std::string& name) const;
    /// False when the surface has no template; that gives a log line.
    bool AddSurface(const std::string& name, bool active);
    void RemoveSurface(const std::string& name);
    /// At once or through the queue. One that is missing is added.
    void EnableSurface(const std::string& name, bool immediate);
    void DisableSurface(const std::string& name, bool immediate);
    /// "AtlasMode" and so on, see `SurfaceLoader`. The empty text goes back to the main surfaces
    /// and then destroys what it closed.
    void SetSurfaceMode(const std::string& value);
    const std::string& SurfaceMode() const { return surfaceMode_; }
    /// The queue reports each end here.
    void SurfaceActionFinished(const SurfaceAction* action);

    // State

    float opacity() const { return _opacity; }
    void SetOpacity(float value);
    /// Whether anything of it is to be seen; setting it fades in or out.
    virtual bool OpacityState() const;
    virtual void SetOpacityState(bool on);
    /// Whether all surfaces are.
    virtual bool IsReady() const;
    /// The names of those that aren't, with commas between them.
    std::string WhatIsMissing() const;
    /// Written by the owner in every frame.
    virtual bool IsVisible() const { return _isVisible; }
    virtual void SetIsVisible(bool visible) { _isVisible = visible; }
    virtual int LODNumber();
    virtual void LoadResources();
    virtual void UnloadResources();
    /// Whether all surfaces take a fade colour.
    virtual bool EnabledFadeColor() const;
    virtual void SetEnabledFadeColor(bool on);
    virtual void UpdateFadeColor(const Engine::Color& color);
    /// Places the body, then its surfaces.
    virtual void UpdateTransformation();
    virtual void UpdateScale() {}
    /// Takes the object's colour out of the present style.
    virtual void ColorModeChanged();
    /// The key of that colour.
    std::string GetColorName() const;
    const Engine::Color& mainColor() const { return _mainColor; }

    void RaiseMainSurfaceWillRender(const WillRenderInfo& info) {
        eventMainSurfaceWillRender.Raise(info);
    }
    void RaiseMainSurfaceLoadingComplete(int lod, BaseSurface* surface) {
        eventMainSurfaceLoadingComplete.Raise(lod, surface);
    }

    // Sorting
    void OnTransparentSort(const TransparentOrderInfo& info) override {
        eventTransparentSort.Raise(info);
        eventGlobeSorted.Raise();
    }
    bool isActiveAndEnabled() const override { return IsActiveAndEnabled(); }
    Engine::Node* transform() const override { return GetNode(); }

    /// The high-quality projection of an object that is drawn at `transform`, for a viewer moved by
    /// `shift`. While that projection is off, `m1` stays as it is.
    static void CalculateMatrix(Engine::Matrix4x4& m1, SolarObject& obj, Engine::Node& transform,
                                const Engine::Vector3& shift, bool withNeighbors);

    void OnCreate() override;
    void OnStart() override {}
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;
    void OnDestroy() override;

protected:
    Engine::Color _mainColor = Engine::Color::White;

private:
    std::vector<std::string> SurfacesOfMode(const std::string& mode) const;
    void RemoveUnopened(const std::vector<std::string>& wanted);

    bool _isVisible = false;
    float _opacity = 1;
    std::string surfaceMode_;
    bool queueWaitsToLaunch = false;
    int loadsWithoutResult_ = 0;
    Engine::Subscription styleChanged_;
};

}  // namespace Corvane::Sky
