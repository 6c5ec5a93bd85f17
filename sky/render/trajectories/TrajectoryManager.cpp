/*
 * Owns the lines of each viewer, finds them by source and viewer, and drives them once a frame.
 * ShowTrajectory makes a line or takes up the one that is there. The hiding calls only start a
 * fade, at whose end the line destroys itself, and the next sweep in Update erases it. Forget is
 * the short way: it erases lines at once, so that no line keeps a pointer to a source or viewer
 * that has ended.
 */
#include "sky/render/trajectories/TrajectoryManager.h"

#include <algorithm>

#include "engine/runtime/Application.h"
#include "sky/model/ITrajectoryObject.h"
#include "sky/model/TimeManager.h"
#include "sky/render/lines/SolarTrajectoryObject.h"

namespace Corvane::Sky {

using Engine::Color;

namespace {

std::unique_ptr<TrajectoryManager>& Only() {
    static auto& manager = Engine::Application::PerRun<std::unique_ptr<TrajectoryManager>>();
    return manager;
}

/// Ends itself when it has faded.
void HideForEver(Trajectory& line) {
    // The callback runs inside the line's own Update, so it may not erase the line from its list.
    // Holding a reference is fine because the line lives behind a unique_ptr and doesn't move when
    // the list grows.
    line.Hide(true, [&line] { line.Destroy(); });
}

}  // namespace

TrajectoryManager::TrajectoryManager() = default;
TrajectoryManager::~TrajectoryManager() = default;

TrajectoryManager& TrajectoryManager::Instance() {
    if (!Only())
        Only() = std::make_unique<TrajectoryManager>();
    return *Only();
}

// The reference holds only until another viewer is added, since that may move the entries.
TrajectoryManager::Lines& TrajectoryManager::LinesOf(IViewer& viewer) {
    for (auto& [known, lines] : trajectories_)
        if (known == &viewer)
            return lines;
    return trajectories_.emplace_back(&viewer, Lines{}).second;
}

const TrajectoryManager::Lines* TrajectoryManager::FindLines(const IViewer& viewer) const {
    for (const auto& [known, lines] : trajectories_)
        if (known == &viewer)
            return &lines;
    return nullptr;
}

const Trajectory* TrajectoryManager::Neediest() const {
    const Trajectory* neediest = nullptr;
    double most = 0;
    for (const auto& [viewer, lines] : trajectories_) {
        for (const auto& [source, line] : lines) {
            const double need = line->PriorityValue();
            // Hidden lines answer 1, so some line is chosen whenever there are any. Of equals the
            // earlier one wins: needs of 1.2, 3 and 3 pick the second.
            if (need > most) {
                most = need;
                neediest = line.get();
            }
        }
    }
    return neediest;
}

void TrajectoryManager::Update(bool fast) {
    const Trajectory* priority = fast ? nullptr : Neediest();
    for (auto& [viewer, lines] : trajectories_) {
        for (auto& [source, line] : lines)
            line->Update(line.get() == priority);
        // Erasing waits until the viewer's lines are updated, because a fade that ends in the loop
        // above would otherwise remove an entry while the loop stands on it.
        std::erase_if(lines, [](const auto& entry) { return entry.second->IsDistroyed(); });
    }
}

std::vector<ITrajectoryObject*> TrajectoryManager::GetTrajectoryObjects(IViewer& viewer) const {
    std::vector<ITrajectoryObject*> sources;
    if (const Lines* lines = FindLines(viewer))
        for (const auto& [source, line] : *lines)
            sources.push_back(source);
    return sources;
}

Trajectory* TrajectoryManager::GetTrajectory(const ITrajectoryObject* iobj,
                                             const IViewer* viewer) const {
    const Lines* lines = iobj && viewer ? FindLines(*viewer) : nullptr;
    if (lines)
        for (const auto& [source, line] : *lines)
            if (source == iobj)
                return line.get();
    return nullptr;
}

bool TrajectoryManager::BadObject(ITrajectoryObject* iobj, double JD) {
    return !iobj || iobj->TrajectoryPeriod(JD) == 0;
}

// Counts the viewers that already have a line for this source: the first gets "Trajectory Mars",
// the second "Trajectory Mars 1". Trajectory looks up its node by name, so lines of two viewers
// need different ones. The new line must not be in the list yet, or it would count itself.
std::string TrajectoryManager::NameFor(const ITrajectoryObject& iobj,
                                       const std::string& name) const {
    const auto others = std::count_if(
        trajectories_.begin(), trajectories_.end(),
        [&](const auto& entry) { return GetTrajectory(&iobj, entry.first) != nullptr; });
    return "Trajectory " + name + (others > 0 ? " " + std::to_string(others) : "");
}

void TrajectoryManager::ShowTrajectory(ITrajectoryObject* iobj, IViewer& viewer,
                                       const std::string& name, float pastTail,
                                       const Color& lineColor, const Color& dotColor) {
    if (BadObject(iobj, ShownJD()))
        return;
    // A line that is still fading out is found here too and comes back. It keeps the name and
    // `pastTail` it was made with.
    Trajectory* line = GetTrajectory(iobj, &viewer);
    if (!line) {
        auto made = std::make_unique<Trajectory>(NameFor(*iobj, name), pastTail);
        line = made.get();
        LinesOf(viewer).emplace_back(iobj, std::move(made));
    }
    line->ShowTrajectory(iobj, viewer, true);
    // Comes after showing, since a line without its mesh ignores colours.
    line->SetColors(lineColor, dotColor);
}

void TrajectoryManager::HideTrajectory(const ITrajectoryObject* iobj, const IViewer& viewer) {
    if (Trajectory* line = GetTrajectory(iobj, &viewer))
        HideForEver(*line);
}

void TrajectoryManager::HideTrajectories() {
    for (auto& [viewer, lines] : trajectories_)
        for (auto& [source, line] : lines)
            HideForEver(*line);
}

void TrajectoryManager::SetParent(ITrajectoryObject& iobj, BaseSolarObject* obj, bool animated) {
    const auto* solar = dynamic_cast<SolarTrajectoryObject*>(&iobj);
    if (solar && solar->UserParent() == obj)
        return;
    for (auto& [viewer, lines] : trajectories_) {
        Trajectory* line = GetTrajectory(&iobj, viewer);
        if (!line)
            continue;
        // Without animation the samples are remade by the next Update, when RefreshList sees that
        // the parent has changed.
        if (!animated) {
            iobj.SetTrajectoryParent(obj);
            continue;
        }
        // The parent changes only when the old way has faded out, so the line never jumps in
        // sight. The callback belongs to the line and goes with it, and Forget removes the line
        // before its source or viewer is gone.
        line->Hide(true, [line, source = &iobj, obj, viewer = viewer] {
            source->SetTrajectoryParent(obj);
            line->ShowTrajectory(source, *viewer, true);
        });
    }
}

void TrajectoryManager::SetColors(const ITrajectoryObject* iobj, const IViewer& viewer,
                                  const Color& lineColor, const Color& dotColor) {
    if (Trajectory* line = GetTrajectory(iobj, &viewer))
        line->SetColors(lineColor, dotColor);
}

void TrajectoryManager::RefreshColors(const Color& lineColor, const Color& dotColor,
                                      const Color& lineSelectedColor, const Color& dotSelectedColor,
                                      const ITrajectoryObject* selectedObject,
                                      const IViewer* selectedViewer) {
    for (auto& [viewer, lines] : trajectories_) {
        for (auto& [source, line] : lines) {
            // Both must match: the selected source has plain colours in other viewers.
            if (source == selectedObject && viewer == selectedViewer)
                line->SetColors(lineSelectedColor, dotSelectedColor);
            else
                line->SetColors(lineColor, dotColor);
        }
    }
}

void TrajectoryManager::Forget(const ITrajectoryObject& iobj) {
    // Asks Only() and not Instance(), so that a source ending before or after the manager's life
    // doesn't create one.
    if (!Only())
        return;
    for (auto& [viewer, lines] : Only()->trajectories_)
        std::erase_if(lines, [&](const auto& entry) { return entry.first == &iobj; });
}

void TrajectoryManager::Forget(const IViewer& viewer) {
    if (Only())
        std::erase_if(Only()->trajectories_,
                      [&](const auto& entry) { return entry.first == &viewer; });
}

}  // namespace Corvane::Sky
