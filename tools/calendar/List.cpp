/*
 * Prints the calendar as the running app sees it, either its events or its planned notifications.
 * Both functions first start a scene without display or network, in a temporary folder, and then
 * ask the CalendarProvider. The scene has to live until the printing is done.
 */
#include "tools/calendar/List.h"

#include <fmt/format.h>
#include <fmt/ranges.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>

#include "app/calendar/CalendarProvider.h"
#include "app/core/state/States.h"
#include "astronomy/time/DateText.h"
#include "engine/assets/Scenes.h"
#include "engine/core/Errors.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Runtime.h"
#include "tools/calendar/EventKinds.h"
#include "ui/texts/Localization.h"

namespace Corvane::Calendar {

using Kelvara2::CalendarProvider;

namespace {

namespace fs = std::filesystem;

/// The live scene without pictures, and with folders of its own: the person's notices stay.
class Scene {
public:
    explicit Scene(Engine::Options options) : runtime_(Quiet(std::move(options))) {
        Engine::Application::SetFolders({.content = {},
                                         .data = folder_,
                                         .cache = folder_ / "cache",
                                         .config = folder_ / "config"});
        // Set before the scene loads, so that it already starts with notifications off.
        Kelvara2::States::isCalendarNotificationOn = false;
        Localization::Install();
        Engine::Scenes::Load("Main");
        runtime_.Step();
    }
    ~Scene() { fs::remove_all(folder_); }

private:
    // Overrides these two whatever the caller passed; the other options stay.
    static Engine::Options Quiet(Engine::Options options) {
        options.offline = true;
        options.display = Engine::DisplayMode::None;
        return options;
    }

    // The process id keeps two runs at the same time out of each other's folder.
    const fs::path folder_ = fs::temp_directory_path() / fmt::format("calendar-{}", getpid());
    Engine::Runtime runtime_;
};

}  // namespace

void List(const std::string& from, const std::string& to, const std::string& kind) {
    const double first = Astronomy::ParseDate(from), last = Astronomy::ParseDate(to);
    // Checked before the scene starts, so a misspelt kind fails at once. An empty one means all
    // kinds.
    if (!kind.empty() && std::ranges::find(EventKinds, kind, &EventKind::name) == EventKinds.end())
        throw Engine::ArgumentError("the calendar has no events of the kind " + kind);
    const Scene scene({});
    for (const auto& event : *CalendarProvider::Instance().GetEvents()) {
        const std::string_view name = KindOf(event->Kind()).name;
        // The end is exclusive: from 1 May to 1 June leaves out an event at 0:00 on 1 June. Only
        // the start counts, so one that began earlier and still lasts is left out too.
        if (event->Start() < first || event->Start() >= last || (!kind.empty() && name != kind))
            continue;
        const auto end = event->FinishJD();
        fmt::print("{}\t{}\t{}\t{}\t{}\t{}\t{}\n", Astronomy::DateText(event->Start()),
                   end ? Astronomy::DateText(*end) : "-", name, event->EventID(),
                   fmt::join(event->Objects(), ","), event->Name(), event->Description());
    }
}

void Notices(Engine::Options options) {
    const Scene scene(std::move(options));
    // The fire date is taken as UTC and shown in local time; 16 characters of ISO 8601 end with
    // the minutes, as in 2030-05-01T18:30.
    for (const LocalNotification& notice : CalendarProvider::Instance().PlanNotifications())
        fmt::print(
            "{}\t{}\n",
            notice.FireDate.WithKind(Engine::DateTimeKind::Utc).ToLocal().Iso8601().substr(0, 16),
            notice.AlertBody);
}

}  // namespace Corvane::Calendar
