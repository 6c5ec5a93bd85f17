#pragma once

#include <functional>
#include <string>
#include <vector>

#include "app/core/selection/SelectTime.h"
#include "engine/core/Event.h"
#include "engine/scene/Component.h"

namespace Corvane::Sky {
class SkyObject;
}

namespace Corvane::Kelvara2 {

class InterfaceScript;

/// Drives the main screen from outside: links that open the program or stand in news lead to an
/// object, a date, an event, a piece of news or an exhibit. It stands beside the main screen.
class LaunchLinks : public Engine::Component {
    ENGINE_CLASS(LaunchLinks)
public:
    /// Null while there is no main screen.
    static LaunchLinks* Current();

    /// Something from outside drove the program in this run: then no news open by themselves.
    bool externalLaunch = false;
    /// It does so now: no alert stays over what it opens.
    void BeginExternalLaunch();

    void InitNewsFeed();
    void InitExternalLaunch();

    /// False for a link that isn't for this program.
    bool OpenedByURL(const std::string& url);
    void SelectByURL(const std::string& parameters);
    void LockObjectByURL(const std::string& parameters);
    /// Once the flight at the start is over. Without such an event the calendar's first page.
    void OpenCalendar(const std::string& eventId);
    void OpenNewsFeed(const std::string& id);

    /// Without an object the date counts for what is selected; 0 is now. `source` is for the log.
    bool SelectObjectFromExternal(int64_t typeID, int64_t objectID, double jd,
                                  const std::string& source);
    bool LockObjectFromExternal(int64_t typeID, int64_t objectID, const std::string& organization,
                                const std::string& source);

    void CallSyncOfAfterInitialFlight(std::function<void()> action);

    void OnCreate() override;

private:
    Engine::Routine SelectObjectCoroutine(Sky::SkyObject* object, double jd);
    void RunCommand(const std::string& command, const std::string& parameters);
    void OnNewsFeedUpdated();
    bool IsAnyActive() const;

    Engine::Ref<InterfaceScript> screen_;
    std::vector<Engine::Subscription> subscriptions_;
    Engine::Subscription flight_;
};

}  // namespace Corvane::Kelvara2
