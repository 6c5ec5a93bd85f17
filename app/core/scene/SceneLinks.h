#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Event.h"

namespace Corvane::Sky {
class BaseSolarObject;
class IInfoObject;
class ITrajectoryObject;
class SkyObject;
class SkySceneObject;
}  // namespace Corvane::Sky

namespace Corvane::Kelvara2 {

class IShownEvent;

/// What start-up and scene call of areas that stand on them. The owners install these functions
/// each time the layer starts; its end brings these defaults back. Main thread.
struct SceneLinks {
    // Lines of orbits and flights, in the scene's viewer
    std::function<void(Sky::SkyObject& object)> ShowTrajectory = [](Sky::SkyObject&) {};
    std::function<void(Sky::ITrajectoryObject& source)> HideTrajectory =
        [](Sky::ITrajectoryObject&) {};
    /// Null: the object's own parent.
    std::function<void(Sky::ITrajectoryObject& source, Sky::BaseSolarObject* parent, bool animated)>
        SetTrajectoryParent = [](Sky::ITrajectoryObject&, Sky::BaseSolarObject*, bool) {};
    /// How opaque the line is now, 0 to 1.
    std::function<float(Sky::ITrajectoryObject& source)> LineAlpha = [](Sky::ITrajectoryObject&) {
        return 0.0f;
    };

    /// The sounds that belong to the key, at this object's body.
    std::function<void(Sky::SkySceneObject& object, const std::string& key)> MakeSpaceSounds =
        [](Sky::SkySceneObject&, const std::string&) {};

    /// The calendar keeps `show` for the events that people want to see, and refreshes its data.
    using ShowEvent = std::function<void(std::shared_ptr<IShownEvent>)>;
    std::function<void(ShowEvent show)> ConnectCalendar = [](ShowEvent) {};

    /// The information panel shows another mode, such as "Interior", or another object. The mode
    /// may be empty and the object null.
    Engine::Event<std::string, Sky::IInfoObject*> InfoModeChanged;

    /// `action` gets the kind of each launch through an app shortcut.
    std::function<void(std::function<void(std::string)> action)> SubscribeShortcuts =
        [](std::function<void(std::string)>) {};

    static SceneLinks& Current();
};

}  // namespace Corvane::Kelvara2
