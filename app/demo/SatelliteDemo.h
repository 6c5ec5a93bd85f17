#pragma once

#include <memory>
#include <vector>

#include "engine/render/Camera.h"
#include "engine/scene/Component.h"
#include "sky/render/bodies/SatelliteSceneObject.h"
#include "sky/studio/BodyViewer.h"

namespace Corvane::Kelvara2 {

/// The Earth and ten of its satellites, while time runs fast. They leave short trails; the camera
/// flies beside one of them, whose model can be seen.
class SatelliteDemo : public Engine::Component {
    ENGINE_CLASS(SatelliteDemo)
public:
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    class Viewer;

    void AddEarth();
    void AddSatellites();
    /// 0: the camera sees the whole Earth; 1: it is beside the satellite.
    double Nearness() const;
    void MoveCamera(double nearness);

    Engine::Ref<Engine::Camera> camera_;
    std::unique_ptr<Viewer> viewer_;
    std::vector<Engine::Ref<Sky::SatelliteSceneObject>> satellites_;
    double seconds_ = 0;
};

}  // namespace Corvane::Kelvara2
