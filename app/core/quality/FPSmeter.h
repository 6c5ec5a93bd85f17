#pragma once

#include <string>
#include <vector>

#include "engine/core/Classes.h"
#include "engine/core/Ref.h"
#include "engine/scene/Component.h"
#include "engine/scene/Node.h"

namespace Corvane::Kelvara2 {

/// Shows the mean frame rate of 100 frames and, when asked, switches for parts of the scene.
class FPSmeter : public Engine::Component {
    ENGINE_CLASS(FPSmeter)
public:
    double FPS() const { return fps_; }

    void OnStart() override;
    void OnFrame() override;
    void OnGui() override;

private:
    void ShowSwitches();

    bool extended_ = false;
    std::vector<std::string> names_ = {
        "Sky",      "Sky/Belts", "Sky/Stars",    "Sky/Gala",  "Sky/Solar",      "Sky/Trajectories",
        "Captions", "Selection", "PanelManager", "Interface", "CamerasEffects", "BlurScreen",
        "SkyViewer"};
    std::vector<Engine::Ref<Engine::Node>> objects_;
    double fps_ = 0;
    double sumDT_ = 0;
    int countDT_ = 0;
};

}  // namespace Corvane::Kelvara2
