#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/math/Vector2.h"

namespace Corvane::Interface {
class Control;
class Panel;
}  // namespace Corvane::Interface

namespace Corvane::Kelvara2 {

class InterfaceScript;

/// The information panel, as the main screen arranges itself around it. Lengths are points.
class IInfoPanel {
public:
    virtual ~IInfoPanel() = default;

    /// For the selected object. `reset` begins with its first page.
    virtual void Prepare(bool reset, bool open) = 0;
    /// The room below it that something else takes.
    virtual void UpdateBorderMin(float points) = 0;
    /// 1 while the main controls are shown, 0 while they aren't, and anything between.
    virtual float ExternalProgress() const = 0;
    virtual void SetExternalProgress(float progress) = 0;
    /// Its movable part is closed or hidden, or on the way from one to the other.
    virtual bool IsSliderAway() const = 0;
    virtual bool IsRateViewOpen() const = 0;
    virtual bool AreFactsOpen() const = 0;
    virtual float FactsHeight() const = 0;
    /// 0 closed, 1 open.
    virtual float AppearanceProgress() const = 0;
    /// How much of the right and of the lower edge it covers while its movable part is away.
    virtual Engine::Vector2 TakenEdges() const { return {}; }
    /// Its parts through which the sky can't be seen.
    virtual std::vector<const Interface::Control*> Covers() const { return {}; }
    /// At once, so that the sky can be seen.
    virtual void ClosePicture() {}
    /// What the top bar says while it is open.
    virtual std::string BarTitle() const = 0;
};

/// The bar with what to do with a picture of the sky.
class IShareView {
public:
    virtual ~IShareView() = default;

    /// Points of its height that are on the screen.
    virtual float VisibleSize() const = 0;
    /// The picture shows all directions.
    virtual void SetIs360On(bool on) = 0;
    Engine::Event<> OnShareClick, OnCancelClick;
};

/// A panel that sets the clock. Its events come with a completion, which may be empty; whoever
/// listens calls it when the clock has been set.
class ICalendarPanel {
public:
    using Completion = std::function<void()>;

    virtual ~ICalendarPanel() = default;

    virtual Engine::Event<double, Completion>& JdSelected() = 0;
    /// Back to the present; null when the panel has no such button.
    virtual Engine::Event<Completion>* NowSelected() = 0;
};

/// How other areas join the main screen. They install their parts each time the layer starts; its
/// end empties this.
struct MainScreenParts {
    /// By the name of the panel's class, such as "SearchView": called once, when the panel has been
    /// loaded.
    std::map<std::string, std::function<void(InterfaceScript&, Interface::Panel&)>> PanelLoaded;
    /// Before the menu opens for the first time.
    std::function<void(InterfaceScript&)> CreateMenu;
    /// An address with one of the program's schemes; false: nobody knows it.
    std::function<bool(const std::string& url)> OpenLink;

    /// What the main screen does last when it starts, in the order of the numbers.
    enum StartStep {
        Sharing = 16,
        NewsFeed = 20,
        Notifications = 21,
        LaunchLinks = 22,
        LaunchMessages = 23
    };
    std::map<int, std::function<void(InterfaceScript&)>> StartSteps;

    static MainScreenParts& Current();
};

}  // namespace Corvane::Kelvara2
