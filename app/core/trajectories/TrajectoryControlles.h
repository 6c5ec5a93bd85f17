#pragma once

#include "engine/scene/Component.h"

namespace Corvane::Sky {
class SkyObject;
}

namespace Corvane::Kelvara2 {

/// Decides which ways the scene shows: those of all planets and moons, when people want orbits, and
/// always that of the selected object.
class TrajectoryControlles : public Engine::Component {
    ENGINE_CLASS(TrajectoryControlles)
public:
    // Shares of a period that are drawn behind the object
    static constexpr float PlanetTrajectoryDotPart = 0.75f;
    static constexpr float MissionTrajectoryDotPart = 0.75f;

    /// Nothing changes for one that is shown already. One that fades out comes back.
    static void ShowObjectTrajectory(Sky::SkyObject& obj);

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    static void ShowAll();
    static void HideAllButSelected();
    /// Its line goes when the object gets new elements, as satellites do.
    static void BringBackSelected();

    bool previousVisible_ = false;
};

}  // namespace Corvane::Kelvara2
