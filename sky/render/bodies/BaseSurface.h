#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/Classes.h"
#include "engine/math/Bounds.h"
#include "engine/math/Color.h"
#include "engine/math/Matrix4x4.h"
#include "engine/render/MeshFilter.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Component.h"

namespace Corvane::Sky {

class BaseBody;
class SolarObject;

/// One named layer of a body: a globe, clouds, a ring. It lies on a node of its own below the body.
///
/// "Own" material: the renderer's copy, made at the first access. "Shared": what is in the slot,
/// which is that copy from then on.
class BaseSurface : public Engine::Component {
    ENGINE_CLASS(BaseSurface)
public:
    /// Screens that an object fills before its shadows are at their deepest.
    static constexpr double MagicMissionDistance = 7;
    /// How far surfaces have faded for the information view.
    static float& infoFade();

    // Of the template
    Engine::Ref<Engine::MeshFilter> meshFilter;
    Engine::Ref<Engine::MeshRenderer> meshRenderer;

    Engine::Matrix4x4 mvp1 = Engine::Matrix4x4::Identity;
    // Shader keywords; `UpdateMaterial` brings them to the material.
    std::vector<std::string> keywordsOn, keywordsOff;
    BaseBody* baseBody = nullptr;
    // The body writes these two.
    Engine::Color mainColor = Engine::Color::White;
    float opacity = 1;
    /// Called once for each `Launch`, when the surface is open or closed.
    std::function<void()> VisibilityChangeFinished;

    /// Null before `Init`.
    SolarObject* solarObject() const;

    /// The box around what it draws, in its own frame; without extents while that is unknown.
    virtual Engine::Bounds Shape() const;

    /// Opens or closes the surface.
    void Launch(bool open);
    void EnableKeyword(const std::string& keyword);
    void DisableKeyword(const std::string& keyword);

    virtual void Init(BaseBody* body);
    /// Both may take their time and then call `OnShowDone` or `OnHideDone`.
    virtual void Show();
    virtual void Hide();
    virtual void UpdateMaterial();
    virtual void ConfigureLoader() {}
    virtual void LoadResources() {}
    virtual void UnloadResources() {}
    /// The frame step.
    void OnFrame() override;
    /// Whoever overrides one of these two writes `using BaseSurface::UpdateTransformation;`.
    virtual void UpdateTransformation(const Engine::Matrix4x4& matrix);
    virtual void UpdateTransformation();
    virtual bool EnabledFadeColor() const;
    virtual void SetEnabledFadeColor(bool on);
    virtual void UpdateFadeColor(const Engine::Color& color);
    virtual void OnEnableSurface() {}
    virtual void OnDisableSurface() {}
    virtual bool IsReady() const { return isReady_; }
    virtual void SetIsReady(bool ready) { isReady_ = ready; }

protected:
    void OnShowDone();
    void OnHideDone();

private:
    bool isReady_ = false;
};

}  // namespace Corvane::Sky
