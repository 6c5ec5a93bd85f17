#pragma once

#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/math/Color.h"
#include "sky/render/trajectories/Trajectory.h"

namespace Corvane::Sky {

/// All drawn ways: one for each viewer and source. Main thread.
class TrajectoryManager {
public:
    static TrajectoryManager& Instance();
    TrajectoryManager();
    ~TrajectoryManager();

    /// Once a frame. The line whose samples fit the view worst may sample anew; with `fast` none.
    void Update(bool fast);

    /// Those with a line, also while it fades out.
    std::vector<ITrajectoryObject*> GetTrajectoryObjects(IViewer& viewer) const;
    /// Null when there is none.
    Trajectory* GetTrajectory(const ITrajectoryObject* iobj, const IViewer* viewer) const;

    /// Nothing happens for a source that doesn't move.
    void ShowTrajectory(ITrajectoryObject* iobj, IViewer& viewer, const std::string& name,
                        float pastTail, const Engine::Color& lineColor,
                        const Engine::Color& dotColor);
    /// Fades out and then ends.
    void HideTrajectory(const ITrajectoryObject* iobj, const IViewer& viewer);
    void HideTrajectories();
    /// Gives a source that has lines another body to be drawn around.
    void SetParent(ITrajectoryObject& iobj, BaseSolarObject* obj, bool animated);

    void SetColors(const ITrajectoryObject* iobj, const IViewer& viewer,
                   const Engine::Color& lineColor, const Engine::Color& dotColor);
    void RefreshColors(const Engine::Color& lineColor, const Engine::Color& dotColor,
                       const Engine::Color& lineSelectedColor,
                       const Engine::Color& dotSelectedColor,
                       const ITrajectoryObject* selectedObject, const IViewer* selectedViewer);

    // Sources and viewers say here that they end. Lines go with them, at once.

    static void Forget(const ITrajectoryObject& iobj);
    static void Forget(const IViewer& viewer);

private:
    // In the order in which they came
    using Lines = std::vector<std::pair<ITrajectoryObject*, std::unique_ptr<Trajectory>>>;

    static bool BadObject(ITrajectoryObject* iobj, double JD);
    Lines& LinesOf(IViewer& viewer);
    const Lines* FindLines(const IViewer& viewer) const;
    const Trajectory* Neediest() const;
    std::string NameFor(const ITrajectoryObject& iobj, const std::string& name) const;

    std::vector<std::pair<IViewer*, Lines>> trajectories_;
};

}  // namespace Corvane::Sky
