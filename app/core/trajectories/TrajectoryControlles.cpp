/*
 * Keeps the viewer's trajectory lines in step with the orbit mode and the selection. Creation
 * installs functions in `SceneLinks` through which other code shows and hides lines; the start
 * shows the first ones. After that each frame compares the mode with the last one seen, restores a
 * missing line of the selected object and lets `TrajectoryManager` update. The lines themselves
 * belong to that manager, under the viewer they are drawn for.
 */
#include "app/core/trajectories/TrajectoryControlles.h"

#include "app/core/camera/CameraManager.h"
#include "app/core/scene/SceneLinks.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/state/States.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "engine/math/Random.h"
#include "engine/math/Vector3.h"
#include "sky/model/Objects.h"
#include "sky/model/SkyObject.h"
#include "sky/render/trajectories/TrajectoryManager.h"
#include "ui/toolkit/controls/Styles.h"

ENGINE_REGISTER(Corvane::Kelvara2::TrajectoryControlles, "TrajectoryControlles")

namespace Corvane::Kelvara2 {

using Engine::Color;
using Sky::ITrajectoryObject;
using Sky::Objects;
using Sky::SkyObject;
using Sky::Trajectory;
using Sky::TrajectoryManager;

namespace {

Color RandomColor() {
    const auto part = [] { return Engine::Random::Value(); };
    const float red = part(), green = part(), blue = part();
    // Scaling to length 1 keeps the hue and brightens dark mixtures: three parts of 0.1 become
    // about 0.58 each.
    const Engine::Vector3 mixed = Engine::Vector3{red, green, blue}.Normalized();
    return {mixed.x, mixed.y, mixed.z, 1};
}

// A planet's colour is looked up by its name in the styles; one without an entry gets a random
// colour whenever its line is shown anew.
Color PlanetColor(const SkyObject& planet) {
    Color color;
    return Styles::Instance().ColorByKey("objectColor" + planet.name, color) ? color
                                                                             : RandomColor();
}

void InstallLinks() {
    SceneLinks& links = SceneLinks::Current();
    links.ShowTrajectory = TrajectoryControlles::ShowObjectTrajectory;
    links.HideTrajectory = [](ITrajectoryObject& source) {
        // The viewer is looked up at each call, not when the links are installed, so these
        // functions follow a change of viewer.
        if (SkyCore::skyViewer)
            TrajectoryManager::Instance().HideTrajectory(&source, *SkyCore::skyViewer);
    };
    links.SetTrajectoryParent = [](ITrajectoryObject& source, Sky::BaseSolarObject* parent,
                                   bool animated) {
        TrajectoryManager::Instance().SetParent(source, parent, animated);
    };
    links.LineAlpha = [](ITrajectoryObject& source) {
        const Trajectory* line =
            TrajectoryManager::Instance().GetTrajectory(&source, SkyCore::skyViewer.Get());
        // An object without a line counts as fully transparent.
        return line ? line->ViewerAlpha() : 0.0f;
    };
}

}  // namespace

void TrajectoryControlles::Describe(Engine::ClassBuilder<TrajectoryControlles>& c) {
    c.FrameOrder(-600);
}

void TrajectoryControlles::ShowObjectTrajectory(SkyObject& obj) {
    ITrajectoryObject* source = obj.TrajectoryObject.get();
    // Objects without a trajectory are passed over here, so callers needn't test for one.
    if (!source || !SkyCore::skyViewer)
        return;
    SkyViewerScript& viewer = *SkyCore::skyViewer;
    TrajectoryManager& manager = TrajectoryManager::Instance();
    const Trajectory* line = manager.GetTrajectory(source, &viewer);
    // A line that is fading out goes on to `ShowTrajectory`, which is why being present isn't
    // enough to return.
    if (line && !line->IsHiding())
        return;
    const Styles& styles = Styles::Instance();
    const bool isPlanet = obj.type() == Sky::SkyObjectType::Planet;
    const bool isMission = obj.type() == Sky::SkyObjectType::Mission;
    // Planets have one colour for line and dots. Other objects share the two colours of a selected
    // line.
    const Color lineColor = isPlanet ? PlanetColor(obj) : styles.ColorByKey("lineSelectedColor");
    const Color dotColor = isPlanet ? lineColor : styles.ColorByKey("dotSelectedColor");
    manager.ShowTrajectory(source, viewer, obj.name,
                           isMission ? MissionTrajectoryDotPart : PlanetTrajectoryDotPart,
                           lineColor, dotColor);
}

void TrajectoryControlles::OnCreate() {
    InstallLinks();
}

void TrajectoryControlles::OnStart() {
    // `previousVisible_` is still false here, so with orbits on, the first frame calls `ShowAll`
    // again. That does no harm, since lines already shown are skipped.
    if (States::isOrbits)
        ShowAll();
    else if (SkyObject* selected = SkyCore::selection->SelectedObject())
        ShowObjectTrajectory(*selected);
}

void TrajectoryControlles::ShowAll() {
    for (SkyObject* planet : Objects::Instance().planets())
        ShowObjectTrajectory(*planet);
    // Needed for a selected object that isn't among the planets; for one that is, the call changes
    // nothing.
    if (SkyObject* selected = SkyCore::selection->SelectedObject())
        ShowObjectTrajectory(*selected);
}

void TrajectoryControlles::HideAllButSelected() {
    const SkyObject* selected = SkyCore::selection->SelectedObject();
    // Null without a selection, and then every line is hidden.
    const ITrajectoryObject* kept = selected ? selected->TrajectoryObject.get() : nullptr;
    TrajectoryManager& manager = TrajectoryManager::Instance();
    for (ITrajectoryObject* source : manager.GetTrajectoryObjects(*SkyCore::skyViewer))
        if (source != kept)
            manager.HideTrajectory(source, *SkyCore::skyViewer);
}

void TrajectoryControlles::OnFrame() {
    // Acts on the change only. Otherwise `HideAllButSelected` would, in each frame without orbits,
    // also hide lines that others showed through the links.
    if (States::isOrbits != previousVisible_) {
        previousVisible_ = States::isOrbits;
        if (previousVisible_)
            ShowAll();
        else
            HideAllButSelected();
    }
    BringBackSelected();
    // Comes last, so that the update already covers what this frame showed or hid.
    TrajectoryManager::Instance().Update(false);
}

void TrajectoryControlles::BringBackSelected() {
    SkyObject* selected = SkyCore::selection->SelectedObject();
    // A line that is still fading out counts as present, so it comes back here only once it is
    // gone.
    const bool hasLine =
        selected && TrajectoryManager::Instance().GetTrajectory(selected->TrajectoryObject.get(),
                                                                SkyCore::skyViewer.Get());
    // While the camera flies nothing is restored; the check runs each frame, so the line follows
    // after the flight.
    if (selected && !hasLine && !SkyCore::skyViewer->cameraManager->Flying())
        ShowObjectTrajectory(*selected);
}

// The manager outlives this component, so the viewer's lines have to be dropped explicitly.
void TrajectoryControlles::OnDestroy() {
    if (SkyCore::skyViewer)
        TrajectoryManager::Forget(*SkyCore::skyViewer);
}

}  // namespace Corvane::Kelvara2
