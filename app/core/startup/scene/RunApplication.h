#pragma once

#include <string>

#include "app/core/startup/scene/ILoadingControl.h"
#include "engine/core/Classes.h"
#include "engine/core/Ref.h"
#include "engine/scene/Component.h"
#include "engine/scene/Node.h"

namespace Corvane::Initializer::Scene {

/// Loads the main scene beside the loading scene, behind a loading control, and then destroys that
/// control and itself.
class RunApplication : public Engine::Component {
    ENGINE_CLASS(RunApplication)
public:
    void OnCreate() override;
    void OnFrame() override;

protected:
    virtual void Init() {}
    /// Whether the load has begun.
    virtual bool IsLoading() const { return isLoading_; }
    virtual void SetIsLoading(bool loading) { isLoading_ = loading; }
    /// Whether it may begin.
    virtual bool IsReady() const { return true; }
    /// Seconds from the beginning of the load to the transition, at least.
    virtual float MinLoadingTime() const { return minLoadingTime_; }
    virtual std::string SceneToLoad() const { return sceneToLoad_; }
    virtual void SetSceneToLoad(std::string name) { sceneToLoad_ = std::move(name); }

    virtual Engine::Routine LoadScene(std::string sceneName);
    virtual void UpdateProgress(float progress);
    virtual void PerformTransition();
    virtual void DestroyScene();
    /// Null, with an error line, when the control's node has none.
    virtual ILoadingControl* LoadingControl();

private:
    std::string sceneToLoad_;
    float minLoadingTime_ = 0;
    Engine::Ref<Engine::Node> loadingControlNode_;
    Engine::Ref<ILoadingControl> loadingControl_;
    bool isLoading_ = false;
};

}  // namespace Corvane::Initializer::Scene
